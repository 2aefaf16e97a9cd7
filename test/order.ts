import type { World } from '../backend/world'
import type { StoredCheckout } from '@/buying/hand-off'
import type { GiftHandOff } from '@/checkout/gifts'
import type { OrderExtras } from '@/checkout/order-draft'
import type { User } from '@/core/user'
import { startTestApp } from './app'
import { fillStore } from './store'
import { signInAs } from './sign-in'

interface OrderOptions {
  as?: string
  /** Changes fields in the record of the user who signs in. */
  user?: Partial<User>
  goods?: StoredCheckout['goodlists']
  coupons?: StoredCheckout['productCouponList']
  extras?: OrderExtras
  /**
   * Runs before the screen opens. It can store other values that the checkout needs, and set answers of the stand-in.
   */
  prepare?: (world: World) => void
}

/** Opens the confirmation of an order, as the shopping cart does. */
export async function openOrder({
  as = 'member',
  user,
  goods = [{ id: 1001, qty: 2 }],
  coupons = [],
  extras = {},
  prepare,
}: OrderOptions = {}) {
  const app = await startTestApp()
  await signInAs(as, user)
  const justGoods = goods.map(line => ({ ...line, goodsLineType: 'GOODS' as const }))
  const paidLines = coupons.map(line => ({ ...line, goodsLineType: 'PRODUCT_COUPON' as const }))
  const handedOn: Partial<StoredCheckout & GiftHandOff> = {
    goodlists: goods,
    justGoods,
    productCouponList: coupons,
    orderGoodsList: [...justGoods, ...paidLines],
    giftList: [],
  }
  fillStore(handedOn)
  prepare?.(app.world)
  return { ...app, order: await app.open({ view: 'page/order/order', extrasobj: extras }) }
}
