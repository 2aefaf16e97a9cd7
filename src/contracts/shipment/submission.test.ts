/*
 * Takes shipments from the ready form to an order, its payment or a refusal, and checks both
 * sides: the screens that stay open, and the orders, balances and receipts in the test backend.
 * Most tests start with `openReady`, change the backend's next answer, its data or the clock, and
 * only then tap the button. Counting the requests to `create` shows whether a tap has ordered, so
 * the order of taps, answers and counts matters throughout.
 */
import { expect, test, vi } from 'vitest'
import { contractBalance } from '../../../backend/contracts/detail'
import { findContract } from '../../../backend/contracts/contracts'
import { cancelOrder, orders } from '../../../backend/orders/orders'
import { receipts } from '../../../backend/wallet/receipts'
import { inView, pressBack, readAlert, screen } from '../../../test/app'
import { setNow } from '../../../test/clock'
import { openViewIds } from '../../../test/launched'
import { openShipment } from '../../../test/shipment'
import { turnBack } from '../../../test/turn-back'
import { yuan } from '@/core/texts/format'
import { isAppCovered } from '@/platform/dialogs'
import { findView } from '@/platform/views'

const create = '/app/engineering/order/create'

/** Opens a shipment and waits for its freight. The user can then order it. */
async function openReady(options: Parameters<typeof openShipment>[0]) {
  const app = await openShipment(options)
  await vi.waitFor(() => expect(app.sent('/app/order/deliveryFee')).toHaveLength(1))
  // The freight request has only been sent by now. The form can be used once nothing covers the
  // app any more.
  await vi.waitFor(() => expect(isAppCovered.value).toBe(false))
  return { ...app, button: await app.shipment.findByRole('button', { name: '去支付' }) }
}

test('the contract pays a part of a shipment, a receipt another, and Alipay the rest after a cancelled try', async () => {
  const { shipment, user, world, sent, button } = await openReady({ goods: { 2008: 600 } })
  const contract = findContract(world, 'GC2026004')
  // Noted before the order, so that the end of the test can show that cancelling gives back
  // exactly this much.
  const balance = contractBalance(world, contract)
  await user.click(await shipment.findByText(/预收款/))
  await user.click(await shipment.findByText(/12,000/))
  await user.click(button)
  await user.click(await screen.findByText('支付宝'))
  await user.click(await screen.findByText('取消'))
  expect(await readAlert()).toBe('支付失败')
  // The payment choice is still open after the failed try, so the user can tap the same way to pay
  // again.
  await user.click(screen.getByText('支付宝'))
  await user.click(await screen.findByText('支付成功'))
  await (await inView('orderSuccess')).findAllByText('支付成功')
  expect(openViewIds()).toEqual(['orderSuccess'])

  const order = orders(world)[0]!
  expect(order).toMatchObject({ status: 'PENDING_SHIPMENT', contractNumber: 'GC2026004' })
  // One order holds three payments: the contract's money first, then the receipt, and Alipay for
  // what these two leave.
  expect(order.payments.map(({ payType }) => payType)).toEqual(['CONTRACT', 'ADVORDER', 'ALIPAY'])
  expect(contractBalance(world, contract)).toBe(0)
  // The second try pays the order that exists already. A second request here would mean a second
  // order.
  expect(sent(create)).toHaveLength(1)
  cancelOrder(world, order)
  expect(contractBalance(world, contract)).toBe(balance)
  // Cancelling undoes the other payments as well: the receipt has its full 12000 again, just as
  // the contract has its old balance.
  expect(receipts(world).find(({ id }) => id === 5102)!.payAmount).toBe(12000)
})

test('a shipment that brings money back is ordered once the user has agreed, with nothing to pay', async () => {
  // `openReady` doesn't fit here, because it looks for the button 去支付. With nothing to pay, the
  // form's button reads 提交.
  const { shipment, user, sent, world } = await openShipment({
    as: 'foreman',
    contract: 'GC2026005',
    goods: { 2005: 20 },
  })
  await user.click(await screen.findByText('继续出货'))
  await user.click(await shipment.findByText('仓库自提'))
  await user.click(await shipment.findByText('武侯中心仓'))
  await shipment.findByText('-1,452.00')
  // The remark goes out on one line: the Enter between the two words arrives as a space, as `上午 送`
  // below shows.
  await user.type(shipment.getByPlaceholderText(/^如果您需要调色/), '上午{enter}送')
  await user.click(shipment.getByRole('button', { name: '提交' }))
  await (await inView('orderSuccess')).findAllByText('提交成功')
  // The total keeps its sign, but the amount to pay stops at 0: money that comes back is not a
  // negative payment.
  expect(orders(world)[0]).toMatchObject({ total: -1452, amountPayable: 0 })
  // The fields are sent as text, even the ids and the quantity `"20"`. Nested values are JSON
  // inside that text, which is why they are parsed before they are compared.
  const [fields] = sent(create)
  expect(fields).toMatchObject({
    contractId: 'GC2026005',
    customerId: '102',
    type: 'COMPANY',
    empId: '102',
    cusIdentityType: '2',
    promotionInfo: '""',
    remark: '上午 送',
    goodsInfo: '[{"id":"2005","qty":"20","goodsLineType":"GOODS"}]',
  })
  // The customer collects the goods, so no recipient and no time are sent.
  expect(JSON.parse(fields!.deliveryInfo!)).toEqual({
    deliveryType: 'STOREHOUSE_SELF',
    wareHouseNo: 101,
    deliveryProvince: '',
    deliveryCity: '',
    deliveryCounty: '',
    deliveryStreet: '',
    residenceName: '',
    detailedAddress: '',
    estateInfo: '',
    isOwnerReceiving: false,
  })
  expect(JSON.parse(fields!.billingInfo!)).toMatchObject({ contractPrice: '0', stPreDeposit: 0 })
})

test('one shipment, however often the user taps; turning back from its payment leads to his orders', async () => {
  const { button, sent, world } = await openReady({ goods: { 2008: 60 } })
  // Holds the answer back until `answer()` is called, so that the taps below fall into the time in
  // which the order is under way.
  const answer = world.answer(create, { delay: Infinity })
  button.click()
  button.click()
  await vi.waitFor(() => expect(sent(create)).toHaveLength(1))
  // Neither going back nor another tap may have an effect while the answer is outstanding: the
  // form stays, and the count at the end is still 1.
  pressBack()
  button.click()
  answer()
  await screen.findByText('代付款')
  await vi.waitFor(() => expect(isAppCovered.value).toBe(false))
  pressBack()
  expect(await readAlert()).toMatch('此订单将放入您的待付款订单中')
  await inView('myOrderList')
  // The form must not remain under the list, where the user could come back to it and order the
  // same goods again.
  expect(openViewIds()).toEqual(['myOrderList'])
  expect(sent(create)).toHaveLength(1)
})

test('a shipment is paid only if the answer says so, and never with an amount that it lacks', async () => {
  const { button, user, world } = await openReady({ goods: { 2008: 60 } })
  // This answer names an order but neither says that it is paid nor gives an amount to pay. So the
  // app can show neither success nor a payment, and the list of orders is what remains.
  world.answer(create, { body: { code: 0, content: { orderNumber: 'GC1' } } })
  await user.click(button)
  await inView('myOrderList')
  expect(openViewIds()).toEqual(['myOrderList'])
})

test('a shipment left open for days is ordered for a time that its user has seen', async () => {
  // The clock is set before the form opens, because the form offers its first delivery time from
  // it: on 5 January that is the morning of the 6th.
  setNow('2026-01-05 09:00')
  const { button, shipment, user, sent } = await openReady({ goods: { 2008: 60 } })
  await shipment.findByText('01月06日(周二) 08:00-13:00')
  // Three days later the offered time has passed, and the first one possible is the morning of 9
  // January.
  setNow('2026-01-08 09:00')
  await user.click(button)
  expect(await readAlert()).toMatch('01月09日(周五) 08:00-13:00')
  await shipment.findByText('01月09日(周五) 08:00-13:00')
  // The first tap only shows the new time. It takes a second tap, made with that time on the
  // screen, to order.
  expect(sent(create)).toEqual([])
  await user.click(button)
  await screen.findByText('代付款')
  expect(JSON.parse(sent(create)[0]!.deliveryInfo!)).toMatchObject({
    deliveryTime: '01月09日(周五) 08:00-13:00',
  })
})

test('a refused shipment can be tried again; one without an answer may exist, and leads to the orders', async () => {
  const { button, user, world, sent, open } = await openReady({ goods: { 2008: 60 } })
  // Opens the cart as well, so that the list of open screens further down can show that it was
  // closed after the missing answer.
  await open({
    view: 'page/contractmanager/contractCart',
    extrasobj: findView('contractSureOrder')!.extras,
  })
  // A refusal is certain: nothing was ordered. So its message is shown as it came, and the next
  // tap sends the shipment without a question.
  world.answer(create, { body: { code: -1, message: '该合同现在不能出货！' } })
  await user.click(button)
  expect(await readAlert()).toBe('该合同现在不能出货！')

  // A 504 leaves open whether the order exists, so the message says that it may have succeeded.
  world.answer(create, { status: 504 })
  await user.click(button)
  expect(await readAlert()).toMatch('操作可能已经成功')
  await inView('myOrderList')
  // The list doesn't show the order, so the user goes back and tries again. The app then asks before it orders a second
  // time.
  pressBack()
  await user.click(button)
  await user.click(await screen.findByText('查看订单'))
  await inView('myOrderList')
  expect(openViewIds()).toEqual(['contractSureOrder', 'myOrderList'])
  // The refused try and the unanswered one make two. Looking at the orders instead of submitting
  // again has sent nothing.
  expect(sent(create)).toHaveLength(2)
  pressBack()
  await user.click(button)
  await user.click(await screen.findByText('再次提交'))
  await screen.findByText('代付款')
  expect(sent(create)).toHaveLength(3)
})

test('a shipment refused because its contract has less money left shows how much, and can then be ordered', async () => {
  const { shipment, button, user, world, sent } = await openReady({ goods: { 2008: 600 } })
  const freights = () => sent('/app/order/deliveryFee')
  // The form has asked for the freight before, so only a higher count proves that it asks again
  // after the refusal.
  const before = freights().length
  const contract = findContract(world, 'GC2026004')
  // Lowers the contract's money in the backend behind the open form, whose balance is now 100 too
  // high.
  contract.paid[0]!.amount -= 100
  await user.click(button)
  expect(await readAlert()).toBe('订单金额有变化，请重新确认订单！')
  await shipment.findByText(`工程款余额${yuan(contractBalance(world, contract))}`)
  // The form still contains its goods, and asks the server for their freight again.
  await vi.waitFor(() => expect(freights().length).toBeGreaterThan(before))
  expect(JSON.parse(freights().at(-1)!.goodsList!)).toMatchObject([{ id: '2008', goodsQty: 600 }])
  // The renewed form has the present balance, so the same tap now gets as far as the payment.
  await user.click(button)
  await screen.findByText('代付款')
})

test('whoever has entered nothing leaves a refused shipment unasked, though it has new prices', async () => {
  const { shipment, button, user, world } = await openReady({ goods: { 2008: 600 } })
  const contract = findContract(world, 'GC2026004')
  contract.paid[0]!.amount -= 100
  await user.click(button)
  await readAlert()
  await shipment.findByText(`工程款余额${yuan(contractBalance(world, contract))}`)
  // The refusal has changed the amounts, not the user. If new prices counted as something entered,
  // he would be asked here about losing nothing of his own.
  expect(await turnBack()).toBe(false)
})

test('in the older form the city serves an address, and no warehouse is chosen', async () => {
  const view = 'contractSureOrder-release'
  const { shipment, button, user, sent } = await openReady({ view, goods: { 2008: 60 } })
  expect(shipment.queryByText('发货仓库')).toBeNull()
  await user.click(button)
  await screen.findByText('代付款')
  // The stock is checked for the city here, so the request goes to another path than the one for a
  // warehouse.
  expect(sent('/app/settlement/cityInventory/verification')).toMatchObject([
    { deliveryType: 'HOUSE_DELIVERY' },
  ])
  expect(JSON.parse(sent(create)[0]!.deliveryInfo!)).not.toHaveProperty('wareHouseNo')

  // The city doesn't have enough of these goods. So the form skips the delivery to a store, too, and chooses the
  // collection by the customer.
  const short = await openShipment({ view, goods: { 2008: 600 } })
  expect(await readAlert()).toMatch('库存不足')
  await short.shipment.findByRole('button', { name: '门店自提', pressed: true })
})
