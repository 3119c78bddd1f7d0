import { toRaw } from 'vue'
import { idOf, isRecord, isSame, keysOf } from '../records'

/*
 * A form can be reloaded while the user edits it, for example after a lost reply. Its data are merged like
 * branches in git:
 *
 * - `base` is the record as the service last returned it, `mine` is what the form shows now, `theirs` is what
 *   has just arrived.
 * - A field that the user has not changed since `base` takes the new value. A changed field keeps the user's value.
 * - `sent` is what the form has last sent. A field that is stored as it was sent counts as unchanged again, so it then
 *   shows the value as the service formats it ("3" may come back as "3.00").
 * - The entries of a list are matched by their ids. Entries that the user has added have no id yet: they are matched by
 *   the content that was sent.
 */

/**
 * `whole` is a copy of a record. `parts` maps each object in the record to its copy, so that the copy of a list entry
 * is found even if the entry has moved.
 */
interface Copy {
  whole: unknown
  parts: WeakMap<object, unknown>
}

/** `isStored` is true once the service has confirmed that the record is stored. After a lost reply it stays false. */
interface Sent extends Copy { isStored: boolean }

type Fields = Record<string, unknown>

/** Whether the value is merged field by field. Other objects, such as components, are compared as a whole. */
function isPlain(value: unknown): value is Fields {
  return isRecord(value) && !('__v_skip' in value) && Object.getPrototypeOf(value) === Object.prototype
}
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

/**
 * Whether the service may have made `stored` of `sent`. The service trims texts, adds ids, fills in empty
 * fields and leaves out some fields. So only the fields that are filled in both records are compared, and there
 * must be at least one.
 */
function mayComeFrom(stored: unknown, sent: unknown, isPart = false): boolean {
  if (isRecord(sent) && isRecord(stored)) {
    const inBoth = Object.entries(sent).filter(([name, value]) =>
      !/^id$|Id$/.test(name) && value && stored[name] && !['{}', '[]'].includes(JSON.stringify(value)),
    )
    return (isPart || inBoth.length > 0) && inBoth.every(([name, value]) => mayComeFrom(stored[name], value, true))
  }
  if (Array.isArray(sent) && Array.isArray(stored))
    return sent.length === stored.length && sent.every(value => stored.some(other => mayComeFrom(other, value, true)))
  return String(stored ?? '').trim() === String(sent ?? '').trim()
}

/**
 * Tracks what the user changes in a form. Set `addsOnly` if sending the form deletes nothing on the server: an entry
 * that the user has removed then comes back with the next reload.
 */
export function trackEdits({ addsOnly = false } = {}) {
  let base = copyOf(undefined)
  let sent: Sent | undefined

  /** Merges a reloaded record into what the form shows, and returns what to show now. */
  function merge(shown: unknown, arrived: unknown) {
    const next = copyOf(arrived)

    function mergeValue(mine: unknown, base: unknown, theirs: unknown, sentValue: unknown): unknown {
      if (isSame(mine, base) && isSame(mine, sentValue))
        return theirs
      if (areRecords(mine) && areRecords(theirs)) {
        const sentEntries = areRecords(sentValue) ? sentValue : []
        mine.splice(0, Infinity, ...mergeEntries(mine, areRecords(base) ? base : [], theirs, sentEntries))
        return mine
      }
      if (isPlain(mine) && isPlain(theirs))
        return mergeFields(mine, theirs, base, sentValue)
      const isStored = mayComeFrom(theirs, mine)
        || (sent?.isStored && (Number(theirs) === Number(mine) || !isSame(theirs, base)))
      return sent && isSame(mine, sentValue) && isStored ? theirs : mine
    }

    /** Changes `mine` in place. For a new object, the form could create new inputs: the user would lose the focus. */
    function mergeFields(mine: Fields, theirs: Fields, base: unknown, sentAs: unknown) {
      const [baseFields, sentFields] = [base, sentAs].map(record => isPlain(record) ? record : {}) as [Fields, Fields]
      const nextFields = next.parts.get(toRaw(theirs)) as Fields
      next.parts.set(toRaw(mine), nextFields)
      for (const name of new Set([...Object.keys(mine), ...Object.keys(theirs)])) {
        const value = mine[name]
        const isRestored = isSame(value, baseFields[name]) && !isSame(value, sentFields[name])
        mine[name] = mergeValue(value, baseFields[name], theirs[name], sentFields[name])
        // If the user has sent "5" and then restored the old value "3", make "5" the next `base`: the next merge then
        // sees "3" as an edit and keeps it.
        if (isRestored && !isPlain(value) && !areRecords(value))
          nextFields[name] = sentFields[name]
        else if (mine[name] === theirs[name])
          sentFields[name] = copyOf(theirs[name]).whole
      }
      return mine
    }

    function mergeEntries(mine: Fields[], before: Fields[], theirs: Fields[], sentEntries: Fields[]) {
      const keys = (list: Fields[]) => keysOf(list, entry => idOf(entry) || JSON.stringify(entry))
      const unmatched = new Map(keys(theirs).map((key, at) => [key, theirs[at]!]))
      const keyOfBase = new Map(keys(before).map((key, at) => [before[at], key]))
      function take(key?: string) {
        const entry = unmatched.get(key!)
        unmatched.delete(key!)
        return entry
      }
      const takeStoredAs = (sentEntry: unknown) =>
        take([...unmatched].find(([, entry]) => mayComeFrom(entry, sentEntry))?.[0])
      const baseOf = (entry: Fields) => base.parts.get(toRaw(entry)) as Fields | undefined
      const sentAs = (entry: Fields) => sent?.parts.get(toRaw(entry)) as Fields | undefined

      const matches = new Map(mine.map(entry => [entry, take(keyOfBase.get(baseOf(entry)!))]))
      // Don't bring back the entries of `base` that the user has removed, if sending the form will delete them.
      if (!addsOnly)
        keyOfBase.forEach(key => unmatched.delete(key))
      // Find the stored record of each entry that the user has added and sent. An entry that was never sent has none:
      // if an equal record has arrived, a colleague has added it.
      for (const entry of mine) {
        if (!matches.get(entry) && !idOf(baseOf(entry)) && sentAs(entry))
          matches.set(entry, takeStoredAs(sentAs(entry)))
      }
      // If the user has added an entry, sent it and then removed it, don't show its stored record. Do this only once:
      // if an equal record arrives later, a colleague has added it.
      if (sent && !addsOnly) {
        const removed = sentEntries.filter(one => !idOf(one) && !mine.some(entry => sentAs(entry) === one))
        removed.forEach(one => takeStoredAs(one) && sentEntries.splice(sentEntries.indexOf(one), 1))
      }

      const kept = mine.flatMap((entry) => {
        const [old, match] = [baseOf(entry), matches.get(entry)]
        if (match) {
          const base = old ?? sentAs(entry) ?? entry
          return [mergeFields(entry, match, base, sentAs(entry) ?? base)]
        }
        const isEdited = !old || !(isSame(entry, old) || (sent?.isStored && isSame(entry, sentAs(entry))))
        if (!isEdited)
          return []
        // If the entry was deleted on another phone while the user edited it, keep it as a new entry, without its id.
        return [old && 'id' in entry ? Object.assign(entry, { id: '' }) : entry]
      })
      return [...kept, ...unmatched.values()]
    }

    const lastSent = sent?.whole ?? base.whole
    const merged = shown == null
      ? arrived
      : sent && isPlain(shown) && isPlain(arrived)
        ? mergeFields(shown, arrived, base.whole, lastSent)
        : mergeValue(shown, base.whole, arrived, lastSent)
    base = next
    if (sent?.isStored)
      sent = undefined
    return merged
  }

  return {
    merge,
    /** Makes `shown` the new `base`, so no field counts as edited. Call it when the form shows the stored record. */
    reset(shown: unknown) {
      base = copyOf(shown)
      sent = undefined
    },
    isTouched: (shown: unknown) => !isSame(shown, base.whole),
    /** Whether the service may have stored the form without a reply. */
    isUnanswered: () => !!sent && !sent.isStored,
    /** Call it when the form is sent. Returns a function to call with the outcome. */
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
