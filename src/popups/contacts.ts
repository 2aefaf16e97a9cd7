import type { Asker } from '@/platform/use-view'

/** A name and a number from the phone's address book. */
export interface PickedContact {
  name: string
  /** Digits only. */
  phone: string
}

/**
 * Lets the user pick a contact of the phone. Returns the contact, with the typed name if the contact has none. Returns
 * `typed` if the user picks nobody.
 */
export async function pickPhoneContact(typed: PickedContact, view: Asker): Promise<PickedContact> {
  const contact = await view.ask({ view: 'page/mailList' })
  return { name: contact?.name || typed.name, phone: contact?.phone || typed.phone }
}
