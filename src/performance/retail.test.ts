/*
 * Runs the page with the sales of stores against a simulated server, and checks both what it shows
 * and what it asks for. A load sends an `XL` request for sales and a `TS` request for barrels to
 * the same path, and `asked` returns the requests sent with a flag. Answers are prepared before
 * the step that uses them. Many tests therefore wait for the `TS` request first, so that an
 * earlier load can't take an answer meant for the next one.
 */
import { expect, test, vi } from 'vitest'
import { inView, pressBack, readAlert, screen, startTestApp } from '../../test/app'
import { successWith, figuresPath as path, openSales } from '../../test/sales'
import { signInAs } from '../../test/sign-in'
import { post } from '@/core/server/request'
import type { User } from '@/core/user'
import { toasts } from '@/platform/dialogs'
import { findView } from '@/platform/views'

const ordersPath = '/app/statistics/personal/XLDetail'

test('figures are shown against their targets, and added up for the lines that are ticked', async () => {
  const figures = {
    targetSales: 20000,
    finishSales: 5000.125,
    wvtlfinancialSales: '1234.5',
    qdrFinishSales: -1234.5,
    qdrTargetSales: 1000,
    fwfTargetSales: 10,
    fwfFinishSales: 10,
    zpQty: 7,
    zpFinishSales: 1234.567,
    allOrderNum: 7,
    mvOrderNum: 9,
    mvQty: 12.3456,
    yjQty: 7.5,
  }
  const { world, table, sales, isThere, tap, user, view } = await openSales(
    'operations',
    successWith(figures),
  )
  // Only the line `TL` is ticked at first, so the headline is its 5000.125, rounded.
  await isThere('2026年12月 本月 合计财务销量5,000.13元')
  expect(sales.row('Harlund漆-涂料')).toEqual(['¥20,000.00', '¥5,000.13', '25.00%'])
  // Without a target the rate is 0%. Below, -1234.5 / 1000 gives -123.45%, and the service fee
  // shows 0% despite 10 of 10, because its line has `noRate`.
  expect(sales.row('Westvale-涂料')).toEqual(['¥0.00', '¥1,234.50', '0%'])
  expect(sales.row('Quendry-辅料')).toEqual(['¥1,000.00', '¥-1,234.50', '-123.45%'])
  expect(sales.row('服务费')).toEqual(['¥10.00', '¥10.00', '0%'])
  // The third decimal of 1234.567 is cut off here, not rounded up to .57.
  expect(table('找平产品销售数据').row('Harlund漆-找平')).toEqual(['7', '¥1,234.56'])
  // `allOrderNum` is used although `mvOrderNum` alone is larger. The area is 12.3456 + 7.5 =
  // 19.8456, rounded once at the end.
  expect(table('效果产品销售数据').headline()).toContain('实际订单数量7，面积平数19.85M²')

  await tap('Westvale-涂料')
  // 5000.125 + 1234.5 = 6234.625. The next tap takes the tick from `TL`, which leaves 1234.5.
  await isThere('6,234.63元')
  await tap('Harlund漆-涂料')
  await isThere('1,234.50元')

  // The ticks stay when the figures are loaded again.
  world.answer(path, successWith({ ...figures, wvtlfinancialSales: 8 }))
  // The answer before this one is for the sales, this one for the barrels by grade.
  world.answer(
    path,
    successWith({
      zdBarrelsSales: 100.5,
      gdBarrelsSales: 200.25,
      finishQty: 3,
      targetQty: 4,
      finishChance: 0.75,
    }),
  )
  await user.click(view.getByRole('tab', { name: '零售' }))
  await isThere('8.00元')
  const grades = table('Harlund产品中高端销售数据')
  // Both grades together: 100.5 + 200.25.
  await vi.waitFor(() => expect(grades.headline()).toContain('¥300.75'))
  expect(grades.row('高端')).toEqual(['4', '3', '¥200.25', '75.00%'])
})

test('figures that came to nothing without a connection are there once the phone has one, and asked for once', async () => {
  const { chooseDay, asked, isThere, view, world } = await openSales(
    'operations',
    successWith({ finishSales: 1 }),
  )
  await isThere('1.00元')
  await vi.waitFor(() => expect(asked('TS')).toHaveLength(1))
  // `fetch` rejects with a TypeError, as it does in a browser without a connection.
  const connected = vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('cut off'))
  await chooseDay('开始日期', '2025')
  await vi.waitFor(() => expect(view.getAllByText('网络连接中断，请重试！')).toHaveLength(4))
  connected.mockRestore()
  const before = asked('XL').length
  world.answer(path, successWith({ finishSales: 2 }))
  dispatchEvent(new Event('online'))
  await isThere('2.00元')
  // The message stood in four places, but the `online` event causes just one new request for
  // sales.
  expect(asked('XL')).toHaveLength(before + 1)
})

test('no figure stands under another choice or period, however late or wrong the answers are', async () => {
  const { world, isThere, tap, view, chooseDay, asked, sales } = await openSales()
  await isThere('元')
  await vi.waitFor(() => expect(asked('TS')).toHaveLength(1))
  // An endless delay holds the answer back until `late()` is called.
  const late = world.answer(path, { ...successWith({ finishSales: 1 }), delay: Infinity })
  await tap('直营')
  // While the new choice is loading, a dash replaces the old figure.
  await isThere('-元')
  world.answer(path, successWith({ finishSales: 2 }))
  await tap('加盟')
  await isThere('2.00元')
  expect(asked('XL').at(-1)).toMatchObject({ storeType: 'JM' })
  late()

  world.answer(path, { status: 502 })
  await chooseDay('开始日期', '2025')
  await view.findAllByText('获取业绩数据失败，请重试！')
  // After a failure the headline names the new period, but shows no figure from the old one.
  expect(sales.headline()).toContain('2025年12月01日~2026年12月26日 合计财务销量-元')
  world.answer(path, successWith({ finishSales: 3 }))
  await tap('重试')
  await isThere('3.00元')
  // The retry sends the period and the choice that were set when the load failed.
  expect(asked('XL').at(-1)).toMatchObject({
    startTime: '2025-12-01',
    endTime: '2026-12-26',
    storeType: 'JM',
  })

  // Choosing the same day again loads the figures again.
  world.answer(path, successWith({ finishSales: 4 }))
  await chooseDay('开始日期')
  await isThere('4.00元')
})

test('a choice takes back those that depend on it; one no longer offered can be seen and taken back', async () => {
  const lists = {
    structureCodeList: [
      { number: 'QDRC01', structureName: '直营公司' },
      { number: 'SCC001', structureName: '四川' },
    ],
    storeTypeList: [{ ZY: '直营' }, { JM: '加盟' }],
    storeList: [
      { storeId: 1, storeName: '一号店' },
      { storeId: 2, storeName: '二号店' },
    ],
    employeeList: [{ empId: 5, name: '张三' }],
    deliveryTypeMapList: [{ ZT: '自提' }, { SH: '送货' }],
  }
  const { world, tap, view, asked } = await openSales('operations', successWith(lists))
  const next = (content: object) => world.answer(path, successWith(content))
  await view.findByText('直营公司')
  // `companyFilterValues` leaves out companies without sales figures of their own.
  expect(view.queryByText('四川')).toBeNull()
  await vi.waitFor(() => expect(asked('TS')).toHaveLength(1))

  next(lists)
  // Two stores reach `from: 2` of this row, so they are chosen in a separate list. The single
  // manager below stays a button in the row.
  await tap('请选择门店')
  await (await inView('sortItemList')).findByText('二号店').then(store => store.click())
  await vi.waitFor(() => expect(asked('TS')).toHaveLength(2))
  // Each choice needs a new answer with the lists, because it loads the figures again. Delivery
  // types can be chosen together, so the second is added to the first.
  for (const text of ['张三', '自提', '送货']) {
    const before = asked('TS').length
    next(lists)
    await tap(text)
    await vi.waitFor(() => expect(asked('TS')).toHaveLength(before + 1))
  }
  expect(asked('XL').at(-1)).toMatchObject({ storeId: '2', empId: '5', deliveryTypes: 'ZT,SH' })

  // The new answer no longer lists the chosen store, but this store still limits the figures.
  next({ ...lists, storeList: lists.storeList.slice(0, 1) })
  await tap('送货')
  await vi.waitFor(() => expect(asked('XL').at(-1)).toMatchObject({ storeId: '2', deliveryTypes: 'ZT' }))
  // `take` replaces only the offered values, so the chosen store stays in `chosen` and can still
  // be tapped.
  expect(view.getByRole('button', { name: '二号店', pressed: true })).toBeTruthy()

  next({ storeTypeList: lists.storeTypeList })
  await tap('加盟')
  // The type of store empties all rows below it. Empty rows are still sent, as empty texts.
  await vi.waitFor(() =>
    expect(asked('XL').at(-1)).toMatchObject({ storeType: 'JM', storeId: '', empId: '', deliveryTypes: '' }),
  )
  // The answer has no managers and none is chosen any more, so the row is hidden.
  await vi.waitFor(() => expect(view.queryByText('张三')).toBeNull())
})

// `choose` empties the dependent rows even if the value is the same, so only a new answer can
// bring the prompt for managers back. The members tab gets its values with an `XL` request too.
test.each(['零售', '会员'])('a choice made again on %s finds anew what depends on it', async tab => {
  const { view, user, tap, asked } = await openSales()
  await user.click(await view.findByRole('tab', { name: tab }))
  await view.findByText('请选择客户经理')
  for (const name of ['门店', '公司']) {
    const before = asked('XL').length
    await tap(name)
    await vi.waitFor(() => expect(asked('XL')).toHaveLength(before + 1))
    await view.findByText('请选择客户经理')
  }
})

test('the orders behind a figure come a few at a time, and open without buttons', async () => {
  const { world, view, user, sent, isThere, tap } = await openSales('seller')
  await isThere('元')
  const order = { ordNo: 'XS20261200001', date: '2026-12-05 10:00:00', empId: 100, qty: 2 }
  // With one extra order the page is full at five, so more can be loaded. Without it, four orders
  // mean the end of the list.
  const orders = (...more: object[]) => successWith([...more, ...Array.from({ length: 4 }, () => order)])
  const open = async (row: string) =>
    user.click((await view.findAllByRole('button', { name: `${row}订单` }))[0]!)
  // Finds only shortened numbers. 'TH000012' has 8 characters and is shown whole, so the two pages
  // give 4 + 4 matches.
  const numbers = () => view.getAllByRole('button', { name: /\*\*\*/ })

  world.answer(ordersPath, { status: 502 })
  await open('高端')
  world.answer(ordersPath, orders({ ...order, ordNo: 'TH000012', shipmentTime: '2026-12-09 08:00:00' }))
  await tap('重试')
  await view.findByText('TH000012')
  // The day of shipment takes precedence over `date`.
  expect(view.getByText('2026-12-09')).toBeTruthy()
  world.answer(ordersPath, orders())
  await tap('+ 点击加载更多')
  await view.findByText('没有更多了')
  expect(numbers()).toHaveLength(8)
  // A seller sees only his own barrels.
  expect(sent(ordersPath).at(-1)).toMatchObject({
    flag: 'TS',
    gradeType: '2',
    empId: '100',
    page: '2',
    size: '5',
  })

  world.answer(ordersPath, successWith([{ ...order, zpPrice: 1234.567 }]))
  await open('Harlund漆-找平')
  await view.findByText('¥1,234.56')
  // Orders by product line aren't limited to the seller as barrels are, so `empId` keeps the empty
  // value from the filters.
  expect(sent(ordersPath).at(-1)).toMatchObject({ flag: 'XL', XLProductType: 'ZPCL', empId: '' })
  await user.click(numbers()[0]!)
  expect(findView('myOrderDetail')?.extras).toEqual({ orderNo: order.ordNo, isButton: 'no' })
})

test('a head narrows the figures to a seller, whose orders stay closed to him; two taps on the title lead on', async () => {
  const { view, user, tap, asked, world, isThere } = await openSales('head')
  await isThere('元')
  expect(view.queryByText('公司')).toBeNull()
  await tap('请选择客户经理')
  const list = await inView('sortItemList')
  await user.click(await list.findByText('林晓'))
  await vi.waitFor(() => expect(asked('XL').at(-1)!.empId).toBe('100'))
  // An unknown amount is a dash without a decimal point, so this waits for loaded figures.
  await isThere('.')
  // The order belongs to the chosen seller, not to the head who is signed in.
  world.answer(ordersPath, successWith([{ ordNo: 'XS20261200001', empId: 100 }]))
  await user.click(view.getByRole('button', { name: 'Harlund漆-涂料订单' }))
  await tap('XS20***00001')
  expect(toasts[0]?.text).toBe('店长不能查看他人订单详情!')

  await user.dblClick(view.getByText('业绩查看'))
  const assessment = await inView('achievementQJ')
  await assessment.findByText('业绩查看-考核版')
  // The assessment page has filters of its own: the seller chosen before isn't sent. Going back
  // shows him still chosen.
  await vi.waitFor(() => expect(asked('XL').at(-1)).toMatchObject({ version: 'new', empId: '' }))
  pressBack()
  await view.findByText('林晓')
})

test('with another role the page begins anew', async () => {
  const app = await startTestApp()
  await signInAs('seller')
  // Changes the role on the server while the app still knows the user as a seller.
  const fields: Partial<User> = { sellerType: 'MANAGER' }
  await post(
    '/people/change',
    { login: { name: 'seller', password: btoa('demo1234') }, fields },
    { as: 'json', token: false },
  )
  const before = await app.open({ view: 'page/guide/achievement' })
  expect(before.queryByText('经理')).toBeNull()
  expect(await readAlert()).toContain('您的个人信息已更新')
  // The filters take the role once, when they are created. The row for managers can thus only
  // appear if the page is built anew.
  await screen.findByText('经理')
})
