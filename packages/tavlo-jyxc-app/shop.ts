import type { XccsAddressDto } from '@proto/xccs'
import { pages } from '@kit/pages'

export const shopColor = '#FE3A66'

export const openProduct = (id: string) => pages.open('/packages/tavlo-jyxc-app/pages/productDetail/productDetail', { id })
export const openBasket = () => pages.open('/packages/tavlo-jyxc-app/pages/shoppingBasket/shoppingBasket')
export const openAddressForm = (id?: string) => pages.open('/packages/tavlo-jyxc-app/pages/userCenter/addressCenter/addAddress/addAddress', { id })

export const settlementRoute = '/packages/tavlo-jyxc-app/pages/orderSettlement/orderSettlement'
export const openSettlement = (lines: { orderId: string }[]) => pages.open(settlementRoute, { ids: lines.map(line => line.orderId).join(',') })

/** The address that the address centre hands to the settlement, also to one that is built anew after a reload. */
export const handed: { address?: XccsAddressDto.AsObject } = {}

/** An address and who is there, as forms hold it. */
export interface Contact { address: string, addressId: string, linkName: string, phone: string }

/** Of a shop or of goods; without either, a blank one. */
export function contactOf({ address = '', addressId = '', linkName = '', phone = '' }: Partial<Contact> = {}): Contact {
  return { address, addressId, linkName, phone }
}
