import type { Address, Contact } from './addresses'
import { useContactChoice } from '@packages/tavlo-xccs-app/use-contact-choice'
import { computed, watch } from 'vue'
import { contactOf, usualOf } from './addresses'
import { JyxcAppPromiseClient } from './clients'

/**
 * The choice of an address and of a contact at it, for `<ContactFields>`. It is made in the component that sends them: only
 * so does a write find out that they have been corrected. A form that may `preselect` starts with the user's usual address.
 */
export function useContacts(form: () => { contact: Contact } | undefined, preselect: () => boolean) {
  const chosen = computed({
    get: () => form()?.contact ?? contactOf(),
    set: contact => Object.assign(form()!, { contact }),
  })
  const isHeld = (record: Address) => record.addressId === chosen.value.addressId
  const { addresses, contacts } = useContactChoice(JyxcAppPromiseClient, () => chosen.value.address, isHeld, take)

  function take(record = preselect() ? usualOf(addresses.data) : undefined) {
    chosen.value = contactOf(record)
  }
  watch(() => preselect() && !chosen.value.address && usualOf(addresses.data), usual => usual && take(usual))

  return { chosen, addresses, contacts, take }
}
