import type { ComponentInternalInstance } from 'vue'
import type { Page } from './pages/stack'
import { getCurrentInstance, inject, onScopeDispose, ref, watch } from 'vue'
import { pageKey } from './pages/page-hooks'

/*
 * Nobody acts on an old screen. The user knows what he has seen, and what he has done on the page itself. What another page
 * has written, what a write without an answer has done and what a failed reload would have shown he cannot know: then the
 * page loads again, and a write that stands on it waits until that has come.
 */

interface Read {
  /** What the user sees of it, if anything. */
  shown: () => unknown
  /** Of its last reload. */
  state: () => string
  reload: () => Promise<void>
  /** No write changes it, and none depends on it. */
  lasting?: boolean
  /** Loads again also beside a form that is filled in. */
  beside?: boolean
}

interface Known extends Read {
  page: Page
  owner: ComponentInternalInstance | null
  /** Something has happened that its page cannot show. */
  isOld: boolean
  /** Something has been written since it was last asked for. */
  isOvertaken: boolean
}

const reads = new Set<Known>()
const changes = ref(0)

/** Something has been written, or may have been: then `by` is left out. A page shows by itself what it has written. */
export function noteWrite(by?: Page) {
  note(read => !read.lasting, by)
}

function note(concerns: (read: Known) => boolean, by?: Page) {
  for (const read of reads) {
    if (concerns(read)) {
      read.isOvertaken = true
      read.isOld ||= read.page !== by
    }
  }
  changes.value++
}

/** Keeps what a page shows of the services up to date: `const arrives = ask()` goes before each request; a reply for which `arrives()` is false is asked for again, not shown. */
export function keepUpToDate(read: Read) {
  const page = inject(pageKey, undefined)
  if (!page)
    return () => () => true
  const own: Known = { ...read, page, owner: getCurrentInstance(), isOld: false, isOvertaken: false }
  reads.add(own)
  onScopeDispose(() => reads.delete(own))
  watch([page.shown, changes], () => {
    if (page.shown.value && own.isOld && own.isOvertaken && (read.beside || !isFilledIn(page)))
      read.reload()
  })

  return () => {
    own.isOld ||= read.state() === 'failed'
    own.isOvertaken = false
    return () => {
      own.isOld &&= own.isOvertaken
      return !own.isOvertaken
    }
  }
}

/** A form, which is never loaded over. */
function isFilledIn({ scroller }: Page) {
  const fields = scroller.value?.closest('.page')?.querySelectorAll('.van-field') ?? []
  return Array.from(fields).some(field => !field.closest('.van-popup, .van-search, .form-readonly'))
}

/** What the user sees out of date in this component or around it. A list beside it, or in a part of its own, is no matter of it. */
export function oldReads(component: ComponentInternalInstance | null) {
  const around = new Set<ComponentInternalInstance>()
  for (let one = component; one; one = one.parent)
    around.add(one)
  return [...reads].filter((read) => {
    const shown = read.shown()
    const isEmpty = shown == null || (Array.isArray(shown) && !shown.length)
    return !isEmpty && !read.lasting && around.has(read.owner!) && (read.state() === 'failed' || (read.state() === 'loading' && read.isOld))
  })
}

/** Waits for them before a write. Answers why the user has to look again, unless all is as he saw it. */
export async function findNews(old: Read[], args: unknown[]) {
  const textOf = () => JSON.stringify(old.map(read => read.shown()))
  const before = textOf()
  await Promise.all(old.map((read) => {
    if (read.state() !== 'loading')
      void read.reload()
    return ended(read)
  }))
  if (old.some(read => read.state() === 'failed'))
    return '未能加载最新内容，请稍后重试'
  const now = textOf()
  // Who acts on one record cares for that one only: after a deletion the next row can be deleted at once.
  const records = args.map(arg => arg instanceof Object ? JSON.stringify(arg) : '').filter(text => text && before.includes(text))
  return (records.length ? records.every(text => now.includes(text)) : now === before) ? undefined : '内容有更新，请核对后再操作'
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
    note(() => true)
})
