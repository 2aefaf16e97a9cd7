/*
 * Drives the shipment form through the test app: what it asks the server for, how it leads back to
 * the cart, when leaving it is held back, and how presale goods are marked. The tests open their
 * forms with `openShipment`, which takes goods as ids with quantities, and then read either the
 * screen or, through `sent`, the requests that went out.
 */
import { expect, test, vi } from 'vitest'
import { inView, readAlert, screen } from '../../../test/app'
import { openShipment } from '../../../test/shipment'
import { turnBack } from '../../../test/turn-back'
import { questions } from '@/platform/dialogs'
import { findView, goBack } from '@/platform/views'

const warehouses = '/app/settlement/warehouse/list'
const stock = '/app/settlement/warehouseInventory/verification/new'
const freight = '/app/order/deliveryFee'

test('a shipment is priced for the contract’s customer, and its delivery counts for the contract', async () => {
  const { shipment, sent } = await openShipment({ goods: { 2008: 60 }, others: { 1001: 2 } })
  // The assertions below read the requests at once, without waiting, so the freight request has to
  // be there first.
  await vi.waitFor(() => expect(sent(freight)).toHaveLength(1))
  expect(sent('/app/engineering/order/settlement')).toMatchObject([
    {
      contractId: 'GC2026004',
      customerId: 102,
      type: 'COMPANY',
      empId: 102,
      commonGoodsList: [{ id: '1001' }],
    },
  ])
  const contract = { contractId: 'GC2026004', userId: '100', identityType: '0' }
  expect([warehouses, stock, freight].map(path => sent(path)[0])).toMatchObject([
    { ...contract, goodsIds: '2008,1001' },
    { ...contract, isEngineeringOrder: 'true' },
    contract,
  ])
  // The count takes in both kinds of goods: 60 of 2008 and 2 of 1001.
  shipment.getByText('共62件商品')
  shipment.getByText('正在为【晨光装饰-周工长】下单')
})

test('a refused shipment leads back to the cart', async () => {
  await openShipment({ goods: { 2008: 100000 } })
  expect(await readAlert()).toMatch('出货数量错误')
  await vi.waitFor(() => expect(findView('contractSureOrder')).toBeUndefined())
})

test('whoever gets money back for a shipment is asked once whether he goes on; else he is back in the cart', async () => {
  const goods = { contract: 'GC2026005', as: 'foreman', goods: { 2005: 20 } }
  const { shipment, user } = await openShipment(goods)
  await user.click(await screen.findByText('继续出货'))
  await shipment.findByText('-1,422.00')
  await user.click(await shipment.findByText('仓库自提'))
  await shipment.findByText('-1,452.00')
  // The user agreed at the opening. Another delivery changes the refund from 1,422.00 to 1,452.00,
  // and that must not raise the question again.
  expect(questions).toEqual([])

  // Going back and choosing to add goods both count as a no. The first already closes the form, so
  // each way gets a shipment of its own.
  for (const turnDown of [goBack, async () => user.click(await screen.findByText('增加数量'))]) {
    await openShipment(goods)
    await turnDown()
    await vi.waitFor(() => expect(findView('contractSureOrder')).toBeUndefined())
  }
})

test.each(['返回', '首页'])('the delivery of a shipment is not lost by a tap on %s', async name => {
  const { shipment, user } = await openShipment({ goods: { 2008: 60 } })
  await shipment.findByText('共60件商品')
  const leave = () => (name === '返回' ? goBack() : shipment.getByRole('button', { name }).click())
  await user.click(shipment.getByText('配送日期'))
  await user.click(await screen.findByText('13:00-18:00'))
  await user.click(screen.getByText('确认'))
  // `turnBack` tells whether the user was asked before leaving; the chosen delivery time is what
  // there is to lose.
  expect(await turnBack(leave)).toBe(true)
})

test('presale goods are marked, here and in the list of all goods', async () => {
  const { shipment, user } = await openShipment({
    as: 'member',
    contract: 'GC2026002',
    goods: { 1018: 90 },
  })
  await shipment.findByText('预售')
  await user.click(shipment.getByText('共90件商品'))
  const list = await inView('contractGoodsList')
  await list.findByText('预售')
  expect(list.getByText('出货数量').nextElementSibling?.textContent).toBe('90')
})
