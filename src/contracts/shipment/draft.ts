import { markRaw } from 'vue'
import { addressAt, type Address } from '@/address/address'
import { readEntered } from '@/checkout/entered-order'
import type { EnteredLine, EnteredOrder, OrderDraft, OrderExtras } from '@/checkout/order-draft'
import { contractShipment, shipmentOfOldForm } from '@/checkout/order-kind'
import { buyerFields, newDraft } from '@/checkout/use-order'
import type { Amount } from '@/core/texts/format'
import { Refusal, send } from '@/core/server/request'
import { identities, me } from '@/core/user'
import type { ContractLine } from '@/orders/order'
import type { ContractAddress, ProjectAddress, ShipmentExtras } from '../contract'

// A shipment under a contract that is being confirmed. It is an order like any other, so that the sections of the
// checkout take it; the rest of what the cart and the server know of it stands beside.

export interface ShipmentDraft extends OrderDraft {
  readonly contract: NonNullable<OrderDraft['contract']>
  /** What the cart has handed on. */
  readonly cart: ShipmentExtras
  /** What the server says of the shipment. */
  settlement: Settlement
}

/** Nobody edits it. */
export interface Settlement extends EnteredOrder {
  /** Goods of the contract, and those that it doesn't name. */
  totalGoodsInfo?: ShippedGoods[]
  commonGoodsInfo?: ShippedGoods[]
  /** How the amounts of the contract's goods came about. */
  contractOrderDetailList?: ContractLine[]
}

export interface ShippedGoods extends EnteredLine {
  coverImageUri?: string
  goodsUnit?: string
  goodsSpecification?: string
  /** What the contract has left of them, and what was added to it. */
  remainingQty?: Amount
  replenishmentQty?: Amount
  /** Presale goods, and levelling compound among them. */
  isSellingForMining?: boolean
  useMinShipQty?: boolean
}

/** Small decoration firms have contracts, too. */
const buyerOf = ({ cusDic, contractDetail }: ShipmentExtras): OrderExtras => ({
  customerId: cusDic.cusId,
  customerType: Number(contractDetail.identityType) === identities.projectManager ? 'COMPANY' : 'MEMBER',
})

/** Has the server price what the cart has put together. */
export async function settle(cart: ShipmentExtras) {
  const fields = {
    ...me(),
    ...buyerFields({ extras: buyerOf(cart) }),
    contractId: cart.contractId,
    goodsList: cart.goodsList,
    commonGoodsList: cart.notContractGoodsList,
    giftList: [],
    productCouponList: [],
  }
  const { envelope } = await send<Settlement>('/app/engineering/order/settlement', fields, { as: 'json' })
  return readEntered(envelope)
}

/** A shipment that nothing is settled of yet. */
export function newShipment(cart: ShipmentExtras, content: Settlement, isOldForm?: boolean): ShipmentDraft {
  const settled = settledBy(content, cart)
  const lines = settled.order.totalGoodsInfo ?? []
  const draft = newDraft(buyerOf(cart), {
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
  draft.delivery.chosenAddress = siteOf(cart)
  return Object.assign(draft, { cart: markRaw(cart), ...settled }) as ShipmentDraft
}

/** Has the server price the shipment once more: the order as it is now. */
export async function priceAnew(draft: ShipmentDraft) {
  const envelope = await settle(draft.cart)
  if (envelope.code !== 0 || !envelope.content) throw new Refusal(envelope)
  const { settlement, order } = settledBy(envelope.content, draft.cart)
  draft.settlement = settlement
  return order
}

/** What the server has settled, and the order that follows from it. */
function settledBy(content: Settlement, cart: ShipmentExtras) {
  const settlement = { ...content, totalGoodsInfo: markPresale(content, cart) }
  const lines = [...settlement.totalGoodsInfo, ...(settlement.commonGoodsInfo ?? [])]
  return {
    settlement: markRaw<Settlement>(settlement),
    order: markRaw<EnteredOrder>({ ...orderOf(settlement, cart), totalGoodsInfo: lines }),
  }
}

/** Presale goods are shipped by themselves. */
function markPresale({ totalGoodsInfo = [] }: Settlement, cart: ShipmentExtras) {
  if (!cart.isSellingForMiningList.length) return totalGoodsInfo
  const levelling = cart.contractDetail.contractGoodsResponseList.filter(one => one.useMinShipQty)
  return totalGoodsInfo.map(line => ({
    ...line,
    isSellingForMining: true,
    useMinShipQty: levelling.some(({ gid }) => String(gid) === String(line.id)),
  }))
}

/** The settlement without what only other orders have, so that no rule of theirs finds it. */
const orderOf = (settlement: Settlement, { contractDetail }: ShipmentExtras): EnteredOrder => ({
  promotionInfo: settlement.promotionInfo,
  // They can be used at once and without the customer's code, and take off no more than the server counts.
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

/** Where the goods go at first. Of several building sites the user chooses one. */
function siteOf({ contractDetail, addressDic }: ShipmentExtras) {
  const [site, ...others] = contractDetail.deliveryAddressList
  if (others.length) return undefined
  const address = siteAddress(site ?? addressDic)
  return address.country ? address : undefined
}

/** A building site of the contract as the checkout knows addresses. */
export const siteAddress = (site: ContractAddress | ProjectAddress): Address => ({
  ...addressAt(site, site.deliveryName, site.delivererPhone),
  id: 'id' in site ? site.id : '',
})
