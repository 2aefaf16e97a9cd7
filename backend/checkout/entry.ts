import type { Recount } from '../../src/checkout/coupons'
import type { Coins, EnteredOrder, OrderPromotion, Present } from '../../src/checkout/order-draft'
import { isEarmarked } from '../company/activities'
import { addressesOf } from '../address/addresses'
import { enterArtOrder, recountCoupons, type ArtEntry } from '../artpaint/settlement'
import { balanceOf } from '../wallet/balances'
import { findGoods, goodsFields, types, yuan } from '../company/catalogue'
import { coinsOf } from '../loyalty/coins'
import { storeOf } from '../company/company'
import { buyerOf, countCoupons, couponsOf } from '../loyalty/coupons'
import { companyOfManager } from '../company/decoration-companies'
import { isStoreStaff, storeIdOf } from '../cart/material-list'
import { callerOf } from '../company/people'
import { findPerson } from '../customers/book'
import { depositMoney, discountOf } from '../goods/promotions'
import { receiptsOf } from '../wallet/receipts'
import { refuse, type Area, type Call, type Session, type World } from '../world'
import type { PricedLine } from '../orders/order'

/** What the app asks when an order is confirmed. */
export interface Entry {
  goodsList: { id: number | string; qty: number | string; purchasePrice?: string }[] | null
  productCouponList: { id: number | string; qty: number | string; materialListType?: string }[] | null
  giftList: OrderPromotion[] | null
  customerId: number | string
  orderType: string
  useUnCashBalance?: boolean
  promotionId?: number | string
  isGuobu: boolean
}

/** Which coupons an order shall use. A payment of art paint names its order. */
interface CouponQuestion {
  customerId: number | string
  totalOrderAmount: number
  quenCoin: { quantity: number | null }
  couponsList: { id: number }[]
  ordNo?: string
}

/** These stores sell their goods below the list price, and may bargain in between. */
const bargains = (storeId?: number) =>
  [297, 299, 300, 14020, 13869, 14499, 69, 11289, 20071].includes(storeId ?? 0)

/** Whose prices an order has: those of the decoration company for which it is, or of whoever orders. */
export const priceStoreOf = (world: World, session: Session, customerId?: number | string) =>
  (customerId && companyOfManager(world, customerId)?.storeId) || storeIdOf(world, session)

/** The lines of an order with their prices, as an order's creation counts them, too. */
export function pricedLines(
  world: World,
  { goodsList, productCouponList }: Pick<Entry, 'goodsList' | 'productCouponList'>,
  storeId?: number,
) {
  const line = (id: number | string, qty: number | string, newPrice?: string): PricedLine => {
    const goods = findGoods(world, id)
    const { markPrice, ...fields } = goodsFields(goods, storeId)
    const { category } = types[goods.type]
    const isPaint = category.includes('漆')
    const usualPrice = bargains(storeId) ? yuan(markPrice * 0.95) : markPrice
    const price = Number(newPrice) || usualPrice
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
    ...(productCouponList ?? []).map(({ id, qty, materialListType }): PricedLine => ({
      ...line(id, qty),
      goodsLineType: 'PRODUCT_COUPON',
      materialListType,
    })),
  ]
}

export const costOf = (lines: PricedLine[]) =>
  yuan(lines.reduce((sum, { purchasePrice, goodsQty }) => sum + purchasePrice * goodsQty, 0))

export const countOf = (lines: PricedLine[]) => lines.reduce((sum, { goodsQty }) => sum + goodsQty, 0)

/** The customer for whom store staff order, as the order's prices and people depend on him. */
function customerOf(world: World, { customerId }: Entry): EnteredOrder {
  const customer = findPerson(world, customerId)
  if (customer?.customerType !== 'RETAIL') return { customerType: 'MEMBER' }
  const designer = findPerson(world, customer.broughtBy)
  return {
    customerType: 'RETAIL',
    designerId: designer?.cusId,
    designerName: designer?.name,
    designerPhone: designer?.mobile,
  }
}

/** The ways in which an order can reach the caller's customer. */
export const deliveryTypesFor = (call: Call) => [
  'HOUSE_DELIVERY',
  'SELF_TAKE',
  'STOREHOUSE_SELF',
  'STOREHOUSE_LOGISTICS',
  ...(isStoreStaff(call.session) ? ['DELIVERY_STORE'] : []),
  ...(callerOf(call).user.postType === 'SALES_POST_RETAIL' ? ['MARKET_DELIVERY'] : []),
]

/** What the caller can pay an order of goods for this amount from. */
export function balancesFor(call: Call, customerId: number | string, amount: number) {
  const { world, session } = call
  const { user } = callerOf(call)
  const isFirm = session.identityType === 2
  const storeId = storeIdOf(world, session) ?? 0
  const firm = isFirm ? storeId : companyOfManager(world, customerId)?.storeId
  const rebate = firm && balanceOf(world, `rebate ${firm}`)
  return {
    preDeposit: balanceOf(world, `member ${user.userId}`),
    storePreDeposit: balanceOf(world, `${isFirm ? 'firm' : 'store'} ${storeId}`),
    storeCreditMoney: isFirm ? balanceOf(world, `fund ${storeId}`) : undefined,
    creditMoney: isStoreStaff(session) ? balanceOf(world, `limit ${user.userId}`) : undefined,
    storeSubvention: rebate,
    // A rebate pays half of an order at most.
    maxSubvention: rebate && Math.min(rebate, yuan(amount / 2)),
    advOrderList: isStoreStaff(session) ? receiptsOf(world, storeId, customerId) : undefined,
  } satisfies EnteredOrder
}

/** Ten coins are worth a yuan, as far as an order has room for them. */
export const worthOf = (coins: number, amount: number) => Math.min(yuan(coins / 10), Math.max(0, amount))

/** A member's coins, and what they take off an order. */
export function usableCoins(world: World, session: Session, amount: number): Coins | undefined {
  const quantity = coinsOf(world, session)
  return quantity ? { quantity, rebate: worthOf(quantity, amount) } : undefined
}

export const main: Area = server => {
  server.route(
    '/app/paymentMethods/rebate/quencoin',
    { fields: ['userId', 'identityType', 'goodsMoney'] },
    ({ world, session, fields }) => usableCoins(world, session, Number(fields.goodsMoney)),
  )

  server.route('/app/order/enter', { takes: 'json' }, call => {
    const { world, session } = call
    const entry = call.json as Entry
    if (entry.orderType === 'ART_LACQUER') return enterArtOrder(call, call.json as ArtEntry)
    const { user } = callerOf(call)
    const storeId = storeIdOf(world, session)
    const priceStoreId = priceStoreOf(world, session, entry.customerId)
    const lines = pricedLines(world, entry, priceStoreId)
    if (!lines.length) refuse('请选择要购买的商品！')

    const sold = lines.filter(({ goodsLineType }) => goodsLineType === 'GOODS')
    const paidBefore = lines.filter(({ goodsLineType }) => goodsLineType === 'PRODUCT_COUPON')
    const gifts = entry.giftList ?? []
    const orderDiscount = discountOf(world, sold, priceStoreId)
    const store = storeOf(storeId ?? 0)
    const isStaff = isStoreStaff(session)
    // To the others goods that coupons pay for cost nothing.
    const seesCoupons = [0, 6].includes(session.identityType) || user.fitCompayType === 'CASH'
    const order: EnteredOrder = {
      totalGoodsInfo: lines,
      totalQty: countOf(lines),
      totalPrice: costOf(seesCoupons ? lines : sold),
      ...customerOf(world, entry),
      promotionInfo: gifts.map(({ promotionId, presentInfo = [] }) => ({
        promotionId,
        presentInfo: presentInfo.map(({ id, qty }): Present => ({ id, qty, sku: findGoods(world, id).sku })),
      })),
      orderDiscount,
      proCouponDiscount: costOf(paidBefore),
      totalOrderAmount: yuan(costOf(sold) - orderDiscount),
      guobuGoodsAmount: costOf(sold.filter(({ isGuobu }) => isGuobu)),
      ascriptionSeller: true,
      storeFitCompayType: store?.type,
      // Whoever bought coupons said where the goods shall go.
      deliveryAddressResponse: paidBefore.length
        ? addressesOf(world, entry.customerId || user.userId).slice(-2)
        : undefined,
      deliveryTypeList: deliveryTypesFor(call),
      ...balancesFor(call, entry.customerId, costOf(sold)),
      ...(entry.useUnCashBalance &&
        depositMoney(
          world,
          yuan(costOf(sold) - orderDiscount),
          entry.customerId || user.userId,
          entry.promotionId,
        )),
      quenCoin: usableCoins(world, session, yuan(costOf(sold) - orderDiscount)),
      cashCouponList: couponsOf(world, buyerOf(world, session, entry.customerId), sold),
      isShowNumber: isStaff && store?.type === 'ZY',
      isGaoduan: sold.some(({ id }) => findGoods(world, id).special),
      isZKZY: sold.some(({ id }) => isEarmarked(findGoods(world, id))),
    }
    return order
  })

  server.route('/app/order/reEnter/ccp', { takes: 'json' }, (call): Recount => {
    const { world, session, json } = call
    const { customerId, totalOrderAmount, quenCoin, couponsList, ordNo } = json as CouponQuestion
    const ids = couponsList.map(({ id }) => id)
    if (ordNo) return recountCoupons(call, ordNo, ids)
    const { goods, freight } = countCoupons(world, buyerOf(world, session, customerId), ids, totalOrderAmount)
    const left = yuan(totalOrderAmount - goods)
    return {
      couponDiscount: yuan(goods + freight),
      quencoin: quenCoin.quantity ? { rebate: worthOf(quenCoin.quantity, left) } : undefined,
    }
  })
}
