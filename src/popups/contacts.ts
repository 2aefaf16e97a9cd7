import type { Asker } from '@/platform/use-view'

export interface PickedContact {
  name: string
  /** Digits only. */
  phone: string
}

/** Returns the contact, with the typed name if the contact has none. Returns `typed` if the user picks nobody. */
export async function pickPhoneContact(typed: PickedContact, view: Asker): Promise<PickedContact> {
  const contact = await view.ask({ view: 'page/mailList' })
  return { name: contact?.name || typed.name, phone: contact?.phone || typed.phone }
}
