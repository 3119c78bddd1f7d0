import type { XccsPromiseClient } from '@proto/xccs/client'
import type { Goods } from './goods'
import { goodsList, saleState } from '@codes/xccs'
import { again, isDone, replyOf, useLoaded, useWrite } from '@kit/data'
import { StringValue } from '@proto/types'
import { ProductInfoQueryReq, UpdateProductInfoReq, UpdateProductInfoRes, XccsProductInfoDto } from '@proto/xccs'
import { ref, watch } from 'vue'
import { goodsOf, itsMessage } from './goods'

const changes = {
  onShelf: { sellStatus: saleState.onSale },
  offShelf: { sellStatus: saleState.offShelf },
  soldOut: { sellStatus: saleState.soldOut },
  pin: { sellStatus: 'top' },
  remove: { isdelete: '1' },
  restore: { isdelete: '0' },
}

/** A seller's own goods under tabs, the index of a tab being its sale state, and the writes that move goods between them. */
export function useGoodsStates(client: XccsPromiseClient, modelType = '') {
  const tab = ref(0)
  const find = (sellStatus: string) => client.getProductInfoByKeyword(ProductInfoQueryReq.from({ type: goodsList.ownReleases, modelType, productinfo: { sellStatus } })).then(goodsOf)
  const goods = useLoaded(() => find(String(tab.value)))
  watch(tab, goods.reload)

  /** It takes the goods off their list, or turns their pin: there a lost reply is looked up. */
  function write({ productId, top }: Goods, name: keyof typeof changes) {
    const sellStatus = String(tab.value)
    return replyOf(client.updateProductSaleStatus(UpdateProductInfoReq.from({ productId, ...changes[name] })), async () =>
      (await find(sellStatus)).some(item => item.productId === productId && item.top === top) ? undefined : UpdateProductInfoRes.from({ code: '200' }))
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
    ({ productId }: Goods) => again(client.deleteCompletelyXccsProductInfo(StringValue.of(productId)), XccsProductInfoDto.from({ code: '200' })),
    { ok: isDone, done: itsMessage },
  )

  return { tab, goods, change, purge }
}
