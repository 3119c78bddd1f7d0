import type { Address } from './addresses'
import { pages } from '@kit/pages'

export const shopColor = '#FE3A66'

export const openProduct = (id: string) => pages.open('/packages/tavlo-jyxc-app/pages/productDetail/productDetail', { id })
export const openBasket = () => pages.open('/packages/tavlo-jyxc-app/pages/shoppingBasket/shoppingBasket')
export const openAddressForm = (id?: string) => pages.open('/packages/tavlo-jyxc-app/pages/userCenter/addressCenter/addAddress/addAddress', { id })

export const settlementRoute = '/packages/tavlo-jyxc-app/pages/orderSettlement/orderSettlement'
export const openSettlement = (lines: { orderId: string }[]) => pages.open(settlementRoute, { ids: lines.map(line => line.orderId).join(',') })

/** The instances of the page jyxcRelease whose form has been sent. */
export const posted = new WeakSet<object>()

/** The address that the user has chosen on the page addressCenter, for the page orderSettlement. That page may be created again on the way back, so it cannot store the address itself. */
export const handed: { address?: Address } = {}
