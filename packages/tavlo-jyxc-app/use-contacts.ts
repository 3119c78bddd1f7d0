import type { Address, Contact } from './addresses'
import { isAt, useContactChoice } from '@packages/tavlo-xccs-app/use-contact-choice'
import { computed, watch } from 'vue'
import { contactOf, usualOf } from './addresses'
import { JyxcAppPromiseClient } from './clients'

/**
 * The chosen address and contact person of a form, for `<ContactFields>`. If `preselect` returns true, the form starts
 * with the user's default address. Call this function in the component that sends the form, not in a child component:
 * otherwise `useWrite` would send the form without checking whether the addresses have changed since they were loaded.
 */
export function useContacts(form: () => { contact: Contact } | undefined, preselect: () => boolean) {
  const chosen = computed({
    get: () => form()?.contact ?? contactOf(),
    set: contact => Object.assign(form()!, { contact }),
  })
  const isInForm = (record: Address) => record.addressId === chosen.value.addressId
  const { addresses, contacts } = useContactChoice(JyxcAppPromiseClient, () => chosen.value.address, isInForm, take)

  function take(record = preselect() ? usualOf(addresses.data) : undefined, former?: Address) {
    const contact = contactOf(record)
    // Goods may have another address than their contact. So if only the contact's name or phone number has changed,
    // keep the address.
    const { address } = former && contactOf(former).address === contact.address ? chosen.value : contact
    chosen.value = { ...contact, address }
  }

  /**
   * The phone number of the chosen contact. A stored product has a copy of the number, which the seller may have
   * corrected since, but does not tell whose record it is from. So look for the contact's name at the chosen address,
   * then anywhere. If the records found have different numbers, the copy counts.
   */
  const phone = computed(() => {
    const { address, linkName } = chosen.value
    const named = linkName ? addresses.data?.filter(record => record.linkName === linkName) ?? [] : []
    const phones = [named.filter(isInForm), named.filter(record => isAt(record, address)), named]
      .map(found => new Set(found.map(({ phone }) => phone)))
    return phones.find(({ size }) => size === 1)?.values().next().value || chosen.value.phone
  })

  watch(() => preselect() && !chosen.value.address && usualOf(addresses.data), usual => usual && take(usual))

  return { chosen, phone, addresses, contacts, take }
}
