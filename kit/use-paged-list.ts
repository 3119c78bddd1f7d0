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

/** A list that comes in pages. `<PagedList>` shows it and asks for its pages by itself, the first one too. */
export function usePagedList<T>(fetch: (page: number) => Promise<RecordPage<T> | { toObject: () => RecordPage<T> }>): PagedList<T> {
  const requests = query(fetch)
  const list = reactive({ items: [], total: 0, state: 'idle', reload, more, remove }) as PagedList<T>
  let pages = 0
  /** How many rows the services put in a page. */
  let size = 0
  let reloading = true

  /** Puts the given pages behind the first `kept` rows, all at once. */
  async function load(first: number, last: number, kept: number) {
    const { current, send } = requests.start()
    const rows: T[] = []
    list.state = 'loading'
    try {
      for (let page = first; ; page++) {
        const reply = await send(page)
        if (!current())
          return
        const { resultsList, recordCount } = 'toObject' in reply ? reply.toObject() : reply
        rows.push(...resultsList)
        if (page === 1)
          size = resultsList.length
        const ended = !resultsList.length || kept + rows.length >= (recordCount || Infinity)
        if (!ended && page < last)
          continue
        list.items.splice(kept, Infinity, ...rows)
        list.total = recordCount || list.items.length
        list.state = ended ? 'end' : 'more'
        pages = page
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
    if (reloading || requests.changed())
      await reload()
    else
      await load(pages + 1, pages + 1, Math.min(pages * size, list.items.length))
  }

  function remove(item: T) {
    const index = list.items.indexOf(item)
    if (index < 0)
      return
    list.items.splice(index, 1)
    list.total--
    // The services' later rows have moved up by one: the last page is asked for again, so that none is missed.
    pages = Math.floor(list.items.length / size)
    if (list.state === 'loading')
      reload()
  }

  return list
}
