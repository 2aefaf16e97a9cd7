import { Capacitor } from '@capacitor/core'
import { whileUserActs } from './dialogs'
import { PhoneFailure } from './phone-failure'
import { simulation } from './simulation'

export interface Contact {
  name: string
  /** As they stand in the address book. */
  phones: string[]
}

/**
 * The phone's address book. Throws a `PhoneFailure`: "refused" when the user says no this time, "blocked" when only the
 * system's settings help.
 */
export async function readContacts(): Promise<Contact[]> {
  if (!Capacitor.isNativePlatform()) return (await simulation()).readContacts()
  const { Contacts } = await import('@capacitor-community/contacts')
  const { contacts: permission } = await whileUserActs(Contacts.requestPermissions())
  if (permission === 'denied') throw new PhoneFailure('blocked')
  if (permission !== 'granted' && permission !== 'limited') throw new PhoneFailure('refused')
  const { contacts } = await Contacts.getContacts({ projection: { name: true, phones: true } })
  return contacts.map(({ name, phones = [] }) => ({
    name: name?.display ?? '',
    phones: phones.flatMap(({ number }) => number || []),
  }))
}
