import type { dictionary } from '@codes/zara'
import type { Loaded } from '@kit/data'
import type { Option } from '@kit/forms'
import { labelOf, useOptions } from '@kit/forms'
import { logError } from '@kit/log'
import { storage } from '@kit/storage'
import { FindDictionaryReq } from '@proto/zara'
import { ZaraPromiseClient } from '@proto/zara/client'
import { reactive } from 'vue'
import { config, makeClient } from './config'

type DictionaryCode = typeof dictionary[keyof typeof dictionary]

/**
 * The dictionaries (lists of codes with their labels) that are stored on the phone. Each value is the dictionary's code
 * in the villagers' register (the zara service).
 */
const codes = {
  gender: 'AAB003',
  relationShip: 'AAB006',
  education: 'AAB008',
  nation: 'AAB007',
  politicStatus: 'AAK033',
  isMarriage: 'AAB011',
  isOnly: 'AAB019',
  isPower: 'AAB019',
  isMedicalInsurance: 'AAB019',
  isSocialSecurity: 'AAB019',
  identityType: 'identity_type',
  hasJob: 'has_job',
  testVillage: 'test_village',
  rewardSupplement: 'reward_supplement',
} satisfies Record<string, DictionaryCode>

export type DictKey = keyof typeof codes
type Dictionaries = Partial<Record<DictKey, Option<string>[]>>

let parsedText = ''
let dictionaries: Dictionaries = {}
/** Storage is not reactive. Raising the version of a dictionary here updates everything that reads the dictionary. */
const versions = reactive(new Map<DictKey, number>())
const requests = new Map<DictKey, Promise<void>>()
/** Dictionaries whose last request has failed. While the timer runs, reading one does not request it again. */
const failures = new Map<DictKey, { pause: number, timer?: ReturnType<typeof setTimeout> }>()

const listEntries = Object.keys(codes).map(key => [key, listOf(key as DictKey)])
const lists = Object.fromEntries(listEntries) as Record<DictKey, Loaded<Option<string>[]>>

/**
 * A stored dictionary, such as "education", for the `options` of a field. If it is missing, it is fetched: templates
 * and computed values then update by themselves.
 */
export const dictList = (key: DictKey) => lists[key]

/** The label of a code, or the labels of several codes joined by ",". Unknown codes are left out. */
export const dictLabel = (key: DictKey, code: string | number | undefined) => labelOf(dictList(key).data ?? [], code)

/**
 * Waits until these dictionaries are stored, and throws if one cannot be fetched. For a page that needs them from the
 * start: call it in the function that loads the page's data.
 */
export async function needDictionaries(...keys: DictKey[]) {
  await Promise.all(keys.filter(key => !storedDictionaries()[key]).map(refresh))
}

/**
 * Returns a function that updates all stored dictionaries. When it is called again, it only fetches those that it could
 * not update before.
 */
export function registerDictionaries() {
  const missing = new Set(Object.keys(codes) as DictKey[])
  return () => missing.forEach(key => refresh(key).then(() => missing.delete(key), logError))
}

/**
 * Loads any dictionary of the register when the page opens: `useDictionary(dictionary.crop, '不限')`. "不限" is an
 * additional first option with the value "".
 */
export function useDictionary(code: DictionaryCode, first?: string) {
  return useOptions(() => findDictionary(code), first, { lasting: true })
}

/** Fetches a dictionary by its code in the register, such as "test_village". */
export async function findDictionary(code: string): Promise<Option<string>[]> {
  const request = FindDictionaryReq.from({ dictCode: code })
  const reply = await makeClient(config, 'dict', ZaraPromiseClient).findDictionary(request)
  return reply.toObject().dictResList.map(({ dictCode, dictName }) => ({ value: dictCode, label: dictName }))
}

function listOf(key: DictKey): Loaded<Option<string>[]> {
  return {
    get data() {
      versions.get(key)
      const list = storedDictionaries()[key]
      if (!list && !failures.get(key)?.timer)
        refresh(key).catch(logError)
      return list
    },
    get state() { return this.data ? 'ready' : failures.has(key) ? 'failed' : 'loading' },
    async reload() {
      clearTimeout(failures.get(key)?.timer)
      failures.delete(key)
      notifyReaders(key)
      await refresh(key).catch(logError)
    },
  }
}

function notifyReaders(key: DictKey) {
  versions.set(key, (versions.get(key) ?? 0) + 1)
}

function refresh(key: DictKey) {
  if (!requests.has(key))
    requests.set(key, fetchAndKeep(key).finally(() => requests.delete(key)))
  return requests.get(key)!
}

/** Fetches a dictionary and stores it. Until it arrives, pages use the version that is already stored. */
async function fetchAndKeep(key: DictKey) {
  const last = failures.get(key)
  clearTimeout(last?.timer)
  try {
    const list = await findDictionary(codes[key])
    storage.set('personDict', JSON.stringify({ ...storedDictionaries(), [key]: list }))
    failures.delete(key)
    notifyReaders(key)
  }
  catch (error) {
    // Retry after 2, 4, 8 … 30 seconds, but only if a page still reads the dictionary.
    const pause = Math.min((last?.pause ?? 1000) * 2, 30_000)
    const timer = setTimeout(() => {
      failures.set(key, { pause })
      notifyReaders(key)
    }, pause)
    failures.set(key, { pause, timer })
    notifyReaders(key)
    throw error
  }
}

function storedDictionaries() {
  const stored = storage.get<string>('personDict')
  // Long lists look up a label for every row, so parse the JSON only when it has changed.
  if (stored !== parsedText) {
    parsedText = stored
    dictionaries = parse(stored)
  }
  return dictionaries
}

function parse(stored: string): Dictionaries {
  try {
    return JSON.parse(stored) ?? {}
  }
  catch {
    return {}
  }
}
