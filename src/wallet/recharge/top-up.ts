import { isAmount } from '@/core/texts/format'
import { isThroughAllinpay, payWithApp, allinpayFields, type PayMethod } from '@/core/money/online-payment'
import { payOnce, usePaymentAction } from '@/core/money/payments'
import { toastSuccessUnlessSeenSoon } from '@/core/server/success'
import { currentUser, is, isStoreStaff, me } from '@/core/user'
import { payOnBankPage } from '@/payment/bank-card'
import { bankCardRow, paymentAppRow } from '@/payment/rows'
import { alert } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { useView } from '@/platform/use-view'
import type { AccountExtras } from '../account'
import { loadSellerBalance } from '../accounts/seller'
import { loadStoreBalance } from '../accounts/store'
import { loadDeposits, depositTotal } from '../accounts/wallet'

export interface TopUpExtras extends AccountExtras {
  /** Missing for the user's own store. */
  storeId?: number | string
}

export type TopUpWay = PayMethod | 'bankCard'

export interface TopUp {
  /** The amount in yuan, as the user has typed it. */
  money: string
  /** A seller's note about the customer, such as a name or a phone number. */
  customerName: string
  remarks: string
  /** The promotion that a member takes part in. */
  actId?: number | string
  /** The gift of the promotion, in yuan. */
  handselAmount?: number
}

export const sellerOrStoreAccountCode = ({ fromView }: AccountExtras) =>
  fromView === 'sellerPreDepositb' ? 'SELLER_PRE_DEPOSIT' : 'ST_PRE_DEPOSIT'

export function topUpAccountCode(account: AccountExtras) {
  if (isStoreStaff()) return sellerOrStoreAccountCode(account)
  if (is('member')) return 'CUS_PRE_DEPOSIT'
  return is('projectManager') ? 'DEC_PRE_DEPOSIT' : undefined
}

/** Returns why an amount can't be paid in, or nothing. If staff enter 0, the server decides. */
export function topUpAmountProblem(money: string) {
  if (!isAmount(money, { min: 0 })) return '请输入充值金额'
  if (Number(money) >= 50_000) return '充值金额较大，请分批充值哦！'
  return is('member') && !Number(money) ? '请输入充值金额！' : undefined
}

export async function loadTopUpBalance(
  fromView: AccountExtras['fromView'],
  storeId: number | string | undefined = currentUser()?.storeId,
): Promise<AccountExtras> {
  if (!isStoreStaff()) return { myBalance: depositTotal(await loadDeposits()) }
  return sellerOrStoreAccountCode({ fromView }) === 'ST_PRE_DEPOSIT'
    ? { storeBalance: await loadStoreBalance(false, storeId) }
    : { myBalance: await loadSellerBalance() }
}

/**
 * Returns which account is topped up: `fields` for the request, and `owed`, by which `payOnce` recognises a second
 * top-up.
 */
function topUpTarget(account: TopUpExtras) {
  const paymentType = topUpAccountCode(account)
  const storeId = (paymentType === 'ST_PRE_DEPOSIT' && account.storeId) || undefined
  const isPersonal = paymentType === 'SELLER_PRE_DEPOSIT' || paymentType === 'CUS_PRE_DEPOSIT'
  const owner = isPersonal ? me().userId : (storeId ?? currentUser()?.storeId)
  return { fields: { paymentType, storeId }, owed: { records: [`account ${paymentType} ${owner}`] } }
}

/**
 * Returns a function that tops up an account. When the user has paid, or may have paid, the form closes and the
 * account's log is loaded again.
 */
export function useTopUp(account: () => TopUpExtras) {
  const view = useView()
  const run = usePaymentAction<'atBank'>(() => view.close(), {
    warning: '您的支付超时了，为了避免重复支付，请先核对【充值记录】！',
    changes: 'account',
  })

  function requestFields(topUp: TopUp) {
    const cityId = store.get('userCity') ?? ''
    return { ...me(), cityId, ...topUpTarget(account()).fields, ...topUp }
  }

  async function payInApp(payMethod: PayMethod, topUp: TopUp) {
    const fields = { ...requestFields(topUp), ...allinpayFields(payMethod) }
    const end = await payWithApp('/recharge/pay', payMethod, fields)
    if (end !== 'paid') return end
    if (!isThroughAllinpay() && payMethod === 'ZFBAPP') await alert('支付成功')
    else toastSuccessUnlessSeenSoon()
    return end
  }

  function payByCard(topUp: TopUp) {
    const { money: payableAmount, ...fields } = requestFields(topUp)
    return payOnBankPage(view.id, 'recharge', { ...fields, payableAmount }, { billfrom: 1 })
  }

  return (way: TopUpWay, topUp: TopUp) => {
    const by = way === 'bankCard' ? bankCardRow : paymentAppRow(way)
    return run(() =>
      payOnce(topUpTarget(account()).owed, { amount: topUp.money, by }, () =>
        way === 'bankCard' ? payByCard(topUp) : payInApp(way, topUp),
      ),
    )
  }
}
