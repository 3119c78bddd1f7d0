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

/** The register's dictionaries that are kept in storage: their key there, and their code. */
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

let text = ''
let dictionaries: Dictionaries = {}
/** Storage is not reactive: a new number here makes the readers of a dictionary read it again. */
const versions = reactive(new Map<DictKey, number>())
const underWay = new Map<DictKey, Promise<void>>()
/** The last failures; until its timer has run, a dictionary is not asked for again by itself. */
const failures = new Map<DictKey, { pause: number, timer?: ReturnType<typeof setTimeout> }>()

const lists = Object.fromEntries(Object.keys(codes).map(key => [key, listOf(key as DictKey)])) as Record<DictKey, Loaded<Option<string>[]>>

/** A kept dictionary, such as "education", for the `options` of a field. A missing one is fetched: templates and computed values fill when it comes. */
export const dictList = (key: DictKey) => lists[key]

/** The label of a code, or of several codes joined by ","; a code without an entry has none. */
export const dictLabel = (key: DictKey, code: string | number | undefined) => labelOf(dictList(key).data ?? [], code)

/** For a `useLoaded` whose record is wrong without these dictionaries: it waits for them, and fails with them. */
export async function needDictionaries(...keys: DictKey[]) {
  await Promise.all(keys.filter(key => !kept()[key]).map(refresh))
}

/** Gives the function that fetches all kept dictionaries anew. Called again, it fetches those that have not come. */
export function registerDictionaries() {
  const missing = new Set(Object.keys(codes) as DictKey[])
  return () => missing.forEach(key => refresh(key).then(() => missing.delete(key), logError))
}

/** Any dictionary of the register, asked for when the page opens: `useDictionary(dictionary.crop, '不限')`. */
export const useDictionary = (code: DictionaryCode, first?: string) => useOptions(() => findDictionary(code), first, { lasting: true })

/** Asks the register for a dictionary by its code, such as "test_village". */
export async function findDictionary(code: string): Promise<Option<string>[]> {
  const reply = await makeClient(config, 'dict', ZaraPromiseClient).findDictionary(new FindDictionaryReq().setDictCode(code))
  return reply.toObject().dictResList.map(({ dictCode, dictName }) => ({ value: dictCode, label: dictName }))
}

function listOf(key: DictKey): Loaded<Option<string>[]> {
  return {
    get data() {
      versions.get(key)
      const list = kept()[key]
      if (!list && !failures.get(key)?.timer)
        refresh(key).catch(logError)
      return list
    },
    get state() { return this.data ? 'ready' : failures.has(key) ? 'failed' : 'loading' },
    async reload() {
      clearTimeout(failures.get(key)?.timer)
      failures.delete(key)
      wakeReaders(key)
      await refresh(key).catch(logError)
    },
  }
}

function wakeReaders(key: DictKey) {
  versions.set(key, (versions.get(key) ?? 0) + 1)
}

function refresh(key: DictKey) {
  if (!underWay.has(key))
    underWay.set(key, fetchAndKeep(key).finally(() => underWay.delete(key)))
  return underWay.get(key)!
}

/** Each answer is kept at once, so that a failed one takes nothing from the others; until then the list of the last start serves. */
async function fetchAndKeep(key: DictKey) {
  const last = failures.get(key)
  clearTimeout(last?.timer)
  try {
    const list = await findDictionary(codes[key])
    storage.set('personDict', JSON.stringify({ ...kept(), [key]: list }))
    failures.delete(key)
    wakeReaders(key)
  }
  catch (error) {
    // Only a page that still shows the gap asks again, and ever more seldom.
    const pause = Math.min((last?.pause ?? 1000) * 2, 30_000)
    const timer = setTimeout(() => {
      failures.set(key, { pause })
      wakeReaders(key)
    }, pause)
    failures.set(key, { pause, timer })
    wakeReaders(key)
    throw error
  }
}

function kept() {
  const stored = storage.get<string>('personDict')
  // Long lists look up a label for every row: the text is parsed anew only when it has changed.
  if (stored !== text) {
    text = stored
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
