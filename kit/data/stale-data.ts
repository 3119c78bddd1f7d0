import type { ComponentInternalInstance } from 'vue'
import type { Page } from '../pages/stack'
import { getCurrentInstance, inject, onScopeDispose, ref, watch } from 'vue'
import { pageKey } from '../pages/page-hooks'
import { isRecord } from '../records'

/*
 * Nobody acts on stale data. A page cannot know what another page has written, whether a write without a reply was done, or what
 * a failed reload would have shown. So:
 *
 * - Each read of a page is tracked (`trackRead`). A write of another page, a lost reply or a long absence makes it stale, and its
 *   page reloads it when it is shown.
 * - A write takes a snapshot of the data that it depends on at the user's tap (`takeSnapshot`). Before it is sent it reloads what is
 *   stale. If something has changed that the user has not seen, it is not sent (`findConflict`).
 * - What the user has just done on the same page is no conflict: the page may still show the state before it.
 */

interface Read {
  /** The data that the user sees, if any. */
  shown: () => unknown
  /** The state of its last reload. */
  state: () => string
  reload: () => Promise<void>
  /** No write changes these data, and no write depends on them. */
  lasting?: boolean
  /** What a write of the same page sends does not depend on these data. */
  beside?: boolean
  /** For the data of a form: called when the form is sent. Returns a function that takes the outcome. */
  send?: () => (outcome: Outcome) => void
}

type Outcome = 'stored' | 'refused' | 'lost' | 'unsent'

interface TrackedRead extends Read {
  page: Page
  owner: ComponentInternalInstance | null
  /** False for a list that has not been shown yet: it loads when it is. */
  isRequested: boolean
  isStale: boolean
  /** The next reply may bring changes that the user has not made on this page. */
  mayBeForeign: boolean
  /** Something was written since the last request: its reply may hold the state before. */
  isInvalidated: boolean
  /** The records that the user has changed on this page, as JSON; "" for everything that is shown. */
  ownWrites: string[]
  /** How many of these the last reply includes. */
  ownWritesShown: number
  /** How often a reply has brought changes that the user had not seen. */
  foreignChanges: number
  /** How many writes that depend on these data are under way: until they end, the data are not reloaded. */
  writes: number
}

const reads = new Set<TrackedRead>()
const writesUnderWay = new Set<{ page?: Page }>()
/** Counts up with each change, for the pages that watch it. */
const changes = ref(0)

/** JSON without the time of the last change, which every write changes. */
const withoutStamp = (name: string, value: unknown) => name === 'modifyDate' ? undefined : value
const textOf = (read: TrackedRead) => JSON.stringify(read.shown(), withoutStamp) ?? ''
const isNothing = (text: string) => ['', 'null', '[]'].includes(text)
const isEmpty = (read: TrackedRead) => isNothing(textOf(read))

function invalidate(concerns: (read: TrackedRead) => boolean) {
  for (const read of reads) {
    if (!read.lasting && concerns(read))
      read.isStale = read.mayBeForeign = read.isInvalidated = true
  }
  changes.value++
}

/** Makes all pages but `by` reload. `useWrite` does so by itself; call it after any other write. */
export function invalidateReads(by?: object) {
  invalidate(read => read.page !== by)
}

export function showAtOnce(show: () => void) {
  show()
  return true
}

/**
 * Tracks a read of a page: call `const receive = startRequest()` before each request, then `receive(show)` with its reply. If that
 * returns false, something was written in the meantime: the reply is not shown, request it again. Call `noteShown()` when the page
 * itself shows what its write has changed.
 */
export function trackRead(read: Read) {
  const page = inject(pageKey, undefined)
  if (!page)
    return { startRequest: () => showAtOnce, noteShown() {} }
  const own: TrackedRead = {
    ...read,
    page,
    owner: getCurrentInstance(),
    isRequested: false,
    isStale: false,
    mayBeForeign: false,
    isInvalidated: false,
    ownWrites: [],
    ownWritesShown: 0,
    foreignChanges: 0,
    writes: 0,
  }
  reads.add(own)
  onScopeDispose(() => reads.delete(own))
  watch([page.shown, changes], () => {
    if (page.shown.value && own.isRequested && own.isStale && own.isInvalidated && !own.writes)
      read.reload()
  })

  const noteShown = () => void (own.ownWritesShown = own.ownWrites.length)

  function startRequest() {
    own.isRequested = true
    own.isStale ||= read.state() === 'failed'
    own.isInvalidated = false
    return (show: () => void) => {
      if (own.isInvalidated)
        return false
      const before = textOf(own)
      show()
      // The reply may already include a write of another page that is still under way.
      const isForeign = own.mayBeForeign || [...writesUnderWay].some(write => write.page !== page)
      if (!isNothing(before) && (isForeign || own.ownWritesShown === own.ownWrites.length) && textOf(own) !== before)
        own.foreignChanges++
      own.isStale = own.mayBeForeign = false
      noteShown()
      return true
    }
  }
  return { startRequest, noteShown }
}

/**
 * Remembers, at the user's tap, the data that a write depends on: the reads that show the records among its arguments, or else all
 * reads of its component and the components around it.
 */
export function takeSnapshot(component: ComponentInternalInstance | null, args: unknown[], page?: Page) {
  const ancestors = new Set<ComponentInternalInstance | null>()
  for (let one = component; one; one = one.parent)
    ancestors.add(one)
  const near = [...reads].filter(read => !read.lasting && ancestors.has(read.owner))
  const records = args.filter(isRecord).map(record => JSON.stringify(record, withoutStamp)).filter(record => near.some(read => textOf(read).includes(record)))
  const dependencies = near.filter(read => records.length ? records.some(record => textOf(read).includes(record)) : !read.beside)
  const before = new Map(dependencies.map(read => [read, { ...read }]))
  const button = (window.event?.target as Element | undefined)?.closest?.('button')

  /** Whether the user has changed these records on this page, since its write number `since`. */
  const hasWritten = ({ ownWrites }: TrackedRead, since: number) => ownWrites.slice(since).some(record => !record || !records.length || records.includes(record))

  function isUpToDate(read: TrackedRead) {
    const isChanged = read.isStale || hasWritten(read, read.ownWritesShown)
    // While a list reloads after a write, its other rows can be used.
    if (read.state() === 'loading')
      return !isChanged && records.length > 0 && read.ownWrites.length > read.ownWritesShown
    return isEmpty(read) || !(isChanged || read.state() === 'failed')
  }

  return {
    /** Reloads what is stale. Returns a message if that fails, or if the user has to look at changes first. */
    async findConflict() {
      const stale = dependencies.filter(read => !isUpToDate(read))
      await Promise.all(stale.map((read) => {
        if (read.state() !== 'loading')
          void read.reload()
        return loaded(read)
      }))
      if (stale.some(read => read.state() === 'failed' && !isEmpty(read)))
        return '未能加载最新内容，请稍后重试'
      const isUnchanged = dependencies.every(read => read.foreignChanges === before.get(read)!.foreignChanges)
      const isOwnChange = isUnchanged && dependencies.some(read => hasWritten(read, before.get(read)!.ownWritesShown))
      const isAsSeen = records.length ? isOwnChange || records.every(record => dependencies.some(read => textOf(read).includes(record))) : isUnchanged
      // The user's own change is no conflict, unless it has removed the tapped button: "上架" may have become "下架".
      return isAsSeen && !(isOwnChange && button?.isConnected === false) ? undefined : '内容有更新，请核对后再操作'
    },

    /** Call it when the write is sent. Returns a function that takes the outcome. */
    send() {
      // A write with arguments acts on a row, and one of a dialog has an owner of its own: neither sends the form around it.
      const forms = args.length ? [] : near.filter(read => read.owner === component).map(read => read.send?.())
      dependencies.forEach(read => read.writes++)
      const write = { page }
      writesUnderWay.add(write)
      return (outcome: Outcome) => {
        writesUnderWay.delete(write)
        forms.forEach(end => end?.(outcome))
        dependencies.forEach(read => read.writes--)
        changes.value++
        if (outcome === 'unsent')
          return
        const ofPage = [...reads].filter(read => read.page === page && !read.lasting)
        // After a lost reply only a form counts the write as the user's own: the service may have stored it and given it an id.
        const isOwnWrite = (read: TrackedRead) => outcome === 'stored' || (outcome === 'lost' && !!read.send)
        dependencies.filter(isOwnWrite).forEach(read => read.ownWrites.push(...records.length ? records : ['']))
        invalidate(read => !ofPage.includes(read) || (outcome === 'lost' && !isOwnWrite(read)))
        for (const read of ofPage) {
          read.isInvalidated = true
          read.isStale ||= outcome === 'lost'
        }
      }
    },
  }
}

/** Resolves when nothing is being loaded any more. A single reload can end early, when a later one replaces it. */
function loaded(read: Read) {
  return new Promise(resolve => watch(() => read.state() !== 'loading', resolve, { once: true }))
}

/** In ms. Shorter absences, for the camera or a phone call, leave the data as they are. */
const longAbsence = 10 * 60_000
let hiddenAt = Date.now()

/** After ten minutes in the background, or on another day, all data are stale. */
document.addEventListener('visibilitychange', () => {
  const now = Date.now()
  if (document.hidden)
    hiddenAt = now
  else if (now - hiddenAt > longAbsence || new Date(now).toDateString() !== new Date(hiddenAt).toDateString())
    invalidateReads()
})
