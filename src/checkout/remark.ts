import { todayNumber } from '@/core/texts/dates'
import { signedInUser } from '@/core/user'
import { store } from '@/platform/store'
import type { OrderExtras } from './order-draft'

// The remark of an order. Whoever leaves the order finds again what he typed, on the same day and for the same customer:
// it can name the colours to mix for him.

declare module '@/platform/store' {
  interface Stored {
    makeOrderRemark: string
    /** The day, like "20260305". */
    'makeOrderRemark-time': string
    'makeOrderRemark-for': string
  }
}

const keys = ['makeOrderRemark', 'makeOrderRemark-time', 'makeOrderRemark-for'] as const

/** Members and the people of decoration firms are numbered separately. */
const buyer = ({ customerId = '', customerType = '' }: OrderExtras) =>
  `${signedInUser()} ${customerType}${customerId}`

/**
 * What keeps the remark of an order or a material list that opens now. Once somebody else has signed in it keeps nothing:
 * the page closes only then, and its words would be his.
 */
export function remarkKeeper(extras: OrderExtras) {
  const [owner, proposed] = [buyer(extras), proposedRemark(extras)]
  return (remark: string) => {
    // What was filled in belongs to this order, and comes with it again.
    if (!remark || remark === proposed || owner !== buyer(extras)) return
    store.set('makeOrderRemark', remark)
    store.set('makeOrderRemark-time', String(todayNumber()))
    store.set('makeOrderRemark-for', owner)
  }
}

export const forgetRemark = () => store.remove(...keys)

/** What the user has typed himself. */
export function keptRemark(extras: OrderExtras) {
  const [kept, day, owner] = keys.map(key => store.get(key))
  if (day && Number(day) < todayNumber()) forgetRemark()
  else if (day && owner === buyer(extras)) return kept
  return undefined
}

/** What is filled in: the user's own words, else those of an audited material list, else those of the back office. */
export function proposedRemark(extras: OrderExtras) {
  const audited = store.get('auditNo') && store.get('remark')
  return keptRemark(extras) || audited || store.get('remark2') || ''
}
