import { changed } from '@/core/changes'
import { isAmount } from '@/core/format'
import {
  isPayMethodWithTL,
  payOnline,
  processorFields,
  type PaymentEnd,
  type PayMethod,
} from '@/core/online-payment'
import { useSecondTry } from '@/core/second-try'
import { is, isSeller, me } from '@/core/user'
import { findBankPage } from '@/payment/bank-card'
import { usePayment } from '@/payment/use-payment'
import { alert } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { useView } from '@/platform/use-view'
import type { AccountExtras } from '../account'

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
  if (isSeller()) return sellerAccount(account)
  if (is('member')) return 'CUS_PRE_DEPOSIT'
  return is('projectManager') ? 'DEC_PRE_DEPOSIT' : undefined
}

/** What speaks against an amount. Whether staff may pay in nothing is for the server to say. */
export function amountProblem(money: string) {
  if (!isAmount(money, { min: 0 })) return '请输入充值金额'
  if (Number(money) >= 50_000) return '充值金额较大，请分批充值哦！'
  return is('member') && !Number(money) ? '请输入充值金额！' : undefined
}

/** Tops up the account that the screen was opened for. Once the user has paid, or may have, he sees that account's log. */
export function useTopUp(extras: TopUpExtras) {
  const view = useView()
  const secondTry = useSecondTry('account', {
    owner: () => extras.fromView ?? 'wallet',
    question: '上一次充值没有收到支付结果，可能已经支付，请先核对【充值记录】！',
    yes: '再次充值',
    show: view.close,
  })
  const run = usePayment(
    end => (end === 'unanswered' ? secondTry.leaveOpen() : view.close()),
    '您的支付超时了，为了避免重复支付，请先核对【充值记录】！',
  )

  function fieldsOf(topUp: TopUp) {
    const paymentType = paymentTypeOf(extras)
    const storeId = (paymentType === 'ST_PRE_DEPOSIT' && extras.storeId) || undefined
    const cityId = store.get('userCity') ?? ''
    return { ...me(), cityId, paymentType, storeId, ...topUp }
  }

  async function payInApp(payMethod: PayMethod, topUp: TopUp) {
    const fields = { ...fieldsOf(topUp), ...processorFields(payMethod) }
    const end = await payOnline('/recharge/pay', payMethod, fields)
    if (end === 'paid') changed('account')
    if (end === 'paid' && !isPayMethodWithTL() && payMethod === 'ZFBAPP') await alert('支付成功')
    return end
  }

  async function payByCard(topUp: TopUp) {
    const { money: payableAmount, ...fields } = fieldsOf(topUp)
    const dataHtml = await findBankPage('recharge', { ...fields, payableAmount })
    if (!dataHtml) return 'unpaid'
    const extrasobj = { dataHtml, billfrom: 1 as const }
    const answer = await view.ask({ view: 'page/personal/UnionPayYGoPay', extrasobj })
    // What the user calls paid is announced there; he may have paid all the same.
    if (!answer) changed('account')
    return answer ?? 'unpaid'
  }

  return async (way: TopUpWay, topUp: TopUp) => {
    if (!(await secondTry.isWanted())) return
    const pay = () => (way === 'bankCard' ? payByCard(topUp) : payInApp(way, topUp))
    await run(() => secondTry.send<PaymentEnd>(pay))
  }
}
