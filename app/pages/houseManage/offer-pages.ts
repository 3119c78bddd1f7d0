import type { RecordPage } from '@kit/data'
import { usePagedList } from '@kit/data'
import { flsPromiseClient } from '@packages/tavlo-core-app/clients'
import { FlsSupplyInfoReq } from '@proto/fls'
import { pageSize } from './housing'

export function useOffers(query: Partial<FlsSupplyInfoReq.AsObject>) {
  return usePagedList(countedFromZero(async (curPage) => {
    const request = FlsSupplyInfoReq.from({ ...query, curPage, pageSize })
    return (await flsPromiseClient.findFlsSupplyInfoPage(request)).toObject()
  }))
}

/**
 * Returns `load(page)`, which loads one page of the house offers. `page` is counted from 1, as in `usePagedList`.
 * The service may count its pages from 0 or from 1. If it counts from 1, it returns the first page for the number 0
 * too. So `load(1)` requests number 0, and `load(2)` requests number 1. If most rows of the two replies are the same,
 * the service counts from 1, and `load(2)` requests number 2 instead.
 * Not all rows need to be the same, as offers may have been added or removed in the meantime.
 */
export function countedFromZero<Row extends { homeSupplyId: string }>(
  fetch: (curPage: number) => Promise<RecordPage<Row>>,
) {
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
