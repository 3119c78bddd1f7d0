import { reactive } from 'vue'
import { logError } from './log'
import { query } from './query'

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
  /** Loads the shown pages again. Rows stay until the new ones are there, unless the query has changed. */
  reload: () => Promise<void>
  /** Loads the next page, or repeats the request that has failed. */
  more: () => Promise<void>
  /** Takes a row out which the services have already deleted. */
  remove: (item: T) => void
}

/** How many rows at the head of a page are shown already, when up to `added` new records have pushed the others down. */
function repeated<T>(shown: T[], page: T[], added: number) {
  for (let shift = Math.min(added, shown.length); shift > 0; shift--) {
    const twins = shown.slice(-shift).slice(0, page.length)
    if (JSON.stringify(twins) === JSON.stringify(page.slice(0, shift)))
      return twins.length
  }
  return 0
}

/** A list that comes in pages. `<PagedList>` shows it and asks for its pages by itself, the first one too. */
export function usePagedList<T>(fetch: (page: number) => Promise<RecordPage<T> | { toObject: () => RecordPage<T> }>): PagedList<T> {
  const requests = query(fetch)
  const list = reactive({ items: [], total: 0, state: 'idle', reload, more, remove }) as PagedList<T>
  let pages = 0
  /** How many rows the services put in a page. */
  let size = 0
  /** The count of records that came with the first page, and how many newer ones are known to lie above the shown rows. */
  let known = { count: 0, above: 0 }
  let reloading = true

  /** Puts the given pages behind the first `kept` rows, all at once. */
  async function load(first: number, last: number, kept: number) {
    const { current, send } = requests.start()
    const rows: T[] = []
    let { count, above } = known
    list.state = 'loading'
    try {
      for (let page = first; ; page++) {
        const reply = await send(page)
        if (!current())
          return
        const { resultsList, recordCount = 0 } = 'toObject' in reply ? reply.toObject() : reply
        if (page === 1) {
          size = resultsList.length
          count = recordCount
          above = 0
        }
        const twins = repeated([...list.items.slice(0, kept), ...rows], resultsList, count && recordCount - count - above)
        rows.push(...resultsList.slice(twins))
        above += twins
        const ended = !resultsList.length || above + kept + rows.length >= (recordCount || Infinity)
        if (!ended && (page < last || twins === resultsList.length))
          continue
        list.items.splice(kept, Infinity, ...rows)
        list.total = recordCount || list.items.length
        list.state = ended ? 'end' : 'more'
        pages = page
        known = { count, above }
        reloading = false
        return
      }
    }
    catch (error) {
      if (!current())
        return
      logError(error)
      list.state = 'failed'
    }
  }

  async function reload() {
    if (requests.changed()) {
      list.items = []
      list.total = 0
      pages = 0
    }
    reloading = true
    await load(1, Math.max(1, pages), 0)
  }

  async function more() {
    if (list.state === 'loading' || list.state === 'end')
      return
    const passed = pages * size - known.above
    if (reloading || requests.changed() || passed < 0)
      await reload()
    else
      await load(pages + 1, pages + 1, Math.min(passed, list.items.length))
  }

  function remove(item: T) {
    const index = list.items.indexOf(item)
    if (index < 0)
      return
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
