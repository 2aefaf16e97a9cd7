import { isAmount } from '@/core/texts/format'
import { isPayMethodWithTL, payOnline, processorFields, type PayMethod } from '@/core/money/online-payment'
import { payOnce, usePayment } from '@/core/money/payments'
import { tellByState } from '@/core/server/success'
import { currentUser, is, isStoreStaff, me } from '@/core/user'
import { payByBank } from '@/payment/bank-card'
import { bankCardRow, onlineRow } from '@/payment/rows'
import { alert } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { useView } from '@/platform/use-view'
import type { AccountExtras } from '../account'
import { loadBalance as loadSellerBalance } from '../accounts/seller'
import { loadStoreBalance } from '../accounts/store'
import { loadDeposits, totalOf } from '../accounts/wallet'

export interface TopUpExtras extends AccountExtras {
  /** Another store than the user's own. */
  storeId?: number | string
}

export type TopUpWay = PayMethod | 'bankCard'

export interface TopUp {
  /** In yuan, as typed. */
  money: string
  /** For whom a seller pays in, and what else he notes. */
  customerName: string
  remarks: string
  /** The promotion that a member takes part in, and its gift. */
  actId?: number | string
  handselAmount?: number
}

/** The back-end's name of a seller's own account, or his store's. */
export const sellerAccount = ({ fromView }: AccountExtras) =>
  fromView === 'sellerPreDepositb' ? 'SELLER_PRE_DEPOSIT' : 'ST_PRE_DEPOSIT'

/** The same of whatever account the user tops up. */
export function paymentTypeOf(account: AccountExtras) {
  if (isStoreStaff()) return sellerAccount(account)
  if (is('member')) return 'CUS_PRE_DEPOSIT'
  return is('projectManager') ? 'DEC_PRE_DEPOSIT' : undefined
}

/** What speaks against an amount. Whether staff may pay in nothing is for the server to say. */
export function amountProblem(money: string) {
  if (!isAmount(money, { min: 0 })) return '请输入充值金额'
  if (Number(money) >= 50_000) return '充值金额较大，请分批充值哦！'
  return is('member') && !Number(money) ? '请输入充值金额！' : undefined
}

/** The balance of the account that is topped up, as it is now. */
export async function loadBalance(
  fromView: AccountExtras['fromView'],
  storeId: number | string | undefined = currentUser()?.storeId,
): Promise<AccountExtras> {
  if (!isStoreStaff()) return { myBalance: totalOf(await loadDeposits()) }
  return sellerAccount({ fromView }) === 'ST_PRE_DEPOSIT'
    ? { storeBalance: await loadStoreBalance(false, storeId) }
    : { myBalance: await loadSellerBalance() }
}

/** Where a top-up goes: the account, its store if it is not the user's own, and by what a payment for it is known. */
function targetOf(account: TopUpExtras) {
  const paymentType = paymentTypeOf(account)
  const storeId = (paymentType === 'ST_PRE_DEPOSIT' && account.storeId) || undefined
  const isPersonal = paymentType === 'SELLER_PRE_DEPOSIT' || paymentType === 'CUS_PRE_DEPOSIT'
  const owner = isPersonal ? me().userId : (storeId ?? currentUser()?.storeId)
  return { fields: { paymentType, storeId }, owed: { records: [`account ${paymentType} ${owner}`] } }
}

/** Tops up the account that the user sees. Once he has paid, or may have, he sees that account's log. */
export function useTopUp(account: () => TopUpExtras) {
  const view = useView()
  const run = usePayment<'atBank'>(() => view.close(), {
    warning: '您的支付超时了，为了避免重复支付，请先核对【充值记录】！',
    changes: 'account',
  })

  function fieldsOf(topUp: TopUp) {
    const cityId = store.get('userCity') ?? ''
    return { ...me(), cityId, ...targetOf(account()).fields, ...topUp }
  }

  async function payInApp(payMethod: PayMethod, topUp: TopUp) {
    const fields = { ...fieldsOf(topUp), ...processorFields(payMethod) }
    const end = await payOnline('/recharge/pay', payMethod, fields)
    if (end !== 'paid') return end
    if (!isPayMethodWithTL() && payMethod === 'ZFBAPP') await alert('支付成功')
    else tellByState()
    return end
  }

  function payByCard(topUp: TopUp) {
    const { money: payableAmount, ...fields } = fieldsOf(topUp)
    return payByBank(view.id, 'recharge', { ...fields, payableAmount }, { billfrom: 1 })
  }

  return (way: TopUpWay, topUp: TopUp) => {
    const by = way === 'bankCard' ? bankCardRow : onlineRow(way)
    return run(() =>
      payOnce(targetOf(account()).owed, { amount: topUp.money, by }, () =>
        way === 'bankCard' ? payByCard(topUp) : payInApp(way, topUp),
      ),
    )
  }
}
