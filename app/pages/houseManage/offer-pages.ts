import type { RecordPage } from '@kit/data'

/**
 * Offers begin with page 0. One service goes on with 1; another takes 0 for 1, and goes on with 2.
 * Which it is shows when page 1 holds mostly the rows of page 0 (offers may have come or gone meanwhile).
 * The function that is answered counts from 1, as lists do.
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
