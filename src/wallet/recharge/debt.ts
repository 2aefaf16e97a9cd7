import { minus } from '@/core/texts/format'
import { toast } from '@/platform/dialogs'
import type { AccountExtras } from '../account'

/** What a seller owes the company: his next top-up must at least pay it back. */
export const debtOf = ({ fromView, myBalance = 0 }: AccountExtras) =>
  fromView === 'sellerPreDepositb' ? Math.max(0, -myBalance) : 0

/** Whether an amount pays a debt back; he reads it when it doesn't. As long as there is no amount, he can go on. */
export function paysBack(money: string, debt: number) {
  if (!(Number(money) > 0) || minus(money, debt) >= 0) return true
  toast(`充值金额必须大于或等于${debt}元哦！`)
  return false
}
