import type { XccsAddressDto } from '@proto/xccs'
import type { XccsPromiseClient } from '@proto/xccs/client'
import { useLoaded } from '@kit/data'
import { onShow } from '@kit/pages'
import { XccsAddressReq } from '@proto/xccs'
import { computed, watch } from 'vue'
import { timeOf } from './find-sent'

export type Address = XccsAddressDto.AsObject

/** The user's default address, or else the first one. Some services return several defaults: the newest counts. */
export function defaultOf(records: Address[] = []) {
  const defaults = records.filter(record => record.defalutValue === '1')
  return defaults.sort((a, b) => timeOf(a.createDate) - timeOf(b.createDate)).pop() ?? records[0]
}

const compact = (text: string) => text.replace(/\s/g, '')
const textOf = (record?: Address) => record && [record.area, record.address, record.linkName, record.phone].join()
/** Whether the record has this address, written with or without its area. */
export function isAt({ area, address }: Address, wanted: string) {
  return [area + address, address].map(compact).includes(compact(wanted))
}

/**
 * Loads the user's address records for a form with an address and a contact, and reloads them whenever the page is
 * shown. `usual` is the default record, `contacts` are the records at the form's `address`.
 *
 * If a reload shows that the record in the form (`isInForm`) has changed, `take` is called with the new version and the
 * former one. If the record was deleted, the new version is undefined. `known` are the records from the time when a
 * stored draft was filled in: changes since then are noticed too.
 */
export function useContactChoice(
  client: XccsPromiseClient,
  address: () => string,
  isInForm: (record: Address) => boolean,
  take: (record?: Address, former?: Address) => unknown,
  known?: Address[],
) {
  const find = async (address = '') =>
    (await client.findXccsAddressList(XccsAddressReq.from({ address }))).toObject().resultsList

  const addresses = useLoaded(() => find(), { basis: records => textOf(records.find(isInForm)) })
  const contacts = useLoaded(async () => {
    const wanted = address()
    const found = wanted ? await find(wanted) : []
    // `wanted` may be the area and the address joined into one text. Services that store the two separately find
    // nothing for it: in that case, search the loaded records.
    return found.length || !wanted ? found : (addresses.data ?? await find()).filter(record => isAt(record, wanted))
  }, { beside: true })
  onShow(addresses.reload)
  // Also reload when the address records change: the user may have added a contact at this address.
  watch([address, () => JSON.stringify(addresses.data)], contacts.reload)

  watch(() => addresses.data, (records, before = known) => {
    const former = before?.find(isInForm)
    const current = records?.find(record => record.addressId === former?.addressId)
    if (records && former && textOf(former) !== textOf(current))
      take(current, former)
  })
  const usual = computed(() => defaultOf(addresses.data))
  return { addresses, contacts, usual }
}
