/*
 * Drives the delivery part of a shipment through its screen and checks both what the user reads
 * and what the server was asked. The tests open a shipment with `open`, which returns the app
 * together with helpers for tapping a text and for choosing a site. Answers that must hold while
 * the shipment opens are set in `prepare`; those for a later step are set with `world.answer` once
 * the opening has got its own. `sent` gives the requests to a path in their order, so a test can
 * look at the first, the next or the last.
 */
import { expect, test, vi } from 'vitest'
import { readAlert, screen } from '../../../test/app'
import { setNow } from '../../../test/clock'
import { openShipment } from '../../../test/shipment'
import type { DeliveryWay } from '@/checkout/delivery/ways'
import { currentUser } from '@/core/user'
import { questions } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { findView } from '@/platform/views'

const settlement = '/app/engineering/order/settlement'
const warehouses = '/app/settlement/warehouse/list'
const pickupStores = '/app/settlement/get/selfTakeStore/available'
const stock = '/app/settlement/warehouseInventory/verification/new'
const freight = '/app/order/deliveryFee'

/** A contract of a member, with three building sites. */
const memberContract = { as: 'member', contract: 'GC2026002' }

/**
 * Waits for the delivery section before it returns, so a test starts with a shipment that is on
 * the screen.
 */
async function open(options: Parameters<typeof openShipment>[0]) {
  const app = await openShipment(options)
  const { shipment, user } = app
  await shipment.findByText('配送方式')
  return {
    ...app,
    // `findByText` waits for the text, so a tap can follow a step that still loads something.
    tap: async (text: string) => user.click(await shipment.findByText(text)),
    // The form with the sites is searched for in the whole `screen`, while the button that opens
    // it belongs to the shipment. The site counts only after 确定.
    async pickSite(name: string) {
      await user.click(await shipment.findByRole('button', { name: /收货人信息/ }))
      await user.click(await screen.findByRole('radio', { name: new RegExp(name) }))
      await user.click(screen.getByRole('button', { name: '确定' }))
    },
  }
}

/**
 * Called without ways, it answers with an empty list, which is a case of its own: then no way is
 * marked as doubtful.
 */
const offering = (...deliveryTypeList: DeliveryWay[]) => ({
  body: { code: 0, content: { totalGoodsInfo: [], deliveryTypeList } },
})
const refusal = (message: string) => ({ body: { code: -1, message, content: null } })

test('presale goods go to one of the sites, count for no contract, and come two days later', async () => {
  setNow('2026-01-05 09:00')
  const { shipment, sent, tap, pickSite } = await open({ ...memberContract, goods: { 1018: 30 } })
  await shipment.findByText('01月08日(周四) 08:00-13:00')
  // The contract has three sites, so `initialAddress` chooses none. Until the user picks one, no
  // warehouse is asked for.
  expect(sent(warehouses)).toEqual([])

  await pickSite('李建国')
  await vi.waitFor(() => expect(sent(freight)).toHaveLength(1))
  // Takes the first request to each path. The warehouse and stock requests carry an empty contract
  // number for presale goods, but the freight request still names the contract.
  expect([warehouses, stock, freight].map(path => sent(path)[0])).toMatchObject([
    { contractId: '', area: '锦江区' },
    { contractId: '', isEngineeringOrder: 'true', wareHouseNo: '101' },
    { contractId: 'GC2026002', countyName: '锦江区' },
  ])

  // A customer who collects the goods needs no address.
  await tap('仓库自提')
  await tap('成华东区仓')
  await shipment.findByText('请选择收货/工地地址（选填）')
  await tap('送货上门')
  await shipment.findByText(/锦江区/)
  // Index 1 is the second freight request, sent after the return to home delivery. It has the site
  // picked before the detour, so collecting the goods hasn't lost it. Until the request is there,
  // the check fails and `waitFor` repeats it.
  await vi.waitFor(() => expect(sent(freight)[1]).toMatchObject({ wareHouseNo: '101', countyName: '锦江区' }))
})

test('the days of delivery can be asked for again, and begin with the first that has a time', async () => {
  setNow('2026-01-05 20:00')
  const { tap, shipment } = await open({
    goods: { 2008: 60 },
    prepare: world => world.answer('/app/city/get/order/deliveryTime', refusal('配送日期查询失败')),
  })
  await screen.findByText('配送日期查询失败')
  // The refusal met the request made while opening. Tapping the row asks again, and this time the
  // days arrive.
  await tap('配送日期')
  await tap('确认')
  // Nothing was picked before 确认, so this is the entry on which the picker opens: on the 5th at
  // 20:00, the morning of the 7th.
  await shipment.findByText('01月07日(周三) 08:00-13:00')
})

test('the receiver is whom the user names for the site', async () => {
  const { shipment, user, tap, pickSite } = await open({ ...memberContract, goods: { 2005: 50 } })
  await tap('选择收货人信息')
  const confirm = () => user.click(screen.getByRole('button', { name: '确定' }))
  const name = await screen.findByPlaceholderText<HTMLInputElement>('输入收货人姓名')
  const phone = screen.getByPlaceholderText<HTMLInputElement>('输入收货人电话')
  await user.type(name, '赵工')
  await confirm()
  // A typed name isn't enough. The form asks for the site before it looks at the missing phone.
  await screen.findByText('请选择收货地址 !')

  const site = screen.getByRole('radio', { name: /李建国/ })
  await user.click(site)
  expect([name.value, phone.value]).toEqual(['李建国', '13800000016'])
  // A second tap on the chosen site takes the choice back and empties both fields, so the next tap
  // fills them afresh.
  await user.click(site)
  expect([name.value, phone.value]).toEqual(['', ''])
  await user.click(site)
  await user.clear(name)
  await user.type(name, '赵 工')
  await user.clear(phone)
  // This number has eleven digits too, but it begins with 2 and is refused. The number typed next
  // has spaces, which are dropped just like the one in the name.
  await user.type(phone, '23800000000')
  await confirm()
  await screen.findByText('请输入正确的手机号码 !')
  await user.clear(phone)
  await user.type(phone, '138 0000 0099')
  await confirm()
  await shipment.findByText('赵工')
  shipment.getByText(/13800000099/)

  // The form keeps the recipient that the user has typed. Another site has a recipient of its own.
  await tap('编辑收货人信息')
  // Opening the form again must not bring back 李建国, the recipient that the site itself has.
  expect((await screen.findByPlaceholderText<HTMLInputElement>('输入收货人姓名')).value).toBe('赵工')
  await user.click(screen.getByRole('button', { name: '关闭' }))
  await pickSite('王师傅')
  await shipment.findByText('王师傅')
})

test('another seller’s customer keeps his phone to himself', async () => {
  const { shipment, user } = await open({ contract: 'GC2026009', goods: { 2005: 50 } })
  const receiver = await shipment.findByText('编辑收货人信息')
  // The phone stands in the same cell as the label, so the test climbs to the cell. The pattern is
  // three digits, four stars and four digits, as in 138****0016.
  expect(receiver.closest('.van-cell')!.textContent).toMatch(/\d{3}\*{4}\d{4}/)
  await user.click(receiver)
  // The field starts empty instead of holding the number with stars, which could not serve as a
  // phone.
  expect((await screen.findByPlaceholderText<HTMLInputElement>('输入收货人电话')).value).toBe('')
})

const usual = ['送货上门', '物流发货', '门店自提', '仓库自提']

// Each row has the ways that the server allows, the labels that are then grey, and the way that is
// chosen at first. If only STOREHOUSE_SELF is allowed, the other three usual ways turn grey. If
// only DELIVERY_STORE is allowed, all four are grey and 配送到店 appears as a fifth.
test.each<[string, DeliveryWay[], string[], string]>([
  ['the usual ways can be tried', ['STOREHOUSE_SELF'], usual.slice(0, 3), '仓库自提'],
  ['without a word of the server they suit', [], [], '送货上门'],
  ['a way that others don’t see is shown once it is taken', ['DELIVERY_STORE'], usual, '配送到店'],
])('%s', async (_, allowed, doubtful, first) => {
  const { shipment } = await open({
    ...memberContract,
    goods: { 2005: 50 },
    prepare: world => world.answer(settlement, offering(...allowed)),
  })
  await shipment.findByRole('button', { name: first, pressed: true })
  // Grey buttons are known by their class alone. They come in the order of the page, so `usual`
  // must keep that order.
  const grey = shipment.getAllByRole('button').filter(({ className }) => className.includes('failed'))
  expect(grey.map(({ textContent }) => textContent)).toEqual(doubtful)
  expect(shipment.queryByRole('button', { name: '市场配送' })).toBeNull()
})

test('without a store to collect from a shipment ends, unless it can be brought', async () => {
  // Collecting is permitted here, yet the list of stores is empty.
  const none = { body: { code: 0, content: { storeList: [], isSelfTakePermitted: true } } }
  const openWith = (...ways: DeliveryWay[]) =>
    open({
      ...memberContract,
      goods: { 2005: 50 },
      prepare(world) {
        world.answer(settlement, offering(...ways))
        world.answer(pickupStores, none)
      },
    })
  const { tap, shipment } = await openWith('HOUSE_DELIVERY', 'SELF_TAKE')
  await tap('门店自提')
  expect(await readAlert()).toBe('包含不支持此配送方式的商品，请更换配送方式吧！')
  // Home delivery is on offer, so the shipment goes back to a way that has a warehouse.
  await shipment.findByText('发货仓库')
  // Here the first way is already the one without stores. That the goods could be collected from a
  // warehouse doesn't save the shipment: its view closes after the alert.
  await openWith('SELF_TAKE', 'STOREHOUSE_SELF')
  expect(await readAlert()).toBe('包含不支持此配送方式的商品信息！')
  await vi.waitFor(() => expect(findView('contractSureOrder')).toBeUndefined())
})

test('without a store to collect from a shipment stays open, even after its delivery has failed', async () => {
  const { tap, shipment, world } = await open({
    goods: { 2008: 60 },
    prepare(world) {
      world.answer(settlement, offering('HOUSE_DELIVERY', 'SELF_TAKE'))
      world.answer(pickupStores, { body: { code: 0, content: { storeList: [], isSelfTakePermitted: true } } })
    },
  })
  await shipment.findByText('武侯中心仓')
  // Set only now, because the opening needs a warehouse for home delivery to start with.
  world.answer(warehouses, refusal('仓库盘点中'))
  await tap('发货仓库')
  expect(await readAlert()).toBe('仓库盘点中')
  // The failed delivery makes the app turn to collecting from a store, which has none either.
  // Hence a second alert, after which the shipment is still open.
  expect(await readAlert()).toBe('包含不支持此配送方式的商品，请更换配送方式吧！')
  await shipment.findByText('请选择自提门店')
})

test('a store’s goods come from the warehouse of the contract’s region', async () => {
  const { tap, sent, shipment } = await open({ goods: { 2008: 60 } })
  await tap('配送到店')
  await shipment.findByText(/天府大道中段88号/)
  // Looks at the last request, as the opening may have asked for the warehouses of another way
  // before.
  expect(sent(warehouses).at(-1)).toMatchObject({ deliveryType: 'DELIVERY_STORE', area: '武侯区' })
})

test('when the last way is refused, the user can still try another', async () => {
  const { shipment, tap } = await open({
    ...memberContract,
    goods: { 2005: 50 },
    prepare(world) {
      world.answer(settlement, offering('STOREHOUSE_SELF'))
      world.answer(warehouses, refusal(''))
    },
  })
  expect(await readAlert()).toBe('没有找到仓库信息，请更换配送方式吧！')
  // This way is grey, since the server offered only 仓库自提, but it can be tapped and finds its
  // warehouse.
  await tap('物流发货')
  await shipment.findByText('(仓库地址:四川省-成都市-武侯区-武兴五路12号)')
})

/**
 * Returns a step for `prepare`. The user is read when the step runs, and only the store is
 * replaced.
 */
const atStore = (storeId: number) => () => store.set('userInfo', { ...currentUser(), storeId })

test('some stores hand nothing out without the site, which the user can’t pick in every contract', async () => {
  const { shipment, tap } = await open({ goods: { 2008: 60 }, prepare: atStore(298) })
  await tap('仓库自提')
  await tap('武侯中心仓')
  // The row of the receiver stays filled after the warehouse is chosen.
  await shipment.findByText('编辑收货人信息')
})

test('the freight of a shipment hangs on its subtotal, less the coupons that were a present', async () => {
  const fetched = { id: 2008, sku: 'A', goodsLineType: 'PRODUCT_COUPON', retailPrice: 50, goodsQty: 2 }
  const content = { totalGoodsInfo: [fetched], totalOrderAmount: 1000, proCouponGiftDiscount: 100 }
  const { sent } = await open({
    goods: { 2008: 60 },
    prepare: world => world.answer(settlement, { body: { code: 0, content } }),
  })
  // 1000 less the discount of 100 gives 900, sent as a text. The array also demands that there is
  // exactly one request.
  await vi.waitFor(() => expect(sent(freight)).toMatchObject([{ totalOrderAmount: '900' }]))
})

test('where no freight is known to, a store brings the goods for nothing', async () => {
  const { shipment, tap, sent, world } = await open({ goods: { 2008: 60 }, prepare: atStore(510) })
  // The freight of the opening must arrive first; otherwise it could take the refusal that is
  // meant for 门店配送.
  await vi.waitFor(() => expect(sent(freight)).toHaveLength(1))
  world.answer(freight, refusal('此地区暂不支持配送！'))
  await tap('门店配送')
  await screen.findByText('此地区暂不支持配送！')
  await shipment.findByText('编辑收货人信息')
  // The refusal is only shown as a message: no question waits for the user.
  expect(questions).toEqual([])
})

// The contract belongs to customer 102. If the seller serves 104, the request still names 102, now
// as `cusId`.
test.each([
  ['the contract’s firm', 102, { userId: '102', identityType: '2' }],
  ['another firm', 104, { userId: '100', identityType: '0', cusId: '102' }],
])('a seller who serves %s in the shop', async (_, cusId, buyer) => {
  const { sent } = await open({
    goods: { 2008: 60 },
    prepare: () => store.set('customerInfo', { cusId, cusName: '', cusPhone: '', identityType: '2' }),
  })
  await vi.waitFor(() => expect(sent(freight)).toMatchObject([buyer]))
})

test('a coupon is counted for the goods of the contract, and goes with the way', async () => {
  const { shipment, tap, sent } = await open({ goods: { 2008: 60 } })
  await vi.waitFor(() => expect(sent(freight)).toHaveLength(1))
  await tap('1张可用')
  await tap('满800元减80元')
  await shipment.findByText(/^已选1张，抵扣¥80/)
  expect(sent('/app/order/reEnter/ccp')).toMatchObject([
    { customerId: 102, goodsList: [{ id: '2008', qty: '60' }], countyName: '武侯区', promitionIds: '' },
  ])
  // Another way drops the chosen coupon, so the row offers it again.
  await tap('仓库自提')
  await shipment.findByText('1张可用')
})

test('where the account has paid for the goods, a coupon can still be used', async () => {
  const cashCouponList = [{ id: 7, title: '新客券', denomination: 10 }]
  const content = { totalGoodsInfo: [], totalOrderAmount: 0, cashCouponList }
  const { shipment, tap, sent } = await open({
    goods: { 2008: 60 },
    prepare: world => world.answer(settlement, { body: { code: 0, content } }),
  })
  await shipment.findByText('武侯中心仓')
  await tap('1张可用')
  await tap('新客券')
  expect(sent('/app/order/reEnter/ccp')).toMatchObject([{ couponsList: [{ id: 7, qty: 1 }] }])
})

test('by another way the deposit is typed anew, and the rebate stays', async () => {
  const { shipment, tap, user } = await open({ goods: { 2008: 60 } })
  // Both inputs share the placeholder: the deposit comes first, then the rebate. The elements are
  // kept and read again after the change of way.
  const amounts = await shipment.findAllByPlaceholderText<HTMLInputElement>('请输入使用金额')
  for (const amount of amounts) await user.type(amount, '20')
  await tap('仓库自提')
  expect(await readAlert()).toBe('请重新填写：预存款 金额吧！')
  expect(amounts.map(({ value }) => value)).toEqual(['', '20'])
})
