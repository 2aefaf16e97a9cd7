/*
 * Prices the goods and coupons of an order that is being confirmed, and answers with its lines,
 * totals, discounts and the balances of the accounts concerned. `pricedLines` turns both lists of
 * the request into lines of one shape, told apart by `goodsLineType`. The route splits them again
 * by that mark, because only the goods bought now count towards the amount of the order.
 */
import type { EnteredLine, EnteredOrder, OrderPromotion } from '../src/checkout/order-draft'
import { balanceOf } from './balances'
import { findGoods, goodsFields, types, yuan } from './catalogue'
import { storeOf } from './company'
import { isStoreStaff, storeIdOf } from './material-list'
import { callerOf } from './people'
import { discountOf } from './promotions'
import { refuse, type Area, type World } from './world'

/** What the app asks when an order is confirmed. */
export interface Entry {
  /**
   * Null counts as an empty list here and in `productCouponList`, but the route refuses an order
   * if both lists give no lines.
   */
  goodsList: { id: number | string; qty: number | string; purchasePrice?: string }[] | null
  productCouponList: { id: number | string; qty: number | string; materialListType?: string }[] | null
  giftList: OrderPromotion[] | null
  customerId: number | string
  orderType: string
  useUnCashBalance?: boolean
  isGuobu: boolean
}

/** These stores mark their goods higher than they sell them, and may bargain. */
const marksHigher = (storeId?: number) => [297, 299, 300, 14020, 13869, 14499, 69].includes(storeId ?? 0)

/** The lines of an order with their prices, as an order's creation counts them, too. */
export function pricedLines(
  world: World,
  { goodsList, productCouponList }: Pick<Entry, 'goodsList' | 'productCouponList'>,
  storeId?: number,
) {
  // Builds a line from the catalogue alone. At a price of 200, a store that marks higher gets a
  // `markPrice` from 200 * 1.1 = 220, while the other three prices stay 200. The fields after the
  // spread replace those of the same name from `goodsFields`.
  const line = (id: number | string, qty: number | string): EnteredLine & { purchasePrice: number } => {
    const goods = findGoods(world, id)
    const { markPrice: price, ...fields } = goodsFields(goods, storeId)
    const { category } = types[goods.type]
    return {
      id: goods.id,
      ...fields,
      goodsQty: Number(qty),
      goodsLineType: 'GOODS',
      goodsType: category.includes('漆') ? '0' : category === '找平基材' ? '1' : '2',
      markPrice: marksHigher(storeId) ? yuan(price * 1.1) : price,
      retailPrice: price,
      vipPrice: price,
      purchasePrice: price,
      isGuobu: category === '内墙漆',
    }
  }
  return [
    ...(goodsList ?? []).map(({ id, qty, purchasePrice }) => {
      const sold = line(id, qty)
      // A missing, zero or unreadable `purchasePrice` becomes NaN or 0, and the catalogue price
      // takes its place. Coupon lines don't read a price from the request.
      return { ...sold, purchasePrice: Number(purchasePrice) || sold.purchasePrice }
    }),
    ...(productCouponList ?? []).map(({ id, qty, materialListType }) => ({
      ...line(id, qty),
      goodsLineType: 'PRODUCT_COUPON' as const,
      materialListType,
    })),
  ]
}

export const main: Area = server =>
  server.route('/app/order/enter', { takes: 'json' }, call => {
    const { world, session } = call
    const entry = call.json as Entry
    const { user } = callerOf(call)
    const storeId = storeIdOf(world, session)
    const lines = pricedLines(world, entry, storeId)
    if (!lines.length) refuse('请选择要购买的商品！')

    const sold = lines.filter(({ goodsLineType }) => goodsLineType === 'GOODS')
    const paidBefore = lines.filter(({ goodsLineType }) => goodsLineType === 'PRODUCT_COUPON')
    // Counts with `purchasePrice`, not the marked price. For goods worth 250, coupon lines worth
    // 80 and a discount of 20, `totalPrice` is 330, `proCouponDiscount` is 80 and
    // `totalOrderAmount` is 250 - 20 = 230.
    const worth = (some: typeof lines) =>
      yuan(some.reduce((sum, { purchasePrice, goodsQty }) => sum + purchasePrice * goodsQty, 0))
    const gifts = entry.giftList ?? []
    // Only the goods bought now are passed on, so lines covered by coupons can't raise the
    // discount.
    const orderDiscount = discountOf(
      world,
      sold.map(({ id, goodsQty }) => ({ id, qty: goodsQty, goodsLineType: 'GOODS' })),
      storeId,
    )
    const store = storeOf(storeId ?? 0)
    // Decides which account `storePreDeposit` is read from, `firm` or `store`, under the same id.
    // For everyone but firms, `storeCreditMoney` is 0.
    const isFirm = session.identityType === 2
    const order: EnteredOrder = {
      totalGoodsInfo: lines,
      totalQty: lines.reduce((sum, { goodsQty }) => sum + goodsQty, 0),
      totalPrice: worth(lines),
      customerType: session.identityType === 6 ? 'MEMBER' : undefined,
      promotionInfo: gifts.map(({ promotionId, presentInfo = [] }) => ({
        promotionId,
        presentInfo: presentInfo.map(gift => ({ ...gift, sku: findGoods(world, gift.id).sku })),
      })),
      orderDiscount,
      proCouponDiscount: worth(paidBefore),
      totalOrderAmount: yuan(worth(sold) - orderDiscount),
      guobuGoodsAmount: worth(sold.filter(({ isGuobu }) => isGuobu)),
      ascriptionSeller: true,
      storeFitCompayType: store?.type,
      deliveryTypeList: [
        'HOUSE_DELIVERY',
        'SELF_TAKE',
        'STOREHOUSE_SELF',
        'STOREHOUSE_LOGISTICS',
        ...(isStoreStaff(session) ? ['DELIVERY_STORE'] : []),
      ],
      preDeposit: balanceOf(world, `member ${user.userId}`),
      storePreDeposit: balanceOf(world, `${isFirm ? 'firm' : 'store'} ${storeId ?? 0}`),
      storeCreditMoney: isFirm ? balanceOf(world, `fund ${storeId ?? 0}`) : 0,
      creditMoney: balanceOf(world, `limit ${user.userId}`),
    }
    return order
  })
