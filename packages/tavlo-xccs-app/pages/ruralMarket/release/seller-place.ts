import type { Address } from '../../../use-contact-choice'
import type { Draft, ReleaseForm } from './release-form'
import { watch } from 'vue'
import { XccsAppPromiseClient } from '../../../clients'
import { useContactChoice } from '../../../use-contact-choice'
import { wholeAddress } from '../../../whole-address'

/** A mere contact has only an area. */
export const placeOf = (record: Address) => wholeAddress(record) || record.area

export type SellerPlace = ReturnType<typeof useSellerPlace>

/** The seller's address records, out of which a release takes its address and contact. The page that sends them reads them. */
export function useSellerPlace(form: () => ReleaseForm | undefined, draft?: Draft) {
  const isHeld = (record: Address) => {
    const { address, linkName, phone } = form() ?? {}
    return placeOf(record) === address && record.linkName === linkName && record.phone === phone
  }
  const { addresses, contacts, usual } = useContactChoice(XccsAppPromiseClient, () => form()?.address ?? '', isHeld, takeRecord, draft?.records)

  function takeContact({ linkName, phone } = { linkName: '', phone: '' }) {
    Object.assign(form()!, { linkName, phone })
  }

  function takeRecord(record?: Address) {
    if (!record || !form())
      return
    form()!.address = placeOf(record)
    takeContact(record)
  }
  watch(() => form()?.address === '' ? usual.value : undefined, takeRecord)

  return { addresses, contacts, takeContact, held: () => addresses.data?.filter(isHeld) ?? draft?.records }
}
