import type { Address } from '../xccs/records'
import { XccsGoodsArea, XccsStoreDto } from '@proto/xccs'
import { table } from '../table'
import { addresses } from '../xccs/records'
import { seedShelves, seedStores } from './seeds'

export const stores = table('stores', XccsStoreDto, seedStores)
export const shelves = table('shelves', XccsGoodsArea, seedShelves)

/** The address and contact person of a shop. Empty if the owner has deleted the address. */
export function placeOf({ addressId }: { addressId: string }) {
  const { area, address, linkName, phone, longitude, latitude }: Partial<Address> = addresses.peek(addressId) ?? {}
  return { area, address, linkName, phone, longitude, latitude }
}
