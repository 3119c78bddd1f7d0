import { pages } from '@kit/pages'

export const shopColor = '#FE3A66'

export const openProduct = (id: string) => pages.open('/packages/tavlo-jyxc-app/pages/productDetail/productDetail', { id })
export const openBasket = () => pages.open('/packages/tavlo-jyxc-app/pages/shoppingBasket/shoppingBasket')
export const openAddressForm = (id?: string) => pages.open('/packages/tavlo-jyxc-app/pages/userCenter/addressCenter/addAddress/addAddress', { id })

export const settlementRoute = '/packages/tavlo-jyxc-app/pages/orderSettlement/orderSettlement'
export const openSettlement = (lines: { orderId: string }[]) => pages.open(settlementRoute, { ids: lines.map(line => line.orderId).join(',') })

/** Where an order goes, as the address centre hands it to the settlement. */
export interface Receiver { receiveAddress: string, linkName: string, phone: string }

/** An address and who is there, as forms hold it. */
export interface Contact { address: string, addressId: string, linkName: string, phone: string }

/** Of a shop or of goods; without either, a blank one. */
export function contactOf({ address = '', addressId = '', linkName = '', phone = '' }: Partial<Contact> = {}): Contact {
  return { address, addressId, linkName, phone }
}
