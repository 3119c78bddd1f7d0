import type { TagText } from '@kit/look'
import type { Goods } from '@packages/tavlo-xccs-app/goods'
import { saleState, saleStateText } from '@codes/xccs'

/** The state of a product that is not on sale, such as "已下架". Undefined if it is on sale or its state is unknown. */
export function offSaleTag({ sellStatus }: Goods): TagText | undefined {
  const text = sellStatus === saleState.onSale ? undefined : saleStateText[sellStatus]
  return text ? { text, tone: 'muted' } : undefined
}

/** Why a buyer cannot order `count` units of a product. Undefined if they can. An empty stock is unknown, not 0. */
export function obstacleToOrder(product: Goods, count: number) {
  const state = offSaleTag(product)
  if (state)
    return `该商品${state.text}`
  return product.stock && Number(product.stock) < count ? '商品数量已经超出库存量' : undefined
}
