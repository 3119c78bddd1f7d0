import type { ComponentInternalInstance } from 'vue'
import type { Page } from '../pages/stack'
import { getCurrentInstance, inject, onScopeDispose, ref, watch } from 'vue'
import { pageKey } from '../pages/page-hooks'
import { isRecord } from '../records'

/*
 * Keeps the user from acting on stale data. The data of a page become stale when another page writes, when the reply to
 * a write is lost, when the service refuses an action on a record, and after a long absence.
 *
 * - `trackRead` tracks each read of a page. Stale data are reloaded as soon as the page is shown.
 * - At the tap that starts a write, `takeSnapshot` remembers the data that the write depends on. Before the write is
 *   sent, `findConflict` reloads those that are stale or could not be reloaded before. If this brings changes that the
 *   user has not seen, the write is not sent.
 * - Changes that the user has made on the same page do not stop a write, even while the page still
 *   shows the old values.
 */

interface Read {
  /** The data that the user sees, if any. */
  shown: () => unknown
  /**
   * Whether the data are 'loading' or the last request has 'failed'. A list that was never shown is 'idle': it needs no
   * reload, because it loads when it is first shown. Other values don't matter here.
   */
  state: () => string
  /** Why a retry cannot help, if the last request has failed for such a reason. */
  refusal?: () => string | undefined
  reload: () => Promise<void>
  /** No write changes these data or depends on them, so they are not reloaded after a write. */
  lasting?: boolean
  /** A write depends on these data only if one of its arguments is a record in them. */
  beside?: boolean
  /** Only for the data of a form: called when the form is sent. Returns a function to call with the outcome. */
  send?: () => (outcome: Outcome) => void
}

type Outcome = 'stored' | 'refused' | 'lost' | 'unsent'

interface TrackedRead extends Read {
  page: Page
  owner: ComponentInternalInstance | null
  isStale: boolean
  /** The next reply may contain changes that were made outside of this page, which the user has not seen. */
  mayBeForeign: boolean
  /** Something was written after the last request was sent, so its reply may already be stale. */
  isInvalidated: boolean
  /**
   * The records that the user has changed on this page, as JSON. "" stands for a write without a record, which may have
   * changed any record.
   */
  ownWrites: string[]
  /** How many of `ownWrites` the shown data already include. */
  ownWritesShown: number
  /** How often a reply has brought changes that the user had not seen. */
  foreignChanges: number
}

const reads = new Set<TrackedRead>()
const writesUnderWay = new Set<{ page?: Page }>()
/** Increases when data become stale and when a write ends. Each read watches it, to reload if necessary. */
const changes = ref(0)
/**
 * When a page last loaded data, in ms. Use it in place of `Date.now()` in texts such as "还剩2天": if a page loads the
 * same data again, Vue does not render it anew, and the text would stay as it was.
 */
export const loadedAt = ref(Date.now())

/**
 * Fields that change although the content of the record does not: the time of the last change, how many users have
 * viewed the record, recommended it or added it to their favourites, and whether a seller has seen an order.
 */
const traces = ['modifyDate', 'pageViewNum', 'favoritesNum', 'collectNum', 'recommendNum', 'isRead']
/** For `JSON.stringify`: leaves out the `traces`, so that a record only saved or viewed again counts as unchanged. */
const withoutTraces = (name: string, value: unknown) => traces.includes(name) ? undefined : value
const textOf = (read: TrackedRead) => JSON.stringify(read.shown(), withoutTraces) ?? ''
const isNothing = (text: string) => ['', 'null', '[]'].includes(text)
const isEmpty = (read: TrackedRead) => isNothing(textOf(read))

function invalidate(concerns: (read: TrackedRead) => boolean) {
  for (const read of reads) {
    if (!read.lasting && concerns(read))
      read.isStale = read.mayBeForeign = read.isInvalidated = true
  }
  changes.value++
}

/** Marks the data of all pages except `by` as stale. `useWrite` does this itself; call it after any other write. */
export function invalidateReads(by?: object) {
  invalidate(read => read.page !== by)
}

export function showAtOnce(show: () => void) {
  show()
  return true
}

/**
 * Tracks a read of a page. Call `const receive = startRequest()` before each request. When the reply has arrived, call
 * `receive(show)` with a function that shows it. If something was written in the meantime, `receive` returns false and
 * does not call `show`: send the request again.
 * Call `noteShown()` when the page itself shows what its write has changed, for example by removing a deleted row.
 */
export function trackRead(read: Read) {
  const page = inject(pageKey, undefined)
  if (!page)
    return { startRequest: () => showAtOnce, noteShown() {} }
  const own: TrackedRead = {
    ...read,
    page,
    owner: getCurrentInstance(),
    isStale: false,
    mayBeForeign: false,
    isInvalidated: false,
    ownWrites: [],
    ownWritesShown: 0,
    foreignChanges: 0,
  }
  reads.add(own)
  onScopeDispose(() => reads.delete(own))
  watch([page.shown, changes], () => {
    if (page.shown.value && read.state() !== 'idle' && own.isStale && own.isInvalidated)
      read.reload()
  })

  const noteShown = () => void (own.ownWritesShown = own.ownWrites.length)

  function startRequest() {
    own.isInvalidated = false
    return (show: () => void) => {
      if (own.isInvalidated)
        return false
      const before = textOf(own)
      show()
      loadedAt.value = Date.now()
      const hasWritten = own.ownWrites.length > own.ownWritesShown
      // While another page writes, the reply may already include the changes of that page.
      const mayBeForeign = !hasWritten || own.mayBeForeign || [...writesUnderWay].some(write => write.page !== page)
      if (mayBeForeign && !isNothing(before) && textOf(own) !== before)
        own.foreignChanges++
      own.isStale = own.mayBeForeign = false
      noteShown()
      return true
    }
  }
  return { startRequest, noteShown }
}

/**
 * Call it at the user's tap: it remembers the data that the write depends on. If an argument of the write is a record
 * on the page, these are the data that contain this record. Otherwise they are all data that the component and the
 * components around it have loaded, except those marked as `lasting` or `beside`. With `isShared` they count as stale,
 * because other users may have changed them.
 */
export function takeSnapshot(
  component: ComponentInternalInstance | null,
  args: unknown[],
  page?: Page,
  isShared = false,
) {
  const ancestors = new Set<ComponentInternalInstance | null>()
  for (let one = component; one; one = one.parent)
    ancestors.add(one)
  const near = [...reads].filter(read => !read.lasting && ancestors.has(read.owner))
  const records = args
    .filter(isRecord)
    .map(record => JSON.stringify(record, withoutTraces))
    .filter(record => near.some(read => textOf(read).includes(record)))
  const dependencies = near.filter(read =>
    records.length ? records.some(record => textOf(read).includes(record)) : !read.beside,
  )
  const before = new Map(dependencies.map(read => [read, { ...read, isEmpty: isEmpty(read) }]))
  const button = (window.event?.target as Element | undefined)?.closest?.('button')
  if (isShared)
    dependencies.forEach(read => read.isStale = read.mayBeForeign = true)

  /** Whether `ownWrites` from index `since` on may have changed one of the `records`. Without `records`, all count. */
  const hasWritten = ({ ownWrites }: TrackedRead, since: number) =>
    ownWrites.slice(since).some(record => !record || !records.length || records.includes(record))

  function isUpToDate(read: TrackedRead) {
    const isChanged = read.isStale || hasWritten(read, read.ownWritesShown)
    // Data that are loading are not up to date. But after a write to one row, the user can already act on the others.
    if (read.state() === 'loading')
      return !isChanged && read.ownWrites.length > read.ownWritesShown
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
      // If the service refuses to load a record again, its page drops the data: somebody may have deleted the record.
      const failed = dependencies.find(read => read.state() === 'failed' && !before.get(read)!.isEmpty)
      if (failed)
        return failed.refusal?.() ?? '未能加载最新内容，请稍后重试'
      const isUnchanged = dependencies.every(read => read.foreignChanges === before.get(read)!.foreignChanges)
      const isOwnChange = isUnchanged && dependencies.some(read => hasWritten(read, before.get(read)!.ownWritesShown))
      const isAsSeen = records.length
        ? isOwnChange || records.every(record => dependencies.some(read => textOf(read).includes(record)))
        : isUnchanged
      // The user's own change is no conflict, unless the tapped button has gone: "上架" (put on sale) may have become
      // "下架" (withdraw).
      const isButtonGone = button?.isConnected === false
      return !isAsSeen || (isOwnChange && isButtonGone) ? '内容有更新，请核对后再操作' : undefined
    },

    /** Call it when the write is sent. Returns a function to call with the outcome. */
    send() {
      // If the write sends the component's form, the form remembers the sent values, to tell them from what the user
      // types later. A write with arguments acts on a row and sends no form. A dialog is a component of its own: its
      // writes don't send the form behind the dialog.
      const forms = args.length ? [] : near.filter(read => read.owner === component).map(read => read.send?.())
      const write = { page }
      writesUnderWay.add(write)
      return (outcome: Outcome) => {
        writesUnderWay.delete(write)
        forms.forEach(end => end?.(outcome))
        changes.value++
        if (outcome === 'unsent')
          return
        const ofPage = [...reads].filter(read => read.page === page && !read.lasting)
        // After a lost reply, the next reload may bring changes. In a form they count as the user's own, because the
        // service may have stored the form and added ids. Anywhere else they count as unseen.
        const isOwnWrite = (read: TrackedRead) => outcome === 'stored' || (outcome === 'lost' && !!read.send)
        dependencies.filter(isOwnWrite).forEach(read => read.ownWrites.push(...records.length ? records : ['']))
        // If the service refuses an action on a record, someone else has probably changed the record. A refused form is
        // not reloaded: the user only has to correct it.
        const isPageStale = outcome === 'lost' || (outcome === 'refused' && !forms.some(Boolean))
        invalidate(read => !ofPage.includes(read) || (isPageStale && !isOwnWrite(read)))
        for (const read of ofPage) {
          read.isInvalidated = true
          read.isStale ||= isPageStale
        }
      }
    },
  }
}

/** Resolves when loading has succeeded or failed. `await reload()` ends too early if a later reload replaces it. */
function loaded(read: Read) {
  return new Promise(resolve => watch(() => read.state() !== 'loading', resolve, { once: true }))
}

/** In ms. After a shorter absence, for example for a phone call, the data do not count as stale. */
const longAbsence = 10 * 60_000
let hiddenAt = Date.now()
let dayTimer: ReturnType<typeof setTimeout>

/** On a new day, all data are stale: some apply only to one day, for example who has reported their health today. */
function waitForNextDay() {
  clearTimeout(dayTimer)
  // One minute after midnight, because the phone's clock may be a little fast.
  const nextDay = new Date().setHours(24, 1, 0, 0)
  dayTimer = setTimeout(() => {
    if (!document.hidden)
      invalidateReads()
    waitForNextDay()
  }, nextDay - Date.now())
}
waitForNextDay()

/** After ten minutes in the background, or on another day, all data are stale. */
document.addEventListener('visibilitychange', () => {
  const now = Date.now()
  if (document.hidden)
    hiddenAt = now
  else if (now - hiddenAt > longAbsence || new Date(now).toDateString() !== new Date(hiddenAt).toDateString())
    invalidateReads()
  // Timers stand still while the phone sleeps.
  waitForNextDay()
})

/** When the phone is online again, what could not be loaded is loaded again, on each page as soon as it is shown. */
window.addEventListener('online', () => {
  for (const read of reads) {
    if (read.state() === 'failed')
      read.isStale = read.isInvalidated = true
  }
  changes.value++
})
