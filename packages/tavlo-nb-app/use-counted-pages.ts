import { usePagedList } from '@kit/data'
import { shallowRef } from 'vue'

/** `usePagedList` for methods that return the number of pages instead of the number of rows. `reply` is the latest reply: it also has fields about the whole list, such as its year. */
export function useCountedPages<Reply, Row>(
  fetch: (page: number) => Promise<{ toObject: () => Reply }>,
  read: (reply: Reply) => [rows: Row[], pageCount: number],
) {
  const reply = shallowRef<Reply>()
  let latest = 0
  let pageSize = 0
  const list = usePagedList(async (page) => {
    const request = ++latest
    const record = (await fetch(page)).toObject()
    const [resultsList, pageCount] = read(record)
    if (request === latest) {
      reply.value = record
      pageSize = page === 1 ? resultsList.length : pageSize
    }
    // Without `pageCount` the list loads until a page is empty.
    return { resultsList, recordCount: page < (pageCount || Infinity) ? undefined : (page - 1) * pageSize + resultsList.length }
  })
  return { list, reply }
}
