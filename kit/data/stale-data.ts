import type { ComponentInternalInstance } from 'vue'
import type { Page } from '../pages/stack'
import { getCurrentInstance, inject, onScopeDispose, ref, watch } from 'vue'
import { pageKey } from '../pages/page-hooks'
import { isRecord } from '../records'

/*
 * Nobody acts on an old screen. What another page has written, what a write without an answer has done and what a failed
 * reload would have shown the user cannot know: then the page loads again. A write waits for what it stands on, and does not
 * go out when that has become another than he saw at his tap.
 */

interface Read {
  /** What the user sees of it, if anything. */
  shown: () => unknown
  /** Of its last reload. */
  state: () => string
  reload: () => Promise<void>
  /** No write changes it, and none depends on it. */
  lasting?: boolean
  /** What a write of its page sends does not depend on it. */
  beside?: boolean
  /** Of what a form edits: it is being sent. The function takes how that has ended. */
  send?: () => (outcome: Outcome) => void
}

type Outcome = 'stored' | 'refused' | 'lost' | 'unsent'

interface Known extends Read {
  page: Page
  owner: ComponentInternalInstance | null
  /** A list that nobody has seen yet asks for itself when it is shown. */
  isAsked: boolean
  /** Something has happened that its page cannot show. */
  isOld: boolean
  /** So it may come with what is not his own doing. */
  isForeign: boolean
  /** Something has been written since it was last asked for. */
  isOvertaken: boolean
  /** The records on which the user has acted here, "" for all that it shows; and how many of these acts it shows by now. */
  acts: string[]
  actsShown: number
  /** How often it has come with something that he had not seen, nor done here. */
  news: number
  /** How many writes are sending it: until they end it stays as it stood. */
  writes: number
}

const reads = new Set<Known>()
/** Each write that is under way, with its page. */
const writes = new Set<{ page?: Page }>()
const changes = ref(0)

/** When a record was last stored is no news to who stores it. */
const withoutStamp = (name: string, value: unknown) => name === 'modifyDate' ? undefined : value
const textOf = (read: Known) => JSON.stringify(read.shown(), withoutStamp) ?? ''
const isNothing = (text: string) => ['', 'null', '[]'].includes(text)
const isEmpty = (read: Known) => isNothing(textOf(read))

function note(concerns: (read: Known) => boolean) {
  for (const read of reads) {
    if (!read.lasting && concerns(read))
      read.isOld = read.isForeign = read.isOvertaken = true
  }
  changes.value++
}

/** For what a page writes without `useWrite`, a count that follows each tap for one: the others load again. */
export function invalidateReads(by?: object) {
  note(read => read.page !== by)
}

export function showAtOnce(show: () => void) {
  show()
  return true
}

/**
 * Keeps what a page shows of the services up to date: `const arrive = ask()` goes before each request. When `arrive(show)`
 * answers false, the reply was overtaken by a write and is asked for again, not shown. `noteShown()` tells that the page has
 * put in its place what its own write has changed.
 */
export function trackRead(read: Read) {
  const page = inject(pageKey, undefined)
  if (!page)
    return { ask: () => showAtOnce, noteShown() {} }
  const own: Known = { ...read, page, owner: getCurrentInstance(), isAsked: false, isOld: false, isForeign: false, isOvertaken: false, acts: [], actsShown: 0, news: 0, writes: 0 }
  reads.add(own)
  onScopeDispose(() => reads.delete(own))
  watch([page.shown, changes], () => {
    if (page.shown.value && own.isAsked && own.isOld && own.isOvertaken && !own.writes)
      read.reload()
  })

  const noteShown = () => void (own.actsShown = own.acts.length)

  function ask() {
    own.isAsked = true
    own.isOld ||= read.state() === 'failed'
    own.isOvertaken = false
    return (show: () => void) => {
      if (own.isOvertaken)
        return false
      const before = textOf(own)
      show()
      // It may already show what another page is doing.
      const isForeign = own.isForeign || [...writes].some(write => write.page !== page)
      if (!isNothing(before) && (isForeign || own.actsShown === own.acts.length) && textOf(own) !== before)
        own.news++
      own.isOld = own.isForeign = false
      noteShown()
      return true
    }
  }
  return { ask, noteShown }
}

/** What the user sees, at his tap, of that on which a write stands: the records that it is given, else what its component and those around it show. */
export function takeSnapshot(component: ComponentInternalInstance | null, args: unknown[], page?: Page) {
  const around = new Set<ComponentInternalInstance | null>()
  for (let one = component; one; one = one.parent)
    around.add(one)
  const near = [...reads].filter(read => !read.lasting && around.has(read.owner))
  const records = args.filter(isRecord).map(record => JSON.stringify(record, withoutStamp)).filter(record => near.some(read => textOf(read).includes(record)))
  const holders = near.filter(read => records.length ? records.some(record => textOf(read).includes(record)) : !read.beside)
  const seen = new Map(holders.map(read => [read, { ...read }]))
  const button = (window.event?.target as Element | undefined)?.closest?.('button')

  const hasActed = ({ acts }: Known, since: number) => acts.slice(since).some(record => !record || !records.length || records.includes(record))

  function isReady(read: Known) {
    const isTouched = read.isOld || hasActed(read, read.actsShown)
    // Other rows are free as soon as the reply to the last write is there.
    if (read.state() === 'loading')
      return !isTouched && records.length > 0 && read.acts.length > read.actsShown
    return isEmpty(read) || !(isTouched || read.state() === 'failed')
  }

  return {
    /** Loads what is old. Answers why he has to look again, unless all is as he saw it. */
    async findNews() {
      const old = holders.filter(read => !isReady(read))
      await Promise.all(old.map((read) => {
        if (read.state() !== 'loading')
          void read.reload()
        return ended(read)
      }))
      if (old.some(read => read.state() === 'failed' && !isEmpty(read)))
        return '未能加载最新内容，请稍后重试'
      const isKnown = holders.every(read => read.news === seen.get(read)!.news)
      // What he has changed here himself is no obstacle, unless it has taken the button along.
      const isOwn = isKnown && holders.some(read => hasActed(read, seen.get(read)!.actsShown))
      const isAsSeen = records.length ? isOwn || records.every(record => holders.some(read => textOf(read).includes(record))) : isKnown
      return isAsSeen && !(isOwn && button?.isConnected === false) ? undefined : '内容有更新，请核对后再操作'
    },

    /** Before the write is sent; the function takes how it has ended. Its page shows that when it has loaded again. */
    send() {
      // A write on a row sends no form, nor does that of a dialog send the form around it.
      const sent = args.length ? [] : near.filter(read => read.owner === component).map(read => read.send?.())
      holders.forEach(read => read.writes++)
      const write = { page }
      writes.add(write)
      return (outcome: Outcome) => {
        writes.delete(write)
        sent.forEach(end => end?.(outcome))
        holders.forEach(read => read.writes--)
        changes.value++
        if (outcome === 'unsent')
          return
        const own = [...reads].filter(read => read.page === page && !read.lasting)
        // Whose reply was lost has to look: but to what he sends again himself the services may by now have given its id.
        const hasActed = (read: Known) => outcome === 'stored' || (outcome === 'lost' && !!read.send)
        holders.filter(hasActed).forEach(read => read.acts.push(...records.length ? records : ['']))
        note(read => !own.includes(read) || (outcome === 'lost' && !hasActed(read)))
        for (const read of own) {
          read.isOvertaken = true
          read.isOld ||= outcome === 'lost'
        }
      }
    },
  }
}

/** A reload itself ends early when a later one takes its place. */
function ended(read: Read) {
  return new Promise(resolve => watch(() => read.state() !== 'loading', resolve, { once: true }))
}

/** In ms. The camera, the album and most calls bring the user back before. */
const longAbsence = 10 * 60_000
let left = Date.now()

/** After some minutes in the background, or on another day, all that is shown is old. */
document.addEventListener('visibilitychange', () => {
  const now = Date.now()
  if (document.hidden)
    left = now
  else if (now - left > longAbsence || new Date(now).toDateString() !== new Date(left).toDateString())
    invalidateReads()
})
