/*
 * Runs the platform's gRPC side through client classes and checks paging, streaming, authorization
 * and simulated faults. The tests share one platform, which is started once and closed at the end.
 * Records and planned faults are reset before each test, so a fault left unused by one test cannot
 * hit a call of the next.
 */
import { FileBasicVerifyPromiseClient } from '@proto/rpc'
import { Empty, StringValue } from '@proto/types'
import { CountryFarmerExportReq, CountryFarmerReq, FindDictionaryReq, ZaraPromiseClient } from '@proto/zara'
import { afterAll, beforeEach, expect, it } from 'vitest'
import { startPlatform } from './testing'

const { platform, as, app, client, close } = await startPlatform()

beforeEach(platform.reset)
afterAll(close)

it('returns the requested page of villagers to the app\'s client', async () => {
  const reply = await as('test3', ZaraPromiseClient).findCountryFarmerPage(new CountryFarmerReq().setCurPage(2).setPageSize(20).setIsCancellation('1'))
  expect(reply.toObject()).toMatchObject({ curPage: 2, pageSize: 20 })
  expect(reply.getResultsList()).toHaveLength(20)
  expect(reply.getResultsList()[0]!.getRealName()).toMatch(/^\p{Script=Han}{2,3}$/u)
})

it('splits a file into several messages of a stream', async () => {
  const stream = app(FileBasicVerifyPromiseClient).verifyCode(new Empty())
  const parts: { size: number, number: number }[] = []
  await new Promise((resolve, reject) => {
    stream.on('data', part => parts.push({ size: part.getFileSize(), number: part.getFilePart() }))
    stream.on('error', reject)
    stream.on('end', resolve as () => void)
  })
  expect(parts.length).toBeGreaterThan(1)
  // Part numbers start at 1, so three parts must arrive as [1, 2, 3]. A gap or a swap fails.
  expect(parts.map(part => part.number)).toEqual(parts.map((_, index) => index + 1))
})

it('refuses an export without a token', async () => {
  // The error is the expected outcome, so it resolves the promise, while any data rejects it.
  const status = await new Promise<{ code: number }>((resolve, reject) => {
    const stream = client('', ZaraPromiseClient).exportCountryFarmer(new CountryFarmerExportReq())
    stream.on('error', resolve)
    stream.on('data', () => reject(new Error('the file was sent')))
  })
  expect(status.code).toBe(16)
})

it('rejects calls without a valid token, calls without a handler, and calls with a simulated fault', async () => {
  const dictionary = new FindDictionaryReq().setDictCode('AAB003')
  await expect(client('Bearer nobody', ZaraPromiseClient).findDictionary(dictionary)).rejects.toMatchObject({ code: 16, message: '登录已过期，请重新登录' })
  // The handler is looked up before the token is checked, so the code is 12 (unimplemented), not
  // 16.
  await expect(as('test4', ZaraPromiseClient).importCountryFarmer(new StringValue())).rejects.toMatchObject({ code: 12 })

  platform.trouble('findDictionary', 14)
  await expect(as('test4', ZaraPromiseClient).findDictionary(dictionary)).rejects.toMatchObject({ code: 14, message: '' })
  // Only a request for AAB003 uses up this fault. The AAB006 call leaves it in place, the first
  // AAB003 call gets the damaged bytes, and the second succeeds because no failing calls remain.
  platform.trouble('findDictionary', 'damaged', { dictCode: 'AAB003' })
  await as('test4', ZaraPromiseClient).findDictionary(new FindDictionaryReq().setDictCode('AAB006'))
  await expect(as('test4', ZaraPromiseClient).findDictionary(dictionary)).rejects.toThrow()
  expect((await as('test4', ZaraPromiseClient).findDictionary(dictionary)).getDictResList()).toHaveLength(2)
})
