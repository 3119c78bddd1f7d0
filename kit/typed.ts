import { toRaw } from 'vue'
import { idOf, isRecord, isSame, keysOf } from './records'

/** A record as it stood at some moment, whole and by its parts: these are known by the objects that the page holds. */
export interface Copy {
  whole: unknown
  parts: WeakMap<object, unknown>
}

/** What a write has sent. Before its reply, or without one, it may be stored. */
export interface Sent extends Copy { isStored: boolean }

type Fields = Record<string, unknown>

/** What is no plain data, a component for one, counts as one value. */
const isPlain = (value: unknown): value is Fields => isRecord(value) && !('__v_skip' in value) && Object.getPrototypeOf(value) === Object.prototype
const areRecords = (value: unknown): value is Fields[] => Array.isArray(value) && value.every(isPlain)

export function copyOf(shown: unknown): Copy {
  const parts = new WeakMap<object, unknown>()
  function copy(value: unknown): unknown {
    const raw = toRaw(value)
    if (Array.isArray(raw))
      return raw.map(copy)
    if (!isPlain(raw))
      return raw
    const own = Object.fromEntries(Object.entries(raw).map(([name, part]) => [name, copy(part)]))
    parts.set(raw, own)
    return own
  }
  return { whole: copy(shown), parts }
}

/** Whether what is stored is what was sent: the services trim a text, and an amount may come back with other zeros. */
function holds(stored: unknown, sent: unknown): boolean {
  if (isRecord(sent) && isRecord(stored))
    // Not all that is sent comes back.
    return Object.entries(sent).every(([name, value]) => /^id$|Id$/.test(name) || !stored[name] || holds(stored[name], value))
  if (Array.isArray(sent) && Array.isArray(stored))
    return sent.length === stored.length && sent.every(value => stored.some(other => holds(other, value)))
  const [one, other] = [stored, sent].map(value => String(value ?? '').trim())
  return one === other || Number(one) === Number(other)
}

/**
 * A record comes again while the user may be typing: each field that stands as it `came` takes the new value, and each that he
 * has changed keeps his; entries that came elsewhere join his own. What he has stored and not changed since shows as the
 * services word it. Answers what to show, and how that came.
 */
export function follow(shown: unknown, news: unknown, came: Copy, sent?: Sent): [shown: unknown, came: Copy] {
  const now = copyOf(news)

  function merge(own: unknown, before: unknown, next: unknown, saved: unknown): unknown {
    if (isSame(own, before))
      return next
    if (areRecords(own) && areRecords(next)) {
      own.splice(0, Infinity, ...join(own, areRecords(before) ? before : [], next))
      return own
    }
    if (isPlain(own) && isPlain(next))
      return fillIn(own, next, before, saved)
    return sent?.isStored && isSame(own, saved) && (holds(next, own) || !isSame(next, before)) ? next : own
  }

  /** The page goes on with the object that it holds: a field that he is in stays the same. */
  function fillIn(own: Fields, next: Fields, before: unknown, saved: unknown) {
    const [old, sentAs] = [before, saved].map(record => isPlain(record) ? record : {}) as [Fields, Fields]
    for (const name of new Set([...Object.keys(own), ...Object.keys(next)]))
      own[name] = merge(own[name], old[name], next[name], sentAs[name])
    now.parts.set(toRaw(own), now.parts.get(toRaw(next)))
    return own
  }

  function join(entries: Fields[], before: Fields[], next: Fields[]) {
    const keys = (list: Fields[]) => keysOf(list, entry => idOf(entry) || JSON.stringify(entry))
    const left = new Map(keys(next).map((key, at) => [key, next[at]!]))
    const known = new Map(keys(before).map((key, at) => [before[at], key]))
    function take(key?: string) {
      const entry = left.get(key!)
      left.delete(key!)
      return entry
    }
    const find = (isOne: (entry: Fields) => boolean) => take([...left].find(([, entry]) => isOne(entry))?.[0])
    const cameAs = (entry: Fields) => came.parts.get(toRaw(entry)) as Fields | undefined
    const sentAs = (entry: Fields) => sent?.parts.get(toRaw(entry)) as Fields | undefined

    const stored = new Map(entries.map(entry => [entry, take(known.get(cameAs(entry)!))]))
    // What he has taken off the page stays off it.
    known.forEach(key => left.delete(key))
    // A form may begin with an empty entry.
    const added = entries.filter(entry => !stored.get(entry) && !idOf(cameAs(entry)))
    added.forEach(entry => stored.set(entry, find(other => holds(other, sentAs(entry) ?? entry))))
    // Worded otherwise, they come in the order in which they were sent.
    if (sent?.isStored)
      added.filter(entry => !stored.get(entry) && sentAs(entry)).forEach(entry => stored.set(entry, find(() => true)))

    const kept = entries.flatMap((entry) => {
      const [old, now] = [cameAs(entry), stored.get(entry)]
      if (now)
        return [fillIn(entry, now, old ?? sentAs(entry) ?? entry, sentAs(entry))]
      if (old && (isSame(entry, old) || (sent?.isStored && isSame(entry, sentAs(entry)))))
        return []
      // Deleted elsewhere: with what he has typed into it, it is a new one.
      return [old && 'id' in entry ? Object.assign(entry, { id: '' }) : entry]
    })
    return [...kept, ...left.values()]
  }

  return [shown == null ? news : merge(shown, came.whole, news, sent?.whole), now]
}
