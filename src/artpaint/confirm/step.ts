import { reactive } from 'vue'
import { addressAt, type Address, type OrderPlace } from '@/address/address'
import type { Recount } from '@/checkout/coupons'
import type { CashCoupon, Coins } from '@/checkout/order-draft'
import type { ArtPaintPayment } from '@/core/trade/constants'
import type { Amount } from '@/core/texts/format'
import { servedCustomer, type ServedCustomer } from '@/core/user/staff'
import type { Designer } from '@/popups/people/designers'
import type { ChosenSeller } from '@/popups/people/sellers'
import { joinCarts, type CartLine, type Decoration, type EffectCarts } from '../cart'
import { isFirm, type PricedOrder, type ProofingOrder } from '../goods'
import type { OrderPayment, Surcharge } from '../order'
import type { Trial } from '../trial'

// One step in the payment of an art-paint order: what its opener has handed over, what the server says of it, and all
// that the user has entered. What is shown, due and sent follows from it.

/** What the opener hands over. */
export interface StepExtras extends EffectCarts {
  orderType: Exclude<ArtPaintPayment, 'REPLENISHMENT_ORDER'>
  /** The goods as the opener shows them. */
  list?: CartLine[]
  trialInfo?: Trial
  decoration?: Decoration | ''
  /** How the goods reach the site. */
  sysDeliveryType?: string
  /** The customer of a new order, and what he is. */
  cusId?: number | string
  customerType?: string
  /** The request for sample boards that the order is made from. */
  proofingOrderInfo?: ProofingOrder & { baseInfo?: Site }
  promotionsGiftList?: object[]
  couponGoodsList?: object[]
  /** The intent order that gets these effects. Nothing is paid then. */
  orderInfo?: PricedOrder

  // Of an order that exists
  artLacquerNo?: string
  /** Of its first payment order; all later requests name it. */
  depositOrderNo?: string
  cusDic?: { customerId: number | string; customerType?: string }
  addressDic?: Site & { contactPeople?: string; contactPhone?: string; ascriptionSeller?: boolean }
}

/** Where the walls are, as orders name it. */
export interface Site extends OrderPlace {
  receiver?: string
  receiverPhone?: string
  ownerName?: string
  ownerPhone?: string
}

/** The step as the server prices it. Nobody edits it. */
export interface Settlement {
  promotionInfo?: object[]
  /** Lines that bring small areas up to the least, by product line. */
  xiaoguobucha?: Record<string, TopUp>
  buchaMoney?: Amount
  /** The number of the paper sales note is asked for. */
  isShowNumber?: boolean
  /** Of the decoration company. */
  storeCreditMoney?: number
  /** What a small decoration firm got back for goods, and how much of it may pay this step. */
  storeSubvention?: number
  maxSubvention?: number

  // Of a new order
  totalGoodsInfo?: CartLine[]
  totalPrice?: Amount
  addProcedure?: Amount
  subtractProcedure?: Amount
  memberDiscount?: Amount
  orderDiscount?: Amount
  totalOrderAmount?: Amount
  /** The bounds of its deposit. */
  depositOrderLeast?: Amount
  depositOrderMost?: Amount
  quenCoin?: Coins
  /** False: the customer belongs to another seller, who alone sees his phone. */
  ascriptionSeller?: boolean

  // Of a later payment
  orderBillingDetails?: Billing
  orderGoodsInfos?: OrderedGoods[]
  /** The payments so far. */
  artLacquerOrderInfoDOList?: PaidStep[]
  orderSurchargeInfoVOList?: Surcharge[]
  /** The least that must have been paid after the first payment. */
  firstOrderPayTotalMoney?: Amount
  /** The least that a franchise store pays. There without a value, it counts as 0. */
  jxMinPayMoney?: Amount
  /** Who pays for a franchise store. */
  isJxSettlement?: 'ONLINE' | 'FINANCE' | ''
  designerName?: string
  designerPhone?: string
  rebateType?: string
  /** The designer's rebate, as a part of 1. */
  tessaryMoney?: Amount
  /** Coupons that the order uses already, and others that it could use. */
  chooseCashCouponList?: CashCoupon[]
  cashCouponList?: CashCoupon[]
}

export interface PaidStep {
  fwPayType?: OrderPayment['fwPayType']
  orderMoney?: Amount
}

export type TopUp = CartLine & { decimalsQty?: Amount }

/** The bill of an order that exists. */
export interface Billing {
  totalGoodsPrice?: Amount
  addProcedure?: Amount
  subtractProcedure?: Amount
  memberDiscount?: Amount
  promotionDiscount?: Amount
  productCouponDiscount?: Amount
  cashCouponDiscount?: Amount
  quencoinQuantity?: number
  quencoinCashDiscount?: number
  /** By how much changed prices are lower. */
  totalActualPriceDiscount?: Amount
  freight?: Amount
  upstairsFee?: Amount
  surcharge?: Amount
  isJxSettlement?: string
}

export interface OrderedGoods {
  gid: number | string
  skuName?: string
  companyFlag?: string
  buchaSku?: string
  brandId?: number
  sku?: string
  colorNumber?: string
  area?: string
  /** The area that is charged, and the one that was measured. */
  decimalsQty?: Amount
  baseInspectAcreage?: Amount
}

export interface Step {
  readonly extras: StepExtras
  readonly kind: StepKind
  /** The effects, with what was entered for each, at the prices of whoever buys. */
  lines: CartLine[]
  /** For whom it is, when that was chosen just now. It holds when nobody is served any more. */
  readonly customer?: ServedCustomer
  /** What designs cost, in lines of their own. */
  fee: CartLine[]
  trial?: Trial
  settlement: Settlement

  site?: Address
  /** When the customer hopes to see somebody: for the inspection, and for the work. */
  inspectionDate: string
  constructionDate: string
  /** When the money arrived that was paid outside the app, with pictures that prove it. */
  arrivalDate: string
  vouchers: string[]
  designer?: Partial<Designer>
  seller?: ChosenSeller
  /** In percent. */
  designerRebate: string
  recommender: string
  recommenderPhone: string
  salesNumber: string
  remark: string
  isAgreed: boolean
  coupons: {
    /** In the order in which they were chosen. */
    chosen: number[]
    /** What the user wants in place of them, while the server counts what that takes off. */
    asked?: number[]
    /** What it said of those chosen here. */
    counted?: CountedCoupons
  }
  usesCoins: boolean
  /** Amounts as typed: the deposit, the first payment, and what a firm's rebate balance takes of it. */
  deposit: string
  payment: string
  cashRebate: string
}

/** All that the user has entered: the step without what the server says, and what follows from it. */
export const enteredIn = (step: Step) => ({
  ...step,
  settlement: undefined,
  lines: undefined,
  fee: undefined,
  trial: undefined,
  coupons: step.coupons.asked ?? step.coupons.chosen,
})

export interface CountedCoupons
  extends Recount, Pick<Settlement, 'buchaMoney' | 'firstOrderPayTotalMoney' | 'jxMinPayMoney'> {}

// The kinds of steps

/** "update": an intent order gets its effects. */
export type StepKind = 'intent' | 'update' | 'deposit' | 'first' | 'tail'

function kindOf({ orderType, orderInfo }: StepExtras): StepKind {
  if (orderType === 'INTENT_ORDER') return orderInfo ? 'update' : 'intent'
  return ({ DEPOSIT_ORDER: 'deposit', FIRST_ORDER: 'first', TAIL_ORDER: 'tail' } as const)[orderType]
}

/** The order begins with it. */
export const isNew = ({ kind }: Pick<Step, 'kind'>) => kind === 'intent' || kind === 'deposit'
/** The order exists, and its bill is known. */
export const isLater = ({ kind }: Pick<Step, 'kind'>) => kind === 'first' || kind === 'tail'

/** For a decoration firm the order is priced and paid by other rules. */
export const isForFirm = ({ extras: { customerType, orderInfo } }: Pick<Step, 'extras'>) =>
  orderInfo ? isFirm(orderInfo.cusType) : customerType === 'COMPANY' || customerType === 'COMPANY-DZ'

export const customerIdOf = ({ cusDic, orderInfo, cusId = '' }: StepExtras) =>
  cusDic?.customerId ?? orderInfo?.customerId ?? cusId

const addressOf = (site: Site, person?: string, phone?: string) =>
  person || site.deliveryCity ? addressAt(site, person, phone) : undefined

/** The site that the opener knows; otherwise the user chooses one. */
function knownSite({ addressDic, orderInfo, proofingOrderInfo }: StepExtras) {
  const known = addressDic ?? orderInfo
  if (known) return addressOf(known, known.contactPeople, known.contactPhone)
  const { baseInfo } = proofingOrderInfo ?? {}
  return baseInfo && addressOf(baseInfo, baseInfo.receiver, baseInfo.receiverPhone)
}

export const newStep = (extras: StepExtras): Step =>
  reactive({
    extras,
    kind: kindOf(extras),
    lines: joinCarts(extras),
    customer: servedCustomer(),
    fee: [],
    trial: extras.trialInfo,
    settlement: {},
    site: knownSite(extras),
    inspectionDate: '',
    constructionDate: '',
    arrivalDate: '',
    vouchers: [],
    designerRebate: '',
    recommender: '',
    recommenderPhone: '',
    salesNumber: '',
    remark: extras.orderInfo?.remark ?? '',
    isAgreed: true,
    coupons: { chosen: [] },
    usesCoins: false,
    deposit: '',
    payment: '',
    cashRebate: '',
  } satisfies Step)
