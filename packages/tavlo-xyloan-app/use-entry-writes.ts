import type { Entry, Values } from './fields'
import { ifLost } from '@kit/replies'

/** An amount may come back with other zeros. */
const isEqual = (one = '', other = '') => one === other || Number(one) === Number(other)
const isSame = (one: Values, other: Values) => Object.keys(one).every(name => isEqual(one[name], other[name]))

/**
 * The writes of a form of entries. After one without a reply the next finds out first what is stored by now: an entry
 * sent again without its id would be stored twice. With `single` the form is over the first record that there is.
 */
export function useEntryWrites(read: () => Promise<Entry[]>, { single = false } = {}) {
  /** The entries that went without a reply, with their values as they were then. */
  let lost: [Entry, Values][] | undefined

  /** Gives entries their ids. Answers what is stored, if it had to ask. */
  async function settle() {
    if (!lost)
      return undefined
    const stored = await read()
    const others = stored.filter(({ id }) => !lost!.some(([entry]) => entry.id === id))
    for (const [entry, values] of lost.filter(([{ id }]) => !stored.some(one => one.id === id))) {
      const at = others.findIndex(one => single || isSame(values, one.values))
      if (at >= 0)
        entry.id = others.splice(at, 1)[0]!.id
    }
    lost = undefined
    return stored
  }

  async function send<Reply>(entries: Entry[], write: () => Promise<Reply>) {
    await settle()
    const sent = entries.map((entry): [Entry, Values] => [entry, { ...entry.values }])
    return ifLost(write(), () => lost = sent)
  }

  return { isInDoubt: () => !!lost, settle, send }
}
