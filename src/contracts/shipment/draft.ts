import { markRaw } from 'vue'
import { addressFromOrder, type Address } from '@/address/address'
import { parseCheckoutOrder } from '@/checkout/entered-order'
import type { CheckoutLine, CheckoutOrder, CheckoutDraft, OrderExtras } from '@/checkout/order-draft'
import { contractShipment, shipmentOfOldForm } from '@/checkout/order-kind'
import { buyerFields, newCheckoutDraft } from '@/checkout/use-order'
import type { Amount } from '@/core/texts/format'
import { Refusal, postAllowingRefusal } from '@/core/server/request'
import { identities, me } from '@/core/user'
import type { ContractGoodsPrice } from '@/orders/order'
import type { ContractAddress, ContractSite, ShipmentExtras } from '../contract'

// The draft of a shipment that the user is confirming. It extends the draft of a normal order, so the sections of the
// checkout can show it.

export interface ShipmentDraft extends CheckoutDraft {
  readonly contract: NonNullable<CheckoutDraft['contract']>
  readonly cart: ShipmentExtras
  settlement: ShipmentSettlement
}

/** The prices and options that the server has calculated for a shipment. The app never edits them. */
export interface ShipmentSettlement extends CheckoutOrder {
  /** The goods of the contract. `commonGoodsInfo` holds goods that are not in the contract. */
  totalGoodsInfo?: ShippedGoods[]
  commonGoodsInfo?: ShippedGoods[]
  /** How the server has calculated the amount for each of the contract's goods. */
  contractOrderDetailList?: ContractGoodsPrice[]
}

export interface ShippedGoods extends CheckoutLine {
  coverImageUri?: string
  goodsUnit?: string
  goodsSpecification?: string
  /** The quantity that is left in the contract. `replenishmentQty` is the quantity that was added to the contract. */
  remainingQty?: Amount
  replenishmentQty?: Amount
  /** True for presale goods. `useMinShipQty` is true for levelling compound. */
  isSellingForMining?: boolean
  useMinShipQty?: boolean
}

/** Names the buyer of the shipment: a small decoration company or a member. */
const buyerExtras = ({ cusDic, contractDetail }: ShipmentExtras): OrderExtras => ({
  customerId: cusDic.cusId,
  customerType: Number(contractDetail.identityType) === identities.projectManager ? 'COMPANY' : 'MEMBER',
})

/** Asks the server for the prices of the goods in the cart. */
export async function requestShipmentPrices(cart: ShipmentExtras) {
  const fields = {
    ...me(),
    ...buyerFields({ extras: buyerExtras(cart) }),
    contractId: cart.contractId,
    goodsList: cart.goodsList,
    commonGoodsList: cart.notContractGoodsList,
    giftList: [],
    productCouponList: [],
  }
  const { envelope } = await postAllowingRefusal<ShipmentSettlement>(
    '/app/engineering/order/settlement',
    fields,
    {
      as: 'json',
    },
  )
  return parseCheckoutOrder(envelope)
}

export function newShipmentDraft(
  cart: ShipmentExtras,
  content: ShipmentSettlement,
  isOldForm?: boolean,
): ShipmentDraft {
  const settled = readSettlement(content, cart)
  const lines = settled.order.totalGoodsInfo ?? []
  const draft = newCheckoutDraft(buyerExtras(cart), {
    kind: isOldForm ? shipmentOfOldForm : contractShipment,
    contract: { id: cart.contractId, isPresale: cart.isSellingForMiningList.length > 0 },
    goods: {
      goodlists: cart.goodsList,
      justGoods: [],
      productCouponList: [],
      orderGoodsList: lines.map(({ id, goodsQty }) => ({ id, qty: goodsQty, goodsLineType: 'GOODS' })),
    },
    gifts: [],
    remark: '',
  })
  draft.delivery.chosenAddress = initialAddress(cart)
  return Object.assign(draft, { cart: markRaw(cart), ...settled }) as ShipmentDraft
}

/** Returns the order with the new prices. Throws if the server refuses. */
export async function reloadShipmentPrices(draft: ShipmentDraft) {
  const envelope = await requestShipmentPrices(draft.cart)
  if (envelope.code !== 0 || !envelope.content) throw new Refusal(envelope)
  const { settlement, order } = readSettlement(envelope.content, draft.cart)
  draft.settlement = settlement
  return order
}

/** Returns the server's prices, and the order that the checkout shows with them. */
function readSettlement(content: ShipmentSettlement, cart: ShipmentExtras) {
  const settlement = { ...content, totalGoodsInfo: markPresale(content, cart) }
  const lines = [...settlement.totalGoodsInfo, ...(settlement.commonGoodsInfo ?? [])]
  return {
    settlement: markRaw<ShipmentSettlement>(settlement),
    order: markRaw<CheckoutOrder>({ ...toCheckoutOrder(settlement, cart), totalGoodsInfo: lines }),
  }
}

/**
 * Marks all goods of the contract as presale goods if the cart contains any: presale goods are never mixed with others.
 */
function markPresale({ totalGoodsInfo = [] }: ShipmentSettlement, cart: ShipmentExtras) {
  if (!cart.isSellingForMiningList.length) return totalGoodsInfo
  const levelling = cart.contractDetail.contractGoodsResponseList.filter(one => one.useMinShipQty)
  return totalGoodsInfo.map(line => ({
    ...line,
    isSellingForMining: true,
    useMinShipQty: levelling.some(({ gid }) => String(gid) === String(line.id)),
  }))
}

/**
 * Copies only the fields that a shipment needs. With the other fields, the checkout would apply rules for other orders.
 */
const toCheckoutOrder = (
  settlement: ShipmentSettlement,
  { contractDetail }: ShipmentExtras,
): CheckoutOrder => ({
  promotionInfo: settlement.promotionInfo,
  // For a shipment, a coupon can be used before its first day and without the customer's code. It takes off only its
  // discount, not what the customer has paid for the coupon.
  cashCouponList: settlement.cashCouponList?.map(coupon => ({
    ...coupon,
    enable: true,
    isWarrant: false,
    price: undefined,
    optReson: undefined,
  })),
  quenCoin: { quantity: settlement.quenCoin?.quantity },
  advOrderList: settlement.advOrderList,
  isZKZY: settlement.isZKZY,
  ascriptionSeller: contractDetail.ascriptionSeller,
  deliveryTypeList: settlement.deliveryTypeList,
  isShowNumber: true,
  totalQty: settlement.totalQty,
  totalPrice: settlement.totalPrice,
  totalOrderAmount: settlement.totalOrderAmount,
  memberDiscount: settlement.memberDiscount,
  orderDiscount: settlement.orderDiscount,
  proCouponGiftDiscount: settlement.proCouponGiftDiscount,
  upstairsFee: settlement.upstairsFee,
  contractPrice: settlement.contractPrice,
  preDeposit: settlement.preDeposit,
  storePreDeposit: settlement.storePreDeposit,
  storeSubvention: settlement.storeSubvention,
  maxSubvention: settlement.maxSubvention,
})

/** Returns the address that is chosen at first. If the contract has several sites, the user must choose one. */
function initialAddress({ contractDetail, addressDic }: ShipmentExtras) {
  const [site, ...others] = contractDetail.deliveryAddressList
  if (others.length) return undefined
  const address = toCheckoutAddress(site ?? addressDic)
  return address.country ? address : undefined
}

export const toCheckoutAddress = (site: ContractAddress | ContractSite): Address => ({
  ...addressFromOrder(site, site.deliveryName, site.delivererPhone),
  id: 'id' in site ? site.id : '',
})
