import type { Asker } from '@/platform/use-view'

/** Whom the user has picked from the phone's address book. */
export interface PickedContact {
  name: string
  /** Digits only. */
  phone: string
}

/** Lets the user pick a contact in place of what he has typed. Not every contact has a name: that stays then. */
export async function pickContactFor(typed: PickedContact, view: Asker): Promise<PickedContact> {
  const contact = await view.ask({ view: 'page/mailList' })
  return { name: contact?.name || typed.name, phone: contact?.phone || typed.phone }
}
