import { usePagedList } from '@kit/data'
import { shallowRef } from 'vue'

/** A paged list of a service that counts its pages. `reply` is the latest one, for what it says besides its rows. */
export function useCountedPages<Reply, Row>(
  fetch: (page: number) => Promise<{ toObject: () => Reply }>,
  read: (reply: Reply) => [rows: Row[], pageCount: number],
) {
  const reply = shallowRef<Reply>()
  let latest = 0
  let pageSize = 0
  const list = usePagedList(async (page) => {
    const own = ++latest
    const record = (await fetch(page)).toObject()
    const [resultsList, pageCount] = read(record)
    if (own === latest) {
      reply.value = record
      pageSize = page === 1 ? resultsList.length : pageSize
    }
    // Without a count of pages the list goes on until an empty one comes.
    return { resultsList, recordCount: page < (pageCount || Infinity) ? undefined : (page - 1) * pageSize + resultsList.length }
  })
  return { list, reply }
}
