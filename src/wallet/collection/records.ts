import { yuanAsReceived } from '@/core/server/answers'
import { formatDateParts, formatServerMoment, type DateParts } from '@/core/texts/dates'
import { maskedPhone, minus, yuan, type Amount } from '@/core/texts/format'
import { payMethods } from '@/core/money/online-payment'
import { withDefaultReason } from '@/core/server/refusals'
import { post, type ListPage } from '@/core/server/request'
import { me } from '@/core/user'
import type { Card } from '@/ui/document-card'
import { facts } from '@/ui/facts'
import type { Listing } from '@/ui/record-list'
import { payerKinds } from './payers'

/** Money that a customer has paid in advance, with the single payments and the orders that this money has paid. */
export interface ReceiptRecord {
  id: number
  advOrderNo?: string
  payType?: string
  /** The number of the promotion for which the money is earmarked. */
  actNumber?: string
  actTitle?: string
  storeName?: string
  salesConsultName?: string
  salesConsultPhone?: string
  customerName?: string
  customerPhone?: string
  customerType?: string
  payAmount?: Amount
  useAmount?: Amount
  returnAmount?: Amount
  remark?: string
  paymentDetailsList?: ReceiptPayment[]
  detailDOList?: ReceiptMovement[]
}

export interface ReceiptPayment {
  replyCode?: string
  payType?: string
  payTypeDesc?: string
  payTime?: DateParts
  payAmount?: Amount
  remark?: string
}

/** The use of an advance receipt for an order. Without `ordNo`, a payment into the receipt. */
export interface ReceiptMovement {
  ordNo?: string
  useTime?: DateParts
  useAmount?: Amount
  payTime?: DateParts | string
  money?: Amount
}

/** Returns the app in which somebody has paid through Allinpay. */
const allinpayApp = (code: string) =>
  Object.values(payMethods).find(({ payType }) => code === `T_${payType}`)?.app

const availableAmount = ({ payAmount, useAmount, returnAmount }: ReceiptRecord) =>
  minus(minus(payAmount, useAmount), returnAmount)

const path = '/app/advOrder/page/condition'
/** The server takes long to count the receipts. */
const longTimeout = { timeout: 70_000 }

interface ReceiptOptions {
  /** The older list shows no promotions, and no badges for decoration companies. */
  isOlder?: boolean
}

export const noReceipts = '没有找到相关收款记录哦！'

/** Returns the list of the money that the store's customers have paid in advance. */
export const receiptListing = (options: ReceiptOptions): Listing<ReceiptRecord, 'activity'> => ({
  title: '我的收款记录',
  tabs: { paUsed: '可使用', '': '全部' },
  search: { placeholder: '单号、付款人姓名或电话', goesOn: true, stays: true },
  request: ({ tab, keywords }) => ({
    path,
    fields: { ...me(), keywords, getType: tab },
    size: 6,
    ...longTimeout,
  }),
  end: 'total',
  key: ({ id }) => id,
  card: receipt => receiptCard(receipt, options),
  empty: noReceipts,
  refused: noReceipts,
})

export function receiptCard(receipt: ReceiptRecord, { isOlder }: ReceiptOptions = {}): Card<'activity'> {
  const { actNumber, customerType: kind = '', payType = '' } = receipt
  const type = allinpayApp(payType)
  const phone = (number?: string) => ({ phone: number || '-', isAlwaysDialled: true })
  return {
    title: receipt.advOrderNo || '-',
    badges: type ? [type] : [],
    facts: facts([
      actNumber &&
        !isOlder && { label: '', value: `${receipt.actTitle || '-'}(编码:${actNumber})`, link: 'activity' },
      { label: '归属门店', value: receipt.storeName || '-' },
      { label: '客户经理', value: receipt.salesConsultName || '-', ...phone(receipt.salesConsultPhone) },
      {
        label: '付款人',
        value: receipt.customerName || '-',
        leads: true,
        badge: isOlder && ['XZ', 'DZ'].includes(kind) ? undefined : payerKinds[kind],
        ...phone(receipt.customerPhone),
        shownPhone: maskedPhone(receipt.customerPhone) || '-',
      },
      { label: '收款金额', value: yuan(receipt.payAmount) },
      // Without the refunded amount, the used and the available amount wouldn't add up.
      Number(receipt.returnAmount) && { label: '已退金额', value: yuan(receipt.returnAmount) },
      { label: '可用余额', value: yuan(availableAmount(receipt)), marked: true },
      { label: '备注信息', value: receipt.remark || '-' },
    ]),
  }
}

export const receiptPaymentFacts = ({ replyCode, payTypeDesc, payType = '', ...payment }: ReceiptPayment) =>
  facts([
    { label: '交易单号', value: replyCode || '-', badge: payTypeDesc || allinpayApp(payType) || '其他' },
    { label: '付款时间', value: formatDateParts(payment.payTime, 'isHMS') || '-' },
    { label: '付款金额', value: yuan(payment.payAmount) },
    { label: '备注信息', value: payment.remark || '-' },
  ])

export function receiptMovementFacts({ ordNo, useTime, useAmount, payTime, money }: ReceiptMovement) {
  if (!ordNo)
    return facts([
      { label: '关联单号', value: '-' },
      { label: '收款时间', value: formatServerMoment('isHMS', payTime) || '-' },
      { label: '收款金额', value: yuanAsReceived(money, '--') },
    ])
  const isUsed = Boolean(Number(useAmount))
  return facts([
    { label: '关联单号', value: ordNo },
    { label: '使用时间', value: formatDateParts(useTime) || '-' },
    {
      label: '使用金额',
      value: `${isUsed ? '' : '-'}${yuan(useAmount)}`,
      marked: isUsed || 'contrary',
    },
  ])
}

/** Returns the receipt with this number. The server's search also finds longer numbers that contain it. */
export async function findReceipt(advOrderNo: string | undefined) {
  const question = { ...me(), keywords: advOrderNo ?? '', getType: '', page: 1, size: 100 }
  const sent = post<ListPage<ReceiptRecord> | undefined>(path, question, longTimeout)
  const found = await withDefaultReason(sent, noReceipts)
  return found?.list?.find(receipt => receipt.advOrderNo === advOrderNo)
}
