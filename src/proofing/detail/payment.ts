import { minus, yuan } from '@/core/texts/format'
import { isPaymentApp, payWithApp, allinpayFields, type PayMethod } from '@/core/money/online-payment'
import { payWithoutApp } from '@/core/money/payments'
import { allowedPayWays } from '@/core/rules'
import { me } from '@/core/user'
import { receiptProblem, type AdvanceReceipt } from '@/payment/receipts'
import { balanceRow, paymentAppRow, paymentAppRows, type PayRow } from '@/payment/rows'
import type { SampleRequest } from '../request'
import type { RequestRights } from '../rights'

// The payment for sample boards. They are paid once, before they are made.

export type BoardPayWay = PayMethod | 'SELLER_PREPAY' | 'ST_PREPAY'

/** How the user pays: in a certain way, or with the advance receipt that has the number `receipt`. */
export interface PaymentChoice {
  way?: BoardPayWay
  receipt?: string
}

const balanceTooLowText = (label: string) => `${label}余额不够了哦，请更换支付方式！`
const sellersMoney = '客户经理预存款'
const storesMoney = '门店预存款'

/** Returns the ways to pay that the user may choose, in the groups of the screen. */
export function boardPayWays(request: SampleRequest, ways: NonNullable<RequestRights['ways']>) {
  const open = allowedPayWays('proofing')
  const { sellerPrepay, stPreDeposit, advOrderList = [] } = request
  const deposits: (PayRow<BoardPayWay> | false)[] = [
    open.sellerDeposit && balanceRow(sellersMoney, 'SELLER_PREPAY', yuan(sellerPrepay)),
    open.storeDeposit && balanceRow(storesMoney, 'ST_PREPAY', yuan(stPreDeposit)),
  ]
  return {
    online: open.online ? paymentAppRows('proofing') : [],
    deposits: ways === 'all' ? deposits.filter(way => typeof way === 'object') : [],
    receipts: open.advanceReceipts ? advOrderList : undefined,
  }
}

/**
 * Returns why an advance receipt can't pay for the boards. Earmarked receipts can pay only if the request has `isZKZY`.
 * Receipts with a government subsidy can't pay.
 */
export const boardReceiptProblem = (receipt: AdvanceReceipt, { isZKZY }: Pick<SampleRequest, 'isZKZY'>) =>
  receiptProblem(receipt, { receipts: [], isZKZY: Boolean(isZKZY && receipt.actNumber) })

/** Returns why the payment can't begin, or an empty text. */
export function boardPaymentProblem(request: SampleRequest, due: number, { way, receipt }: PaymentChoice) {
  // The chosen receipt may have been used up since.
  const isKnown = way || request.advOrderList?.some(({ advOrderNo }) => advOrderNo === receipt)
  if (!isKnown) return '请选择付款方式！'
  if (way === 'ST_PREPAY' && minus(request.stPreDeposit, due) < 0) return balanceTooLowText(storesMoney)
  return way === 'SELLER_PREPAY' && minus(request.sellerPrepay, due) < 0
    ? balanceTooLowText(sellersMoney)
    : ''
}

export function chosenPayRow({ way, receipt = '' }: PaymentChoice): Pick<PayRow, 'way' | 'label'> {
  if (!way) return { way: receipt, label: '预收款' }
  return isPaymentApp(way)
    ? paymentAppRow(way)
    : { way, label: way === 'ST_PREPAY' ? storesMoney : sellersMoney }
}

export function payForBoards({ baseInfo }: SampleRequest, due: number, { way, receipt }: PaymentChoice) {
  const fields = { ...me(), proofingNo: baseInfo.proofingNo }
  if (way && isPaymentApp(way))
    return payWithApp('/fwProofing/pay', way, { ...fields, ...allinpayFields(way, due) })
  const means = receipt ? { payType: 'ADVORDER', advOrderNo: receipt } : { payType: way }
  const money = { ...means, payAmount: due }
  return payWithoutApp('/app/fwProofing/handle/payPrepay', { ...fields, ...money }, '付款失败，请重试！')
}
