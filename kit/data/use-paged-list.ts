import type { ReadOptions } from './use-loaded'
import { reactive, toRaw } from 'vue'
import { logError } from '../log'
import { isSame } from '../records'
import { query } from './query'
import { refusalOf } from './replies'
import { showAtOnce, trackRead } from './stale-data'

export interface RecordPage<T> {
  resultsList: T[]
  /** The number of rows in all pages. If the last page lacks it, or says 0, the list ends at the first empty page. */
  recordCount?: number
}

export interface PagedList<T> {
  items: T[]
  /** The number of records on the server, or of the rows loaded so far if the service does not tell it. */
  total: number
  /** Whether `total` is the number of all records: the service has told it, or all rows are loaded. */
  isCounted: boolean
  state: 'idle' | 'loading' | 'more' | 'end' | 'failed'
  /** The error message if a retry cannot help. */
  refusal?: string
  /**
   * True until the first page has arrived, and from each `reload()` until its rows have arrived. Stays false while
   * `more()` adds a page.
   */
  reloading: boolean
  /**
   * Reloads all pages loaded so far, and shows the old rows meanwhile. If a search term has changed, starts again
   * with an empty list.
   */
  reload: () => Promise<void>
  /** Loads the next page, or repeats the request that has failed. */
  more: () => Promise<void>
  /** Removes a row that has been deleted on the server. */
  remove: (item: T) => void
}

/**
 * Whether a page has the same rows as the one before it. A few of them may have changed meanwhile: each view of an
 * article increases its `hits`. But if new rows on top have only moved old ones into the page, its last row is new.
 */
function repeats(page: unknown[], before: unknown[]) {
  const rows = new Set(before.map(row => JSON.stringify(row)))
  const known = page.map(row => rows.has(JSON.stringify(row)))
  return known.at(-1) && known.filter(Boolean).length > before.length / 2
}

/** A list that is loaded page by page. `<PagedList>` shows it and requests the pages, including the first one. */
export function usePagedList<T>(
  fetch: (page: number) => Promise<RecordPage<T> | { toObject: () => RecordPage<T> }>,
  options: Pick<ReadOptions, 'lasting' | 'beside'> = {},
): PagedList<T> {
  const requests = query(fetch)
  const list = reactive({
    items: [],
    total: 0,
    isCounted: false,
    state: 'idle',
    refusal: undefined,
    reloading: true,
    reload,
    more,
    remove,
  }) as PagedList<T>
  // `toRaw`, because comparing thousands of rows through Vue's proxies would take ten times as long.
  const { startRequest, noteShown } = trackRead({
    shown: () => toRaw(list.items),
    state: () => list.reloading ? list.state : '',
    reload,
    ...options,
  })
  /** The number of rows in a full page. */
  let size = 1
  /** The page that was loaded last. */
  let last = { page: 0, rows: [] as T[] }
  /**
   * What is known of the records on the server:
   * - `count`: how many there are, or 0 if the service does not tell it.
   * - `passed`: how many come before those that are loaded next.
   * - `haveMoved`: records were added or deleted since the first page was loaded, so a page may contain rows that are
   *   already in the list.
   */
  let known = { count: 0, passed: 0, haveMoved: false }

  /** Adds pages to `rows` until there are at least `wanted` rows, and then shows them. */
  async function load(rows: T[], wanted: number, receive = showAtOnce): Promise<void> {
    const { current, send } = requests.start()
    let { count, passed, haveMoved } = known
    let replies: Awaited<ReturnType<typeof fetch>>[] = []
    let hasGoneBack = false
    let ended = false
    list.state = 'loading'
    try {
      while (!ended && rows.length < wanted) {
        const page = Math.max(0, Math.floor(passed / size))
        if (!replies.length) {
          // The first page is loaded alone, because some pages of the app need its reply before they request others.
          const ahead = page ? Math.min(6, Math.ceil((wanted - rows.length) / size)) : 1
          replies = await Promise.all(Array.from({ length: ahead }, (_, index) => send(page + index + 1)))
          if (!current())
            return
        }
        const reply = replies.shift()!
        const { resultsList: found, recordCount = 0 } = 'toObject' in reply ? reply.toObject() : reply
        const growth = count && recordCount && recordCount - count
        haveMoved ||= growth !== 0
        if (growth < 0 && !hasGoneBack) {
          // Deletions have moved rows that are not in the list yet into pages that were already loaded: load
          // those pages again. But only once, because some services tell a lower number with each page although
          // nothing was deleted.
          hasGoneBack = true
          passed += growth
          replies = []
          continue
        }
        count = recordCount || count
        // Some services return no `recordCount`, and all rows for each page.
        const resultsList = !count && page > last.page && repeats(found, last.rows) ? [] : found
        last = { page, rows: found }
        const listed = new Set(haveMoved ? rows.map(row => JSON.stringify(row)) : [])
        rows.push(...resultsList.filter(row => !listed.has(JSON.stringify(row))))
        size = Math.max(size, resultsList.length)
        passed = (page + 1) * size
        ended = !resultsList.length || page * size + resultsList.length >= (recordCount || Infinity)
      }
      const isShown = receive(() => {
        // Rows that are the same keep their object, so that they are not rendered again.
        const shown = toRaw(list.items)
        rows.forEach((row, index) => isSame(row, shown[index]) || (list.items[index] = row))
        list.items.length = rows.length
        list.total = count || rows.length
        list.isCounted = count > 0 || ended
        list.state = ended ? 'end' : 'more'
        list.reloading = false
        known = { count, passed, haveMoved }
      })
      return isShown ? undefined : reload()
    }
    catch (error) {
      if (!current())
        return
      logError(error)
      list.state = 'failed'
      list.refusal = refusalOf(error)
    }
  }

  async function reload() {
    if (requests.changed()) {
      list.items = []
      list.total = 0
      list.isCounted = false
    }
    const receive = startRequest()
    list.reloading = true
    known = { count: 0, passed: 0, haveMoved: false }
    await load([], Math.max(1, list.items.length), receive)
  }

  async function more() {
    if (list.state === 'loading' || list.state === 'end')
      return
    if (list.reloading || requests.changed())
      await reload()
    else
      await load([...toRaw(list.items)], list.items.length + 1)
  }

  function remove(item: T) {
    noteShown()
    const index = list.items.indexOf(item)
    // If the row is not found, the list was reloaded during the deletion, and may still show it: reload again.
    if (index < 0)
      return void reload()
    list.items.splice(index, 1)
    list.total--
    // On the server, all later rows have moved up by one.
    known = { count: Math.max(0, known.count - 1), passed: known.passed - 1, haveMoved: true }
    if (list.state === 'loading')
      reload()
  }

  return list
}
