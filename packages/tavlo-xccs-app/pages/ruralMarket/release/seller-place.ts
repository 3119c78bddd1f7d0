import type { Address } from '../../../use-contact-choice'
import type { Draft, ReleaseForm } from './release-form'
import { watch } from 'vue'
import { XccsAppPromiseClient } from '../../../clients'
import { useContactChoice } from '../../../use-contact-choice'
import { wholeAddress } from '../../../whole-address'

/** The full address in a record, or only its `area` if `address` is empty. */
export const placeOf = (record: Address) => wholeAddress(record) || record.area

export type SellerPlace = ReturnType<typeof useSellerPlace>

/**
 * Loads the seller's address records, and fills in the form's address and contact from them. Call this function in the
 * page that sends the form: before sending, `useWrite` checks whether the page's data have changed, but not those of
 * child components.
 */
export function useSellerPlace(form: () => ReleaseForm | undefined, draft?: Draft) {
  const isInForm = (record: Address) => {
    const { address, linkName, phone } = form() ?? {}
    return placeOf(record) === address && record.linkName === linkName && record.phone === phone
  }
  const { addresses, contacts, usual } = useContactChoice(
    XccsAppPromiseClient,
    () => form()?.address ?? '',
    isInForm,
    takeRecord,
    draft?.records,
  )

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
