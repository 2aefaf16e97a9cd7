import type { Address, SavedAddress } from '@/address/address'
import type { HandOff } from '@/buying/hand-off'
import { isOfCorvale, isOfLargeFirm, needsReceiver, userHas } from '@/core/rules'
import type { ServedCustomer } from '@/core/user/staff'
import type { AdvanceReceipt } from '@/payment/receipts'
import type { Designer } from '@/popups/people/designers'
import type { ChosenSeller } from '@/popups/people/sellers'
import { chosenTime } from './delivery/slots'
import type { DeliveryType } from './delivery/ways'
import type { GiftHandOff } from './gifts'
import type { InvoiceLine } from './invoice'
import type { OrderKind } from './order-kind'
import type { ChangeableLine, PriceExtras } from './price-change'
import type { PricedLine, PricedOrder } from './priced-order'
import type { ShippedOrder } from './replenishment'

// The order that is being confirmed: what the server says of it, and all that the user has settled. The screen's
// sections change their part of the draft; totals, rows and buttons follow from it.

/** For whom the order is and what it buys, as the chooser of gifts hands it on. */
export interface OrderExtras {
  /** The customer whom store staff serve. */
  customerId?: number | string
  customerType?: ServedCustomer['customerType'] | ''
  /** Product coupons are bought: nothing is delivered. */
  orderType?: 'COUPON' | ''
  isSellerBuyCoupon?: 'SELLER_PRODUCT_COUPON'
  /** The balance of a pre-deposit promotion pays. */
  isUseProMoney?: '1' | ''
  sysDeliveryType?: string
  information?: string
}

/** The order as the server prices it. Nobody edits it. */
export interface EnteredOrder extends PricedOrder {
  totalGoodsInfo?: EnteredLine[]
  promotionInfo?: OrderPromotion[]
  cashCouponList?: CashCoupon[]
  quenCoin?: Coins
  advOrderList?: AdvanceReceipt[]
  /** The goods are earmarked for an activity: only money paid in for it pays for them. */
  isZKZY?: boolean
  guobuGoodsAmount?: number
  /** High-end goods. */
  isGaoduan?: boolean
  /** Who brought a retail customer, where the server knows. */
  designerId?: number
  designerName?: string
  designerPhone?: string
  designerStoreId?: number
  /** False: the customer belongs to another seller, who alone sees his phone. */
  ascriptionSeller?: boolean

  deliveryTypeList?: string[]
  /** Contains "JM" for a franchise store. */
  storeFitCompayType?: string
  isSpecialSelfTake?: boolean
  /** Addresses that came with the product coupons. */
  deliveryAddressResponse?: SavedAddress[]
  /** The number of the paper sales note is asked for. */
  isShowNumber?: boolean

  // Amounts in yuan
  /** The goods less the next two. */
  totalOrderAmount?: number
  /** Settled with the customer's account. */
  memberDiscount?: number
  orderDiscount?: number
  proCouponDiscount?: number
  /** The part of it that was given away. */
  proCouponGiftDiscount?: number
  freight?: number
  upstairsFee?: number
  // Balances
  preDeposit?: number
  storePreDeposit?: number
  storeCreditMoney?: number
  creditMoney?: number
  /** What a small decoration firm got back for goods, and how much of it may pay this order. */
  storeSubvention?: number
  maxSubvention?: number
  /** What is left of the money paid in for the contract. */
  contractPrice?: number
  /** A pre-deposit promotion: what may pay this order, and the whole balances. */
  cusUnCashPreDeposit?: number
  cusDonationPreDeposit?: number
  totalCusUnCashPreDeposit?: number
  totalCusDonationBalance?: number
}

export interface EnteredLine extends PricedLine {
  sku?: string
  /** "CV": goods of the partner firm Corvale. */
  companyFlag?: string
}

export interface OrderPromotion {
  promotionId?: number | string
  presentInfo?: Present[]
}

export interface Present {
  id?: number | string
  qty?: number | string
  sku?: string
}

export interface CashCoupon {
  id: number
  title?: string
  /** What must be so before it can be used. */
  description?: string
  /** "FREIGHT": it pays for nothing else. */
  type?: string
  /** "GRATIS_FREIGHT": it pays for all of the freight. */
  typeValue?: string
  /** What it is worth. */
  denomination?: number
  /** What the customer paid for it. */
  price?: number
  /** False before its time of use. */
  enable?: boolean
  /** Store staff use it only with the customer's code. */
  isWarrant?: boolean
  /** A concession on the price. */
  isRebate?: boolean
  /** Why it was issued. */
  optReson?: string
  effectiveStartTime?: number
  effectiveEndTime?: number
}

/** Loyalty coins, and what they take off. */
export interface Coins {
  quantity?: number
  rebate?: number
}

export interface Warehouse {
  wareHouseNo: number | string
  wareHouseName?: string
  /** Province, city, district and street, joined by "-". */
  warehouseAddress?: string
  /** The one that serves the address. */
  isSelect?: boolean
}

export interface PickupStore {
  storeId: number | string
  storeName: string
  detailedAddress: string
}

export interface FreightLine {
  changeType: string
  changeAmount?: number | string
}

/** A day on which goods can come, "07月26日(周二)", with its times, "08:00-13:00". */
export interface DeliveryDay {
  day: string
  deliveryTime?: string[]
}

export interface OrderDraft {
  readonly extras: OrderExtras
  /** What it does otherwise than orders of another kind. */
  readonly kind: OrderKind
  /** The goods are a shipment under this contract. */
  readonly contract?: {
    id: number | string
    /** It does not count how often presale goods are shipped. */
    isPresale: boolean
  }
  /** The goods as the checkout handed them on. */
  readonly goods: Pick<HandOff, 'goodlists' | 'justGoods' | 'productCouponList'> &
    Pick<GiftHandOff, 'orderGoodsList'>
  /** The gifts chosen, which the server answers as promotions, and the pre-deposit promotion that pays. */
  readonly gifts: GiftHandOff['giftList']
  readonly depositPromotion?: number | string

  order: EnteredOrder
  /** As it was before any price was changed. */
  firstOrder: EnteredOrder
  prices: ChangeableLine[]
  invoice: InvoiceLine[]

  delivery: {
    /** What can be chosen, without the ways that have failed. */
    ways: DeliveryType[]
    way?: DeliveryType
    /** Where the goods come from, or are collected: there once the server has found them in stock. */
    warehouse?: Warehouse
    store?: PickupStore
    /** With the receiver as the user has corrected him. */
    address?: Address
    /** The one chosen last, whatever the way has made of it since. */
    chosenAddress?: Address
    /** Of goods that a forwarder brings. */
    recipient: { name: string; phone: string; address: string }
    /** On which the goods can come. */
    days: DeliveryDay[]
    /** Day and time, "07月26日(周二) 08:00-13:00". */
    time: string
    freight: FreightLine[]
    /** Why the order can't be placed yet: something is being asked, or has failed. */
    problem: string
    /** Off for levelling goods from this warehouse; the order gets it by itself once more. */
    discount: number
    /** The earlier order to which this one adds. */
    replenished?: ShippedOrder
    /** The way and the place that were found for the order, and not by the user. */
    proposed: { way?: DeliveryType; place?: Warehouse['wareHouseNo'] | PickupStore['storeId'] }
    /** The user has corrected the receiver. */
    isCorrected?: boolean
  }

  coupons: {
    /** In the order in which they were chosen. */
    chosen: number[]
    /** What the user wants in place of them, while the server counts what that takes off. */
    asked?: number[]
    /** As the server has counted it. */
    discount: number
    /** What the customer paid for those chosen. */
    deposit: number
    /** The customer's code, once the server has confirmed it. */
    warrantCode: string
  }
  coins: Coins & { isUsed: boolean }
  /** Amounts as typed. */
  amounts: Record<AmountField, string>
  /** What was due when the user typed what the driver collects. */
  dueWhenTyped?: number

  /** Whether the customer takes part in the government's subsidy; empty while that is not offered. */
  subsidy: NonNullable<PriceExtras['isGovernmentSubsidies']>
  /** The receipts that were large enough for it when it was offered. */
  subsidyReceipts: AdvanceReceipt[]
  /** Pictures of the payment: local paths, and addresses of those that the server has. */
  vouchers: string[]
  /** Pays the order as soon as it is created. */
  receipt?: AdvanceReceipt

  designer?: Partial<Designer>
  /** The service manager, and the customer manager who closed the deal. */
  seller?: ChosenSeller
  dealSeller?: ChosenSeller
  /** How the paint is applied. */
  process: '' | '加水' | '原浆' | '肌理'
  remark: string
  /** Of the paper sales note. */
  salesNumber: string
}

/** The tax rate is in percent. */
export type AmountField = BalanceField | 'collection' | 'otherFee' | 'taxRate'
export type BalanceField = 'creditFund' | 'rebate' | 'creditLimit' | 'preDeposit'

/** What the user enters: the draft without what was handed on, what the server says, and what follows from it. */
export type OrderEntry = Exclude<
  keyof OrderDraft,
  | 'extras'
  | 'kind'
  | 'contract'
  | 'goods'
  | 'gifts'
  | 'depositPromotion'
  | 'order'
  | 'firstOrder'
  | 'subsidyReceipts'
  | 'dueWhenTyped'
>

/** All that the user has entered, but the remark, which the next order begins with. */
export function enteredIn(draft: OrderDraft) {
  const { chosenAddress, recipient, replenished, isCorrected, way, warehouse, store, proposed } =
    draft.delivery
  const place = warehouse?.wareHouseNo ?? store?.storeId
  const entries: Partial<Record<OrderEntry, unknown>> = {
    ...draft,
    delivery: {
      chosenAddress,
      recipient,
      replenished,
      isCorrected,
      way: way === proposed.way ? undefined : way,
      place: place === proposed.place ? undefined : place,
      time: chosenTime(draft),
    },
    coupons: draft.coupons.asked ?? draft.coupons.chosen,
    coins: draft.coins.isUsed,
    remark: undefined,
  }
  return Object.entries(draft.kind.asksFor).map(([entry, isAsked]) => isAsked && entries[entry as OrderEntry])
}

// What the order is

export const buysCoupons = ({ extras }: OrderDraft) => extras.orderType === 'COUPON'

/** Goods that the customer of a franchise store collects there: the store takes the money. */
export const isSelfTake = ({ order, delivery }: OrderDraft) =>
  delivery.way === 'SELF_TAKE' && Boolean(order.isSpecialSelfTake || order.storeFitCompayType?.includes('JM'))

/** An order of the partner firm Corvale: by its people, or of its goods. */
export const isCorvaleStore = ({ order, kind }: OrderDraft) =>
  kind.hasPartnerRules &&
  (isOfCorvale() || (order.totalGoodsInfo ?? []).some(({ companyFlag }) => companyFlag === 'CV'))

/** High-end goods, which some stores send to a named receiver only. */
export const isGaoduan = ({ order }: OrderDraft) => Boolean(order.isGaoduan) && needsReceiver()

/** A project manager whom his firm lets order, but not pay. */
export const onlySubmits = () => isOfLargeFirm() && userHas('isPermitManagePay', false)

export const promotionIds = ({ gifts, order }: OrderDraft) => [
  ...new Set([...gifts, ...(order.promotionInfo ?? [])].flatMap(({ promotionId }) => promotionId ?? [])),
]

/** In the order in which they were chosen. */
export const chosenCoupons = ({ order, coupons }: OrderDraft, ids = coupons.chosen) =>
  ids.flatMap(id => order.cashCouponList?.find(coupon => coupon.id === id) ?? [])

/**
 * No cash coupon stays chosen: whatever changes the order changes what they take off, and what coins do beside them. Tells
 * whether there was one.
 */
export function dropCoupons({ coupons, coins, order }: OrderDraft) {
  const hadCoupons = (coupons.asked ?? coupons.chosen).length > 0
  Object.assign(coupons, { chosen: [], asked: undefined, discount: 0, deposit: 0 })
  coins.rebate = order.quenCoin?.rebate
  return hadCoupons
}

const amountNames = [
  ['creditFund', '信用金'],
  ['creditLimit', '信用额度'],
  ['collection', '代收金额'],
  ['preDeposit', '预存款'],
  ['rebate', '现金返利'],
] as const

/**
 * Once the order costs something else, the user types its amounts anew, but for the one that is kept. Gives the names of
 * those that he had typed.
 */
export function emptyAmounts({ amounts }: OrderDraft, kept?: AmountField) {
  const typed = amountNames.filter(([field]) => amounts[field] && field !== kept)
  for (const [field] of typed) amounts[field] = ''
  return typed.map(([, name]) => name)
}
