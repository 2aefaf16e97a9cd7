import { orNothing } from '@/core/server/request'
import { needsWarrantCode } from '@/core/rules'
import { servedCustomer } from '@/core/user/staff'
import { store } from '@/platform/store'
import type { Asker } from '@/platform/use-view'
import { isWarrantCodeValid } from '@/popups/warrant-code'
import type { CashCoupon, OrderDraft } from './order-draft'

// Store staff use some of a customer's coupons only with a code that he has given them.

declare module '@/platform/store' {
  interface Stored {
    cashWarrantCodeInfo: { cusId: number | string; cusName: string; warrantCode: string }
  }
}

const type = 'CASH_COUPONS_CODE'

const customerOf = ({ extras }: OrderDraft) =>
  servedCustomer() ?? { cusId: extras.customerId ?? '', cusName: '' }

export function needsCode({ isWarrant }: CashCoupon, { extras }: OrderDraft) {
  const isForCustomer =
    servedCustomer()?.identityType !== undefined || Boolean(extras.customerType && extras.customerId)
  return isWarrant === true && isForCustomer && needsWarrantCode()
}

/** Has the user enter the customer's code, or another one; false when he turns back. */
export async function askCode(view: Asker, draft: OrderDraft) {
  const { coupons } = draft
  const cusInfo = customerOf(draft)
  const extrasobj = { type, cusInfo, warrantCode: coupons.warrantCode } as const
  const warrantCode = await view.ask({ view: 'qdrWarrantCodeView', extrasobj })
  if (!warrantCode) return false
  coupons.warrantCode = warrantCode
  store.set('cashWarrantCodeInfo', { ...cusInfo, warrantCode })
  return true
}

/** The code that the same customer gave for an order that was not placed, if it still holds. */
export async function findKeptCode(draft: OrderDraft) {
  const { cusId } = customerOf(draft)
  const kept = store.record('cashWarrantCodeInfo')
  if (!kept?.warrantCode || String(kept.cusId) !== String(cusId)) return ''
  const { warrantCode } = kept
  // Nobody has asked for it: the user can enter one at any time.
  const isValid = await orNothing(() => isWarrantCodeValid({ type, warrantCode, cusId }))
  return isValid ? warrantCode : ''
}
