import type { OrderEntry } from './order-draft'
import { offeredWays, shipmentWays, shownShipmentWays, type DeliveryType } from './delivery/ways'

// Ordinary orders and shipments under a contract take the same steps to be confirmed. Whatever these do otherwise for one
// of them is told here; the screen of shipments, with what no other order has, stands in `contracts/shipment`.

export interface OrderKind {
  /** What the user can enter. Each kind has a form and a request of its own: whatever is true here stands in both. */
  asksFor: Record<OrderEntry, boolean>

  // Ways of delivery

  /** Those that suit the order, by what the server allows. */
  suitingWays: (allowed?: string[]) => DeliveryType[]
  /** Those that the user sees and can try. */
  shownWays: (allowed?: string[]) => DeliveryType[]
  /** A franchise store can only note the order in its books: the goods have been collected there. */
  canBeNoted: boolean
  /** Once the server has closed the last way that suits, and none has found a place before, the checkout ends. */
  endsWithLastWay: boolean
  /** Where these suit and delivery to the customer's home does not, it ends as soon as no store has the goods. */
  storeWays: DeliveryType[]

  // Places

  /** The warehouses of a city count as one: nobody chooses that of an address, and the freight is the same from all. */
  takesCityAsOne: boolean
  /** The address chosen last holds for every way that needs one; else the user chooses it anew. */
  keepsAddress: boolean
  /** The user always writes down to whom a forwarder brings the goods. Else managers of large firms choose an address. */
  alwaysNamesRecipient: boolean

  // Money

  /** Stores bring the goods only where the freight is known to. */
  needsFreight: boolean
  /** The freight is that of the order's own customer, whomever staff serve in the shop. */
  hasOwnCustomer: boolean
  /** Levelling goods cost less when they are collected at certain warehouses. */
  hasPickupDiscount: boolean
  /** Coupons can be used where the goods cost nothing: they still pay for the freight. */
  takesCouponsAtZero: boolean
  /** Carrying the goods upstairs is paid with the order; else it is only named. */
  chargesUpstairs: boolean
  /** Money paid in for the contract pays first. */
  usesContractMoney: boolean
  /** What costs less than nothing brings money back. */
  bringsRefund: boolean
  /** Deposits pay in every company. */
  alwaysTakesDeposits: boolean
  /** When a receipt can pay of which the government's subsidy is a part. */
  subsidisedReceipts: 'withSubsidy' | 'always' | 'never'
  /** The rules of the partner firm Corvale hold for its goods and its people. */
  hasPartnerRules: boolean

  // Requests

  /** The server asks for it where it checks the stock. */
  isEngineeringOrder: boolean
  /** That check depends on the way of delivery. */
  checksStockByWay: boolean
  /** The name of the promotions where coupons are counted. */
  promotionField: 'promotionIds' | 'promitionIds'
}

export const ordinaryOrder: OrderKind = {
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
  suitingWays: offeredWays,
  shownWays: offeredWays,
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
 * The customer, the building sites and the prices were agreed on with the contract, the ways of delivery were not. Its form
 * and its request stand in `contracts/shipment`.
 */
export const contractShipment: OrderKind = {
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
  suitingWays: shipmentWays,
  shownWays: shownShipmentWays,
  canBeNoted: false,
  // The user can still try those that did not seem to suit.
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
  // With each shipment the earlier ones can get cheaper.
  bringsRefund: true,
  alwaysTakesDeposits: true,
  subsidisedReceipts: 'always',
  hasPartnerRules: false,
  isEngineeringOrder: true,
  checksStockByWay: true,
  // The server spells it like this.
  promotionField: 'promitionIds',
}

/** A shipment that is settled as it was before. */
export const shipmentOfOldForm: OrderKind = {
  ...contractShipment,
  takesCityAsOne: true,
  subsidisedReceipts: 'never',
  checksStockByWay: false,
}
