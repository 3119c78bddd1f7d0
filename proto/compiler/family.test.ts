// @vitest-environment node
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, it } from 'vitest'
import { familyCode } from './family'
import { readSchemas } from './schemas'

function compile(schema: string) {
  const folder = mkdtempSync(join(tmpdir(), 'schema-'))
  try {
    writeFileSync(join(folder, 'shop.proto'), `syntax = "proto3";\n${schema}`)
    return readSchemas(folder).map(familyCode).join('')
  }
  finally {
    rmSync(folder, { recursive: true })
  }
}

it.each([
  ['uint32 stock = 1;', 'shop.proto:3: the codec does not know the type of stock'],
  ['map<uint32, Goods> parts = 1;', 'shop.proto:3: the codec does not know the type of parts'],
  ['map<string, string> labels = 1;', 'shop.proto:3: the values of the map labels must be messages'],
  ['string name = 1;\noptional int32 stock = 2;', 'shop.proto:4: stock is optional'],
  ['oneof price {\nstring amount = 1;\nGoods exchange = 2;\n}', 'shop.proto:4: amount is part of a oneof'],
  ['message Part {}', 'shop.proto:2: declare Part outside of Goods'],
  ['enum State { NEW = 0; }', 'shop.proto:2: declare State outside of Goods'],
])('refuses a message with %j', (content, error) => {
  expect(() => compile(`message Goods {\n${content}\n}`)).toThrow(error)
})

it('accepts `optional` before a message, lists, and maps of messages', () => {
  expect(compile('message Goods { optional Goods box = 1; repeated string names = 2; map<string, Goods> parts = 3; }'))
    .toContain(`message('box Goods, names string[], parts {string}Goods'`)
})
