/*
 * Runs one record through several changes in turn, swapping what the service returns through
 * `now`, while the values from the first `find` remain the baseline for each `change`.
 */
import { expect, it } from 'vitest'
import { storedRecord } from './stored-record'

const saved = Promise.resolve({ code: '0' })
const emptied = { toObject: () => ({ price: 0, picture: '', fee: '' }) }

it('names the fields that the user has emptied, but whose old values the service has kept', async () => {
  let now = async () => ({ price: 5, picture: 'a', fee: '5' })
  const record = storedRecord(() => now(), { 价格: 'price', 图片: 'picture', 党费标准: 'fee' })
  await record.find()
  // The picture is now empty and '0.00' counts as empty, so of the three emptied fields only 价格,
  // still 5, is named.
  now = async () => ({ price: 5, picture: '', fee: '0.00' })
  await expect(record.change(emptied, saved)).rejects.toThrow('价格未能更改，其余内容已保存')
  // The service has refused the change, or the check fails.
  await expect(record.change(emptied, Promise.resolve({ code: '500' }))).resolves.toEqual({ code: '500' })
  await expect(record.change(emptied, saved, reply => reply.code === '200')).resolves.toBe(await saved)
  now = () => Promise.reject(new Error('offline'))
  await expect(record.change(emptied, saved)).resolves.toBe(await saved)
})
