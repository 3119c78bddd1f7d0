import type { XccsAddressDto } from '@proto/xccs'
import type { XccsPromiseClient } from '@proto/xccs/client'
import { useLoaded } from '@kit/data'
import { onShow } from '@kit/pages'
import { XccsAddressReq } from '@proto/xccs'
import { computed, watch } from 'vue'

export type Address = XccsAddressDto.AsObject

const compact = (text: string) => text.replace(/\s/g, '')
const textOf = (record?: Address) => record && [record.area, record.address, record.linkName, record.phone].join()
const isAt = ({ area, address }: Address, wanted: string) => [area + address, address].map(compact).includes(compact(wanted))

/**
 * The user's address records, read anew whenever the page is shown; the `usual` one of them, with which a form starts;
 * and the `contacts` at the address that the form holds. `take` gets the record that the form holds when it has been corrected
 * meanwhile, and nothing when it has been deleted. `known` are the records as they were when a kept form was filled in.
 */
export function useContactChoice(client: XccsPromiseClient, address: () => string, isHeld: (record: Address) => boolean, take: (record?: Address) => unknown, known?: Address[]) {
  const find = async (address = '') => (await client.findXccsAddressList(XccsAddressReq.from({ address }))).toObject().resultsList

  const addresses = useLoaded(() => find())
  const contacts = useLoaded(async () => {
    const wanted = address()
    const found = wanted ? await find(wanted) : []
    // A service that keeps the area apart finds nobody under both together.
    return found.length || !wanted ? found : (addresses.data ?? await find()).filter(record => isAt(record, wanted))
  }, { beside: true })
  onShow(addresses.reload)
  // A record that the user has added meanwhile may be a contact here.
  watch([address, () => JSON.stringify(addresses.data)], contacts.reload)

  watch(() => addresses.data, (records, before = known) => {
    const held = before?.find(isHeld)
    const now = records?.find(record => record.addressId === held?.addressId)
    if (records && held && textOf(held) !== textOf(now))
      take(now)
  })
  const usual = computed(() => addresses.data?.filter(record => record.defalutValue === '1').pop() ?? addresses.data?.[0])
  return { addresses, contacts, usual }
}
