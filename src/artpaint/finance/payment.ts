import type { OrderPlace } from '@/address/address'
import { amountIn, withFlags, withNumbers } from '@/core/answers'
import type { ArtLine } from '@/core/art-lines'
import type { ArtPaintPayment } from '@/core/constants'
import type { ArtRights } from '@/core/feeds'
import type { Amount } from '@/core/format'
import { post } from '@/core/request'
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

/** How the user can settle the payment. */
export interface Settlement {
  by: 'finance' | 'boss'
  kind: 'receipt' | 'refund'
  /** He can also give it back to the customer manager, who submits it anew. */
  canCancel: boolean
}

/** What was received for a cancelled order is paid back. What was paid back is not, a second time. */
function isSettled({ status, orderType, orderMoney }: LeftPayment, isOrderCancelled: boolean) {
  const wasRefund = orderType === 'CANCEL_ORDER' || Number(orderMoney) < 0
  return status === 'PAID' && (wasRefund || !isOrderCancelled)
}

export function settlementOf(record: PaymentRecord, opener: PaymentOpener): Settlement | undefined {
  const payment = record.fwOrderUnpaidInfo
  const { orderStatus, isJxSettlement } = paidOrder(record)
  const isOrderCancelled = orderStatus === 'CANCELED'
  if (!payment || opener.qdrActive !== '待处理' || isSettled(payment, isOrderCancelled)) return undefined
  const { status, orderType, paymentMethod, jxMinPayMoney, orderMoney } = payment
  const isBoss = paymentMethod === 'ONLINE' && bossPayRights().isBoss
  if (!isBoss && !opener.configArtInfo?.unpaidinfo) return undefined
  const isPaidBack = isOrderCancelled || status === 'CANCELED' || orderType === 'CANCEL_ORDER'
  const due = isBoss || isJxSettlement ? jxMinPayMoney : orderMoney
  // For the boss a first payment that comes to less than nothing is settled with the tail.
  const isNegative = Number(due) < 0 && !(isBoss && orderType === 'FIRST_ORDER')
  return {
    by: isBoss ? 'boss' : 'finance',
    kind: isPaidBack || isNegative ? 'refund' : 'receipt',
    // What a cancelled order gets back nobody could submit anew.
    canCancel: opener.orderItem.orderType !== 'DEPOSIT_ORDER' && !isPaidBack,
  }
}

/**
 * Nobody settles a payment of which the server does not say how much is due. Of a first payment it may say nothing: there
 * is nothing to pay then, or the tail settles it. Only a deposit has a highest amount of its own.
 */
export function checkDue(record: PaymentRecord, opener: PaymentOpener) {
  const settlement = settlementOf(record, opener)
  if (!settlement) return
  const { kind, by } = settlement
  const { orderType, jxMinPayMoney, jxOrderMoney, minPayMoney, orderMoney } = record.fwOrderUnpaidInfo!
  if (by === 'boss') {
    const hasRange = kind === 'receipt' && (orderType === 'INTENT_ORDER' || orderType === 'DEPOSIT_ORDER')
    amountIn(jxMinPayMoney ?? (orderType === 'FIRST_ORDER' ? 0 : undefined))
    amountIn(jxOrderMoney ?? (hasRange ? undefined : 0))
  } else if (paidOrder(record).isJxSettlement) amountIn(jxMinPayMoney)
  else amountIn(kind === 'refund' ? (minPayMoney ?? orderMoney) : minPayMoney)
}
