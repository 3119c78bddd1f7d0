import type { Address } from '../../../use-contact-choice'
import type { Draft, ReleaseForm } from './release-form'
import { watch } from 'vue'
import { XccsAppPromiseClient } from '../../../clients'
import { useContactChoice } from '../../../use-contact-choice'
import { wholeAddress } from '../../../whole-address'

/** The address of a record; the area if it was entered as a contact, without an address. */
export const placeOf = (record: Address) => wholeAddress(record) || record.area

export type SellerPlace = ReturnType<typeof useSellerPlace>

/** The seller's address records, from which the form takes its address and contact. Call it in the page that sends the form: if a child component loaded the records, `useWrite` would not notice that they have changed. */
export function useSellerPlace(form: () => ReleaseForm | undefined, draft?: Draft) {
  const isInForm = (record: Address) => {
    const { address, linkName, phone } = form() ?? {}
    return placeOf(record) === address && record.linkName === linkName && record.phone === phone
  }
  const { addresses, contacts, usual } = useContactChoice(XccsAppPromiseClient, () => form()?.address ?? '', isInForm, takeRecord, draft?.records)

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

  return { addresses, contacts, takeContact, held: () => addresses.data?.filter(isInForm) ?? draft?.records }
}
