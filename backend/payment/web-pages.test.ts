/*
 * Plays a web page that pays an order by WeChat, sending form requests straight to the backend's
 * `fetch`. Each row reads the order's details, prepares two payments, and then reports them as
 * paid through the phone payment service. Both rows share one `world`, and the test looks at the
 * order object in it to see what the requests changed.
 */
import { expect, test } from 'vitest'
import { createBackend } from '..'
import { orders } from '../orders/orders'

const { fetch, world } = createBackend()
const post = async (path: string, fields: object, headers = {}) => {
  const body = new URLSearchParams(Object.entries(fields))
  const reply = await fetch(new Request(`http://shop/servers/${path}`, { method: 'POST', headers, body }))
  return (await reply.json()) as { code: number; content: unknown }
}

/**
 * `Boolean(payer) === isForAnother` keeps the rows apart: one takes an order with a payer, the
 * other an order without. The first row can therefore pay its order without using up that of the
 * second.
 */
const unpaid = (isForAnother: boolean) =>
  orders(world).find(
    ({ status, creator, payer }) =>
      status === 'UNPAID' && creator.userId === 600 && Boolean(payer) === isForAnother,
  )!

test.each([
  [false, { userId: 600, identityType: 6 }, '/app/order/detail'],
  [true, { userId: 100, identityType: 0 }, '/app/order/payForAnother/detail'],
])('a page without a token pays for the user whom it names (another one: %s)', async (...row) => {
  const [isForAnother, user, path] = row
  const order = unpaid(isForAnother)
  const detailOf = ({ userId, identityType }: typeof user) => ({
    orderNumber: order.orderNumber,
    userID: userId,
    identityType,
    ...(isForAnother && { userId }),
  })
  const refused = { code: -1, content: null }
  // An outdated token gets code 1000, even though the fields name a valid user. The same request
  // without the header succeeds below.
  expect(await post(`main${path}`, detailOf(user), { Authorization: 'old' })).toMatchObject({ code: 1000 })
  expect(await post(`main${path}`, detailOf({ userId: 102, identityType: 2 }))).toMatchObject(refused)
  expect(await post(`main${path}`, detailOf(user))).toMatchObject({
    code: 0,
    content: { amountPayable: order.total, effectiveEndTime: order.placedAt + 24 * 3600_000 },
  })

  const payment = {
    ...user,
    orderNumber: order.orderNumber,
    amountPayable: order.total,
    payMethod: 'WXJS',
    openid: 'payer',
  }
  // The empty `openid` is refused before a payment number is made, since the argument is evaluated
  // before `preparePhonePayment` runs.
  expect(await post('main/app/tonglianPay/order/pay', { ...payment, openid: '' })).toMatchObject(refused)
  const prepare = async (openid: string) => {
    const { content } = await post('main/app/tonglianPay/order/pay', { ...payment, openid })
    // Unpacks two layers of JSON: the content is a text with `payInfo`, which is itself a text.
    // Its `package`, such as `prepay_id=pay7`, leaves the number `pay7`.
    return JSON.parse(JSON.parse(String(content)).payInfo).package.replace('prepay_id=', '')
  }
  // Both payments must be prepared while the order is still unpaid, or the second would be refused
  // here instead of at its notice.
  const [number, second] = [await prepare('payer'), await prepare('another payer')]
  const paid = 'services/phone-payments/paid'
  // A wrong `openid` is refused before the notice is decided, so the same number still works for
  // the right payer.
  expect(await post(paid, { number, openid: 'somebody else' })).toMatchObject(refused)
  expect(order.status).toBe('UNPAID')
  expect(await post(paid, { number, openid: 'payer' })).toMatchObject({ code: 0 })
  expect(order.status).toBe('PENDING_SHIPMENT')
  expect(await post(paid, { number: second, openid: 'another payer' })).toMatchObject(refused)
  expect(order.payments).toHaveLength(1)
})
