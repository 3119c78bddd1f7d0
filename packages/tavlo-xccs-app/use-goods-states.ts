import type { XccsPromiseClient } from '@proto/xccs/client'
import type { Goods } from './goods'
import { goodsList, saleState } from '@codes/xccs'
import { isDone } from '@kit/replies'
import { useLoaded } from '@kit/use-loaded'
import { useWrite } from '@kit/use-write'
import { StringValue } from '@proto/types'
import { ProductInfoQueryReq, UpdateProductInfoReq } from '@proto/xccs'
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
  const goods = useLoaded(() => client.getProductInfoByKeyword(
    ProductInfoQueryReq.from({ type: goodsList.ownReleases, modelType, productinfo: { sellStatus: String(tab.value) } }),
  ).then(goodsOf))
  watch(tab, goods.reload)

  /** Makes the write of one change. */
  function change(name: keyof typeof changes, done: string, failed: string) {
    return useWrite(({ productId }: Goods) => client.updateProductSaleStatus(UpdateProductInfoReq.from({ productId, ...changes[name] })), {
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
  const purge = useWrite(({ productId }: Goods) => client.deleteCompletelyXccsProductInfo(StringValue.of(productId)), { ok: isDone, done: itsMessage })

  return { tab, goods, change, purge }
}
