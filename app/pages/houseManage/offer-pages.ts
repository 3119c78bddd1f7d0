import type { RecordPage } from '@kit/data'

/**
 * Returns a function that loads one page of the house offers. Its argument is the number of the page, counted from 1 as in `usePagedList`.
 * The service may count the pages from 0. Or it may count from 1, and return the first page for 0 too. So the function requests page 0 first.
 * If page 1 then has mostly the same rows, the service counts from 1, and the function loads page 2 instead. A few rows may differ, as offers may have been added or removed since.
 */
export function countedFromZero<Row extends { homeSupplyId: string }>(fetch: (curPage: number) => Promise<RecordPage<Row>>) {
  let firstIds: string[] = []
  let first = 0

  return async (page: number) => {
    const reply = await fetch(first + page - 1)
    const ids = reply.resultsList.map(row => row.homeSupplyId)
    if (page === 1) {
      firstIds = ids
    }
    else if (page === 2 && !first && ids.filter(id => firstIds.includes(id)).length > firstIds.length / 2) {
      first = 1
      return fetch(2)
    }
    return reply
  }
}
