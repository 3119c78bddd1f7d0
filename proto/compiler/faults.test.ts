// @vitest-environment node
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { expect, it } from 'vitest'
import { generate } from './generate'
import { readSchemas } from './schemas'

/** Compiles one schema file. Returns the generated files by path. */
function compile(content: string, path = 'shop/goods.proto') {
  const root = mkdtempSync(join(tmpdir(), 'schemas-'))
  try {
    mkdirSync(join(root, dirname(path)), { recursive: true })
    writeFileSync(join(root, path), `syntax = "proto3";\n${content}`)
    return generate(readSchemas(root))
  }
  finally {
    rmSync(root, { recursive: true })
  }
}

it.each([
  ['uint32 stock = 1;', '3: stock is a uint32'],
  ['float weight = 1;', '3: weight is a float'],
  ['map<uint32, Goods> parts = 1;', '3: parts is a uint32'],
  ['map<string, string> labels = 1;', '3: labels is a map of single values'],
  ['string name = 1;\noptional int32 stock = 2;', '4: stock is optional'],
  ['oneof price {\nstring amount = 1;\nGoods exchange = 2;\n}', '4: amount is in a oneof'],
  ['message Part {}', '2: declare Part outside of Goods'],
  ['enum State { NEW = 0; }', '2: declare State outside of Goods'],
])('refuses a message with %j', (content, fault) => {
  expect(() => compile(`message Goods {\n${content}\n}`)).toThrow(`shop/goods.proto:${fault}`)
})

it.each([
  ['shop/service.proto', 'move the messages'],
  ['shop/v1/goods.proto', 'move this file to proto/shop'],
])('refuses messages in %s', (path, fault) => {
  expect(() => compile('message Goods {}', path)).toThrow(`${path}: ${fault}`)
})

it('accepts `optional` before a message, lists, and maps of messages', () => {
  const files = compile('message Goods { optional Goods box = 1; repeated string names = 2; map<string, Goods> parts = 3; }')
  expect(files.get('shop/goods.ts')).toContain(`message('box Goods, names string[], parts {string}Goods'`)
})
