import type { Goods } from '@packages/tavlo-xccs-app/goods'
import type { OrderLine } from './orders'
import { tryFind, unlessEmpty } from '@kit/data'
import { hasCode, NOT_FOUND } from '@packages/tavlo-oauth-app/msg-status'
import { offSaleText } from '@packages/tavlo-xccs-app/goods'
import { ProductInfoQueryReq } from '@proto/xccs'
import { JyxcAppPromiseClient } from './clients'

/** Why a buyer cannot order `count` units of a product. Undefined if they can. An empty stock is unknown, not 0. */
export function obstacleToOrder(product: Goods, count: number) {
  const state = offSaleText(product)
  if (state)
    return `该商品${state}`
  return product.stock && Number(product.stock) < count ? '商品数量已经超出库存量' : undefined
}

async function isUnavailable({ productId, tradeNum }: OrderLine) {
  try {
    const reply = await JyxcAppPromiseClient.getProductDetailInfo(ProductInfoQueryReq.from({ productId }))
    const product = unlessEmpty(reply)
    return !product || !!obstacleToOrder(product, tradeNum)
  }
  catch (error) {
    return hasCode(error, NOT_FOUND)
  }
}

/**
 * The order lines whose products no longer exist, are not on sale or have too small a stock. A product that cannot be
 * loaded within 10 s counts as available.
 */
export async function findUnavailable(lines: OrderLine[]) {
  const outcomes = await Promise.all(lines.map(line => tryFind(() => isUnavailable(line))))
  return lines.filter((_, index) => outcomes[index])
}
