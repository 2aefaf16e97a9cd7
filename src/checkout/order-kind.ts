import type { CheckoutEntryKey } from './order-draft'
import {
  deliveryWaysForOrder,
  allowedContractDeliveryWays,
  shownContractDeliveryWays,
  type DeliveryWay,
} from './delivery/ways'

// The differences between ordinary orders and shipments under a contract. Both are confirmed in the same
// steps. The screen for shipments is in `contracts/shipment`.

export interface CheckoutKind {
  /** What the user can enter. If an entry is true, the form must ask for it, and the request must contain it. */
  asksFor: Record<CheckoutEntryKey, boolean>

  // Ways of delivery

  suitingWays: (allowed?: string[]) => DeliveryWay[]
  /** Returns the ways of delivery that the user sees and can try. */
  shownWays: (allowed?: string[]) => DeliveryWay[]
  /**
   * A franchise store can record the order in its books only, because the customer has already collected the
   * goods there.
   */
  canBeNoted: boolean
  /** The checkout ends if none of the suitable ways of delivery has worked. */
  endsWithLastWay: boolean
  /**
   * The ways of delivery for which a store supplies the goods. If the order allows all of them but no delivery to the
   * customer's home, the checkout ends when no store has the goods.
   */
  storeWays: DeliveryWay[]

  // Warehouses and addresses

  /** All warehouses of a city count as one: the user doesn't choose between them, and the freight is the same. */
  takesCityAsOne: boolean
  /**
   * The chosen address stays when the user changes the way of delivery. Otherwise the user chooses an address
   * again.
   */
  keepsAddress: boolean
  /**
   * The user always types who receives the goods from a forwarder. Otherwise managers of large companies
   * choose an address.
   */
  alwaysNamesRecipient: boolean

  // Money

  /** A store delivers the goods only if the freight is known. */
  needsFreight: boolean
  /** The freight is calculated for the customer of the order, even if staff serve another customer in the shop. */
  hasOwnCustomer: boolean
  /** Levelling goods cost less if the customer collects them at certain warehouses. */
  hasPickupDiscount: boolean
  /** Cash coupons can be used even if the goods cost nothing, because coupons also pay for the freight. */
  takesCouponsAtZero: boolean
  /** The total includes the fee for carrying the goods upstairs. Otherwise the bill only mentions this fee. */
  chargesUpstairs: boolean
  /** Money that the customer has paid in for the contract pays first. */
  usesContractMoney: boolean
  /** The customer gets money back if the price is negative. */
  bringsRefund: boolean
  /** A pre-deposit can pay at every company, not only at some. */
  alwaysTakesDeposits: boolean
  /**
   * When a receipt that includes a government subsidy can pay: only if the order uses the subsidy, always, or never.
   */
  subsidisedReceipts: 'withSubsidy' | 'always' | 'never'
  /** The rules of the partner firm Corvale apply to its goods and its people. */
  hasPartnerRules: boolean

  // Requests

  /** The value of `isEngineeringOrder` in requests that check the stock. */
  isEngineeringOrder: boolean
  /** The stock check depends on the way of delivery. */
  checksStockByWay: boolean
  /** The name of the field for promotion ids in the request that calculates the coupon discount. */
  promotionField: 'promotionIds' | 'promitionIds'
}

export const ordinaryOrder: CheckoutKind = {
  asksFor: {
    delivery: true,
    coupons: true,
    coins: true,
    amounts: true,
    prices: true,
    invoice: true,
    subsidy: true,
    vouchers: true,
    receipt: true,
    designer: true,
    seller: true,
    dealSeller: true,
    process: true,
    remark: true,
    salesNumber: true,
  },
  suitingWays: deliveryWaysForOrder,
  shownWays: deliveryWaysForOrder,
  canBeNoted: true,
  endsWithLastWay: true,
  storeWays: ['SELF_TAKE', 'STORE_DELIVERY'],
  takesCityAsOne: false,
  keepsAddress: false,
  alwaysNamesRecipient: false,
  needsFreight: true,
  hasOwnCustomer: false,
  hasPickupDiscount: true,
  takesCouponsAtZero: false,
  chargesUpstairs: false,
  usesContractMoney: false,
  bringsRefund: false,
  alwaysTakesDeposits: false,
  subsidisedReceipts: 'withSubsidy',
  hasPartnerRules: true,
  isEngineeringOrder: false,
  checksStockByWay: true,
  promotionField: 'promotionIds',
}

/**
 * A shipment under a contract. The contract fixes the customer, the building sites and the prices, but not
 * the way of delivery. The form and the request are in `contracts/shipment`.
 */
export const contractShipment: CheckoutKind = {
  asksFor: {
    delivery: true,
    coupons: true,
    coins: false,
    amounts: true,
    prices: false,
    invoice: false,
    subsidy: false,
    vouchers: false,
    receipt: true,
    designer: false,
    seller: false,
    dealSeller: false,
    process: false,
    remark: true,
    salesNumber: true,
  },
  suitingWays: allowedContractDeliveryWays,
  shownWays: shownContractDeliveryWays,
  canBeNoted: false,
  // Even if no suitable way of delivery works, the user can still try the others that the screen shows.
  endsWithLastWay: false,
  storeWays: ['SELF_TAKE'],
  takesCityAsOne: false,
  keepsAddress: true,
  alwaysNamesRecipient: true,
  needsFreight: false,
  hasOwnCustomer: true,
  hasPickupDiscount: false,
  takesCouponsAtZero: true,
  chargesUpstairs: true,
  usesContractMoney: true,
  // Each shipment can lower the price of earlier shipments.
  bringsRefund: true,
  alwaysTakesDeposits: true,
  subsidisedReceipts: 'always',
  hasPartnerRules: false,
  isEngineeringOrder: true,
  checksStockByWay: true,
  // The server spells the field like this.
  promotionField: 'promitionIds',
}

/** A shipment under a contract, in the older version of the form. */
export const shipmentOfOldForm: CheckoutKind = {
  ...contractShipment,
  takesCityAsOne: true,
  subsidisedReceipts: 'never',
  checksStockByWay: false,
}
