import { reactive } from 'vue'
import { addressFromOrder, type Address, type OrderPlace } from '@/address/address'
import type { CouponDiscountAnswer } from '@/checkout/coupons'
import type { CashCoupon, Coins } from '@/checkout/order-draft'
import type { ArtPaintPayment } from '@/core/trade/constants'
import type { Amount } from '@/core/texts/format'
import { servedCustomer, type ServedCustomer } from '@/core/user/staff'
import type { Designer } from '@/popups/people/designers'
import type { ChosenSeller } from '@/popups/people/sellers'
import { joinCarts, type EffectLine, type Decoration, type EffectCarts } from '../cart'
import { isDecorationFirm, type BudgetOrder, type ProofingOrder } from '../goods'
import type { OrderPayment, ArtSurcharge } from '../order'
import type { Trial } from '../trial'

// One payment of an art-paint order: the data from the opener, the prices from the server, and what the user
// has entered.

/** What the opener passes to the screen that confirms a payment. */
export interface StepExtras extends EffectCarts {
  orderType: Exclude<ArtPaintPayment, 'REPLENISHMENT_ORDER'>
  /** The goods as the opener shows them. */
  list?: EffectLine[]
  trialInfo?: Trial
  decoration?: Decoration | ''
  /** How the goods reach the site. */
  sysDeliveryType?: string
  /** The customer of a new order. */
  cusId?: number | string
  customerType?: string
  /** The request for sample boards that the order is made from. */
  proofingOrderInfo?: ProofingOrder & { baseInfo?: WorkSite }
  promotionsGiftList?: object[]
  couponGoodsList?: object[]
  /** The intent order that gets these effects. The customer pays nothing then. */
  orderInfo?: BudgetOrder

  // Existing order
  artLacquerNo?: string
  /** The number of the order's deposit. All later requests contain it. */
  depositOrderNo?: string
  cusDic?: { customerId: number | string; customerType?: string }
  addressDic?: WorkSite & { contactPeople?: string; contactPhone?: string; ascriptionSeller?: boolean }
}

/** The address where the walls are painted, as orders store it. */
export interface WorkSite extends OrderPlace {
  receiver?: string
  receiverPhone?: string
  ownerName?: string
  ownerPhone?: string
}

/** The prices and earlier payments that the server sends for a payment. The app doesn't change them. */
export interface StepSettlement {
  promotionInfo?: object[]
  /** The top-ups (补差) that small walls cost because a minimum area is charged, by product line. */
  xiaoguobucha?: Record<string, TopUpLine>
  buchaMoney?: Amount
  /** Whether the form asks for the number of the paper sales note. */
  isShowNumber?: boolean
  /** The credit that the decoration company has left. */
  storeCreditMoney?: number
  /** The balance of a small decoration firm's cash rebate, which it got for earlier goods. */
  storeSubvention?: number
  /** The most that the cash rebate can pay of this order. */
  maxSubvention?: number

  // New order
  totalGoodsInfo?: EffectLine[]
  totalPrice?: Amount
  addProcedure?: Amount
  subtractProcedure?: Amount
  memberDiscount?: Amount
  orderDiscount?: Amount
  totalOrderAmount?: Amount
  depositOrderLeast?: Amount
  depositOrderMost?: Amount
  quenCoin?: Coins
  /** False if the customer belongs to another seller. The app then hides the customer's phone. */
  ascriptionSeller?: boolean

  // Later payment
  orderBillingDetails?: Billing
  orderGoodsInfos?: OrderedGoods[]
  /** All payments that the customer has made for this order. */
  artLacquerOrderInfoDOList?: EarlierPayment[]
  orderSurchargeInfoVOList?: ArtSurcharge[]
  /** The minimum that the deposit and the first payment must reach together. */
  firstOrderPayTotalMoney?: Amount
  /**
   * The minimum that a franchise store must pay. Other stores lack this field. If it exists without a value,
   * it means 0.
   */
  jxMinPayMoney?: Amount
  /** Who pays for a franchise store: its boss (`ONLINE`) or finance. */
  isJxSettlement?: 'ONLINE' | 'FINANCE' | ''
  designerName?: string
  designerPhone?: string
  rebateType?: string
  /** The designer's rebate as a fraction: 0.15 stands for 15 percent. */
  tessaryMoney?: Amount
  /** Coupons that the order already uses. */
  chooseCashCouponList?: CashCoupon[]
  /** Other coupons that the order could use. */
  cashCouponList?: CashCoupon[]
}

export interface EarlierPayment {
  fwPayType?: OrderPayment['fwPayType']
  orderMoney?: Amount
}

export type TopUpLine = EffectLine & { decimalsQty?: Amount }

/** The bill of an existing order. */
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
  /** How much lower the total is because the seller has changed prices. */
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
  /** The area that is charged. */
  decimalsQty?: Amount
  /** The area that was measured on the wall. */
  baseInspectAcreage?: Amount
}

export interface PaymentStep {
  readonly extras: StepExtras
  readonly kind: StepKind
  /** The effects with what the user has entered for each, at the buyer's prices. */
  lines: EffectLine[]
  /** The customer whom the user served when the form opened. */
  readonly customer?: ServedCustomer
  /** The fees for custom designs: one line for each product line. */
  fee: EffectLine[]
  trial?: Trial
  settlement: StepSettlement

  site?: Address
  /** The day on which the customer would like the inspection. */
  inspectionDate: string
  /** The day on which the customer would like the work to begin. */
  constructionDate: string
  /** The day on which money arrived that was paid outside the app. */
  arrivalDate: string
  /** Pictures that prove a payment outside the app. */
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
    /** The ids of the coupons in use, in the order in which the user chose them. */
    chosen: number[]
    /** The ids that the user has just chosen, while the server calculates their discount. */
    asked?: number[]
    /** The discount that the server has calculated. Missing until the user changes the coupons. */
    counted?: CountedCoupons
  }
  usesCoins: boolean
  /** In yuan, as typed. */
  deposit: string
  /** The first payment in yuan, as typed. */
  payment: string
  /** How much a decoration firm's cash rebate pays, as typed. */
  cashRebate: string
}

/** Returns what the user has entered for a payment, to find out whether entries are unsaved. */
export const paymentEntries = (step: PaymentStep) => ({
  ...step,
  settlement: undefined,
  lines: undefined,
  fee: undefined,
  trial: undefined,
  coupons: step.coupons.asked ?? step.coupons.chosen,
})

export interface CountedCoupons
  extends
    CouponDiscountAnswer,
    Pick<StepSettlement, 'buchaMoney' | 'firstOrderPayTotalMoney' | 'jxMinPayMoney'> {}

// Kinds of payments

/** "intent" is the deposit of an intent order. "update" adds the effects to an intent order, without a payment. */
export type StepKind = 'intent' | 'update' | 'deposit' | 'first' | 'tail'

function stepKind({ orderType, orderInfo }: StepExtras): StepKind {
  if (orderType === 'INTENT_ORDER') return orderInfo ? 'update' : 'intent'
  return ({ DEPOSIT_ORDER: 'deposit', FIRST_ORDER: 'first', TAIL_ORDER: 'tail' } as const)[orderType]
}

/** Returns whether this payment creates the order. */
export const isNewOrder = ({ kind }: Pick<PaymentStep, 'kind'>) => kind === 'intent' || kind === 'deposit'
/** Returns whether this is a payment for an existing order, whose bill is known. */
export const isLaterPayment = ({ kind }: Pick<PaymentStep, 'kind'>) => kind === 'first' || kind === 'tail'

/** Decoration firms have their own prices and ways to pay. */
export const isForDecorationFirm = ({ extras: { customerType, orderInfo } }: Pick<PaymentStep, 'extras'>) =>
  orderInfo
    ? isDecorationFirm(orderInfo.cusType)
    : customerType === 'COMPANY' || customerType === 'COMPANY-DZ'

export const customerIdOf = ({ cusDic, orderInfo, cusId = '' }: StepExtras) =>
  cusDic?.customerId ?? orderInfo?.customerId ?? cusId

const siteAddress = (site: WorkSite, person?: string, phone?: string) =>
  person || site.deliveryCity ? addressFromOrder(site, person, phone) : undefined

/** Returns the site that the opener has passed. Undefined if the user must choose the site. */
function knownSite({ addressDic, orderInfo, proofingOrderInfo }: StepExtras) {
  const known = addressDic ?? orderInfo
  if (known) return siteAddress(known, known.contactPeople, known.contactPhone)
  const { baseInfo } = proofingOrderInfo ?? {}
  return baseInfo && siteAddress(baseInfo, baseInfo.receiver, baseInfo.receiverPhone)
}

export const newPaymentStep = (extras: StepExtras): PaymentStep =>
  reactive({
    extras,
    kind: stepKind(extras),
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
  } satisfies PaymentStep)
