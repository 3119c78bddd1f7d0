import type { Address } from './addresses'
import { pages } from '@kit/pages'

export const shopColor = '#FE3A66'

export const openProduct = (id: string) => pages.open('/packages/tavlo-jyxc-app/pages/productDetail/productDetail', { id })
export const openBasket = () => pages.open('/packages/tavlo-jyxc-app/pages/shoppingBasket/shoppingBasket')
export const openAddressForm = (id?: string) => pages.open('/packages/tavlo-jyxc-app/pages/userCenter/addressCenter/addAddress/addAddress', { id })

export const settlementRoute = '/packages/tavlo-jyxc-app/pages/orderSettlement/orderSettlement'
export const openSettlement = (lines: { orderId: string }[]) => pages.open(settlementRoute, { ids: lines.map(line => line.orderId).join(',') })

/** The pages whose goods have been posted. */
export const posted = new WeakSet<object>()

/** The address that the address centre hands to the settlement, also to one that is built anew after a reload. */
export const handed: { address?: Address } = {}
