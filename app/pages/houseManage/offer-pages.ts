import type { RecordPage } from '@kit/data'

/**
 * Some services count the pages of offers from 0. Others count from 1, and return the first page for 0 too.
 * So start with page 0. If most rows of page 1 are the same, the service counts from 1. A few may differ, as offers may have been added or removed since.
 * Returns a function that counts from 1, as `usePagedList` does.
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
