import type { OrderPlace } from '@/address/address'
import { amountIn, withFlags, withNumbers } from '@/core/server/answers'
import type { ArtLine } from '@/core/trade/art-lines'
import type { ArtPaintPayment } from '@/core/trade/constants'
import type { ArtRights } from '@/core/server/feeds'
import { minus, sum, type Amount } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { bossPayRights } from '@/core/rules'
import { me } from '@/core/user'
import type { ArtPaintOrder, RepairSummary, Surcharge } from '../order'
import type { Parties } from '../people'

// A payment of art paint that a customer manager has left to finance, or to the boss of a franchise store: what the
// server says of it, and who may do what with it.

/** A payment as the list names it. Only this tells the payments of repairs from those of orders. */
export interface PaymentRow {
  orderNumber: string
  orderType: ArtPaintPayment | 'CANCEL_ORDER' | 'REPAIR_ORDER'
  orderTypeDesc?: string
  /** "待退款" */
  fwOrderUnpaidStatus?: string
  structureName?: string
}

export interface PaymentOpener {
  orderItem: PaymentRow
  /** The tab of the list. It decides what can be done, even when the payment has changed since. */
  qdrActive: '待处理' | '已处理' | '已取消'
  configArtInfo?: ArtRights
}

export interface LeftPayment {
  /** Of the payment's own order, or of the repair. */
  orderNo: string
  /** "CANCEL_ORDER": a cancelled order is paid back. */
  orderType: ArtPaintPayment | 'CANCEL_ORDER' | 'REPAIR_ORDER'
  fwOrderNo?: string
  status: 'UNPAID' | 'PAID' | 'CANCELED'
  /** To whom it was left: "ONLINE" is the boss. */
  paymentMethod?: 'FINANCE' | 'ONLINE'
  /** Below zero it is paid back. A dealer has prices of his own. */
  orderMoney?: Amount
  minPayMoney?: Amount
  jxOrderMoney?: Amount
  jxMinPayMoney?: Amount
  /** The customer manager's pictures, joined by commas, and the day on which the money is said to have arrived. */
  voucherPicture?: string
  transferTime?: string
}

/** The order that is paid. */
export interface PaidOrder
  extends
    Omit<Parties, 'placed' | 'home' | 'structureCode' | 'cusType'>,
    Pick<
      ArtPaintOrder,
      'storeName' | 'sellerName' | 'sellerPhone' | 'assistStoreName' | 'assistEmpName' | 'assistEmpPhone'
    > {
  orderStatus?: string
  orderStatusDesc?: string
  /** How far the payment is, in the server's words. */
  fwOrderUnpaidStatus?: string
  fwOrderNumber?: string
  orderNumber?: string
  salesNumber?: string
  /** Milliseconds; of a repair also a text or a record. */
  createTime?: number | RepairSummary['createTime']
  /** Repairs name members and designers by the last two. */
  cusType?: ArtPaintOrder['cusType'] | 'RETAIL' | 'MEMBER'
  receiverName?: string
  receiverPhone?: string
  shippingAddress?: string
  orderRemarks?: string
  /** The dealer pays the company at prices of his own. */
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

/** The repair that is paid. */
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

/** Money that has come in, or was paid back. */
export interface PastPayment {
  /** Milliseconds; of a repair also a text or a record. */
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

/** Pre-deposits that finance can take money from. */
export type Prepaid = 'ST_PREPAY' | 'CUS_PREPAY' | 'CASH_COMPANY_PREPAY' | 'SELLER_PREPAY'

export interface PaymentRecord extends Partial<Record<Prepaid, Amount>> {
  fwOrderUnpaidInfo?: LeftPayment
  maOrderDetail?: PaidOrder
  orderBillingDetail?: PaidBill
  payInfoList?: PastPayment[]
  /** What the dealer has paid. */
  paymentDetailList?: PastPayment[]
  surchargeInfoList?: Surcharge[]
  fwRepairInfoDO?: PaidRepair
  repairConstructInfoDOList?: RepairedGoods[]
  repairPaymentDetailsDOList?: PastPayment[]
  /** Where money arrives, and the ways in which it can. */
  bankList?: { code: string }[]
  paymentTypes?: string[]
  /** The balance from which the boss can pay. */
  storePreDeposit?: Amount
}

/** Of these it matters whether they are there. */
const amounts = ['orderMoney', 'minPayMoney', 'jxOrderMoney', 'jxMinPayMoney']
/** They can come as texts. */
const milliseconds = ['createTime', 'orderTime', 'payTime']

export async function loadPayment({ orderNumber, orderType }: PaymentRow) {
  const fields = { ...me(), orderNumber, orderType }
  const record = await post<PaymentRecord | undefined>('/app/artLacquer/getUnpaidInfoDetail', fields)
  return withNumbers(withFlags(record, ['isJxSettlement']), [...amounts, ...milliseconds])
}

export const isRepairPayment = ({ orderType, orderTypeDesc }: PaymentRow) =>
  orderType === 'REPAIR_ORDER' || orderTypeDesc === '修补单'

export const paidOrder = ({ maOrderDetail, fwRepairInfoDO }: PaymentRecord): PaidOrder =>
  maOrderDetail ?? fwRepairInfoDO ?? {}

export const picturesOf = ({ voucherPicture = '' }: { voucherPicture?: string }) =>
  voucherPicture.split(',').filter(Boolean)

/** A customer pays his dealer, and the dealer the company at prices of his own. */
export type Payer = 'customer' | 'dealer'

/** Whose money finance receives, or pays back. */
export const financePayer = (record: PaymentRecord): Payer =>
  paidOrder(record).isJxSettlement && record.fwOrderUnpaidInfo?.paymentMethod === 'FINANCE'
    ? 'dealer'
    : 'customer'

/** What whoever settles the payment pays, or gets back below zero. */
function priceOf(record: PaymentRecord) {
  const { paymentMethod, orderMoney, jxMinPayMoney } = record.fwOrderUnpaidInfo ?? {}
  const isDealers = paymentMethod === 'ONLINE' || paidOrder(record).isJxSettlement
  return Number((isDealers ? jxMinPayMoney : undefined) ?? orderMoney)
}

/** An intent order begins with its deposit, too. */
const stepOf = (kind?: string) => (kind === 'INTENT_ORDER' ? 'DEPOSIT_ORDER' : kind)

/** What came in for this payment, and not for another step, and has not gone back. Repairs have no steps. */
function receivedFor(record: PaymentRecord, from: Payer) {
  const { payInfoList = [], paymentDetailList = [], repairPaymentDetailsDOList = [] } = record
  const step = stepOf(record.fwOrderUnpaidInfo?.orderType)
  const isOwn = ({ fwPayType }: PastPayment) => !fwPayType || stepOf(fwPayType) === step
  const all = from === 'dealer' ? paymentDetailList : [...payInfoList, ...repairPaymentDetailsDOList]
  return sum(all.filter(isOwn).map(({ orderMoney, amount }) => orderMoney ?? amount))
}

/**
 * How a payment stands. Once it, or its order, is cancelled, only what came in goes back; without any it is void. What was
 * paid back does not go back a second time.
 */
export function standingOf(record: PaymentRecord): 'open' | 'paid' | 'owedBack' | 'void' {
  const { status, orderType } = record.fwOrderUnpaidInfo ?? {}
  const isCancelled = status === 'CANCELED' || paidOrder(record).orderStatus === 'CANCELED'
  const isRefund = orderType === 'CANCEL_ORDER' || priceOf(record) < 0
  if (status === 'PAID') return isCancelled && !isRefund ? 'owedBack' : 'paid'
  if (!isCancelled) return orderType === 'CANCEL_ORDER' ? 'owedBack' : 'open'
  const hasComeIn = receivedFor(record, 'customer') > 0 || receivedFor(record, 'dealer') > 0
  return isRefund || hasComeIn ? 'owedBack' : 'void'
}

/** What the payment comes to. No more goes back than came in. */
export function amountFor(record: PaymentRecord, payer: Payer) {
  const { orderMoney, jxMinPayMoney } = record.fwOrderUnpaidInfo ?? {}
  const amount = payer === 'dealer' ? jxMinPayMoney : orderMoney
  const received = standingOf(record) === 'owedBack' ? receivedFor(record, payer) : 0
  return received > 0 && minus(amount, received) > 0 ? received : amount
}

/** How the user can settle the payment. */
export interface Settlement {
  by: 'finance' | 'boss'
  kind: 'receipt' | 'refund'
  /** He can also give it back to the customer manager, who submits it anew. */
  canCancel: boolean
}

export function settlementOf(record: PaymentRecord, opener: PaymentOpener): Settlement | undefined {
  const payment = record.fwOrderUnpaidInfo
  const standing = standingOf(record)
  const isOver = standing === 'paid' || standing === 'void'
  if (!payment || opener.qdrActive !== '待处理' || isOver) return undefined
  const isBoss = payment.paymentMethod === 'ONLINE' && bossPayRights().isBoss
  if (!isBoss && !opener.configArtInfo?.unpaidinfo) return undefined
  const isPaidBack = standing === 'owedBack'
  // For the boss a first payment that comes to less than nothing is settled with the tail.
  const isNegative = priceOf(record) < 0 && !(isBoss && payment.orderType === 'FIRST_ORDER')
  return {
    by: isBoss ? 'boss' : 'finance',
    kind: isPaidBack || isNegative ? 'refund' : 'receipt',
    // What a cancelled order gets back nobody could submit anew.
    canCancel: opener.orderItem.orderType !== 'DEPOSIT_ORDER' && !isPaidBack,
  }
}

/**
 * A boss settles no payment of which the server does not say how much is due. At first it may say nothing: then he can pay
 * nothing, too, and the tail settles it. Only a deposit has a highest amount of its own.
 */
export function checkBossDue(record: PaymentRecord, opener: PaymentOpener) {
  const settlement = settlementOf(record, opener)
  if (settlement?.by !== 'boss') return
  const { orderType, jxMinPayMoney, jxOrderMoney } = record.fwOrderUnpaidInfo!
  const isDeposit = stepOf(orderType) === 'DEPOSIT_ORDER'
  amountIn(jxMinPayMoney ?? (isDeposit || orderType === 'FIRST_ORDER' ? 0 : undefined))
  amountIn(jxOrderMoney ?? (isDeposit && settlement.kind === 'receipt' ? undefined : 0))
}
