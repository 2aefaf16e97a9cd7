import { expect, test } from 'vitest'
import { startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { checkDue, settlementOf, type LeftPayment, type PaymentOpener } from './payment'

const finance = { configArtInfo: { unpaidinfo: true } }
const online = { paymentMethod: 'ONLINE' } as const

test.each<[string, Partial<LeftPayment>, order: object, opener: Partial<PaymentOpener>, offered: string]>([
  ['finance', { orderType: 'DEPOSIT_ORDER' }, {}, finance, 'finance receipt'],
  ['finance', {}, {}, finance, 'finance receipt or cancel'],
  ['finance', {}, {}, { ...finance, qdrActive: '已处理' }, ''],
  ['finance', { status: 'PAID' }, {}, finance, ''],
  ['finance', { orderMoney: -300 }, {}, finance, 'finance refund or cancel'],
  ['finance', { jxMinPayMoney: -200 }, {}, finance, 'finance receipt or cancel'],
  ['finance', { jxMinPayMoney: -200 }, { isJxSettlement: true }, finance, 'finance refund or cancel'],
  ['finance', { orderType: 'CANCEL_ORDER' }, {}, finance, 'finance refund'],
  ['finance', { status: 'PAID' }, { orderStatus: 'CANCELED' }, finance, 'finance refund'],
  ['finance', { status: 'PAID', orderMoney: -300 }, { orderStatus: 'CANCELED' }, finance, ''],
  ['finance', online, {}, finance, 'finance receipt or cancel'],
  ['seller', {}, {}, {}, ''],
  ['boss', { paymentMethod: 'FINANCE' }, {}, {}, ''],
  ['boss', online, {}, finance, 'boss receipt or cancel'],
  ['boss', { ...online, jxMinPayMoney: -200 }, {}, {}, 'boss refund or cancel'],
  ['boss', { ...online, jxMinPayMoney: -1, orderType: 'FIRST_ORDER' }, {}, {}, 'boss receipt or cancel'],
  ['boss', online, { orderStatus: 'CANCELED' }, {}, 'boss refund'],
  ['boss', { ...online, orderType: 'CANCEL_ORDER' }, {}, {}, 'boss refund'],
  ['boss', { ...online, status: 'PAID', orderType: 'CANCEL_ORDER' }, { orderStatus: 'CANCELED' }, {}, ''],
])('%s can settle %o of an order %o', async (name, fields, order, opener, offered) => {
  await startTestApp()
  await signInAs(name)
  const payment: LeftPayment = {
    orderNo: 'XS1',
    orderType: 'TAIL_ORDER',
    status: 'UNPAID',
    orderMoney: 500,
    ...fields,
  }
  const orderItem = { orderNumber: 'XS1', orderType: payment.orderType }
  const found = settlementOf(
    { fwOrderUnpaidInfo: payment, maOrderDetail: order },
    { orderItem, qdrActive: '待处理', ...opener },
  )
  expect(found ? `${found.by} ${found.kind}${found.canCancel ? ' or cancel' : ''}` : '').toBe(offered)
})

test.each<[Partial<LeftPayment>, isSettled: boolean]>([
  [{ orderType: 'FIRST_ORDER' }, true],
  [{ orderType: 'FIRST_ORDER', jxOrderMoney: -300 }, true],
  [{ orderType: 'TAIL_ORDER', jxMinPayMoney: 500 }, true],
  [{ orderType: 'CANCEL_ORDER', jxMinPayMoney: -500 }, true],
  [{ orderType: 'TAIL_ORDER', jxOrderMoney: 500 }, false],
  [{ orderType: 'DEPOSIT_ORDER', jxMinPayMoney: 500 }, false],
])('whether a boss can settle %o, of which the server says no more: %s', async (fields, isSettled) => {
  await startTestApp()
  await signInAs('boss')
  const payment = { orderNo: 'XS1', orderType: 'TAIL_ORDER', status: 'UNPAID', ...online, ...fields } as const
  const orderItem = { orderNumber: 'XS1', orderType: payment.orderType }
  const check = () => checkDue({ fwOrderUnpaidInfo: payment }, { orderItem, qdrActive: '待处理' })
  if (isSettled) expect(check).not.toThrow()
  else expect(check).toThrow()
})
