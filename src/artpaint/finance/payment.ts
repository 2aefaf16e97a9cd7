import type { OrderPlace } from '@/address/address'
import { requiredAmount, withBooleans, withNumbers } from '@/core/server/answers'
import type { ArtLine } from '@/core/trade/art-lines'
import type { ArtPaintPayment } from '@/core/trade/constants'
import type { ArtRights } from '@/core/server/feeds'
import { minus, sum, type Amount } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { franchiseArtPayerRules } from '@/core/rules'
import { me } from '@/core/user'
import type { ArtPaintOrder, RepairSummary, ArtSurcharge } from '../order'
import type { OrderParties } from '../people'

// A payment of art paint that a customer manager has left to finance, or to the boss of a franchise store: what the
// server sends about it, and who may settle it.

/**
 * What the list of payments tells the screen of a payment. Only these fields show whether a repair or an order is paid.
 */
export interface PaymentRow {
  orderNumber: string
  orderType: ArtPaintPayment | 'CANCEL_ORDER' | 'REPAIR_ORDER'
  orderTypeDesc?: string
  /** The state that the list shows, such as "待退款". */
  fwOrderUnpaidStatus?: string
  structureName?: string
}

export interface PaymentOpener {
  orderItem: PaymentRow
  /** The tab of the list that contains the payment. Only payments in "待处理" can be settled. */
  qdrActive: '待处理' | '已处理' | '已取消'
  configArtInfo?: ArtRights
}

export interface DelegatedPayment {
  /** The number of the payment. For a repair, the number of the repair. */
  orderNo: string
  /** `CANCEL_ORDER` pays back the money for a cancelled order. */
  orderType: ArtPaintPayment | 'CANCEL_ORDER' | 'REPAIR_ORDER'
  fwOrderNo?: string
  status: 'UNPAID' | 'PAID' | 'CANCELED'
  /** Who settles the payment: finance, or with `ONLINE` the boss of the franchise store. */
  paymentMethod?: 'FINANCE' | 'ONLINE'
  /** The amount at the customer's price. The customer gets a negative amount back. */
  orderMoney?: Amount
  minPayMoney?: Amount
  /** The highest amount that the dealer can pay to the company, at the dealer's price. */
  jxOrderMoney?: Amount
  /** The lowest amount that the dealer can pay to the company. */
  jxMinPayMoney?: Amount
  /** The pictures with which the customer manager proves the payment, joined by commas. */
  voucherPicture?: string
  /** The day on which the money has arrived, as the customer manager says. */
  transferTime?: string
}

export interface PaidOrder
  extends
    Omit<OrderParties, 'placed' | 'home' | 'structureCode' | 'cusType'>,
    Pick<
      ArtPaintOrder,
      'storeName' | 'sellerName' | 'sellerPhone' | 'assistStoreName' | 'assistEmpName' | 'assistEmpPhone'
    > {
  orderStatus?: string
  orderStatusDesc?: string
  /** The state of the payment, as a text of the server. */
  fwOrderUnpaidStatus?: string
  fwOrderNumber?: string
  orderNumber?: string
  salesNumber?: string
  /** The time in milliseconds. Repairs can also have a text, or an object with the year, month and so on. */
  createTime?: number | RepairSummary['createTime']
  /** Orders call retail customers `LS` and members `HY`. Repairs call them `RETAIL` and `MEMBER`. */
  cusType?: ArtPaintOrder['cusType'] | 'RETAIL' | 'MEMBER'
  receiverName?: string
  receiverPhone?: string
  shippingAddress?: string
  orderRemarks?: string
  /** Whether a dealer pays the company for this order, at the dealer's price. */
  isJxSettlement?: boolean
  maOrderGoodsDetailResponseList?: PaidGoods[]
}

export interface PaidGoods {
  sku?: string
  goodsName?: string
  coverImageUri?: string
  companyFlag?: ArtLine
  goodsLevelType?: string
  unitPrice?: Amount
  decimalsQty?: Amount
  qty?: Amount
  addProcedure?: Amount
  subtractProcedure?: Amount
  subTotalPrice?: Amount
  realPayment?: Amount
}

export interface PaidRepair extends PaidOrder, OrderPlace {
  fwOrderNo?: string
  repairOrderNo?: string
  remarks?: string
}

export interface RepairedGoods {
  sku?: string
  skuName?: string
  companyFlag?: ArtLine
  goodsLevelType?: string
  acreage?: Amount
  totalPrice?: Amount
  remarks?: string
}

export interface PaidBill {
  totalGoodsPrice?: Amount
  totalActualPriceDiscount?: Amount
  addProcedure?: Amount
  subtractProcedure?: Amount
  buchaMoney?: Amount
  memberDiscount?: Amount
  cashCouponDiscount?: Amount
  promotionDiscount?: Amount
  surcharge?: Amount
  amountPayable?: Amount
  jxTotalGoodsPrice?: Amount
  jxPromotionDiscount?: Amount
}

/** Money that was received or paid back. */
export interface PastPayment {
  /** The time in milliseconds. Payments for repairs and those of dealers have `payTime` instead. */
  orderTime?: number
  payTime?: number | RepairSummary['createTime']
  orderMoney?: Amount
  amount?: Amount
  fwPayType?: ArtPaintPayment | 'CANCEL_ORDER'
  payTypeDesc?: string
  paymentType?: string
  bankCode?: string
  replyCode?: string
  remarks?: string
  voucherPicture?: string
}

/** The pre-deposits from which finance can take money. */
export type PreDepositType = 'ST_PREPAY' | 'CUS_PREPAY' | 'CASH_COMPANY_PREPAY' | 'SELLER_PREPAY'

/** The server's answer about a payment. It also contains the balance of each pre-deposit. */
export interface PaymentRecord extends Partial<Record<PreDepositType, Amount>> {
  fwOrderUnpaidInfo?: DelegatedPayment
  maOrderDetail?: PaidOrder
  orderBillingDetail?: PaidBill
  payInfoList?: PastPayment[]
  /** What the dealer has paid to the company. */
  paymentDetailList?: PastPayment[]
  surchargeInfoList?: ArtSurcharge[]
  fwRepairInfoDO?: PaidRepair
  repairConstructInfoDOList?: RepairedGoods[]
  repairPaymentDetailsDOList?: PastPayment[]
  /** The banks at which money can arrive. */
  bankList?: { code: string }[]
  /** The codes of the ways in which money can arrive or go back, such as `CASH`. */
  paymentTypes?: string[]
  /** The balance of the store, from which the boss can pay. */
  storePreDeposit?: Amount
}

/** An empty text in these fields means that the amount is missing. It must not count as 0. */
const amountFields = ['orderMoney', 'minPayMoney', 'jxOrderMoney', 'jxMinPayMoney']
/** The server sends these times as numbers or as texts. */
const timeFields = ['createTime', 'orderTime', 'payTime']

export async function loadPayment({ orderNumber, orderType }: PaymentRow) {
  const fields = { ...me(), orderNumber, orderType }
  const record = await post<PaymentRecord | undefined>('/app/artLacquer/getUnpaidInfoDetail', fields)
  return withNumbers(withBooleans(record, ['isJxSettlement']), [...amountFields, ...timeFields])
}

export const isRepairPayment = ({ orderType, orderTypeDesc }: PaymentRow) =>
  orderType === 'REPAIR_ORDER' || orderTypeDesc === '修补单'

export const paidOrderOrRepair = ({ maOrderDetail, fwRepairInfoDO }: PaymentRecord): PaidOrder =>
  maOrderDetail ?? fwRepairInfoDO ?? {}

export const voucherPictures = ({ voucherPicture = '' }: { voucherPicture?: string }) =>
  voucherPicture.split(',').filter(Boolean)

/** The customer pays the dealer. The dealer pays the company, at the dealer's own prices. */
export type PayingParty = 'customer' | 'dealer'

/** Returns whose money finance receives or pays back. */
export const partyPayingFinance = (record: PaymentRecord): PayingParty =>
  paidOrderOrRepair(record).isJxSettlement && record.fwOrderUnpaidInfo?.paymentMethod === 'FINANCE'
    ? 'dealer'
    : 'customer'

/** Returns the amount at the price of the party that pays. A negative amount is a refund. */
function signedAmount(record: PaymentRecord) {
  const { paymentMethod, orderMoney, jxMinPayMoney } = record.fwOrderUnpaidInfo ?? {}
  const isDealers = paymentMethod === 'ONLINE' || paidOrderOrRepair(record).isJxSettlement
  return Number((isDealers ? jxMinPayMoney : undefined) ?? orderMoney)
}

/** The payment for an intent order is a deposit, too. */
const paidStep = (kind?: string) => (kind === 'INTENT_ORDER' ? 'DEPOSIT_ORDER' : kind)

/** Returns the money that was received for this step of the order, less what has gone back. Repairs have no steps. */
function amountReceived(record: PaymentRecord, from: PayingParty) {
  const { payInfoList = [], paymentDetailList = [], repairPaymentDetailsDOList = [] } = record
  const step = paidStep(record.fwOrderUnpaidInfo?.orderType)
  const isOwn = ({ fwPayType }: PastPayment) => !fwPayType || paidStep(fwPayType) === step
  const all = from === 'dealer' ? paymentDetailList : [...payInfoList, ...repairPaymentDetailsDOList]
  return sum(all.filter(isOwn).map(({ orderMoney, amount }) => orderMoney ?? amount))
}

/**
 * Returns the state of a payment:
 * `open`: not settled yet.
 * `paid`: settled. A finished refund is `paid`, too, so that the money can't go back twice.
 * `owedBack`: the payment or its order is cancelled, and money still has to go back.
 * `void`: cancelled, and no money has to go back.
 */
export function paymentState(record: PaymentRecord): 'open' | 'paid' | 'owedBack' | 'void' {
  const { status, orderType } = record.fwOrderUnpaidInfo ?? {}
  const isCancelled = status === 'CANCELED' || paidOrderOrRepair(record).orderStatus === 'CANCELED'
  const isRefund = orderType === 'CANCEL_ORDER' || signedAmount(record) < 0
  if (status === 'PAID') return isCancelled && !isRefund ? 'owedBack' : 'paid'
  if (!isCancelled) return orderType === 'CANCEL_ORDER' ? 'owedBack' : 'open'
  const hasComeIn = amountReceived(record, 'customer') > 0 || amountReceived(record, 'dealer') > 0
  return isRefund || hasComeIn ? 'owedBack' : 'void'
}

/** A refund is limited to the money that was received. */
export function paymentAmount(record: PaymentRecord, payer: PayingParty) {
  const { orderMoney, jxMinPayMoney } = record.fwOrderUnpaidInfo ?? {}
  const amount = payer === 'dealer' ? jxMinPayMoney : orderMoney
  const received = paymentState(record) === 'owedBack' ? amountReceived(record, payer) : 0
  return received > 0 && minus(amount, received) > 0 ? received : amount
}

export interface SettlementRights {
  by: 'finance' | 'boss'
  kind: 'receipt' | 'refund'
  /** Whether the user can also return the payment to the customer manager, who then submits it again. */
  canCancel: boolean
}

/** Undefined if the user may not settle the payment, or if it is finished. */
export function settlementRights(record: PaymentRecord, opener: PaymentOpener): SettlementRights | undefined {
  const payment = record.fwOrderUnpaidInfo
  const standing = paymentState(record)
  const isOver = standing === 'paid' || standing === 'void'
  if (!payment || opener.qdrActive !== '待处理' || isOver) return undefined
  const isBoss = payment.paymentMethod === 'ONLINE' && franchiseArtPayerRules().isBoss
  if (!isBoss && !opener.configArtInfo?.unpaidinfo) return undefined
  const isPaidBack = standing === 'owedBack'
  // The boss gets no refund for a negative first payment: the last payment settles it.
  const isNegative = signedAmount(record) < 0 && !(isBoss && payment.orderType === 'FIRST_ORDER')
  return {
    by: isBoss ? 'boss' : 'finance',
    kind: isPaidBack || isNegative ? 'refund' : 'receipt',
    // A deposit can't be returned to the customer manager. Money that is owed back after a cancellation can't either,
    // because the customer manager could not submit it again.
    canCancel: opener.orderItem.orderType !== 'DEPOSIT_ORDER' && !isPaidBack,
  }
}

/**
 * Throws if the server hasn't sent the amount that the boss needs: the highest amount for a deposit, the lowest for
 * other payments and refunds. A first payment needs none, because the last payment settles the rest.
 */
export function mustHaveBossAmounts(record: PaymentRecord, opener: PaymentOpener) {
  const settlement = settlementRights(record, opener)
  if (settlement?.by !== 'boss') return
  const { orderType, jxMinPayMoney, jxOrderMoney } = record.fwOrderUnpaidInfo!
  const isDeposit = paidStep(orderType) === 'DEPOSIT_ORDER'
  requiredAmount(jxMinPayMoney ?? (isDeposit || orderType === 'FIRST_ORDER' ? 0 : undefined))
  requiredAmount(jxOrderMoney ?? (isDeposit && settlement.kind === 'receipt' ? undefined : 0))
}
