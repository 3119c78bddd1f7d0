import { toRaw } from 'vue'
import { idOf, isRecord, isSame, keysOf } from '../records'

/** A record as it stood at some moment, whole and by its parts: these are known by the objects that the page holds. */
interface Copy {
  whole: unknown
  parts: WeakMap<object, unknown>
}

/** What a write has sent. Before its reply, or without one, it may be stored. */
interface Sent extends Copy { isStored: boolean }

type Fields = Record<string, unknown>

/** What is no plain data, a component for one, counts as one value. */
const isPlain = (value: unknown): value is Fields => isRecord(value) && !('__v_skip' in value) && Object.getPrototypeOf(value) === Object.prototype
const areRecords = (value: unknown): value is Fields[] => Array.isArray(value) && value.every(isPlain)

function copyOf(shown: unknown): Copy {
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

/** Whether what is stored is what was sent: the services trim a text. */
function holds(stored: unknown, sent: unknown, isPart = false): boolean {
  if (isRecord(sent) && isRecord(stored)) {
    // Not all that is sent comes back, and what was left empty may have been filled in.
    const told = Object.entries(sent).filter(([name, value]) => !/^id$|Id$/.test(name) && value && stored[name] && !['{}', '[]'].includes(JSON.stringify(value)))
    return (isPart || told.length > 0) && told.every(([name, value]) => holds(stored[name], value, true))
  }
  if (Array.isArray(sent) && Array.isArray(stored))
    return sent.length === stored.length && sent.every(value => stored.some(other => holds(other, value, true)))
  return String(stored ?? '').trim() === String(sent ?? '').trim()
}

/**
 * A record comes again while the user may be typing: each field that stands as it came takes the new value, and each that he
 * has changed keeps his, also when he has put the former value back since it was sent; entries that came elsewhere join his
 * own. What he has stored and not changed since shows as the services word it.
 */
export function trackEdits({ addsOnly = false } = {}) {
  let came = copyOf(undefined)
  let sent: Sent | undefined

  /** What to show of the news, over what the page shows now. */
  function follow(shown: unknown, news: unknown) {
    const now = copyOf(news)

    function merge(own: unknown, before: unknown, next: unknown, saved: unknown): unknown {
      const isUntouched = isSame(own, before) && isSame(own, saved)
      if (isUntouched)
        return next
      if (areRecords(own) && areRecords(next)) {
        own.splice(0, Infinity, ...join(own, areRecords(before) ? before : [], next, areRecords(saved) ? saved : []))
        return own
      }
      if (isPlain(own) && isPlain(next))
        return fillIn(own, next, before, saved)
      const isThere = holds(next, own) || (sent?.isStored && (Number(next) === Number(own) || !isSame(next, before)))
      return sent && isSame(own, saved) && isThere ? next : own
    }

    /** The page goes on with the object that it holds: a field that he is in stays the same. */
    function fillIn(own: Fields, next: Fields, before: unknown, saved: unknown) {
      const [old, sentAs] = [before, saved].map(record => isPlain(record) ? record : {}) as [Fields, Fields]
      const nowCame = now.parts.get(toRaw(next)) as Fields
      now.parts.set(toRaw(own), nowCame)
      for (const name of new Set([...Object.keys(own), ...Object.keys(next)])) {
        const typed = own[name]
        const isBack = isSame(typed, old[name]) && !isSame(typed, sentAs[name])
        own[name] = merge(typed, old[name], next[name], sentAs[name])
        // A former value that he has put back is not what came, however often it comes.
        if (isBack && !isPlain(typed) && !areRecords(typed))
          nowCame[name] = sentAs[name]
        else if (own[name] === next[name])
          sentAs[name] = copyOf(next[name]).whole
      }
      return own
    }

    function join(entries: Fields[], before: Fields[], next: Fields[], saved: Fields[]) {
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
      // What he has taken off the page stays off it, where sending the form deletes it.
      if (!addsOnly)
        known.forEach(key => left.delete(key))
      // One that was never sent is not stored: what is like it is a colleague's.
      const added = entries.filter(entry => !stored.get(entry) && !idOf(cameAs(entry)) && sentAs(entry))
      added.forEach(entry => stored.set(entry, find(other => holds(other, sentAs(entry)))))
      // What was sent without a reply and then taken off stays off too, until it has come: from then on it is known.
      if (sent && !addsOnly) {
        const goneText = saved.filter(one => !idOf(one) && !entries.some(entry => sentAs(entry) === one))
        goneText.forEach(one => find(other => holds(other, one)) && saved.splice(saved.indexOf(one), 1))
      }

      const kept = entries.flatMap((entry) => {
        const [old, now] = [cameAs(entry), stored.get(entry)]
        if (now) {
          const before = old ?? sentAs(entry) ?? entry
          return [fillIn(entry, now, before, sentAs(entry) ?? before)]
        }
        if (old && (isSame(entry, old) || (sent?.isStored && isSame(entry, sentAs(entry)))))
          return []
        // Deleted elsewhere: with what he has typed into it, it is a new one.
        return [old && 'id' in entry ? Object.assign(entry, { id: '' }) : entry]
      })
      return [...kept, ...left.values()]
    }

    const saved = sent?.whole ?? came.whole
    const next = shown == null ? news : sent && isPlain(shown) && isPlain(news) ? fillIn(shown, news, came.whole, saved) : merge(shown, came.whole, news, saved)
    came = now
    if (sent?.isStored)
      sent = undefined
    return next
  }

  return {
    follow,
    /** The page has put in their place how the data are stored by now. */
    assign(shown: unknown) {
      came = copyOf(shown)
      sent = undefined
    },
    isTouched: (shown: unknown) => !isSame(shown, came.whole),
    /** The page sends what it shows; the function takes how that has ended. */
    send(shown: unknown) {
      const before = sent
      const own: Sent = sent = { ...copyOf(shown), isStored: false }
      return (outcome: 'stored' | 'refused' | 'lost' | 'unsent') => {
        if (['refused', 'unsent'].includes(outcome) && sent === own)
          sent = before
        own.isStored = outcome === 'stored'
      }
    },
  }
}
