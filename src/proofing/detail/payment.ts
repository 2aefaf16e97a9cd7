import { minus, yuan } from '@/core/texts/format'
import { isOnline, payOnline, processorFields, type PayMethod } from '@/core/money/online-payment'
import { payAtOnce } from '@/core/money/payments'
import { payChoices } from '@/core/rules'
import { me } from '@/core/user'
import { receiptProblem, type AdvanceReceipt } from '@/payment/receipts'
import { balanceRow, onlineRow, onlineRows, type PayRow } from '@/payment/rows'
import type { SampleRequest } from '../request'
import type { RequestRights } from '../rights'

// Sample boards are paid once, before they are made.

export type BoardWay = PayMethod | 'SELLER_PREPAY' | 'ST_PREPAY'

/** What the user has chosen: a way, or the number of an advance receipt. */
export interface Means {
  way?: BoardWay
  receipt?: string
}

const short = (label: string) => `${label}余额不够了哦，请更换支付方式！`
const sellersMoney = '客户经理预存款'
const storesMoney = '门店预存款'

/** The ways that are open to the user, by how they are shown. */
export function waysToPay(request: SampleRequest, ways: NonNullable<RequestRights['ways']>) {
  const open = payChoices('proofing')
  const { sellerPrepay, stPreDeposit, advOrderList = [] } = request
  const deposits: (PayRow<BoardWay> | false)[] = [
    open.sellerDeposit && balanceRow(sellersMoney, 'SELLER_PREPAY', yuan(sellerPrepay)),
    open.storeDeposit && balanceRow(storesMoney, 'ST_PREPAY', yuan(stPreDeposit)),
  ]
  return {
    online: open.online ? onlineRows('proofing') : [],
    deposits: ways === 'all' ? deposits.filter(way => typeof way === 'object') : [],
    receipts: open.advanceReceipts ? advOrderList : undefined,
  }
}

/** What speaks against an advance receipt. Earmarked ones pay where the request allows it, beside the others. */
export const receiptRefusal = (receipt: AdvanceReceipt, { isZKZY }: Pick<SampleRequest, 'isZKZY'>) =>
  receiptProblem(receipt, { receipts: [], isZKZY: Boolean(isZKZY && receipt.actNumber) })

/** Why the payment can't begin; an empty text when it can. */
export function paymentProblem(request: SampleRequest, due: number, { way, receipt }: Means) {
  // A receipt that was chosen may be used up by now.
  const isKnown = way || request.advOrderList?.some(({ advOrderNo }) => advOrderNo === receipt)
  if (!isKnown) return '请选择付款方式！'
  if (way === 'ST_PREPAY' && minus(request.stPreDeposit, due) < 0) return short(storesMoney)
  return way === 'SELLER_PREPAY' && minus(request.sellerPrepay, due) < 0 ? short(sellersMoney) : ''
}

/** What the user has chosen, as he knows it. */
export function rowOf({ way, receipt = '' }: Means): Pick<PayRow, 'way' | 'label'> {
  if (!way) return { way: receipt, label: '预收款' }
  return isOnline(way) ? onlineRow(way) : { way, label: way === 'ST_PREPAY' ? storesMoney : sellersMoney }
}

export function payRequest({ baseInfo }: SampleRequest, due: number, { way, receipt }: Means) {
  const fields = { ...me(), proofingNo: baseInfo.proofingNo }
  if (way && isOnline(way))
    return payOnline('/fwProofing/pay', way, { ...fields, ...processorFields(way, due) })
  const means = receipt ? { payType: 'ADVORDER', advOrderNo: receipt } : { payType: way }
  const money = { ...means, payAmount: due }
  return payAtOnce('/app/fwProofing/handle/payPrepay', { ...fields, ...money }, '付款失败，请重试！')
}
