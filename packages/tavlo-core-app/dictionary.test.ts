/*
 * Runs the dictionary module against a mocked register client and fake timers. Each test starts
 * with a stored JSON text that has only `identityType`, reads dictionaries and lets time pass. An
 * effect from `watchEffect` stands for a page that reads again after a change. The module's own
 * maps of failures and requests are not reset between tests, so a failure left behind, here that
 * of `education`, still counts in later ones.
 */
import { storage } from '@kit/storage'
import { DictionaryListRes } from '@proto/zara'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { watchEffect } from 'vue'
import { dictLabel, dictList, needDictionaries, useDictionary } from './dictionary'

/**
 * Vitest moves `vi.mock` above the imports, so its factory can only use a mock that is hoisted
 * too.
 */
const findDictionary = vi.hoisted(() => vi.fn())
vi.mock('./config', () => ({ config: {}, makeClient: () => ({ findDictionary }) }))

const identityType = [{ value: '1', label: '党员' }, { value: '02', label: '低保户' }]
const han = { value: '01', label: '汉族' }

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockReturnValue()
  findDictionary.mockReset().mockResolvedValue(DictionaryListRes.from({ dictResList: [{ dictCode: '01', dictName: '汉族' }] }))
  storage.set('personDict', JSON.stringify({ identityType }))
})
afterEach(() => vi.useRealTimers())

// The number 1 matches the stored "1", but "2" does not match "02". Labels follow the order of the
// codes, not the dictionary's.
it.each([
  ['1', '党员'],
  [1, '党员'],
  ['02,9,1', '低保户,党员'],
  ['2', ''],
  [undefined, ''],
])('finds the label of the code %s in the stored dictionary: "%s"', (code, label) => {
  expect(dictLabel('identityType', code)).toBe(label)
  expect(findDictionary).not.toHaveBeenCalled()
})

it.each([
  ['missing', JSON.stringify({ identityType }), { identityType, nation: [han] }],
  ['cleared', '', { nation: [han] }],
  ['damaged', '{"nation":[', { nation: [han] }],
])('fetches a %s dictionary once for all readers, and stores it', async (_, before, after) => {
  storage.set('personDict', before)
  let shown: string[] = []
  // The second read finds the request of the first still running and shares it.
  const stopReading = watchEffect(() => shown = [dictLabel('nation', '01'), dictLabel('nation', '01')])
  await vi.runAllTimersAsync()
  stopReading()
  expect(shown).toEqual(['汉族', '汉族'])
  expect(findDictionary).toHaveBeenCalledOnce()
  expect(JSON.parse(storage.get('personDict'))).toEqual(after)
})

it('retries after a failure only while a page still reads the dictionary', async () => {
  // The requests at 0 and 2 seconds fail; the next, after a pause of 4 seconds, succeeds at 6.
  findDictionary.mockRejectedValueOnce(new Error('断网')).mockRejectedValueOnce(new Error('断网'))
  let shown = ''
  const stopReading = watchEffect(() => shown = dictLabel('nation', '01'))
  await vi.advanceTimersByTimeAsync(10_000)
  stopReading()
  expect(shown).toBe('汉族')

  findDictionary.mockClear().mockRejectedValue(new Error('断网'))
  // The effect reads once and is stopped at once, so nobody reads when the pause ends.
  watchEffect(() => dictLabel('education', '01'))()
  await vi.advanceTimersByTimeAsync(600_000)
  expect(findDictionary).toHaveBeenCalledOnce()
  // `nation` was stored by the first half of this test, so only `education` is requested and
  // fails.
  await expect(needDictionaries('nation', 'education')).rejects.toThrow('断网')
})

it('fetches a dictionary again at once if `reload` is called after a failure', async () => {
  storage.set('personDict', '')
  findDictionary.mockRejectedValueOnce(new Error('断网'))
  const states: string[] = []
  const stopReading = watchEffect(() => states.push(dictList('hasJob').state))
  // One second is within the first pause of two, so the second request can only come from
  // `reload`.
  await vi.advanceTimersByTimeAsync(1000)
  dictList('hasJob').reload()
  await vi.advanceTimersByTimeAsync(100)
  stopReading()
  expect(states).toEqual(['loading', 'failed', 'loading', 'ready'])
  expect(dictList('hasJob').data).toEqual([han])
})

it('useDictionary has the state "failed" after an error, and options and labels after a reload', async () => {
  findDictionary.mockRejectedValueOnce(new Error('断网'))
  const nations = useDictionary('AAB007', '不限')
  await vi.runAllTimersAsync()
  // All timers have run, so these options do not retry by themselves as stored dictionaries do.
  expect(nations.state).toBe('failed')
  await nations.reload()
  expect(nations.data).toEqual([{ value: '', label: '不限' }, han])
  expect([nations.label('01'), nations.label('')]).toEqual(['汉族', ''])
})
