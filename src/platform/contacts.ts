import { Capacitor } from '@capacitor/core'
import { uncoverAppWhile } from './dialogs'
import { PhoneFailure } from './phone-failure'
import { loadSimulation } from './simulation'

export interface Contact {
  name: string
  /** The numbers as they are in the address book, for example with spaces. */
  phones: string[]
}

/**
 * Returns the contacts in the phone's address book. Throws a `PhoneFailure`: "refused" if the user says no
 * this time, "blocked" if only the phone's settings can allow it.
 */
export async function readContacts(): Promise<Contact[]> {
  if (!Capacitor.isNativePlatform()) return (await loadSimulation()).simulateContacts()
  const { Contacts } = await import('@capacitor-community/contacts')
  const { contacts: permission } = await uncoverAppWhile(Contacts.requestPermissions())
  if (permission === 'denied') throw new PhoneFailure('blocked')
  if (permission !== 'granted' && permission !== 'limited') throw new PhoneFailure('refused')
  const { contacts } = await Contacts.getContacts({ projection: { name: true, phones: true } })
  return contacts.map(({ name, phones = [] }) => ({
    name: name?.display ?? '',
    phones: phones.flatMap(({ number }) => number || []),
  }))
}
