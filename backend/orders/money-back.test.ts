/*
 * Checks what the app shows after money, credit, coupons or goods have gone back. Each test starts
 * its own backend, finds or changes an order directly through the backend's functions, and then
 * reads the result through a route of the app, so that storage and answers are tested together.
 */
import { expect, test } from 'vitest'
import { startBackend } from '../../test/ask-backend'
import type { OrderDetailAnswer } from '../../src/orders/detail/order-detail'
import type { ReturnDetail } from '../../src/orders/returns/return-detail'
import { couponUnitsLeft, prepareCouponPickUp } from '../loyalty/product-coupons'
import { cancelOrder, orders, ordersOf } from './orders'
import { creditOwed } from './owed'
import { addReturn, finishReturn, returns } from './returns'

const member = { userId: 600, identityType: 6 }

test('an order that is cancelled gives back what was paid, and no longer counts as paid', async () => {
  const { answer, world } = startBackend()
  const order = ordersOf(world, member).find(({ status }) => status === 'PENDING_SHIPMENT')!
  cancelOrder(world, order)
  const asked = { userId: undefined, userID: 600, orderNumber: order.orderNumber }
  const detail: OrderDetailAnswer = await answer(member, '/app/order/detail', asked)
  const { billingPaymentDetails, customerBillingDetailResponse: bill } = detail
  // The payment stays in the list and its refund follows as a negative amount, so the two add up
  // to 0, as `totalPay` does.
  expect(billingPaymentDetails!.map(({ amount }) => amount)).toEqual([order.total, -order.total])
  expect(bill).toMatchObject({ totalPay: 0, isPayUp: false })
})

test('what an older order has taken from a credit limit is told apart from what was paid', async () => {
  const { answer, world } = startBackend()
  // Picks an order whose whole price is still owed to the credit limit, so nothing of it was paid
  // with money.
  const { orderNumber, total } = orders(world).find(one => creditOwed(one, 'EMP_CREDIT') === one.total)!
  const asked = { userId: undefined, userID: 100, orderNumber }
  const detail: OrderDetailAnswer = await answer({ userId: 100, identityType: 0 }, '/app/order/detail', asked)
  expect(detail.billingPaymentDetails).toBeNull()
  const bill = { creditMoney: total, totalCreditMoney: total, totalPay: 0, isPayUp: true }
  expect(detail.sellerBillingDetailResponse).toMatchObject(bill)
})

test('returned goods come to the refund, and what a coupon has paid can be fetched again', async () => {
  const { answer, world } = startBackend()
  const order = ordersOf(world, member).find(({ status, lines }) => status === 'FINISHED' && lines[1])!
  const [sold, fetched] = order.lines
  // The discount lowers the refund for the sold unit below its purchase price, which the last line
  // checks.
  order.costs.promotionDiscount = 50
  Object.assign(fetched!, { id: 2008, goodsLineType: 'PRODUCT_COUPON' })
  prepareCouponPickUp(world, [{ couponId: 72, qty: 2 }])(order.orderNumber)
  // Counted after two units were fetched, so that returning one must give exactly one more.
  const left = couponUnitsLeft(world, member)

  const quantities = new Map([sold!, fetched!].map(({ lineId }) => [lineId, 1]))
  addReturn(world, order, { quantities, delivery: { deliveryType: 'HOUSE_PICK' }, reason: '' })
  const [one] = returns(world)
  finishReturn(world, one!)
  expect(couponUnitsLeft(world, member)).toBe(left + 1)
  const asked = { returnNumber: one!.returnNumber }
  const detail: ReturnDetail = await answer(member, '/app/returnOrder/detail', asked)
  const { goodsList, totalReturnPrice } = detail
  // The whole refund falls on the sold goods; the line that a coupon paid is worth 0 in money.
  expect(goodsList!.map(({ retailPrice }) => retailPrice)).toEqual([totalReturnPrice, 0])
  expect(Number(totalReturnPrice)).toBeLessThan(sold!.purchasePrice)
})
