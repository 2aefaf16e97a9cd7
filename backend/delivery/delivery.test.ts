/*
 * Tests the driver's work at the door through the same routes as the app: handover, payment by
 * code, refusal and pickup. Most tests call `start`, which makes a fresh backend and picks an
 * order that is on its way to the given buyer. They then send requests as the driver and look at
 * the results from several sides: job lists, order details, audits and balances. `order` is the
 * backend's own object, so a test can set up a case in it and read its state after a request.
 */
import { expect, test } from 'vitest'
import { startBackend } from '../../test/ask-backend'
import { findOrder, ordersOf, pickUpCodeOf } from '../orders/orders'
import { debtOf } from '../orders/owed'
import { balanceOf } from '../wallet/balances'
import { momentText } from '../world'

const driver = { userId: 101, identityType: 1 }
const neighbour = { userId: 4022, identityType: 6 }
const partner = { userId: 7180, identityType: 2 }
const staff = { userId: 120, identityType: 0 }
const seller = { userId: 100, identityType: 0 }
const photo = (name: string) => new File(['photo'], name, { type: 'image/jpeg' })
/**
 * The routes that take this name the driver `userID`, so `userId` is left undefined.
 */
const who = { userId: undefined, userID: driver.userId }
const finished = { page: 1, size: 5 }

function start(buyer: typeof driver) {
  const backend = startBackend()
  const order = ordersOf(backend.world, buyer).find(({ status }) => status === 'PENDING_RECEIVE')!
  const { orderNumber } = order
  // Returns the numbers in one of the driver's lists. A return counts with its own number, even if
  // it also has an order number.
  const jobs = async (path = 'list') =>
    (await backend.answer(driver, `/app/dispatching/${path}`, who)).map(
      (job: { orderNumber?: string; returnNumber?: string }) => job.returnNumber ?? job.orderNumber,
    )
  // The single blank stands for an empty field, as the app sends it. `confirm` therefore means
  // that the driver received nothing, unless a test overrides the amount.
  const receipt = { pickUpCode: pickUpCodeOf(order), remarks: '放在客厅', paymentMethod: ' ' }
  const confirm = { ...receipt, orderNo: orderNumber, collectionAmount: ' ' }
  return { ...backend, order, orderNumber, jobs, receipt, confirm }
}

test('who pays the driver less than is due owes the rest once the store agrees; all lists say the same', async () => {
  const { answer, refusal, order, orderNumber, jobs, confirm } = start(neighbour)
  const path = '/app/orderArrive/confirm'
  const paid = { ...confirm, collectionAmount: '100', paymentMethod: '现金', upstairsFee: '30' }
  expect(await refusal(driver, path, { ...paid, pickUpCode: '1' }, 'upload')).toMatch('提货码错误')
  // The whole total is to be collected for this order, so one yuan more is already too much.
  const tooMuch = { ...paid, collectionAmount: String(order.total + 1) }
  expect(await refusal(driver, path, tooMuch, 'upload')).toMatch('不能超过代收金额')
  // Both refusals must leave the job open, or the driver couldn't correct the entry.
  expect(await jobs()).toContain(orderNumber)

  await answer(driver, path, { ...paid, 0: photo('a.jpg'), 1: photo('b.jpg') }, 'upload')
  // The same request again, now without photos, is refused because the order has been handed over,
  // although part of the money is missing.
  expect(await refusal(driver, path, paid, 'upload')).toMatch('已处理')
  expect(await jobs()).not.toContain(orderNumber)
  const asked = { userId: undefined, userID: staff.userId, orderNumber }
  const { sellerBillingDetailResponse: bill, ...detail } = await answer(staff, '/app/order/detail', asked)
  // The fee for carrying goods upstairs comes on top of the collected cash: 100 + 30 = 130. It
  // doesn't lower the debt, which is still the total less 100 in the audit below.
  expect(bill).toMatchObject({ deliveryCash: 100, upstairsFee: 30, totalPay: 130 })
  expect(detail.billingPaymentDetails).toMatchObject([{ amount: 100 }, { amount: 30 }])
  const { logisticsDetail } = await answer(neighbour, '/app/delivery/detail', { orderNumber })
  expect(logisticsDetail[0].describe).toContain('放在客厅')
  expect(logisticsDetail[0].pictures).toHaveLength(2)
  expect(logisticsDetail[0].createTime).toBe(momentText(order.handover!.time))
  const dates = { startDate: '', endDate: '' }
  const collected = await answer(driver, '/app/delivery/agencyFund/list', { ...dates, ...finished })
  expect(collected.list[0]).toMatchObject({ orderNumber, agencyMoney: order.total, realMoney: 100 })

  const audit = '/app/seller/arrearsAudit'
  const { list } = await answer(staff, `${audit}/auditing/list`, finished)
  expect(list[0]).toMatchObject({ orderNumber, arrearsMoney: order.total - 100, realMoney: 100 })
  // The driver's finished list shows the store's decision, so the audit has to come before it is
  // read.
  await answer(staff, `${audit}/audit`, { arrearsAuditId: list[0].id, result: true })
  const done = await answer(driver, '/app/dispatching/finish/list', finished)
  expect(done.list[0]).toMatchObject({ orderNumber, auditStatus: '审核通过' })
})

test('goods that waited in the warehouse left it when they were sent, on their way and in the message', async () => {
  const { answer, fetch, world } = startBackend()
  const member = { userId: 600, identityType: 6 }
  const { orderNumber } = ordersOf(world, member).find(({ status }) => status === 'PENDING_SHIPMENT')!
  const open = async (path: string) => (await fetch(new Request(`http://shop/servers/main/${path}`))).text()
  // The outbox page holds a link that plays the part of the warehouse. `exec` puts the whole match
  // first, so the comma skips it and `link` gets the part in parentheses.
  const [, link] = new RegExp(`订单 ${orderNumber} .*?"(outbox/\\d+/发货)"`).exec(await open('outbox'))!
  // The time is taken before the link is opened, because the goods must not seem to have left
  // earlier than that. Both moments are compared as text.
  const before = momentText(Date.now())
  await open(link!)
  const { logisticsDetail } = await answer(member, '/app/delivery/detail', { orderNumber })
  const [message] = await answer(member, '/app/delivery/message', {
    userId: undefined,
    userID: member.userId,
  })
  expect(message).toEqual({ orderNo: orderNumber, createTime: logisticsDetail[0].createTime })
  expect(message.createTime >= before).toBe(true)
})

test('what the driver shall collect for an order on credit is owed only as far as he did not get it', async () => {
  const { answer, order, confirm } = start(neighbour)
  const { total } = order
  // The order is turned into one on credit, of which the driver shall collect only 100. With a
  // total of 500 and 60 received, 40 is missing at the door and 400 was never to be collected. The
  // debt is 400 while the store decides about the 40, and 440 once it has agreed.
  order.payments = [{ payType: 'EMP_CREDIT', amount: total, time: order.placedAt }]
  order.costs.collectionAmount = 100
  const paid = { ...confirm, collectionAmount: '60', paymentMethod: '现金' }
  await answer(driver, '/app/orderArrive/confirm', paid, 'upload')
  expect(debtOf(order)).toBe(total - 100)
  // This sets the store's decision directly instead of going through the audit route.
  order.shortfall!.state = 'PASSED'
  expect(debtOf(order)).toBe(total - 60)
})

test.each(['微信支付', '支付宝支付'])(
  'of two codes the first that is paid with %s ends the job',
  async way => {
    const { answer, fetch, world, order, orderNumber, receipt } = start(neighbour)
    const asked = { ...receipt, orderNumber, amount: order.total, payMethod: 'H5_CASHIER_VSP_ORG' }
    const pay = async (number: string) =>
      fetch(new Request(`http://shop/servers/services/cashier?bizOrderNo=${number}&way=${way}`))
    const code = async () =>
      JSON.parse(await answer(driver, '/app/tonglianPay/deliverOrder/qrCode/pay', asked, 'upload')).bizOrderNo
    // Both codes must exist before either is paid. Creating one doesn't complete the job, as the
    // next line checks.
    const [first, second] = [await code(), await code()]
    expect(order.status).toBe('PENDING_RECEIVE')
    await pay(first)
    await pay(second)
    // `toMatchObject` also compares the length of an array, so the single entry proves that the
    // second payment was not booked.
    expect(findOrder(world, orderNumber)).toMatchObject({
      status: 'FINISHED',
      payments: [
        { amount: order.total, payType: way === '微信支付' ? 'DELIVERY_WECHAT' : 'DELIVERY_ALIPAY' },
      ],
    })
  },
)

test('the partner firm gets nothing without both kinds of photos', async () => {
  const { answer, refusal, order, confirm } = start(partner)
  // The photo under `0` shows the goods; the delivery note is missing until `erp` is added below.
  // `as const` keeps the tuple, so that it can be spread into the arguments.
  const send = [driver, '/app/orderArrive/confirm', { ...confirm, 0: photo('a.jpg') }, 'upload'] as const
  expect(await refusal(...send)).toMatch('送货单')
  await answer(driver, send[1], { ...send[2], erp: photo('erp.jpg') }, 'upload')
  // The driver received nothing, yet the order is delivered at once. That happens only if nothing
  // was to be collected.
  expect(order.status).toBe('DELIVERY_FINISHED')
})

test('a refusal gives the money back, and a pickup ends the return: each once', async () => {
  const { answer, refusal, world, jobs } = start(neighbour)
  // The order must have been paid from the seller's prepaid money, since the test watches that
  // balance.
  const order = ordersOf(world, seller).find(
    ({ status, payments }) => status === 'PENDING_RECEIVE' && payments[0]?.payType === 'SELLER_PREPAY',
  )!
  const { orderNumber, total } = order
  const before = balanceOf(world, 'seller 100')
  const path = '/app/returnOrder/refused/order'
  const refused = { orderNumber, reasonInfo: '商品破损', remarksInfo: '' }
  await answer(driver, path, refused)
  expect(await refusal(driver, path, refused)).toMatch('已处理')
  // The sum may carry a rounding error of floating-point numbers, hence `toBeCloseTo`. The refused
  // second request must not have paid the total back again.
  expect(balanceOf(world, 'seller 100')).toBeCloseTo(before + total)
  expect(await jobs()).not.toContain(orderNumber)

  const [returnNumber] = await jobs('pickUp/list')
  const enter = [driver, '/app/dispatching/pickUp/enter', { ...who, returnNumber }] as const
  await answer(...enter)
  expect(await refusal(...enter)).toMatch('已处理')
  expect(await jobs('pickUp/list')).not.toContain(returnNumber)
  // The finished list takes the number of a return in `orderNumber` too, and marks such an entry
  // with 'n'.
  const search = { orderNumber: returnNumber, startTime: '', endTime: '' }
  const { list } = await answer(driver, '/app/dispatching/finish/list', { ...finished, ...search })
  expect(list).toMatchObject([{ isOrderOrReturnOrder: 'n', auditStatus: '已取货' }])
})
