import { withoutDoubledCity } from '@/address/municipalities'
import { artLineTraits, type ArtLine } from '@/core/trade/art-lines'
import { workStepPriceTexts } from '@/core/trade/art-paint'
import { formatServerMoment, formatMoment } from '@/core/texts/dates'
import { moneyText, sum, yuan } from '@/core/texts/format'
import { franchiseArtPayerRules, zhengzhouCodeByName } from '@/core/rules'
import { billRow, rowUnlessZero, deductionRow, type BillRow } from '@/ui/bill-rows'
import { facts } from '@/ui/facts'
import type { RecordState } from '@/ui/status-text'
import { peopleFacts, siteAddressLine, type OrderParties } from '../people'
import {
  paymentAmount,
  isRepairPayment,
  paidOrderOrRepair,
  voucherPictures,
  paymentState,
  type PaidOrder,
  type PastPayment,
  type PayingParty,
  type PaymentOpener,
  type PaymentRecord,
  type PaymentRow,
} from './payment'

// What the screen of a payment shows about the payment, and about the order or repair that is paid.

/**
 * Returns a time as text. Orders contain milliseconds. Repairs contain a text, or an object with the year, month and so
 * on.
 */
const timeText = (time: PaidOrder['createTime']) =>
  (typeof time === 'number' ? formatMoment(time, 'isHMS') : formatServerMoment('isHMS', time)) || '-'

// State, numbers and people

const statusTexts: Partial<Record<string, { text: string; state: RecordState }>> = {
  UNPAID: { text: '待付款', state: 'act' },
  PAID: { text: '已付款', state: 'over' },
  CANCELED: { text: '已取消', state: 'over' },
}

export function shownPaymentStatus(record: PaymentRecord, payment: PaymentRow) {
  const { orderStatus = '', orderStatusDesc: said } = paidOrderOrRepair(record)
  if (payment.fwOrderUnpaidStatus === '已取消') return statusTexts.CANCELED
  if (!isRepairPayment(payment)) return statusTexts[orderStatus]
  const known = statusTexts[record.fwOrderUnpaidInfo?.status ?? '']
  return said ? { state: known?.state, text: said } : known
}

/**
 * Returns the text for a payment that other people have settled or cancelled meanwhile. If a cancelled payment has
 * pictures as proof, its money may have arrived.
 */
export function settledByOthersText({ fwOrderUnpaidInfo }: PaymentRecord, { qdrActive }: PaymentOpener) {
  const mayHaveArrived = qdrActive === '已取消' && voucherPictures(fwOrderUnpaidInfo ?? {}).length > 0
  return mayHaveArrived
    ? '该笔支付已取消！若凭证中的款项已到账，请联系客户经理核对。'
    : `该笔支付${qdrActive}，无需再操作！`
}

export function paymentNumberFacts(record: PaymentRecord, payment: PaymentRow) {
  const order = paidOrderOrRepair(record)
  const badge = payment.orderTypeDesc
  const number = (label: string, value?: string) => ({ label, value: value || '-', copy: Boolean(value) })
  const time = { label: '下单日期', value: timeText(order.createTime) }
  if (isRepairPayment(payment)) {
    const { fwOrderNo, repairOrderNo } = record.fwRepairInfoDO ?? {}
    return facts<'order' | 'repair'>([
      number('服务单号', fwOrderNo),
      { label: '修补单号', value: repairOrderNo || '-', link: 'repair' },
      { ...time, badge },
    ])
  }
  return facts<'order' | 'repair'>([
    number('服务单号', order.fwOrderNumber),
    { ...number('门店单号', order.orderNumber), link: 'order' },
    { label: '销货单号', value: order.salesNumber || '-', badge },
    { ...time, badge: order.fwOrderUnpaidStatus },
  ])
}

/** Converts the customer type of a repair to that of an order. */
const orderCustomerTypes: Record<string, OrderParties['cusType']> = { RETAIL: 'LS', MEMBER: 'HY' }

function paidOrderParties(order: PaidOrder, { structureName }: PaymentRow): OrderParties {
  const hasContact = Boolean(order.contactPeople)
  return {
    ...order,
    structureCode: zhengzhouCodeByName(structureName),
    cusType: orderCustomerTypes[order.cusType ?? ''] ?? (order.cusType as OrderParties['cusType']),
    contactPeople: hasContact ? order.contactPeople : order.receiverName,
    contactPhone: hasContact ? order.contactPhone : order.receiverPhone,
    placed: { store: order.storeName, name: order.sellerName, phone: order.sellerPhone },
    home: { store: order.assistStoreName, name: order.assistEmpName, phone: order.assistEmpPhone },
  }
}

export function peopleAndSiteFacts(record: PaymentRecord, payment: PaymentRow) {
  const order = paidOrderOrRepair(record)
  const repair = record.fwRepairInfoDO
  const remark = order.orderRemarks || repair?.remarks || ''
  const site = order.shippingAddress
    ? withoutDoubledCity(order.shippingAddress)
    : repair && siteAddressLine(repair)
  return facts([
    ...peopleFacts(paidOrderParties(order, payment), { masked: true }),
    { label: '地址', value: site || '-', copy: Boolean(site), leads: true },
    // Old remarks can contain "undefined" by mistake.
    { label: '订单备注', value: remark.replace('undefined', '') || '无' },
  ])
}

// Goods

export interface PaidLine {
  goods: { goodsName?: string; sku?: string; coverImageUri?: string }
  line?: ArtLine
  level?: string
  /** Whether the line charges extra (补差) for a wall below the minimum area. */
  isTopUp?: boolean
  price: string
  quantity: string
  /** Shown in grey below the goods. */
  notes: string[]
  /** The amounts of the line, each with its label. */
  sums: string[]
}

export const paidGoodsLines = (order: PaidOrder) =>
  (order.maOrderGoodsDetailResponseList ?? []).map((goods): PaidLine => ({
    goods,
    line: goods.companyFlag,
    level: artLineTraits(goods.companyFlag).hasLevels ? goods.goodsLevelType : undefined,
    isTopUp: goods.sku?.includes('BUCHA'),
    price: `零售价 ${yuan(goods.unitPrice)}`,
    quantity: `数量 ${goods.decimalsQty ?? goods.qty ?? '-'}`,
    notes: workStepPriceTexts(goods),
    sums: [`小计 ${yuan(goods.subTotalPrice)}`, `应付款 ${yuan(goods.realPayment)}`],
  }))

/** Returns the repaired goods. A repair has no pictures: `pictures` contains those of the order's goods, by SKU. */
export const repairedGoodsLines = (
  record: PaymentRecord,
  pictures: Map<string | undefined, string | undefined>,
) =>
  (record.repairConstructInfoDOList ?? []).map((line): PaidLine => ({
    goods: { goodsName: line.skuName, sku: line.sku, coverImageUri: pictures.get(line.sku) },
    line: line.companyFlag,
    level: artLineTraits(line.companyFlag).hasLevelInRepairs ? line.goodsLevelType : undefined,
    price: `修补面积 ${moneyText(line.acreage)}平米`,
    quantity: '',
    notes: [`备注：${line.remarks || '-'}`],
    sums: [`修补金额 ${yuan(line.totalPrice)}`],
  }))

// Amounts

export function customerBillRows({ orderBillingDetail: bill = {} }: PaymentRecord): BillRow[] {
  const hasProcedures = sum([bill.addProcedure]) || sum([bill.subtractProcedure])
  return [
    billRow('商品总额', bill.totalGoodsPrice, { note: hasProcedures ? '(仅含商品)' : undefined }),
    ...rowUnlessZero(deductionRow('产品优惠', bill.totalActualPriceDiscount)),
    ...rowUnlessZero(billRow('加工序总额', bill.addProcedure)),
    ...rowUnlessZero(deductionRow('减工序总额', bill.subtractProcedure)),
    ...rowUnlessZero(billRow('补差金额', bill.buchaMoney)),
    deductionRow('会员折扣', bill.memberDiscount),
    deductionRow('优惠券折扣', bill.cashCouponDiscount),
    deductionRow('促销折扣', bill.promotionDiscount),
    billRow('附加费', bill.surcharge),
    billRow('订单应付金额', bill.amountPayable, { isTotal: true }),
  ]
}

export const repairBillRows = ({ fwOrderUnpaidInfo }: PaymentRecord): BillRow[] => [
  billRow('订单应付金额', fwOrderUnpaidInfo?.orderMoney, { isTotal: true }),
]

/** Returns the bill at the prices that the dealer pays to the company. */
export function dealerBillRows({ orderBillingDetail: bill = {} }: PaymentRecord): BillRow[] {
  const rows = [
    billRow('商品经销总额', bill.jxTotalGoodsPrice),
    ...rowUnlessZero(billRow('补差金额', bill.buchaMoney)),
    billRow('附加费', bill.surcharge),
    deductionRow('促销折扣', bill.jxPromotionDiscount),
  ]
  return [...rows, billRow('订单应付金额', sum(rows.map(({ amount }) => amount)), { isTotal: true })]
}

/**
 * Whether the order has dealer's prices, and the user may see them: only finance and the boss of the franchise store
 * do.
 */
export const seesDealerPrices = (record: PaymentRecord, { configArtInfo }: PaymentOpener) =>
  Boolean(
    paidOrderOrRepair(record).isJxSettlement &&
    (configArtInfo?.unpaidinfo || franchiseArtPayerRules().isBoss),
  )

/**
 * Returns the amount that is due, or that goes back, with its label. `at` tells whether it is the customer's price or
 * the dealer's. Undefined if the payment is cancelled and no money goes back.
 */
export function dueOrRefundAmount(record: PaymentRecord, payment: PaymentRow, at: PayingParty) {
  const standing = paymentState(record)
  if (payment.fwOrderUnpaidStatus === '已取消' || standing === 'void') return undefined
  const amount = paymentAmount(record, at)
  const isRefund = record.fwOrderUnpaidInfo?.orderType === 'CANCEL_ORDER' || Number(amount) < 0
  const isBack = standing === 'owedBack' || isRefund
  return { label: isBack ? '本次应退款金额' : '本次应付款金额', amount, isBack }
}

// Past payments

const paymentStepNames: Partial<Record<string, string>> = {
  DEPOSIT_ORDER: '定金',
  FIRST_ORDER: '首款',
  TAIL_ORDER: '尾款',
  CANCEL_ORDER: '退款',
}

/** Returns the step that was paid and the way of payment, such as "首款-微信". */
export function pastPaymentKind({ fwPayType, payTypeDesc, orderMoney }: PastPayment) {
  const step = fwPayType && paymentStepNames[fwPayType]
  if (step && payTypeDesc) return `${step}-${payTypeDesc}`
  const name = step || payTypeDesc
  return name && name !== '退款' && Number(orderMoney) < 0 ? `${name}-退款` : name || '无'
}

function dealerPaymentKind({ fwPayType, payTypeDesc, paymentType }: PastPayment) {
  const step = fwPayType && paymentStepNames[fwPayType]
  return [step, payTypeDesc || paymentType].filter(Boolean).join('-') || '无'
}

function pastPayment(payment: PastPayment, verb: '收款' | '付款', kind: string) {
  const { bankCode, replyCode, remarks, voucherPicture } = payment
  const amount = payment.orderMoney ?? payment.amount
  const told = facts([
    { label: `${verb}日期`, value: timeText(payment.orderTime ?? payment.payTime) },
    { label: `${verb}方式`, value: kind },
    bankCode && { label: '银行信息', value: bankCode },
    replyCode && { label: '交易凭证', value: replyCode },
    remarks && { label: '备注信息', value: remarks },
  ])
  return { told, amount, pictures: voucherPicture ? voucherPictures(payment) : undefined }
}

export type ShownPayment = ReturnType<typeof pastPayment>

export const receivedPayments = (record: PaymentRecord, payment: PaymentRow) =>
  isRepairPayment(payment)
    ? (record.repairPaymentDetailsDOList ?? []).map(one => pastPayment(one, '收款', one.payTypeDesc || '-'))
    : (record.payInfoList ?? []).map(one => pastPayment(one, '收款', pastPaymentKind(one)))

export const dealerPayments = ({ paymentDetailList = [] }: PaymentRecord) =>
  paymentDetailList.map(one => pastPayment(one, '付款', dealerPaymentKind(one)))
