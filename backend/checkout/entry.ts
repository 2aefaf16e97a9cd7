import type { CouponDiscountAnswer } from '../../src/checkout/coupons'
import type { Coins, CheckoutOrder, OrderPromotion, Present } from '../../src/checkout/order-draft'
import { isEarmarked } from '../company/activities'
import { addressesOf } from '../address/addresses'
import { priceArtOrder, amountsWithCoupons, type ArtOrderEntry } from '../artpaint/settlement'
import { balanceOf } from '../wallet/balances'
import { findGoods, goodsFields, types, yuan } from '../company/catalogue'
import { coinBalance } from '../loyalty/coins'
import { findStore } from '../company/company'
import { buyerOf, checkCoupons, unusedCoupons } from '../loyalty/coupons'
import { companyOfProjectManager } from '../company/decoration-companies'
import { isStoreStaff, storeIdOf } from '../cart/material-list'
import { callerOf } from '../company/people'
import { findIndividualCustomer } from '../customers/book'
import { depositFields, promotionsDiscount } from '../goods/promotions'
import { usableReceipts } from '../wallet/receipts'
import { refuse, type Area, type Call, type Session, type World } from '../world'
import type { PricedOrderLine } from '../orders/order'

/** What the app sends to begin the checkout. */
export interface CheckoutRequest {
  goodsList: { id: number | string; qty: number | string; purchasePrice?: string }[] | null
  productCouponList: { id: number | string; qty: number | string; materialListType?: string }[] | null
  giftList: OrderPromotion[] | null
  customerId: number | string
  orderType: string
  useUnCashBalance?: boolean
  promotionId?: number | string
  isGuobu: boolean
}

/**
 * The request for how much the chosen coupons take off an order. For a payment of art paint, `ordNo` names the order.
 */
interface CouponQuestion {
  customerId: number | string
  totalOrderAmount: number
  quenCoin: { quantity: number | null }
  couponsList: { id: number }[]
  ordNo?: string
}

/** Tells whether a store sells its goods 5 % below the list price. */
const hasReducedPrices = (storeId?: number) =>
  [297, 299, 300, 14020, 13869, 14499, 69, 11289, 20071].includes(storeId ?? 0)

/**
 * Returns the store whose prices an order has: the decoration company for which the order is, or the caller's store.
 */
export const orderPriceStoreId = (world: World, session: Session, customerId?: number | string) =>
  (customerId && companyOfProjectManager(world, customerId)?.storeId) || storeIdOf(world, session)

/** Returns the lines of an order with their prices, for the checkout and for the new order. */
export function pricedLines(
  world: World,
  { goodsList, productCouponList }: Pick<CheckoutRequest, 'goodsList' | 'productCouponList'>,
  storeId?: number,
) {
  const line = (id: number | string, qty: number | string, newPrice?: string): PricedOrderLine => {
    const goods = findGoods(world, id)
    const { markPrice, ...fields } = goodsFields(goods, storeId)
    const { category } = types[goods.type]
    const isPaint = category.includes('漆')
    const usualPrice = hasReducedPrices(storeId) ? yuan(markPrice * 0.95) : markPrice
    const price = Number(newPrice) || usualPrice
    // Staff may agree on a higher price, but for paint not above the list price.
    if (price < usualPrice || (isPaint && price > markPrice)) refuse(`${goods.name}的单价超出改价范围！`)
    return {
      id: goods.id,
      ...fields,
      goodsQty: Number(qty),
      goodsLineType: 'GOODS',
      goodsType: isPaint ? '0' : category === '找平基材' ? '1' : '2',
      markPrice,
      retailPrice: price,
      vipPrice: price,
      purchasePrice: price,
      isGuobu: category === '内墙漆',
    }
  }
  return [
    ...(goodsList ?? []).map(({ id, qty, purchasePrice }) => line(id, qty, purchasePrice)),
    ...(productCouponList ?? []).map(({ id, qty, materialListType }): PricedOrderLine => ({
      ...line(id, qty),
      goodsLineType: 'PRODUCT_COUPON',
      materialListType,
    })),
  ]
}

export const goodsCost = (lines: PricedOrderLine[]) =>
  yuan(lines.reduce((sum, { purchasePrice, goodsQty }) => sum + purchasePrice * goodsQty, 0))

export const goodsCount = (lines: PricedOrderLine[]) => lines.reduce((sum, { goodsQty }) => sum + goodsQty, 0)

/** Returns the type of the customer for whom store staff order, and the designer who brought this customer. */
function customerFields(world: World, { customerId }: CheckoutRequest): CheckoutOrder {
  const customer = findIndividualCustomer(world, customerId)
  if (customer?.customerType !== 'RETAIL') return { customerType: 'MEMBER' }
  const designer = findIndividualCustomer(world, customer.broughtBy)
  return {
    customerType: 'RETAIL',
    designerId: designer?.cusId,
    designerName: designer?.name,
    designerPhone: designer?.mobile,
  }
}

export const deliveryTypesFor = (call: Call) => [
  'HOUSE_DELIVERY',
  'SELF_TAKE',
  'STOREHOUSE_SELF',
  'STOREHOUSE_LOGISTICS',
  ...(isStoreStaff(call.session) ? ['DELIVERY_STORE'] : []),
  ...(callerOf(call).user.postType === 'SALES_POST_RETAIL' ? ['MARKET_DELIVERY'] : []),
]

/** Returns the balances from which the caller can pay for goods of this amount. */
export function balancesFor(call: Call, customerId: number | string, amount: number) {
  const { world, session } = call
  const { user } = callerOf(call)
  const isFirm = session.identityType === 2
  const storeId = storeIdOf(world, session) ?? 0
  const firm = isFirm ? storeId : companyOfProjectManager(world, customerId)?.storeId
  const rebate = firm && balanceOf(world, `rebate ${firm}`)
  return {
    preDeposit: balanceOf(world, `member ${user.userId}`),
    storePreDeposit: balanceOf(world, `${isFirm ? 'firm' : 'store'} ${storeId}`),
    storeCreditMoney: isFirm ? balanceOf(world, `fund ${storeId}`) : undefined,
    creditMoney: isStoreStaff(session) ? balanceOf(world, `limit ${user.userId}`) : undefined,
    storeSubvention: rebate,
    // A rebate pays at most half of an order.
    maxSubvention: rebate && Math.min(rebate, yuan(amount / 2)),
    advOrderList: isStoreStaff(session) ? usableReceipts(world, storeId, customerId) : undefined,
  } satisfies CheckoutOrder
}

/** Ten coins are worth 1 yuan. */
export const coinsWorth = (coins: number, amount: number) => Math.min(yuan(coins / 10), Math.max(0, amount))

/** Returns the user's coins, and how much they take off an order. */
export function usableCoins(world: World, session: Session, amount: number): Coins | undefined {
  const quantity = coinBalance(world, session)
  return quantity ? { quantity, rebate: coinsWorth(quantity, amount) } : undefined
}

export const main: Area = server => {
  server.route(
    '/app/paymentMethods/rebate/quencoin',
    { fields: ['userId', 'identityType', 'goodsMoney'] },
    ({ world, session, fields }) => usableCoins(world, session, Number(fields.goodsMoney)),
  )

  server.route('/app/order/enter', { takes: 'json' }, call => {
    const { world, session } = call
    const entry = call.json as CheckoutRequest
    if (entry.orderType === 'ART_LACQUER') return priceArtOrder(call, call.json as ArtOrderEntry)
    const { user } = callerOf(call)
    const storeId = storeIdOf(world, session)
    const priceStoreId = orderPriceStoreId(world, session, entry.customerId)
    const lines = pricedLines(world, entry, priceStoreId)
    if (!lines.length) refuse('请选择要购买的商品！')

    const sold = lines.filter(({ goodsLineType }) => goodsLineType === 'GOODS')
    const paidBefore = lines.filter(({ goodsLineType }) => goodsLineType === 'PRODUCT_COUPON')
    const gifts = entry.giftList ?? []
    const orderDiscount = promotionsDiscount(world, sold, priceStoreId)
    const store = findStore(storeId ?? 0)
    const isStaff = isStoreStaff(session)
    // Only customer managers, members and small decoration companies see a total that includes the goods from product
    // coupons.
    const seesCoupons = [0, 6].includes(session.identityType) || user.fitCompayType === 'CASH'
    const order: CheckoutOrder = {
      totalGoodsInfo: lines,
      totalQty: goodsCount(lines),
      totalPrice: goodsCost(seesCoupons ? lines : sold),
      ...customerFields(world, entry),
      promotionInfo: gifts.map(({ promotionId, presentInfo = [] }) => ({
        promotionId,
        presentInfo: presentInfo.map(({ id, qty }): Present => ({ id, qty, sku: findGoods(world, id).sku })),
      })),
      orderDiscount,
      proCouponDiscount: goodsCost(paidBefore),
      totalOrderAmount: yuan(goodsCost(sold) - orderDiscount),
      guobuGoodsAmount: goodsCost(sold.filter(({ isGuobu }) => isGuobu)),
      ascriptionSeller: true,
      storeFitCompayType: store?.type,
      // The delivery addresses of the product coupons in the order: here, the customer's two oldest addresses.
      deliveryAddressResponse: paidBefore.length
        ? addressesOf(world, entry.customerId || user.userId).slice(-2)
        : undefined,
      deliveryTypeList: deliveryTypesFor(call),
      ...balancesFor(call, entry.customerId, goodsCost(sold)),
      ...(entry.useUnCashBalance &&
        depositFields(
          world,
          yuan(goodsCost(sold) - orderDiscount),
          entry.customerId || user.userId,
          entry.promotionId,
        )),
      quenCoin: usableCoins(world, session, yuan(goodsCost(sold) - orderDiscount)),
      cashCouponList: unusedCoupons(world, buyerOf(world, session, entry.customerId), sold),
      isShowNumber: isStaff && store?.type === 'ZY',
      isGaoduan: sold.some(({ id }) => findGoods(world, id).special),
      isZKZY: sold.some(({ id }) => isEarmarked(findGoods(world, id))),
    }
    return order
  })

  server.route('/app/order/reEnter/ccp', { takes: 'json' }, (call): CouponDiscountAnswer => {
    const { world, session, json } = call
    const { customerId, totalOrderAmount, quenCoin, couponsList, ordNo } = json as CouponQuestion
    const ids = couponsList.map(({ id }) => id)
    if (ordNo) return amountsWithCoupons(call, ordNo, ids)
    const { goods, freight } = checkCoupons(world, buyerOf(world, session, customerId), ids, totalOrderAmount)
    const left = yuan(totalOrderAmount - goods)
    return {
      couponDiscount: yuan(goods + freight),
      quencoin: quenCoin.quantity ? { rebate: coinsWorth(quenCoin.quantity, left) } : undefined,
    }
  })
}
