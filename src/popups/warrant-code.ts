import { post } from '@/core/request'
import { me } from '@/core/user'

/** What a verification code is for: cash coupons or product coupons. */
export type WarrantCodeType = 'CASH_COUPONS_CODE' | 'GOODS_COUPONS_CODE'

interface Check {
  type: WarrantCodeType
  warrantCode: string
  /** The customer whose coupons are used; empty for the user's own. */
  cusId: number | string
}

/** Whether a customer's code is valid. Throws a `Refusal` when the server says why it is not. */
export const isWarrantCodeValid = async (check: Check) =>
  Boolean(await post<unknown>('/app/cusWarrantRecord/getCusWarrant', { ...me(), ...check }))
