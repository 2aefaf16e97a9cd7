/*
 * Checks how the order screen gets from a way of delivery and an address to a store or a
 * warehouse, the freight and the warehouse's discount. The steps ask the server one after the
 * other, and the draft's delivery holds the state that they share, with a problem text for as long
 * as the order can't be placed. The tests tap ways and addresses, hold answers back or let them
 * fail, and then read that state directly. What they guard above all is that a late answer never
 * overwrites a newer choice and that a failed step never passes for a finished one.
 */
import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { readAlert } from '../../../test/app'
import { setNow } from '../../../test/clock'
import { openOrder } from '../../../test/order'
import type { Address } from '@/address/address'
import { questions } from '@/platform/dialogs'
import { findView, goBack } from '@/platform/views'
import type { CheckoutDraft } from '../order-draft'
import type { OrderDelivery } from './use-delivery'
import type { DeliveryWay } from './ways'

// Replaces two sections of the screen by buttons. Some of them choose an address, and one asks the server for new
// prices.

let draft: CheckoutDraft
/**
 * Maps the counties to their cities. The keys are also the labels of the address buttons.
 */
const cities: Record<string, string> = {
  武侯区: '成都市',
  成华区: '成都市',
  青羊区: '成都市',
  渝北区: '重庆市',
}
const addressIn = (country: string) => ({ city: cities[country], country, address: '1号' }) as Address

vi.mock('../AddressSection.vue', () => ({
  default: defineComponent(
    (props: { draft: CheckoutDraft; delivery: OrderDelivery }) => {
      // Keeps the draft of the screen that was opened last, so that the tests can read and change
      // it directly.
      draft = props.draft
      return () =>
        Object.keys(cities).map(county =>
          h('button', { onClick: () => props.delivery.deliverTo(addressIn(county)) }, county),
        )
    },
    { props: ['draft', 'delivery'] },
  ),
}))
vi.mock('../GoodsSection.vue', () => ({
  default: defineComponent(
    (_, { emit }) =>
      () =>
        h('button', { onClick: () => emit('reprice') }, '改价'),
    { props: ['draft'], emits: ['reprice'] },
  ),
}))

const entry = '/app/order/enter'
const pickupStores = '/app/settlement/get/selfTakeStore/available'
const warehouses = '/app/settlement/warehouse/list'
const warehouseStock = '/app/settlement/warehouseInventory/verification/new'
const freight = '/app/order/deliveryFee'
const discount = '/app/order/calculationGdsPreferentialConfiguration'

/**
 * The warehouse in 成华区 is short of this quantity, while the one in 武侯区 has it and gives a discount
 * of 20 on it.
 */
const gypsum = { id: 2003, qty: 20 }

/**
 * Waits for an address button, because the draft is set when the replaced section is created.
 * Before that, a test would read the draft of the test before it.
 */
async function open(options?: Parameters<typeof openOrder>[0]) {
  const app = await openOrder(options)
  await app.order.findByText('武侯区')
  return { ...app, tap: async (text: string) => app.user.click(await app.order.findByText(text)) }
}

/**
 * Polls until no problem is left and the facts hold at the same moment. Facts alone could match
 * while a later step is still running.
 */
const settled = (facts: object) =>
  vi.waitFor(() => expect(draft.delivery).toMatchObject({ problem: '', ...facts }))

const refusal = (message: string) => ({ body: { code: -1, message, content: null } })

/** The server's answer for an order that allows only these ways of delivery. */
const offering = (...deliveryTypeList: DeliveryWay[]) => ({
  body: {
    code: 0,
    content: { totalGoodsInfo: [{ id: 1001, goodsQty: 1, goodsLineType: 'GOODS' }], deliveryTypeList },
  },
})

test('an address leads to its warehouse, which is checked before it counts, and to the freight', async () => {
  const { tap, sent } = await open()
  expect(draft.delivery).toMatchObject({ way: 'HOUSE_DELIVERY', problem: '' })
  await tap('武侯区')
  await settled({ warehouse: { wareHouseNo: 101 }, freight: [{ changeAmount: 30 }] })

  const goodsList = '[{"id":"1001","goodsQty":2,"goodsLineType":"GOODS","sku":"8001001"}]'
  const place = { deliveryType: 'HOUSE_DELIVERY', wareHouseNo: '101' }
  // The lists must match in length too, so this also proves that one address causes one request
  // for each step. The stock check and the later steps get the goods in different forms, both as
  // JSON texts.
  expect([warehouses, warehouseStock, discount, freight].map(path => sent(path))).toMatchObject([
    [{ deliveryType: 'HOUSE_DELIVERY', goodsIds: '1001', city: '成都市', area: '武侯区' }],
    [{ ...place, goodsList: '[{"id":"1001","qty":2}]' }],
    [{ ...place, goodsList }],
    [{ wareHouseNo: '101', cityName: '成都市', countyName: '武侯区', goodsList, totalOrderAmount: '536' }],
  ])
})

/**
 * Compares the whole state and not single fields, so a late answer can't slip in a change that a
 * test forgot to name. The pause gives the answer time to be handled.
 */
async function changesNothing(answer: () => void) {
  const before = JSON.stringify(draft.delivery)
  answer()
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(JSON.stringify(draft.delivery)).toBe(before)
}

const steps = [warehouses, warehouseStock, discount, freight]

test.each(steps)('a late answer for an earlier way changes nothing: %s', async path => {
  const { tap, world, sent } = await open({ as: 'seller' })
  const release = world.answer(path, { delay: Infinity })
  await tap('武侯区')
  await vi.waitFor(() => expect(sent(path)).toHaveLength(1))
  // The order has to wait while a step is open. Otherwise it could be placed without its warehouse
  // or freight.
  expect(draft.delivery.problem).not.toBe('')
  // Collection at a store needs no freight and no warehouse.
  await tap('门店自提')
  await settled({ store: { storeId: 301 }, warehouse: undefined, freight: [] })
  await changesNothing(release)
})

test('with addresses tapped one after the other, the last one counts', async () => {
  const { tap, world, sent } = await open()
  const release = world.answer(freight, { delay: Infinity })
  await tap('武侯区')
  await vi.waitFor(() => expect(sent(freight)).toHaveLength(1))
  await tap('渝北区')
  // The second address has its own warehouse and a second line of freight. The answer that is
  // released afterwards belongs to the first address and would bring back a single line.
  await settled({ warehouse: { wareHouseNo: 301 }, freight: [{ changeAmount: 30 }, { changeAmount: 20 }] })
  await changesNothing(release)
})

// The warehouse's discount is not in this list, because the order goes on without it.
test.each([warehouses, warehouseStock, freight])(
  'without an answer the order waits until the user tries again: %s',
  async path => {
    const { tap, world, order } = await open()
    world.answer(path, { status: 500 })
    await tap('武侯区')
    await order.findByText('重试')
    expect(draft.delivery.problem).toMatch('500')
    // A failed step must leave no freight behind, since an empty list with no problem would mean
    // free delivery.
    expect(draft.delivery.freight).toEqual([])
    await tap('重试')
    await settled({ warehouse: { wareHouseNo: 101 }, freight: [{ changeAmount: 30 }] })
  },
)

test.each([warehouses, freight])('a connection that was lost is tried again by itself: %s', async path => {
  const { tap, order } = await open()
  // Keeps the present fetch before it is replaced. The replacement passes other requests on to it,
  // and it is put back later.
  const reached = fetch
  vi.stubGlobal('fetch', (url: string, init?: RequestInit) =>
    url.endsWith(path) ? Promise.reject(new TypeError('Failed to fetch')) : reached(url, init),
  )
  await tap('武侯区')
  await order.findByText('重试')
  vi.stubGlobal('fetch', reached)
  // Tells the page that the connection is back. The step is then repeated although nobody taps 重试.
  dispatchEvent(new Event('online'))
  await settled({ warehouse: { wareHouseNo: 101 }, freight: [{ changeAmount: 30 }] })
})

test.each([['免费'], [{}], [[{ changeType: 'BASIC_FREIGHT', changeAmount: '三十' }]]])(
  'freight that can’t be read is not free: %j',
  async content => {
    const { tap, world, order } = await open()
    world.answer(freight, { body: { code: 0, content } })
    await tap('武侯区')
    await order.findByText('重试')
    expect(draft.delivery.problem).toMatch('获取运费失败')
    // The screen shows dashes and not 0, so the user can't take an unknown freight for a free one.
    expect(order.getByText('运费').nextElementSibling?.textContent).toBe('¥--')
    // An object with the key 0 is read as a list with one line, and its amount stays a text. An
    // empty object is refused above.
    world.answer(freight, { body: { code: 0, content: { 0: { changeType: 'X', changeAmount: '30' } } } })
    await tap('重试')
    await settled({ freight: [{ changeAmount: '30' }] })
  },
)

test.each([
  [null, []],
  ['', []],
  [[{ changeAmount: '' }], [{ changeAmount: '' }]],
])('freight of which the server says %j costs nothing', async (content, lines) => {
  const { tap, world } = await open()
  // An empty answer means that there is no freight, and an empty amount counts as nothing. Both
  // let the order go on, unlike the unreadable answers in the test before.
  world.answer(freight, { body: { code: 0, content } })
  await tap('武侯区')
  await settled({ warehouse: { wareHouseNo: 101 }, freight: lines })
})

test.each([{ status: 500 }, refusal('计算失败'), { body: { code: 0, content: '' } }])(
  'the order goes on without the discount of its warehouse: %j',
  async answer => {
    const { tap, world } = await open({ as: 'seller', goods: [gypsum] })
    world.answer(discount, answer)
    await tap('仓库自提')
    await tap('武侯中心仓')
    // The discount falls back to 0 without a message, because a missing discount doesn't stop the
    // order.
    await settled({ warehouse: { wareHouseNo: 101 }, discount: 0 })
    expect(questions).toEqual([])
  },
)

test('a warehouse short of the goods is refused by its name, and the user chooses another', async () => {
  const { tap, order } = await open({ goods: [gypsum] })
  await tap('成华区')
  const reason = await readAlert()
  expect(reason).toMatch('该仓库(成华东区仓)库存不足')
  // The way stays, because another warehouse may have the goods. The reason of the refusal stays
  // as the problem until the user has chosen one.
  expect(draft.delivery).toMatchObject({ way: 'HOUSE_DELIVERY', warehouse: undefined, problem: reason })
  await tap('请选择发货仓库')
  await tap('武侯中心仓')
  // Only the number of freight lines counts here: two empty objects match two lines with whatever
  // they hold.
  await settled({ warehouse: { wareHouseNo: 101 }, freight: [{}, {}] })

  // If the chosen warehouse lacks the goods, the list of warehouses opens again. If the user then closes the list, the
  // order can't be placed.
  await tap('仓库自提')
  await tap('成华东区仓')
  await readAlert()
  await vi.waitFor(() => expect(draft.delivery.problem).toBe('您还未选择仓库哦！'))
  goBack()
  await order.findByText('请选择自提仓库')
  expect(draft.delivery).toMatchObject({ warehouse: undefined, problem: '您还未选择仓库哦！' })
})

test('while another warehouse is sought, the order waits; without a choice the former one stays', async () => {
  const { tap, order } = await open({ as: 'seller', goods: [gypsum] })
  await tap('仓库自提')
  await tap('武侯中心仓')
  await settled({ warehouse: { wareHouseNo: 101 }, discount: 20 })
  // Waits until the first list of warehouses has closed. Otherwise the search for a dialog below
  // could find the old list, and going back would close the wrong view.
  await vi.waitFor(() => expect(order.queryByRole('dialog')).toBeNull())
  await tap('自提仓库')
  expect(draft.delivery.problem).not.toBe('')
  await order.findByRole('dialog')
  // Closes the list without a choice. The former warehouse comes back together with its discount
  // of 20, and the order can be placed again.
  goBack()
  await settled({ warehouse: { wareHouseNo: 101 }, discount: 20 })
})

test('the discount of a warehouse goes with it', async () => {
  const { tap } = await open({ as: 'seller', goods: [gypsum] })
  await tap('仓库自提')
  await tap('武侯中心仓')
  await settled({ discount: 20 })
  // Collection at a store has no warehouse, so a discount of 20 that stayed would lower the total
  // wrongly.
  await tap('门店自提')
  await settled({ store: { storeId: 301 }, discount: 0 })
})

test('a way without another warehouse gives its place to the last one that worked', async () => {
  const { tap, world, order } = await open({ as: 'seller' })
  await tap('门店自提')
  await settled({ way: 'SELF_TAKE', store: { storeId: 301 } })
  // The refusal has an empty message, so the alert shows the screen's own text. The screen then
  // returns to the store that had worked before, and the failed way leaves the list of ways.
  world.answer(warehouseStock, refusal(''))
  await tap('物流发货')
  expect(await readAlert()).toBe('包含不支持此配送方式的商品，请更换配送方式吧！')
  await settled({ way: 'SELF_TAKE', store: { storeId: 301 } })
  expect(draft.delivery.ways).not.toContain('STOREHOUSE_LOGISTICS')
  // The user can still try a way of delivery that has failed.
  await tap('物流发货')
  // The refusal served one request, so this attempt gets the usual answer and succeeds.
  await settled({ way: 'STOREHOUSE_LOGISTICS', warehouse: { wareHouseNo: 101 }, freight: [{}] })
  order.getByText('(仓库地址:四川省-成都市-武侯区-武兴五路12号)')
})

test('each way is tried once when none finds a place', async () => {
  const { order } = await open({
    prepare(world) {
      // Neither way can succeed: there is no store for the first and no warehouse for the second.
      // Two alerts and no third show that the screen doesn't go back to the first way and start
      // over. It stays on the last one with its problem.
      world.answer(entry, offering('SELF_TAKE', 'STOREHOUSE_SELF'))
      world.answer(pickupStores, { body: { code: 0, content: { storeList: [], isSelfTakePermitted: true } } })
      world.answer(warehouses, { body: { code: 0, content: [] } })
    },
  })
  expect(await readAlert()).toBe('包含不支持此配送方式的商品，请更换配送方式吧！')
  expect(await readAlert()).toBe('没有找到相关仓库信息，请更换配送方式吧！')
  await order.findByText('没有找到相关仓库信息，请更换配送方式吧！')
  expect([questions.length, draft.delivery.way]).toEqual([0, 'STOREHOUSE_SELF'])
})

test('when the server closes the last way, the checkout ends', async () => {
  await open({
    prepare(world) {
      world.answer(entry, offering('SELF_TAKE'))
      // With one way on offer there is nothing to change to, so the order view closes after the
      // message.
      world.answer(pickupStores, refusal('门店已停业'))
    },
  })
  expect(await readAlert()).toBe('门店已停业')
  await vi.waitFor(() => expect(findView('order')).toBeUndefined())
})

test('an order without a way can only be loaded anew or left', async () => {
  const { sent } = await open({
    as: 'foreman',
    user: { fitCompayType: 'MONTHLY' },
    prepare: world => world.answer(entry, offering('SELF_TAKE')),
  })
  // The server offers a way, but it is not valid for this user, so none is left. The answer "yes"
  // loads the order again, which shows as a second request.
  await vi.waitFor(() => expect(questions[0]?.text).toBe('当前商品无有效的配送方式，请重试！'))
  questions[0]!.answer('yes')
  await vi.waitFor(() => expect(sent(entry)).toHaveLength(2))
})

test('where nothing is sent, the warehouse is given up or the address', async () => {
  const { tap } = await open({ as: 'seller', user: { storeId: 510 } })
  await tap('青羊区')
  expect(await readAlert()).toBe('青羊区的武侯中心仓暂不支持配送！')
  // The warehouse is given up and the address stays, so the user can still change the way of
  // delivery.
  expect(draft.delivery).toMatchObject({ warehouse: undefined, address: { country: '青羊区' } })
  expect(draft.delivery.problem).not.toBe('')
  await tap('门店配送')
  await settled({ store: { storeId: 510 }, freight: [] })
  await tap('青羊区')
  expect(await readAlert()).toBe('此地区暂不支持配送！')
  // With delivery by the store it is the other way round: the store is fixed, so the address is
  // given up.
  expect(draft.delivery).toMatchObject({ store: { storeId: 510 }, address: undefined })
  await tap('武侯区')
  await settled({ freight: [{ changeAmount: 30 }] })
})

test('goods for a store go to its own address', async () => {
  const { tap } = await open({ as: 'seller' })
  await tap('配送到店')
  const store = { address: { person: '高新旗舰店', country: '武侯区', address: '天府大道中段88号' } }
  // The name of the store stands in for the person in its address. An address that the user taps
  // meanwhile must not replace it, and another way of delivery must not keep it.
  await settled({ ...store, warehouse: { wareHouseNo: 101 } })
  await tap('渝北区')
  await settled(store)
  await tap('送货上门')
  await settled({ address: undefined, warehouse: undefined })
})

test('new prices bring the first way back, and keep the address', async () => {
  const { tap, sent } = await open({ as: 'seller' })
  await tap('门店自提')
  await tap('武侯区')
  // Stands for an amount that the user typed. New prices change the total, so it has to be
  // cleared.
  draft.amounts.creditFund = '5'
  await tap('改价')
  await settled({ way: 'HOUSE_DELIVERY', address: { country: '武侯区' }, warehouse: { wareHouseNo: 101 } })
  expect(draft.amounts.creditFund).toBe('')
  await tap('改价')
  await vi.waitFor(() => expect(sent(freight)).toHaveLength(2))
  await settled({ warehouse: { wareHouseNo: 101 }, freight: [{ changeAmount: 30 }] })
  // New prices change the freight but not the place. The second change therefore asks for the
  // freight again and keeps the warehouse without another search.
  expect(sent(warehouses)).toHaveLength(1)
})

test('product coupons are bought without a warehouse', async () => {
  const { tap, sent } = await open({ as: 'seller', extras: { orderType: 'COUPON' } })
  await tap('武侯区')
  expect(draft.delivery).toMatchObject({ address: { country: '武侯区' }, problem: '' })
  expect(sent(warehouses)).toEqual([])
})

test('the first time is proposed, and a day without one can’t be taken', async () => {
  setNow('2026-01-05 20:00')
  const { order, tap, user } = await open()
  await tap('01月07日(周三) 08:00-13:00')
  await tap('01月06日(周二)')
  await user.click(await order.findByText('确认'))
  expect(await readAlert()).toBe('当天无可选时间段')
  // The refused day must not replace the time that was proposed.
  expect(draft.delivery.time).toBe('01月07日(周三) 08:00-13:00')
})

test('where no day has a free time, the user can see so', async () => {
  const full = { code: 0, content: [{ day: '01月06日(周二)', deliveryTime: null }] }
  const { order, tap, user, world } = await open({
    prepare: world => world.answer('/app/city/get/order/deliveryTime', { body: full }),
  })
  // The answer is set a second time because opening the list of days loads them again. Without it
  // the list would show the usual times.
  world.answer('/app/city/get/order/deliveryTime', { body: full })
  await tap('配送日期')
  await user.click(await order.findByText('确认'))
  expect(await readAlert()).toBe('当天无可选时间段')
})
