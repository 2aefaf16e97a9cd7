import { todayNumber } from '@/core/texts/dates'
import { uniqueUserId } from '@/core/user'
import { store } from '@/platform/store'
import type { OrderExtras } from './order-draft'

// The remark of an order, which can name the colours to mix. If the user leaves the order, the app fills in
// the same remark again on the same day for the same customer.

declare module '@/platform/store' {
  interface Stored {
    makeOrderRemark: string
    /** The day on which the remark was stored, like "20260305". */
    'makeOrderRemark-time': string
    // Identifies the user who typed the remark, and the customer of the order.
    'makeOrderRemark-for': string
  }
}

const keys = ['makeOrderRemark', 'makeOrderRemark-time', 'makeOrderRemark-for'] as const

/**
 * Returns a text that identifies the user and the customer. Contains the customer's type, because members and people of
 * companies can have the same id.
 */
const remarkOwner = ({ customerId = '', customerType = '' }: OrderExtras) =>
  `${uniqueUserId()} ${customerType}${customerId}`

/**
 * Returns a function that stores the remark of this order or material list for the next try. The function
 * stores nothing after another user has signed in, because the remark belongs to the earlier user.
 */
export function remarkSaver(extras: OrderExtras) {
  const [owner, proposed] = [remarkOwner(extras), proposedRemark(extras)]
  return (remark: string) => {
    // Skips a remark that the app has filled in, because the app will fill it in again.
    if (!remark || remark === proposed || owner !== remarkOwner(extras)) return
    store.set('makeOrderRemark', remark)
    store.set('makeOrderRemark-time', String(todayNumber()))
    store.set('makeOrderRemark-for', owner)
  }
}

export const forgetRemark = () => store.remove(...keys)

/** Returns the remark that the user typed today for this customer, if any. */
export function storedRemark(extras: OrderExtras) {
  const [kept, day, owner] = keys.map(key => store.get(key))
  if (day && Number(day) < todayNumber()) forgetRemark()
  else if (day && owner === remarkOwner(extras)) return kept
  return undefined
}

/** Returns the remark to fill in: the user's own, or that of an audited material list, or that of the back office. */
export function proposedRemark(extras: OrderExtras) {
  const audited = store.get('auditNo') && store.get('remark')
  return storedRemark(extras) || audited || store.get('remark2') || ''
}
