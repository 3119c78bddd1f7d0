import type { XccsPromiseClient } from '@proto/xccs/client'
import type { Goods } from './goods'
import { goodsList, saleState } from '@codes/xccs'
import { findIfLost, isDone, resendIfLost, useLoaded, useWrite } from '@kit/data'
import { StringValue } from '@proto/types'
import { ProductInfoQueryReq, UpdateProductInfoReq, UpdateProductInfoRes, XccsProductInfoDto } from '@proto/xccs'
import { ref, watch } from 'vue'
import { goodsOf, isOfShop, itsMessage } from './goods'

const { onSale, soldOut, offShelf, deleted } = saleState
/**
 * For each change of a product: the fields to send, and the sale states that the product may have afterwards. If the
 * reply is lost, the product is looked for in the lists of these states.
 */
const changes: Record<
  'onShelf' | 'offShelf' | 'soldOut' | 'pin' | 'remove' | 'restore',
  { sent: Partial<UpdateProductInfoReq.AsObject>, lists?: string[] }
> = {
  onShelf: { sent: { sellStatus: onSale }, lists: [onSale] },
  offShelf: { sent: { sellStatus: offShelf }, lists: [offShelf] },
  soldOut: { sent: { sellStatus: soldOut }, lists: [soldOut] },
  pin: { sent: { sellStatus: 'top' } },
  remove: { sent: { isdelete: '1' }, lists: [deleted] },
  restore: { sent: { isdelete: '0' }, lists: [onSale, soldOut, offShelf] },
}

/**
 * The seller's own products, with one tab for each sale state: the index of the tab is the `sellStatus`. Without a
 * `modelType`, those of the market.
 */
export function useGoodsStates(client: XccsPromiseClient, modelType = '') {
  const tab = ref(0)
  async function find(sellStatus: string) {
    const request = ProductInfoQueryReq.from({ type: goodsList.ownReleases, modelType, productinfo: { sellStatus } })
    const found = goodsOf(await client.getProductInfoByKeyword(request))
    // Without a `modelType`, some services also return the goods of the seller's shops. Only `storeId` marks them:
    // `storeName` may contain anything.
    return modelType ? found : found.filter(item => !isOfShop(item))
  }
  const goods = useLoaded(() => find(String(tab.value)))
  watch(tab, goods.reload)

  /**
   * Sends a change of a product. If the reply is lost, checks whether the product is in its new list or, for "pin",
   * whether `top` has changed.
   */
  function write({ productId, top }: Goods, name: keyof typeof changes) {
    const { sent, lists } = changes[name]
    const state = String(tab.value)
    return findIfLost(client.updateProductSaleStatus(UpdateProductInfoReq.from({ productId, ...sent })), async () => {
      const found = (await Promise.all((lists ?? [state]).map(find))).flat().find(item => item.productId === productId)
      return found && (lists || found.top !== top) ? UpdateProductInfoRes.from({ code: '200' }) : undefined
    })
  }

  /** Creates the `useWrite` for one of the changes. */
  function change(name: keyof typeof changes, done: string, failed: string) {
    return useWrite((item: Goods) => write(item, name), {
      ok: isDone,
      done,
      then: goods.reload,
      failed() {
        // The change has failed, perhaps because the list was stale: reload the list.
        goods.reload()
        return failed
      },
    })
  }

  /** Deletes a product permanently. The product stays on the screen until the page reloads the list. */
  const purge = useWrite(
    ({ productId }: Goods) =>
      resendIfLost(
        client.deleteCompletelyXccsProductInfo(StringValue.of(productId)),
        XccsProductInfoDto.from({ code: '200' }),
      ),
    { ok: isDone, done: itsMessage },
  )

  return { tab, goods, change, purge }
}
