import type { XccsAddressDto } from '@proto/xccs'
import { defaultOf } from '@packages/tavlo-xccs-app/use-contact-choice'
import { wholeAddress } from '@packages/tavlo-xccs-app/whole-address'
import { XccsAddressReq } from '@proto/xccs'
import { JyxcAppPromiseClient } from './clients'

export type Address = XccsAddressDto.AsObject

/** An address and its contact person, as in the forms for products, shops and orders. */
export interface Contact { address: string, addressId: string, linkName: string, phone: string }

export async function findAddresses() {
  return (await JyxcAppPromiseClient.findXccsAddressList(new XccsAddressReq())).toObject().resultsList
}

/** The user's default address, or else the first. The list also has contacts without an address: they are skipped. */
export const usualOf = (records: Address[] = []) => defaultOf(records.filter(record => record.address))

/**
 * Splits an address that the user has typed as one text into the fields `area` and `address`. If the text no longer
 * begins with the old area, both fields get the whole text, because some services would keep the old area if an empty
 * one were sent. `wholeAddress` then shows the text only once.
 */
export function splitAddress(text: string, area: string) {
  const [start, wanted] = [text, area].map(part => part.replace(/\s/g, '')) as [string, string]
  return {
    area: start.startsWith(wanted) ? area : text,
    address: (text.startsWith(area) && text.slice(area.length)) || text,
  }
}

/** Returns the contact of an address record or a shop, or an empty contact if called without an argument. */
export function contactOf({
  area,
  address,
  addressId = '',
  linkName = '',
  phone = '',
}: Partial<Contact & { area: string }> = {}): Contact {
  return { address: wholeAddress({ area, address }), addressId, linkName, phone }
}
