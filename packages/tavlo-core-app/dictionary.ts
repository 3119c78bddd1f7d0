import type { Option } from '@kit/form'
import { logError } from '@kit/log'
import { storage } from '@kit/storage'
import { FindDictionaryReq } from '@proto/zara'
import { ZaraPromiseClient } from '@proto/zara/client'
import { config, makeClient } from './config'

type Dictionaries = Record<string, Option<string>[]>

let text = ''
let dictionaries: Dictionaries = {}

/** The entries of a register dictionary that the root page keeps in storage, such as "education"; none while it is missing. */
export function dictList(key: string): Option<string>[] {
  const stored = storage.get<string>('personDict')
  // Long lists look up a label for every row: the text is read anew only when it has changed.
  if (stored !== text) {
    text = stored
    dictionaries = parse(stored)
  }
  return dictionaries[key] ?? []
}

/** The label of a code, or of several codes joined by ","; a code without an entry has none. */
export function dictLabel(key: string, code: string | number | undefined): string {
  const list = dictList(key)
  return String(code ?? '').split(',').map(one => list.find(({ value }) => value === one)?.label).filter(Boolean).join(',')
}

/** Asks the register for a dictionary by its code, such as "test_village". */
export async function findDictionary(code: string): Promise<Option<string>[]> {
  const reply = await makeClient(config, 'dict', ZaraPromiseClient).findDictionary(new FindDictionaryReq().setDictCode(code))
  return reply.toObject().dictResList.map(({ dictCode, dictName }) => ({ value: dictCode, label: dictName }))
}

/**
 * The same for a list that does without the dictionary after a failure. `first` is the label of an entry without a value
 * to stand before the others ("不限").
 */
export async function fetchDictionary(code: string, first?: string): Promise<Option<string>[]> {
  const options = first ? [{ value: '', label: first }] : []
  try {
    return [...options, ...await findDictionary(code)]
  }
  catch (error) {
    logError(error)
    return options
  }
}

function parse(stored: string): Dictionaries {
  try {
    return JSON.parse(stored) ?? {}
  }
  catch {
    return {}
  }
}
