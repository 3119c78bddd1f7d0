import type { ServiceGoodsSupplyDto } from '@proto/bmfw'
import { goodsState, ownPostings } from '@codes/bmfw'
import { askRefresh, resendIfLost, usePagedList, useWrite } from '@kit/data'
import { pages } from '@kit/pages'
import { bmfwPromiseClient } from '@packages/tavlo-core-app/clients'
import { ServiceGoodsSupply, ServiceGoodsSupplyReq } from '@proto/bmfw'
import { ok, pageSize, questionAbout, serviceError } from '../postings'

export type Goods = ServiceGoodsSupplyDto.AsObject

interface Query { goodsStatus: string, type?: string, goodsType?: number, curPage?: number }

function findGoods(query: Query) {
  return bmfwPromiseClient.findServiceGoodsSupplyPage(ServiceGoodsSupplyReq.from({ ...query, pageSize }))
}
export const useGoods = (query: () => Query) => usePagedList(curPage => findGoods({ ...query(), curPage }))
export const ownGoods = {
  find: (curPage: number) => findGoods({ type: ownPostings, goodsStatus: Object.values(goodsState).join(), curPage }),
  id: 'goodsSupplyId',
} as const

export function openGoods(goods: Goods) {
  return pages.open('/pages/servicePage/secondHand/detail', { id: goods.goodsSupplyId })
}

interface Move { from: string, to: string, text: string, question: string, isMain?: boolean }

const moves: Move[] = [
  { from: goodsState.onSale, to: goodsState.closed, text: '关闭', question: '确定要关闭此宝贝么？' },
  { from: goodsState.onSale, to: goodsState.sold, text: '已经卖出去了', question: '确定此宝贝已经卖出去了嘛？', isMain: true },
  { from: goodsState.closed, to: goodsState.onSale, text: '重新发布', question: '确定要重新发布此宝贝么？', isMain: true },
]

/** The changes of state that the seller can make now. */
export const movesOf = (goods: Goods) => moves.filter(({ from }) => from === goods.goodsStatus)

export function useMove(then: () => unknown) {
  return useWrite(({ goodsSupplyId }: Goods, { to }: Move) => {
    const change = ServiceGoodsSupply.from({ goodsSupplyId, goodsStatus: to })
    return resendIfLost(bmfwPromiseClient.updateServiceGoodsSupply(change))
  }, {
    ask: ({ discriptiom }, { question }) => questionAbout(discriptiom, question),
    ok,
    failed: serviceError,
    then() {
      // When the user goes back to the list of goods, it reloads and shows all types again. If they are already there,
      // `useWrite` does not call `then`, so the type that they have chosen there stays selected.
      askRefresh()
      return then()
    },
  })
}
