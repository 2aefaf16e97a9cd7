import type { Address, SavedAddress } from '@/address/address'
import type { StoredCheckout } from '@/buying/hand-off'
import { isCorvaleUser, isLargeFirmManager, needsReceiverForHighEndGoods, userHas } from '@/core/rules'
import type { ServedCustomer } from '@/core/user/staff'
import type { AdvanceReceipt } from '@/payment/receipts'
import type { Designer } from '@/popups/people/designers'
import type { ChosenSeller } from '@/popups/people/sellers'
import { deliveryTimeUnlessProposed } from './delivery/slots'
import type { DeliveryWay } from './delivery/ways'
import type { GiftHandOff } from './gifts'
import type { InvoiceLine } from './invoice'
import type { CheckoutKind } from './order-kind'
import type { ChangeableLine, PriceExtras } from './price-change'
import type { PricedLine, PricedGoods } from './priced-order'
import type { ShippedOrder } from './replenishment'

// The order that the user is confirming: the server's prices and the user's choices. The sections of the
// screen change this draft. Totals, rows and buttons are calculated from it.

/** The extras of the order confirmation. */
export interface OrderExtras {
  /** The customer whom store staff serve. */
  customerId?: number | string
  customerType?: ServedCustomer['customerType'] | ''
  /** "COUPON": the order buys product coupons, so nothing is delivered. */
  orderType?: 'COUPON' | ''
  isSellerBuyCoupon?: 'SELLER_PRODUCT_COUPON'
  /** "1": the balance of a pre-deposit promotion pays the order. */
  isUseProMoney?: '1' | ''
  sysDeliveryType?: string
  information?: string
}

/** The order with the prices that the server has calculated. The app never edits it. */
export interface CheckoutOrder extends PricedGoods {
  totalGoodsInfo?: CheckoutLine[]
  promotionInfo?: OrderPromotion[]
  cashCouponList?: CashCoupon[]
  quenCoin?: Coins
  advOrderList?: AdvanceReceipt[]
  /** The goods are earmarked for a promotion: only money that was paid in for this promotion can pay for them. */
  isZKZY?: boolean
  guobuGoodsAmount?: number
  /** The order contains high-end goods. */
  isGaoduan?: boolean
  /** The member who brought the retail customer. Missing if the server doesn't know. */
  designerId?: number
  designerName?: string
  designerPhone?: string
  designerStoreId?: number
  /** False: the customer belongs to another seller, and only this seller may see the customer's phone number. */
  ascriptionSeller?: boolean

  deliveryTypeList?: string[]
  /** Contains "JM" for a franchise store. */
  storeFitCompayType?: string
  isSpecialSelfTake?: boolean
  /** The delivery addresses of the product coupons that the order uses. */
  deliveryAddressResponse?: SavedAddress[]
  /** The form asks for the number of the paper sales note. */
  isShowNumber?: boolean

  // Amounts in yuan
  /** The price of the goods less `memberDiscount` and `orderDiscount`. */
  totalOrderAmount?: number
  /** The part of the price that is paid from the customer's account balance (冲账户余额). */
  memberDiscount?: number
  orderDiscount?: number
  proCouponDiscount?: number
  /** The part of `proCouponDiscount` that comes from coupons given as presents. */
  proCouponGiftDiscount?: number
  freight?: number
  upstairsFee?: number
  // Balances
  preDeposit?: number
  storePreDeposit?: number
  storeCreditMoney?: number
  creditMoney?: number
  /** The balance of a small decoration company's cash rebate. */
  storeSubvention?: number
  /** How much of the cash rebate may pay this order. */
  maxSubvention?: number
  /** What is left of the money that the customer has paid in for the contract. */
  contractPrice?: number
  /** The customer's own money for a pre-deposit promotion: the part that may pay this order. */
  cusUnCashPreDeposit?: number
  /** The company's addition to a pre-deposit promotion: the part that may pay this order. */
  cusDonationPreDeposit?: number
  /** The customer's own money for a pre-deposit promotion: the whole balance. */
  totalCusUnCashPreDeposit?: number
  /** The company's addition to a pre-deposit promotion: the whole balance. */
  totalCusDonationBalance?: number
}

export interface CheckoutLine extends PricedLine {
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
  /** The conditions under which the coupon can be used. */
  description?: string
  /** "FREIGHT": the coupon pays only for freight. */
  type?: string
  /** "GRATIS_FREIGHT": the coupon pays the whole freight. */
  typeValue?: string
  /** In yuan. */
  denomination?: number
  /** What the customer has paid for the coupon, in yuan. */
  price?: number
  /** False before the first day on which the coupon can be used. */
  enable?: boolean
  /** Store staff need the customer's code to use the coupon. */
  isWarrant?: boolean
  /** The coupon is a price concession (让利券). */
  isRebate?: boolean
  /** Why the company issued the coupon. */
  optReson?: string
  effectiveStartTime?: number
  effectiveEndTime?: number
}

/** Loyalty coins: how many the customer has, and how many yuan they take off the order. */
export interface Coins {
  quantity?: number
  rebate?: number
}

export interface Warehouse {
  wareHouseNo: number | string
  wareHouseName?: string
  /** Province, city, district and street, joined by "-". */
  warehouseAddress?: string
  /** The server has selected this warehouse for the delivery address. */
  isSelect?: boolean
}

export interface SupplyingStore {
  storeId: number | string
  storeName: string
  detailedAddress: string
}

export interface FreightLine {
  changeType: string
  changeAmount?: number | string
}

/** A day on which the goods can be delivered, like "07月26日(周二)", with its times, like "08:00-13:00". */
export interface DeliveryDay {
  day: string
  deliveryTime?: string[]
}

export interface CheckoutDraft {
  readonly extras: OrderExtras
  readonly kind: CheckoutKind
  /** The contract under which the goods are shipped. Missing for an ordinary order. */
  readonly contract?: {
    id: number | string
    /** Shipments of presale goods don't count towards the contract's number of shipments. */
    isPresale: boolean
  }
  /** The goods that the earlier screens of the checkout have passed on. */
  readonly goods: Pick<StoredCheckout, 'goodlists' | 'justGoods' | 'productCouponList'> &
    Pick<GiftHandOff, 'orderGoodsList'>
  /**
   * The gifts that the user chose before this form opened. The first request for prices sends them. Later requests send
   * the `promotionInfo` that the server has returned.
   */
  readonly gifts: GiftHandOff['giftList']
  // The id of the pre-deposit promotion that pays the order.
  readonly depositPromotion?: number | string

  order: CheckoutOrder
  /** The order before staff changed any price. */
  firstOrder: CheckoutOrder
  prices: ChangeableLine[]
  invoice: InvoiceLine[]

  delivery: {
    /** The ways of delivery that suit the order and have not failed. */
    ways: DeliveryWay[]
    way?: DeliveryWay
    /** The warehouse that supplies the goods. This field and `store` are set once the stock is confirmed. */
    warehouse?: Warehouse
    store?: SupplyingStore
    /** The delivery address, with the user's correction of the receiver. */
    address?: Address
    /** The address that the user chose last, even if the current way of delivery uses another one. */
    chosenAddress?: Address
    /** Who receives the goods from a forwarder. */
    recipient: { name: string; phone: string; address: string }
    days: DeliveryDay[]
    /** The delivery day and time, like "07月26日(周二) 08:00-13:00". */
    time: string
    freight: FreightLine[]
    /** Why the order can't be placed yet: a request is still running or has failed. */
    problem: string
    /**
     * The discount for collecting levelling goods at the chosen warehouse. The request for the order leaves out this
     * discount, because the server subtracts it by itself.
     */
    discount: number
    /** The earlier order to which this order adds goods. */
    replenished?: ShippedOrder
    /** The way of delivery and the place that the app has selected by itself. */
    proposed: { way?: DeliveryWay; place?: Warehouse['wareHouseNo'] | SupplyingStore['storeId'] }
    /** The user has corrected the receiver. */
    isCorrected?: boolean
  }

  coupons: {
    /** The ids of the chosen coupons, in the sequence in which the user chose them. */
    chosen: number[]
    /** The ids of the coupons that the user wants. Only set while the server calculates their discount. */
    asked?: number[]
    discount: number
    /** What the customer has paid for the chosen coupons. */
    deposit: number
    /** The customer's code. Set once the server has confirmed the code. */
    warrantCode: string
  }
  coins: Coins & { isUsed: boolean }
  /** The amounts as the user has typed them. */
  amounts: Record<AmountKey, string>
  /** The amount due when the user typed how much the driver collects. */
  dueWhenTyped?: number

  /** Whether the customer uses the government's subsidy. Empty if the order doesn't offer the subsidy. */
  subsidy: NonNullable<PriceExtras['isGovernmentSubsidies']>
  /** The receipts that were large enough for the subsidy when the app offered it. */
  subsidyReceipts: AdvanceReceipt[]
  /** Pictures that prove the payment: paths on the phone, or addresses of uploaded pictures. */
  vouchers: string[]
  /** The receipt that pays the order as soon as the order is created. */
  receipt?: AdvanceReceipt

  designer?: Partial<Designer>
  /** The service manager. */
  seller?: ChosenSeller
  /** The customer manager who closed the deal. */
  dealSeller?: ChosenSeller
  /** How the paint is applied. */
  process: '' | '加水' | '原浆' | '肌理'
  remark: string
  /** The number of the paper sales note. */
  salesNumber: string
}

/** The names of all amounts that the user can type. The tax rate is in percent. */
export type AmountKey = BalanceKey | 'collection' | 'otherFee' | 'taxRate'
export type BalanceKey = 'creditFund' | 'rebate' | 'creditLimit' | 'preDeposit'

export type CheckoutEntryKey = Exclude<
  keyof CheckoutDraft,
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

/**
 * Returns what the user has entered, and would lose by leaving the screen. Leaves out the remark, because the app keeps
 * it for the next order.
 */
export function checkoutEntries(draft: CheckoutDraft) {
  const { chosenAddress, recipient, replenished, isCorrected, way, warehouse, store, proposed } =
    draft.delivery
  const place = warehouse?.wareHouseNo ?? store?.storeId
  const entries: Partial<Record<CheckoutEntryKey, unknown>> = {
    ...draft,
    delivery: {
      chosenAddress,
      recipient,
      replenished,
      isCorrected,
      way: way === proposed.way ? undefined : way,
      place: place === proposed.place ? undefined : place,
      time: deliveryTimeUnlessProposed(draft),
    },
    coupons: draft.coupons.asked ?? draft.coupons.chosen,
    coins: draft.coins.isUsed,
    remark: undefined,
  }
  return Object.entries(draft.kind.asksFor).map(
    ([entry, isAsked]) => isAsked && entries[entry as CheckoutEntryKey],
  )
}

// Facts about the order

export const isProductCouponOrder = ({ extras }: CheckoutDraft) => extras.orderType === 'COUPON'

/** Returns whether the customer collects the goods at a franchise store. The store then takes the money itself. */
export const isFranchisePickup = ({ order, delivery }: CheckoutDraft) =>
  delivery.way === 'SELF_TAKE' && Boolean(order.isSpecialSelfTake || order.storeFitCompayType?.includes('JM'))

/** Corvale is a partner firm. Its rules apply if its people order, or if the order contains its goods. */
export const hasCorvaleRules = ({ order, kind }: CheckoutDraft) =>
  kind.hasPartnerRules &&
  (isCorvaleUser() || (order.totalGoodsInfo ?? []).some(({ companyFlag }) => companyFlag === 'CV'))

/** Returns whether the order contains high-end goods that this store may only send to a named receiver. */
export const needsNamedReceiver = ({ order }: CheckoutDraft) =>
  Boolean(order.isGaoduan) && needsReceiverForHighEndGoods()

/** Returns whether the user is a project manager who may order for the company, but not pay. */
export const mayOrderButNotPay = () => isLargeFirmManager() && userHas('isPermitManagePay', false)

export const promotionIds = ({ gifts, order }: CheckoutDraft) => [
  ...new Set([...gifts, ...(order.promotionInfo ?? [])].flatMap(({ promotionId }) => promotionId ?? [])),
]

/** Returns the coupons in the sequence in which the user chose them. */
export const chosenCashCoupons = ({ order, coupons }: CheckoutDraft, ids = coupons.chosen) =>
  ids.flatMap(id => order.cashCouponList?.find(coupon => coupon.id === id) ?? [])

/**
 * Removes all chosen cash coupons, because a changed order also changes what coupons and loyalty coins take
 * off. Returns whether there were any.
 */
export function dropCashCoupons({ coupons, coins, order }: CheckoutDraft) {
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

/** Clears the typed amounts, except `kept`, because the total has changed. Returns the names of the cleared amounts. */
export function clearTypedAmounts({ amounts }: CheckoutDraft, kept?: AmountKey) {
  const typed = amountNames.filter(([field]) => amounts[field] && field !== kept)
  for (const [field] of typed) amounts[field] = ''
  return typed.map(([, name]) => name)
}
