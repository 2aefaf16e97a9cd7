import { orNothing } from '@/core/server/request'
import { needsCouponRedemptionCode } from '@/core/rules'
import { servedCustomer } from '@/core/user/staff'
import { store } from '@/platform/store'
import type { Asker } from '@/platform/use-view'
import { isRedemptionCodeValid } from '@/popups/warrant-code'
import type { CashCoupon, CheckoutDraft } from './order-draft'

// Some coupons need a code: the customer gives it to store staff, who may then use the coupon.

declare module '@/platform/store' {
  interface Stored {
    cashWarrantCodeInfo: { cusId: number | string; cusName: string; warrantCode: string }
  }
}

const type = 'CASH_COUPONS_CODE'

const codeOwner = ({ extras }: CheckoutDraft) =>
  servedCustomer() ?? { cusId: extras.customerId ?? '', cusName: '' }

export function needsCustomerCode({ isWarrant }: CashCoupon, { extras }: CheckoutDraft) {
  const isForCustomer =
    servedCustomer()?.identityType !== undefined || Boolean(extras.customerType && extras.customerId)
  return isWarrant === true && isForCustomer && needsCouponRedemptionCode()
}

/**
 * Lets the user enter the customer's code, or replace the code that was entered before. Returns false if the user
 * cancels.
 */
export async function askForCustomerCode(view: Asker, draft: CheckoutDraft) {
  const { coupons } = draft
  const cusInfo = codeOwner(draft)
  const extrasobj = { type, cusInfo, warrantCode: coupons.warrantCode } as const
  const warrantCode = await view.ask({ view: 'qdrWarrantCodeView', extrasobj })
  if (!warrantCode) return false
  coupons.warrantCode = warrantCode
  store.set('cashWarrantCodeInfo', { ...cusInfo, warrantCode })
  return true
}

/**
 * Returns the code that this customer gave for an earlier order, if that order was not placed and the code is still
 * valid.
 */
export async function findStoredCustomerCode(draft: CheckoutDraft) {
  const { cusId } = codeOwner(draft)
  const kept = store.record('cashWarrantCodeInfo')
  if (!kept?.warrantCode || String(kept.cusId) !== String(cusId)) return ''
  const { warrantCode } = kept
  // Ignores a failed request, because the user can enter a code at any time.
  const isValid = await orNothing(() => isRedemptionCodeValid({ type, warrantCode, cusId }))
  return isValid ? warrantCode : ''
}
