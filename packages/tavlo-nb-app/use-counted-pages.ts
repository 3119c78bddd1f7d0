import { usePagedList } from '@kit/data'
import { shallowRef } from 'vue'

/**
 * `usePagedList` for methods that return the number of pages instead of the number of rows. `reply` is the reply
 * with the first page: it also has fields about the whole list, such as its year, which some services leave empty
 * with the other pages.
 */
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
    const [resultsList, told] = read(record)
    if (page === 1 && request === latest) {
      reply.value = record
      pageSize = resultsList.length
    }
    // Without a number of pages the list loads until a page is empty.
    const pageCount = told || read(reply.value ?? record)[1] || Infinity
    return { resultsList, recordCount: page < pageCount ? undefined : (page - 1) * pageSize + resultsList.length }
  })
  return { list, reply }
}
