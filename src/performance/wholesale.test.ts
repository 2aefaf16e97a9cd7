/*
 * Drives the tab with sales to franchise stores as a user would, then checks the page and the
 * requests it sent. `openWholesale` enters the tab and waits for a first figure, so tests that use
 * it start on a loaded page with one request already counted. An answer is set with `world.answer`
 * before the tap that needs it. Tapped choices ask for the figures again, so the last entry of
 * `asked()` shows which filters were in force.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { inView, startTestApp } from '../../test/app'
import { successWith, openSales } from '../../test/sales'
import { signInAs } from '../../test/sign-in'
import type { User } from '@/core/user'
import { toasts } from '@/platform/dialogs'
import { findView } from '@/platform/views'
import { userMaySeeWholesale } from './wholesale'

const figuresPath = '/app/jms/order/get/performance/filter/condition'
const ordersPath = '/app/jms/order/get/performance/details'
const listsPath = '/app/jms/order/get/filter/condition'
const figures = (finishSales: number) => successWith({ sellDetailsResponse: { finishSales } })

async function openWholesale(who: string) {
  const app = await openSales(who)
  const { user, sent, view, sales } = app
  const enter = async () => user.click(await view.findByRole('tab', { name: '批发' }))
  await enter()
  const row = (name: string) => within(view.getByRole('group', { name }))
  const openList = (name: string) => user.click(row(name).getAllByRole('button')[1]!)
  // Sales (`XL`) and barrels (`TS`) are asked for at the same path. Keeping only `XL` leaves one
  // entry per load to count.
  const asked = () => sent(figuresPath).filter(({ type }) => type === 'XL')
  // A headline without figures reads `-元`, so a digit before 元 shows that the first answer has
  // arrived.
  await vi.waitFor(() => expect(sales.headline()).toMatch(/考核销量.*\d元/))
  return {
    ...app,
    enter,
    row,
    openList,
    /** Chooses values in the list of a filter. */
    async pick(name: string, ...values: string[]) {
      await openList(name)
      const list = await inView('sortItemList')
      for (const value of values) await user.click(await list.findByText(value))
      // Only one company can be chosen, and that list closes on the tap. The other lists take
      // several values and need 确定.
      if (name !== '公司') await user.click(list.getByText('确定'))
      await vi.waitFor(() => expect(findView('sortItemList')).toBeUndefined())
    },
    asked,
  }
}

test.each<[who: Partial<User>, sees: boolean]>([
  [{ postType: 'MANAGEMENT_POST' }, true],
  [{ storeType: 'JM', sellerType: 'SUPERVISOR' }, true],
  [{ storeType: 'JM', sellerType: 'SELLER' }, false],
  [{ storeType: 'FX', sellerType: 'MANAGER' }, false],
  [{ postType: 'FUNCTIONAL_POSITION', positionType: 'DDZY' }, true],
  [{ postType: 'FUNCTIONAL_POSITION', positionType: 'CPJL' }, false],
])('who sees the sales to franchise stores: %o %s', async (who, sees) => {
  await startTestApp()
  await signInAs('seller', who)
  expect(userMaySeeWholesale()).toBe(sees)
})

test('company, managers, regions and stores narrow the sales, each within those above it', async () => {
  const { world, asked, sent, pick, openList, row, tap, isThere, view } = await openWholesale('operations')
  await openList('管理')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('请先选择分公司！'))
  // The one request loaded the companies on entry. `pick` refuses before it loads any managers.
  expect(sent(listsPath)).toHaveLength(1)

  await pick('公司', 'Eastmere城区分公司')
  await pick('管理', '覃芳', '谭立')
  await pick('区域', '成都东区')
  // If several managers are chosen, only the first one in the list counts.
  expect(sent(listsPath).at(-1)).toMatchObject({ conditionType: 'REGION', empIds: '1701' })
  // Unlike the region list, the figures are asked for with both managers.
  await vi.waitFor(() =>
    expect(asked().at(-1)).toMatchObject({
      structureCode: 'PCC001',
      empIds: '1701,1702',
      regions: '成都东区',
      storeIds: '',
      performanceType: 'financeSales',
    }),
  )

  await tap('管理')
  // Clearing the managers also clears the regions below them but keeps the company. Empty managers
  // are sent as an empty string, while empty regions become undefined and drop out of the request.
  await vi.waitFor(() => expect(asked().at(-1)).toMatchObject({ structureCode: 'PCC001', empIds: '' }))
  expect(asked().at(-1)).not.toHaveProperty('regions')

  // The managers of the chosen stores are added. They count from the next request on.
  await pick('门店', '龙泉加盟店', '新都分销店')
  await row('管理').findByText('谭立、覃芳')
  // `addManagers` doesn't raise `round`, so the last request is still the one from choosing the
  // stores, without managers.
  expect(asked().at(-1)).toMatchObject({ storeIds: '20011,20012', empIds: '' })
  world.answer(figuresPath, figures(7))
  // A single chosen type filters the stores already chosen: 20011 goes and 20012 stays. This
  // choice also raises `round`, so the added managers are sent for the first time.
  await tap('非旗舰店')
  await isThere('7.00元')
  expect(row('门店').getByText('新都分销店')).toBeTruthy()
  expect(asked().at(-1)).toMatchObject({ storeIds: '20012', empIds: '1701,1702', flagshipStore: 'false' })
  // With both types chosen, `flagshipStore` is empty again, as with none. The store removed before
  // doesn't come back.
  await tap('旗舰店')
  await vi.waitFor(() => expect(asked().at(-1)).toMatchObject({ storeIds: '20012', flagshipStore: '' }))

  // An empty list without a message from the server makes the load fail with the row's own `none`
  // text.
  world.answer(listsPath, successWith({ employeeList: [] }))
  await openList('管理')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('没有找到零售经理信息！'))
  expect(view.getByText('PK销量')).toBeTruthy()
})

test('no sales stand under another choice, however late or wrong the answers are', async () => {
  const { world, tap, isThere, asked, openList, row, pick } = await openWholesale('operations')
  // This answer is held back until `late()` is called. By then the page shows 2.00 for another
  // choice, and the 1 must not replace it.
  const late = world.answer(figuresPath, { ...figures(1), delay: Infinity })
  await tap('PK销量')
  await isThere('-元')
  world.answer(figuresPath, figures(2))
  await tap('财务销量')
  await isThere('2.00元')
  late()
  // An answer without `sellDetailsResponse` is treated as a refusal, so the headline must fall
  // back to `-元` and not keep 2.00.
  world.answer(figuresPath, successWith({}))
  await tap('PK销量')
  await vi.waitFor(() => expect(asked()).toHaveLength(4))
  await isThere('-元')
  world.answer(figuresPath, figures(3))
  // The same choice asks the server again.
  await tap('PK销量')
  await isThere('3.00元')
  expect(asked().at(-1)!.performanceType).toBe('pkSales')

  // A failed list shows its message in the row and opens nothing. The next tap loads the list
  // anew, and a choice clears the message.
  world.answer(listsPath, { body: { code: -1, message: '系统繁忙' } })
  await openList('公司')
  await row('公司').findByText('系统繁忙')
  await pick('公司', 'Norwell分公司')
  await row('公司').findByText('Norwell分公司')
})

test('a sole company is chosen whenever the tab is entered, and the figures wait for it', async () => {
  const { asked, row, pick, enter, sent, chooseDay } = await openWholesale('channel')
  // Exactly one request, already with the company: had the figures not waited for `entered`, an
  // earlier one without it would be here.
  expect(asked().map(({ structureCode }) => structureCode)).toEqual(['GZC001'])
  await pick('管理', '蒋渠道')
  await vi.waitFor(() => expect(asked()).toHaveLength(2))

  // Another period doesn't change the choices.
  const lists = sent(listsPath).length
  await chooseDay('开始日期')
  await vi.waitFor(() => expect(asked()).toHaveLength(3))
  expect(sent(listsPath)).toHaveLength(lists)
  expect(row('管理').getByText('蒋渠道')).toBeTruthy()

  // Entering again runs `chooseSoleCompany`, which sets the company anew and empties the managers.
  // It raises `round` once, hence one more request, the fourth.
  await enter()
  await vi.waitFor(() => expect(asked().at(-1)).toMatchObject({ structureCode: 'GZC001', empIds: '' }))
  expect(asked()).toHaveLength(4)
})

test('the head of a franchise store chooses only what counts as sold', async () => {
  const { view } = await openWholesale('franchise')
  expect(view.getByText('PK销量')).toBeTruthy()
  expect(view.queryByText('公司')).toBeNull()
  expect(view.queryByText('旗舰店')).toBeNull()
})

test('the orders beneath come all at once, and open by where they were placed', async () => {
  const { world, view, user, tap, isThere, sent } = await openWholesale('operations')
  const order = (ordNo: string, source: string, orderType: string) => ({
    ordNo,
    source,
    orderType,
    zpPrice: 5,
  })
  world.answer(figuresPath, figures(9))
  // This choice also decides the title checked below: `pkSales` gives 要货单, any other type 出货单.
  await tap('PK销量')
  await isThere('9.00元')
  world.answer(
    ordersPath,
    successWith([
      order('YHD1', 'JMS', 'order'),
      order('TJ2', 'JMS', 'return'),
      order('XS3', 'APP', 'order'),
      order('T4', 'APP', 'return'),
      order('XS5', 'WEB', 'order'),
    ]),
  )
  await user.click(view.getAllByRole('button', { name: 'Harlund漆-找平订单' })[0]!)
  await view.findByText('没有更多了')
  // The levelling row `ZPCL` is sent as `ZP`, and as `COMMON` because it isn't in `reportedAsArt`.
  expect(sent(ordersPath).at(-1)).toMatchObject({ type: 'XL', salesSort: 'COMMON', XLProductType: 'ZP' })
  expect(view.getAllByText('¥5.00')).toHaveLength(5)

  await tap('TJ2')
  expect(toasts[0]?.text).toBe('JMS退单开发中，敬请期待！')
  // `open` compares source and order type together, so `WEB order` matches no case and ends in the
  // last branch, although `order` alone is a known type.
  await tap('XS5')
  expect(toasts[0]?.text).toBe('订单类型异常，请联系客服值班人员检查！')
  await tap('YHD1')
  expect(findView('myJMSOrderDetail')?.extras).toEqual({ orderNo: 'YHD1', titleName: '要货单' })
  await tap('XS3')
  expect(findView('myOrderDetail')?.extras).toEqual({ orderNo: 'XS3', isButton: 'no' })
  await tap('T4')
  expect(findView('myOrderRTdetail')?.extras).toEqual({ orderNo: 'T4', isButton: 'no' })
})
