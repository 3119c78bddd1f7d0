import type { XccsPromiseClient } from '@proto/xccs/client'
import type { Goods } from './goods'
import { goodsList, saleState } from '@codes/xccs'
import { findIfLost, isDone, resendIfLost, useLoaded, useWrite } from '@kit/data'
import { StringValue } from '@proto/types'
import { ProductInfoQueryReq, UpdateProductInfoReq, UpdateProductInfoRes, XccsProductInfoDto } from '@proto/xccs'
import { ref, watch } from 'vue'
import { goodsOf, itsMessage } from './goods'

const { onSale, soldOut, offShelf, deleted } = saleState
/** What each change sends, and in which lists its goods stand then. */
const changes: Record<'onShelf' | 'offShelf' | 'soldOut' | 'pin' | 'remove' | 'restore', { sent: Partial<UpdateProductInfoReq.AsObject>, lists?: string[] }> = {
  onShelf: { sent: { sellStatus: onSale }, lists: [onSale] },
  offShelf: { sent: { sellStatus: offShelf }, lists: [offShelf] },
  soldOut: { sent: { sellStatus: soldOut }, lists: [soldOut] },
  pin: { sent: { sellStatus: 'top' } },
  remove: { sent: { isdelete: '1' }, lists: [deleted] },
  restore: { sent: { isdelete: '0' }, lists: [onSale, soldOut, offShelf] },
}

/** A seller's own goods under tabs, the index of a tab being its sale state, and the writes that move goods between them. */
export function useGoodsStates(client: XccsPromiseClient, modelType = '') {
  const tab = ref(0)
  const find = (sellStatus: string) => client.getProductInfoByKeyword(ProductInfoQueryReq.from({ type: goodsList.ownReleases, modelType, productinfo: { sellStatus } })).then(goodsOf)
  const goods = useLoaded(() => find(String(tab.value)))
  watch(tab, goods.reload)

  /** After a lost reply the goods stand where he wanted them, or their pin has turned. */
  function write({ productId, top }: Goods, name: keyof typeof changes) {
    const { sent, lists } = changes[name]
    const state = String(tab.value)
    return findIfLost(client.updateProductSaleStatus(UpdateProductInfoReq.from({ productId, ...sent })), async () => {
      const found = (await Promise.all((lists ?? [state]).map(find))).flat().find(item => item.productId === productId)
      return found && (lists || found.top !== top) ? UpdateProductInfoRes.from({ code: '200' }) : undefined
    })
  }

  /** Makes the write of one change. */
  function change(name: keyof typeof changes, done: string, failed: string) {
    return useWrite((item: Goods) => write(item, name), {
      ok: isDone,
      done,
      then: goods.reload,
      failed() {
        // What is refused was probably out of date.
        goods.reload()
        return failed
      },
    })
  }

  /** Removes deleted goods for good; the list stays as it is. */
  const purge = useWrite(
    ({ productId }: Goods) => resendIfLost(client.deleteCompletelyXccsProductInfo(StringValue.of(productId)), XccsProductInfoDto.from({ code: '200' })),
    { ok: isDone, done: itsMessage },
  )

  return { tab, goods, change, purge }
}
