import type { XccsAddressDto } from '@proto/xccs'
import { wholeAddress } from '@packages/tavlo-xccs-app/whole-address'
import { XccsAddressReq } from '@proto/xccs'
import { JyxcAppPromiseClient } from './clients'

export type Address = XccsAddressDto.AsObject

/** An address and who is there, as forms hold it. */
export interface Contact { address: string, addressId: string, linkName: string, phone: string }

export const findAddresses = async () => (await JyxcAppPromiseClient.findXccsAddressList(new XccsAddressReq())).toObject().resultsList

/** The address with which a form starts. Contacts without one are in the same list. */
export function usualOf(records: Address[] = []) {
  const places = records.filter(record => record.address)
  return places.find(record => record.defalutValue === '1') ?? places[0]
}

/** Where an address and its area are kept apart: the area stays while the address lies in it. Else both hold all of it, for a service may keep an area that comes empty. */
export function parted(text: string, area: string) {
  const [start, wanted] = [text, area].map(part => part.replace(/\s/g, '')) as [string, string]
  return { area: start.startsWith(wanted) ? area : text, address: (text.startsWith(area) && text.slice(area.length)) || text }
}

/** Of an address record or a shop; without either, a blank one. */
export function contactOf({ area, address, addressId = '', linkName = '', phone = '' }: Partial<Contact & { area: string }> = {}): Contact {
  return { address: wholeAddress({ area, address }), addressId, linkName, phone }
}
