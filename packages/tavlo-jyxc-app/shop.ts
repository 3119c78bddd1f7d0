import type { Address } from './addresses'
import { pages } from '@kit/pages'

export const shopColor = '#FE3A66'

export function openProduct(id: string) {
  return pages.open('/packages/tavlo-jyxc-app/pages/productDetail/productDetail', { id })
}
export const openBasket = () => pages.open('/packages/tavlo-jyxc-app/pages/shoppingBasket/shoppingBasket')
export function openAddressForm(id?: string) {
  return pages.open('/packages/tavlo-jyxc-app/pages/userCenter/addressCenter/addAddress/addAddress', { id })
}

export const settlementRoute = '/packages/tavlo-jyxc-app/pages/orderSettlement/orderSettlement'
export function openSettlement(lines: { orderId: string }[]) {
  return pages.open(settlementRoute, { ids: lines.map(line => line.orderId).join(',') })
}

/**
 * The address that the user has chosen on the page addressCenter. The page orderSettlement takes it from here when it
 * is shown. It cannot be passed directly: after a reload of the app, orderSettlement does not exist until the user
 * goes back to it.
 */
export const handed: { address?: Address } = {}
