import type { ReadOptions } from './use-loaded'
import { reactive } from 'vue'
import { logError } from '../log'
import { isSame } from '../records'
import { query } from './query'
import { refusalOf } from './replies'
import { showAtOnce, trackRead } from './stale-data'

export interface RecordPage<T> {
  resultsList: T[]
  /** Of all pages. Without it, or with 0 beside rows, the list goes on until an empty page comes. */
  recordCount?: number
}

export interface PagedList<T> {
  items: T[]
  /** How many records there are, loaded or not. */
  total: number
  state: 'idle' | 'loading' | 'more' | 'end' | 'failed'
  /** Why the services will not answer this user: asking again cannot help. */
  refusal?: string
  /** The shown rows themselves are asked for, not those behind them. */
  reloading: boolean
  /** Loads the shown pages again. Rows stay until the new ones are there, unless the query has changed. */
  reload: () => Promise<void>
  /** Loads the next page, or repeats the request that has failed. */
  more: () => Promise<void>
  /** Takes a row out which the services have already deleted. */
  remove: (item: T) => void
}

/** How many rows at the head of a page are shown already, when up to `added` new records have pushed the others down. */
function retryIfLost<T>(shown: T[], page: T[], added: number) {
  for (let shift = Math.min(added, shown.length); shift > 0; shift--) {
    const twins = shown.slice(-shift).slice(0, page.length)
    if (isSame(twins, page.slice(0, shift)))
      return twins.length
  }
  return 0
}

/** A list that comes in pages. `<PagedList>` shows it and asks for its pages by itself, the first one too. */
export function usePagedList<T>(fetch: (page: number) => Promise<RecordPage<T> | { toObject: () => RecordPage<T> }>, options: Pick<ReadOptions, 'lasting' | 'beside'> = {}): PagedList<T> {
  const requests = query(fetch)
  const list = reactive({ items: [], total: 0, state: 'idle', refusal: undefined, reloading: true, reload, more, remove }) as PagedList<T>
  const { ask, noteShown } = trackRead({ shown: () => list.items, state: () => list.reloading ? list.state : '', reload, ...options })
  let pages = 0
  /** How many rows the services put in a page. */
  let size = 0
  /**
   * The count of records that came with the first page, and by how many places the shown rows have moved down since:
   * records that are new push them, deleted ones pull them up. That holds for the rows from `since` on.
   */
  let known = { count: 0, above: 0, since: 0 }

  /** Puts the given pages behind the first `kept` rows, all at once. */
  async function load(first: number, last: number, kept: number, arrive = showAtOnce): Promise<void> {
    const { current, send } = requests.start()
    const rows: T[] = []
    let { count, above, since } = known
    let lost = 0
    list.state = 'loading'
    try {
      for (let page = first; ; page++) {
        const reply = await send(page)
        if (!current())
          return
        const { resultsList, recordCount = 0 } = 'toObject' in reply ? reply.toObject() : reply
        const shown = [...list.items.slice(0, kept), ...rows]
        if (page === 1 && !shown.length) {
          size = resultsList.length
          count = recordCount
          above = since = 0
        }
        else if (lost) {
          // The first row of this page is shown already, at one of the places to which the others' deletions may have moved it.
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
        else if (count && recordCount < count + above) {
          // Rows that were still to come have moved up into pages that have been passed.
          lost = count + above - recordCount
          above -= lost
          page = Math.floor(Math.max(0, shown.length + above) / size)
          continue
        }
        const twins = retryIfLost(shown, resultsList, count && recordCount - count - above)
        rows.push(...resultsList.slice(twins))
        above += twins
        const ended = !resultsList.length || above + kept + rows.length >= (recordCount || Infinity)
        if (!ended && (page < last || twins === resultsList.length))
          continue
        const isShown = arrive(() => {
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
    const arrive = ask()
    list.reloading = true
    await load(1, Math.max(1, pages), 0, arrive)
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
    // The rows have been loaded again since, perhaps before the services had deleted it.
    if (index < 0)
      return void reload()
    if (index < known.since)
      known.since = Infinity
    list.items.splice(index, 1)
    list.total--
    known.count = Math.max(0, known.count - 1)
    // The services' later rows have moved up by one: the last page is asked for again, so that none is missed.
    pages = Math.floor((known.above + list.items.length) / size)
    if (list.state === 'loading')
      reload()
  }

  return list
}
