import { store } from '@/platform/store'
import { fire } from '@/platform/views'

// What `page/mailList` answers: the person whom the user has picked from the phone's address book.

export interface PickedContact {
  name: string
  /** Digits only. */
  phone: string
}

/** The screens that get the person with the event. */
const direct: Record<string, string> = {
  proofing: 'updateData',
  myCustomerRegister: 'updateData',
  integralExchange: 'updateContactInfo',
}

/** The others take the stored person, on an event of their own or on "resetTel". */
const events: Record<string, string> = {
  contractSureOrder: 'contractSureOrder',
  order: 'order',
  qdrSelectAddress: 'updateAddressInfo',
  contractSelectedAddress: 'contractSelectedAddress',
  quotations: 'quotations',
}

/** Gives the person to the screen that asked. `type` "yz" asks for a site's owner. */
export function handOverContact(
  person: PickedContact,
  opener = '',
  { htmlName = '', type }: { htmlName?: string; type?: string },
) {
  const event = direct[opener]
  if (event) return fire(opener, event, { mailInfo: person })

  store.setJson('contactOne', [person])
  const client = { itemName: person.name, itemPhone: person.phone, itemType: 'client-name', cellId: '' }
  fire(
    htmlName,
    type === 'yz' ? 'resetTel-yz' : (events[htmlName] ?? 'resetTel'),
    htmlName === 'quotations' ? client : undefined,
  )
  fire(htmlName, 'resetTel2')
}

/** For the screen that asked, on its event: the stored person, once. */
export function takeContact() {
  const person = store.json<PickedContact[]>('contactOne')?.[0]
  store.remove('contactOne')
  return person
}
