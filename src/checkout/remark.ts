import { formatDateWithCurrentDate } from '@/core/dates'
import { signedInUser } from '@/core/user'
import { store } from '@/platform/store'

// The remark of an order. Whoever leaves the order finds again what he typed, on the same day and for the same customer:
// it can name the colours to mix for him.

const keys = ['makeOrderRemark', 'makeOrderRemark-time', 'makeOrderRemark-for'] as const

const buyer = (customerId: number | string = '') => `${signedInUser()} ${customerId}`

export function keepRemark(text: string, customerId?: number | string) {
  if (!text) return
  store.set('makeOrderRemark', text)
  store.set('makeOrderRemark-time', String(formatDateWithCurrentDate()))
  store.set('makeOrderRemark-for', buyer(customerId))
}

export const forgetRemark = () => store.remove(...keys)

/** What is filled in: the user's own words, else those of an audited material list, else those of the back office. */
export function proposedRemark(customerId?: number | string) {
  const [kept, day, owner] = keys.map(key => store.get(key))
  if (day && Number(day) < formatDateWithCurrentDate()) forgetRemark()
  else if (kept && day && owner === buyer(customerId)) return kept
  const audited = store.get('auditNo') && store.get('remark')
  return audited || store.get('remark2') || ''
}
