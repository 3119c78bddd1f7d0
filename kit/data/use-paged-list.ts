import type { ReadOptions } from './use-loaded'
import { reactive } from 'vue'
import { logError } from '../log'
import { isSame } from '../records'
import { query } from './query'
import { refusalOf } from './replies'
import { showAtOnce, trackRead } from './stale-data'

export interface RecordPage<T> {
  resultsList: T[]
  /** The number of rows in all pages. If the last page comes without it, or with 0, the list ends at the first empty page. */
  recordCount?: number
}

export interface PagedList<T> {
  items: T[]
  /** The number of records on the server, or of the rows loaded so far if the service does not tell it. */
  total: number
  state: 'idle' | 'loading' | 'more' | 'end' | 'failed'
  /** The error message if a retry cannot help. */
  refusal?: string
  /** True until the first page has arrived, and from each `reload()` until its rows have arrived. Stays false while `more()` adds a page. */
  reloading: boolean
  /** Reloads all pages loaded so far, and shows the old rows meanwhile. If a search term has changed, starts again with an empty list. */
  reload: () => Promise<void>
  /** Loads the next page, or repeats the request that has failed. */
  more: () => Promise<void>
  /** Removes a row that has been deleted on the server. */
  remove: (item: T) => void
}

/**
 * New records on the server push old ones down into the next page. Returns how many rows at the start of `page` are already in the
 * list for this reason.
 */
function countRepeated<T>(shown: T[], page: T[], added: number) {
  for (let shift = Math.min(added, shown.length); shift > 0; shift--) {
    const twins = shown.slice(-shift).slice(0, page.length)
    if (isSame(twins, page.slice(0, shift)))
      return twins.length
  }
  return 0
}

/** A list that is loaded page by page. `<PagedList>` shows it and requests the pages, including the first one. */
export function usePagedList<T>(fetch: (page: number) => Promise<RecordPage<T> | { toObject: () => RecordPage<T> }>, options: Pick<ReadOptions, 'lasting' | 'beside'> = {}): PagedList<T> {
  const requests = query(fetch)
  const list = reactive({ items: [], total: 0, state: 'idle', refusal: undefined, reloading: true, reload, more, remove }) as PagedList<T>
  const { startRequest, noteShown } = trackRead({ shown: () => list.items, state: () => list.reloading ? list.state : '', reload, ...options })
  let pages = 0
  /** The number of rows in a page. */
  let size = 0
  /**
   * How the rows on the server have moved since the first page was loaded, because of new and deleted records:
   * - `count`: how many rows the list will have when all pages are loaded, not counting new records.
   * - `above`: how many places further down the rows are on the server than in the list. Negative if they are further up.
   * - `since`: the index in the list of the first row to which `above` applies.
   */
  let known = { count: 0, above: 0, since: 0 }

  /** Loads the pages from `first` to `last`. When all have arrived, they replace the rows after the first `kept` ones. */
  async function load(first: number, last: number, kept: number, receive = showAtOnce): Promise<void> {
    const { current, send } = requests.start()
    const rows: T[] = []
    let { count, above, since } = known
    let lost = 0
    let hasGoneBack = false
    list.state = 'loading'
    try {
      for (let page = first; ; page++) {
        const reply = await send(page)
        if (!current())
          return
        const { resultsList, recordCount: told } = 'toObject' in reply ? reply.toObject() : reply
        const shown = [...list.items.slice(0, kept), ...rows]
        const isFirst = page === 1 && !shown.length
        // Some services tell the number only with the first page. Then assume that no record was added or deleted since.
        const recordCount = told || (isFirst ? 0 : count + above)
        if (isFirst) {
          size = resultsList.length
          count = recordCount
          above = since = 0
        }
        else if (lost) {
          // `lost` records have been deleted. Find the first row of this page in the list. Its index is `place` if all deleted
          // records were above it, and 1 lower for each record that was deleted further down.
          const place = (page - 1) * size - above
          since = Math.max(0, place - lost)
          while (since < place && !isSame(shown[since], resultsList[0]))
            since++
          kept = Math.min(kept, since)
          rows.length = since - kept
          above = (page - 1) * size - since
          count = recordCount - above
          lost = 0
        }
        else if (count && recordCount < count + above && !hasGoneBack) {
          // Deletions have moved rows that are not in the list yet into pages that were already loaded: load those pages again. But
          // only once, because some services tell a lower number with each page although nothing was deleted.
          hasGoneBack = true
          lost = count + above - recordCount
          above -= lost
          page = Math.floor(Math.max(0, shown.length + above) / size)
          continue
        }
        const twins = countRepeated(shown, resultsList, count && recordCount - count - above)
        rows.push(...resultsList.slice(twins))
        above += twins
        const ended = !resultsList.length || above + kept + rows.length >= (told || Infinity)
        if (!ended && (page < last || twins === resultsList.length))
          continue
        const isShown = receive(() => {
          list.items.splice(kept, Infinity, ...rows)
          list.total = recordCount || list.items.length
          list.state = ended ? 'end' : 'more'
          pages = page
          known = { count, above, since }
          list.reloading = false
        })
        return isShown ? undefined : reload()
      }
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
      pages = 0
    }
    const receive = startRequest()
    list.reloading = true
    await load(1, Math.max(1, pages), 0, receive)
  }

  async function more() {
    if (list.state === 'loading' || list.state === 'end')
      return
    const passed = pages * size - known.above
    if (list.reloading || requests.changed() || passed < known.since)
      await reload()
    else
      await load(pages + 1, pages + 1, Math.min(passed, list.items.length))
  }

  function remove(item: T) {
    noteShown()
    const index = list.items.indexOf(item)
    // If the row is not found, the list was reloaded while the row was being deleted, and may still show it: reload again.
    if (index < 0)
      return void reload()
    if (index < known.since)
      known.since = Infinity
    list.items.splice(index, 1)
    list.total--
    known.count = Math.max(0, known.count - 1)
    // On the server, all later rows have moved up by one: make `more` request the last page again, so that no row is skipped.
    pages = Math.floor((known.above + list.items.length) / size)
    if (list.state === 'loading')
      reload()
  }

  return list
}
