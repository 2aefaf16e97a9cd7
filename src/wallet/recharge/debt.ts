import { minus } from '@/core/texts/format'
import { toast } from '@/platform/dialogs'
import type { AccountExtras } from '../account'

/** In yuan. The seller's next top-up must be at least this much. */
export const sellerDebtToCompany = ({ fromView, myBalance = 0 }: AccountExtras) =>
  fromView === 'sellerPreDepositb' ? Math.max(0, -myBalance) : 0

/**
 * Returns whether an amount is enough to pay back the debt. If not, the user reads why. An empty amount counts as
 * enough.
 */
export function checkTopUpCoversDebt(money: string, debt: number) {
  if (!(Number(money) > 0) || minus(money, debt) >= 0) return true
  toast(`充值金额必须大于或等于${debt}元哦！`)
  return false
}
