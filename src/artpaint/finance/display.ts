import { withoutDoubledCity } from '@/address/municipalities'
import { traitsOf, type ArtLine } from '@/core/trade/art-lines'
import { procedurePrices } from '@/core/trade/art-paint'
import { shortenedMoment, textOfMoment } from '@/core/texts/dates'
import { moneyText, sum, yuan } from '@/core/texts/format'
import { bossPayRights, companyNamed } from '@/core/rules'
import { row, some, takenOff, type BillRow } from '@/ui/bill-rows'
import { facts } from '@/ui/facts'
import type { State } from '@/ui/status-text'
import { peopleFacts, siteLine, type Parties } from '../people'
import {
  amountFor,
  isRepairPayment,
  paidOrder,
  picturesOf,
  standingOf,
  type PaidOrder,
  type PastPayment,
  type Payer,
  type PaymentOpener,
  type PaymentRecord,
  type PaymentRow,
} from './payment'

// What the detail of a payment tells of it, and of the order or repair behind it.

/** Orders send milliseconds, repairs a text or a record. */
const timeText = (time: PaidOrder['createTime']) =>
  (typeof time === 'number' ? textOfMoment(time, 'isHMS') : shortenedMoment('isHMS', time)) || '-'

// Numbers and people

const states: Partial<Record<string, { text: string; state: State }>> = {
  UNPAID: { text: '待付款', state: 'act' },
  PAID: { text: '已付款', state: 'over' },
  CANCELED: { text: '已取消', state: 'over' },
}

export function statusOf(record: PaymentRecord, payment: PaymentRow) {
  const { orderStatus = '', orderStatusDesc: said } = paidOrder(record)
  if (payment.fwOrderUnpaidStatus === '已取消') return states.CANCELED
  if (!isRepairPayment(payment)) return states[orderStatus]
  const known = states[record.fwOrderUnpaidInfo?.status ?? '']
  return said ? { state: known?.state, text: said } : known
}

/** What whoever would settle a payment reads when others have done so, or have cancelled it. */
export function overText({ fwOrderUnpaidInfo }: PaymentRecord, { qdrActive }: PaymentOpener) {
  const mayHaveArrived = qdrActive === '已取消' && picturesOf(fwOrderUnpaidInfo ?? {}).length > 0
  return mayHaveArrived
    ? '该笔支付已取消！若凭证中的款项已到账，请联系客户经理核对。'
    : `该笔支付${qdrActive}，无需再操作！`
}

export function numberFacts(record: PaymentRecord, payment: PaymentRow) {
  const order = paidOrder(record)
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

/** Repairs name members and designers in another way. */
const customerKinds: Record<string, Parties['cusType']> = { RETAIL: 'LS', MEMBER: 'HY' }

function partiesOf(order: PaidOrder, { structureName }: PaymentRow): Parties {
  const hasContact = Boolean(order.contactPeople)
  return {
    ...order,
    structureCode: companyNamed(structureName),
    cusType: customerKinds[order.cusType ?? ''] ?? (order.cusType as Parties['cusType']),
    contactPeople: hasContact ? order.contactPeople : order.receiverName,
    contactPhone: hasContact ? order.contactPhone : order.receiverPhone,
    placed: { store: order.storeName, name: order.sellerName, phone: order.sellerPhone },
    home: { store: order.assistStoreName, name: order.assistEmpName, phone: order.assistEmpPhone },
  }
}

export function otherFacts(record: PaymentRecord, payment: PaymentRow) {
  const order = paidOrder(record)
  const repair = record.fwRepairInfoDO
  const remark = order.orderRemarks || repair?.remarks || ''
  const site = order.shippingAddress ? withoutDoubledCity(order.shippingAddress) : repair && siteLine(repair)
  return facts([
    ...peopleFacts(partiesOf(order, payment), { masked: true }),
    { label: '地址', value: site || '-', copy: Boolean(site), leads: true },
    // A former version of the app wrote this word into remarks.
    { label: '订单备注', value: remark.replace('undefined', '') || '无' },
  ])
}

// Goods

export interface PaidLine {
  goods: { goodsName?: string; sku?: string; coverImageUri?: string }
  line?: ArtLine
  level?: string
  /** Make-up for an area that is too small. */
  isTopUp?: boolean
  price: string
  quantity: string
  /** In small type under it. */
  notes: string[]
  /** What it comes to. */
  sums: string[]
}

export const goodsLines = (order: PaidOrder) =>
  (order.maOrderGoodsDetailResponseList ?? []).map((goods): PaidLine => ({
    goods,
    line: goods.companyFlag,
    level: traitsOf(goods.companyFlag).hasLevels ? goods.goodsLevelType : undefined,
    isTopUp: goods.sku?.includes('BUCHA'),
    price: `零售价 ${yuan(goods.unitPrice)}`,
    quantity: `数量 ${goods.decimalsQty ?? goods.qty ?? '-'}`,
    notes: procedurePrices(goods),
    sums: [`小计 ${yuan(goods.subTotalPrice)}`, `应付款 ${yuan(goods.realPayment)}`],
  }))

/** `pictures`: of the repaired order's goods, by their number. */
export const repairLines = (record: PaymentRecord, pictures: Map<string | undefined, string | undefined>) =>
  (record.repairConstructInfoDOList ?? []).map((line): PaidLine => ({
    goods: { goodsName: line.skuName, sku: line.sku, coverImageUri: pictures.get(line.sku) },
    line: line.companyFlag,
    level: traitsOf(line.companyFlag).hasLevelInRepairs ? line.goodsLevelType : undefined,
    price: `修补面积 ${moneyText(line.acreage)}平米`,
    quantity: '',
    notes: [`备注：${line.remarks || '-'}`],
    sums: [`修补金额 ${yuan(line.totalPrice)}`],
  }))

// Amounts

export function billOf({ orderBillingDetail: bill = {} }: PaymentRecord): BillRow[] {
  const hasProcedures = sum([bill.addProcedure]) || sum([bill.subtractProcedure])
  return [
    row('商品总额', bill.totalGoodsPrice, { note: hasProcedures ? '(仅含商品)' : undefined }),
    ...some(takenOff('产品优惠', bill.totalActualPriceDiscount)),
    ...some(row('加工序总额', bill.addProcedure)),
    ...some(takenOff('减工序总额', bill.subtractProcedure)),
    ...some(row('补差金额', bill.buchaMoney)),
    takenOff('会员折扣', bill.memberDiscount),
    takenOff('优惠券折扣', bill.cashCouponDiscount),
    takenOff('促销折扣', bill.promotionDiscount),
    row('附加费', bill.surcharge),
    row('订单应付金额', bill.amountPayable, { isTotal: true }),
  ]
}

export const repairBill = ({ fwOrderUnpaidInfo }: PaymentRecord): BillRow[] => [
  row('订单应付金额', fwOrderUnpaidInfo?.orderMoney, { isTotal: true }),
]

/** At the dealer's prices. */
export function dealerBill({ orderBillingDetail: bill = {} }: PaymentRecord): BillRow[] {
  const rows = [
    row('商品经销总额', bill.jxTotalGoodsPrice),
    ...some(row('补差金额', bill.buchaMoney)),
    row('附加费', bill.surcharge),
    takenOff('促销折扣', bill.jxPromotionDiscount),
  ]
  return [...rows, row('订单应付金额', sum(rows.map(({ amount }) => amount)), { isTotal: true })]
}

/** What a dealer pays is for finance and for himself. */
export const seesDealer = (record: PaymentRecord, { configArtInfo }: PaymentOpener) =>
  Boolean(paidOrder(record).isJxSettlement && (configArtInfo?.unpaidinfo || bossPayRights().isBoss))

/** What this payment comes to, at the customer's price or at the dealer's; nothing for one that was cancelled. */
export function dueOf(record: PaymentRecord, payment: PaymentRow, at: Payer) {
  const standing = standingOf(record)
  if (payment.fwOrderUnpaidStatus === '已取消' || standing === 'void') return undefined
  const amount = amountFor(record, at)
  const isRefund = record.fwOrderUnpaidInfo?.orderType === 'CANCEL_ORDER' || Number(amount) < 0
  const isBack = standing === 'owedBack' || isRefund
  return { label: isBack ? '本次应退款金额' : '本次应付款金额', amount, isBack }
}

// Past payments

const steps: Partial<Record<string, string>> = {
  DEPOSIT_ORDER: '定金',
  FIRST_ORDER: '首款',
  TAIL_ORDER: '尾款',
  CANCEL_ORDER: '退款',
}

/** How money came in, or went back. */
export function kindText({ fwPayType, payTypeDesc, orderMoney }: PastPayment) {
  const step = fwPayType && steps[fwPayType]
  if (step && payTypeDesc) return `${step}-${payTypeDesc}`
  const name = step || payTypeDesc
  return name && name !== '退款' && Number(orderMoney) < 0 ? `${name}-退款` : name || '无'
}

function dealerKindText({ fwPayType, payTypeDesc, paymentType }: PastPayment) {
  const step = fwPayType && steps[fwPayType]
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
  return { told, amount, pictures: voucherPicture ? picturesOf(payment) : undefined }
}

export type ShownPayment = ReturnType<typeof pastPayment>

export const receivedPayments = (record: PaymentRecord, payment: PaymentRow) =>
  isRepairPayment(payment)
    ? (record.repairPaymentDetailsDOList ?? []).map(one => pastPayment(one, '收款', one.payTypeDesc || '-'))
    : (record.payInfoList ?? []).map(one => pastPayment(one, '收款', kindText(one)))

export const dealerPayments = ({ paymentDetailList = [] }: PaymentRecord) =>
  paymentDetailList.map(one => pastPayment(one, '付款', dealerKindText(one)))
