import type { Address } from '../xccs/records'
import { XccsGoodsArea, XccsStoreDto } from '@proto/xccs'
import { table } from '../table'
import { addresses } from '../xccs/records'
import { seedShelves, seedStores } from './seeds'

/** A shop's address, shelves and figures are not stored with it: see `shownStore`. */
export const stores = table('stores', XccsStoreDto, seedStores)
export const shelves = table('shelves', XccsGoodsArea, seedShelves)

/** Where a shop is and who answers for it; nothing once its owner has deleted that address. */
export function placeOf({ addressId }: { addressId: string }) {
  const { area, address, linkName, phone, longitude, latitude }: Partial<Address> = addresses.peek(addressId) ?? {}
  return { area, address, linkName, phone, longitude, latitude }
}
