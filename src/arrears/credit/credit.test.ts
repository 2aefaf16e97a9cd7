/*
 * Checks the credit log of a customer manager: what its cards show, and which changes lead to an
 * order. The first test goes through the view with a prepared log, the second calls
 * orderOfCreditChange directly.
 */
import { expect, test } from 'vitest'
import { findView } from '@/platform/views'
import { startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { orderOfCreditChange, type SellerCreditChange } from './credit'

test('the log of the credit limit leads to orders, and hides whom others look after', async () => {
  const { open, user, world } = await startTestApp()
  await signInAs('seller')
  const order = { kind: 'ORD_ADJUSTMENT', changeType: 'ORDER_CONSUMPTION', customerName: '叶青' }
  // The first change belongs to another manager's customer and has no amount, so its phone is
  // masked and its amount is '--'. The second shows the phone in full.
  const list: SellerCreditChange[] = [
    { ...order, referenceNumber: 'XS1', customerPhone: '13600004011', ascriptionSeller: false },
    { ...order, referenceNumber: 'XS2', customerPhone: '13600004012', changeMoney: -482.5, type: '订单消费' },
  ]
  const content = { list, pages: 1 }
  world.answer('/app/employee/seller/creditMoney/log', { body: { code: 0, content } })
  const view = await open({ view: 'page/guide/guideCredit' })
  await view.findByText('¥2,422.00')
  await view.findByText('电话 136****4011')
  view.getByText('¥--')
  view.getByText('13600004012')
  // The amount is not rounded or filled up to two decimals.
  await user.click(view.getByText('¥-482.5'))
  expect(findView('myOrderDetail')?.extras).toEqual({ orderNo: 'XS2' })
})

// TEMPORARY_CLEAR changes the limit itself, so its number is ignored even though it has one.
test.each<[string, SellerCreditChange, string | undefined]>([
  ['an order', { changeType: 'ORDER_RETURN', referenceNumber: 'XS1' }, 'XS1'],
  ['a change without a number', { changeType: 'ORDER_RETURN' }, undefined],
  ['an adjusted limit', { changeType: 'TEMPORARY_CLEAR', referenceNumber: 'XS1' }, undefined],
])('%s', (_, change, order) => expect(orderOfCreditChange(change)).toBe(order))
