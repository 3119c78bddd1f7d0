import type { Page } from './pages/stack'
import { hasInjectionContext, inject, onScopeDispose, shallowRef, watch } from 'vue'
import { pageKey } from './pages/page-hooks'

/*
 * Nobody acts on an old screen. What the services have answered is old once something has been written, or once its reload
 * has failed. Then it loads again when it is shown, and a write on its page waits until it has come.
 */

interface Read {
  /** What the user sees of it, if anything. */
  shown: () => unknown
  /** Of its last reload. */
  state: () => string
  reload: () => Promise<void>
  /** Loads again also beside a form that is filled in. */
  beside?: boolean
}

interface Known extends Read {
  isOld: () => boolean
}

/** The writes so far, and the page of the last one: it shows by itself what it has done. */
const writes = shallowRef<{ count: number, by?: Page }>({ count: 0 })
const readsOf = new WeakMap<Page, Set<Known>>()

/** Something has been written, or may have been: then `by` is left out. */
export function noteWrite(by?: Page) {
  writes.value = { count: writes.value.count + 1, by }
}

/** Keeps what a page shows of the services up to date: `const answered = ask()` goes before each request, `answered()` after its reply. */
export function keepUpToDate(read: Read) {
  const page = hasInjectionContext() ? inject(pageKey, undefined) : undefined
  let asked = -1
  let known = -1
  /** The last write of another page. */
  let others = 0

  function isOld() {
    const shown = read.shown()
    const isEmpty = shown == null || (Array.isArray(shown) && !shown.length)
    return !isEmpty && (read.state() === 'failed' || (read.state() === 'loading' && known < writes.value.count))
  }

  if (page) {
    const reads = readsOf.get(page) ?? new Set()
    const own = { ...read, isOld }
    readsOf.set(page, reads.add(own))
    onScopeDispose(() => reads.delete(own))
    watch([page.shown, writes], () => {
      const { count, by } = writes.value
      if (by !== page)
        others = count
      if (page.shown.value && asked >= 0 && asked < others && (read.beside || !isFilledIn(page)))
        read.reload()
    })
  }

  return () => {
    const own = asked = writes.value.count
    return () => known = Math.max(known, own)
  }
}

/** A form, which is never loaded over. */
function isFilledIn({ scroller }: Page) {
  const fields = scroller.value?.closest('.page')?.querySelectorAll('.van-field') ?? []
  return Array.from(fields).some(field => !field.closest('.van-popup, .van-search, .form-readonly'))
}

/** What the page shows although it is known to be out of date. */
export const oldReads = (page?: Page) => [...(page && readsOf.get(page)) ?? []].filter(read => read.isOld())

/** Brings them up to date before a write. Answers why the user has to look again, unless all is as he saw it. */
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
