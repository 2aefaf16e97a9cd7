/*
 * Tests the sales tabs, the comparison of companies and the count of members, mostly through the
 * running app. Rules that need no page, such as tabs by post or masked names, are checked as
 * tables. The other tests set the server's answers by path, tap, and compare the texts on the page
 * with the requests that were recorded. A choice first asks `/condition` for filter values and
 * then `/data` for figures, so answers must be set before the tap that needs them.
 */
import { expect, test, vi } from 'vitest'
import { inView, readAlert, startTestApp } from '../../test/app'
import { successWith, figuresPath, openSales } from '../../test/sales'
import { signInAs } from '../../test/sign-in'
import { openDestination } from '@/core/app/destinations'
import { isShown } from '@/core/app/hidden'
import type { User } from '@/core/user'
import { toasts } from '@/platform/dialogs'
import { findView } from '@/platform/views'
import { maskedCustomerName } from './terminal'
import { roleFilterRestrictions } from './terminal-filters'
import { visibleSalesSources } from './terminal-tabs'

const path = '/app/new/sales/get/terminalSales'
const asExamined = '/app/new/sales/get/examineSales'

const openTerminal = (who = 'operations') => openSales(who, [], 'achievementInfo')

// The last column lists the sources in the order of the tabs. For stores, `ZY` decides first and
// leaves even a manager only `examine`; elsewhere, leading the store adds `examine` to `terminal`.
test.each<[string, Partial<User>, string]>([
  [
    'staff of a direct store',
    { postType: 'SALES_POST_STORE', storeType: 'ZY', sellerType: 'MANAGER' },
    'examine',
  ],
  ['a head', { postType: 'SALES_POST_STORE', storeType: 'JM', sellerType: 'SUPERVISOR' }, 'terminal examine'],
  ['a seller', { postType: 'SALES_POST_STORE', storeType: 'JM', sellerType: 'SELLER' }, 'terminal'],
  ['sales to companies', { postType: 'SALES_POST_HOME' }, 'examine'],
  ['an office', { postType: 'FUNCTIONAL_POSITION', positionType: 'KJ' }, 'terminal examine'],
])('%s has the tabs of its own', (_, viewer, sources) => {
  expect(visibleSalesSources({ userId: 1, ...viewer }).join(' ')).toBe(sources)
})

/**
 * The cast to a pair is needed because `map` returns an array type that doesn't say how many
 * entries there are.
 */
const [one, two] = ['1', '2'].map(id => ({ id, name: id })) as [
  { id: string; name: string },
  { id: string; name: string },
]

test.each([
  [
    'SALES_POST_STORE',
    undefined,
    'terminal',
    'managerId storeType flagshipStore structureCode storeId',
    'structureCode storeId',
  ],
  ['SALES_POST_STORE', undefined, 'examine', 'structureCode managerId storeType', 'structureCode'],
  ['SALES_POST_HOME', undefined, 'examine', 'flagshipStore customerType empId', ''],
  ['FUNCTIONAL_POSITION', 'CWJL', 'terminal', 'customerType empId', ''],
  ['FUNCTIONAL_POSITION', 'CWZG', 'terminal', '', ''],
  ['MANAGEMENT_POST', undefined, 'examine', 'customerType empId', ''],
] as const)(
  '%s %s has no choice of its own in %s sales: %s',
  (postType, positionType, source, hidden, chosen) => {
    // Every row gets one company and two stores. That separates the first two rows: `terminal`
    // fixes the first store and hides the filter, while `examine` fixes only the company and
    // leaves the stores to the user.
    const given = roleFilterRestrictions({ postType, positionType }, source, {
      structureCode: [one],
      storeId: [one, two],
    })
    // The names are joined before they are compared, so their order counts as well.
    expect(given.hidden.join(' ')).toBe(hidden)
    expect(given.values).toEqual(
      Object.fromEntries(
        chosen
          .split(' ')
          .filter(Boolean)
          .map(name => [name, [one]]),
      ),
    )
  },
)

test('sales are narrowed by what the server offers; one choice and several are sent apart', async () => {
  const { view, world, tap, sent, isThere, user, sales, table } = await openTerminal()
  await isThere('.')
  const companies = ['ASC001', 'PCC001', 'QDRC01'].map(number => ({ number, structureName: `${number}公司` }))
  const offers = { structureListResponse: companies, managerListResponse: [{ empId: 7, name: '张三' }] }
  // Sets both answers, taps, and returns the request for figures that the tap caused. Without the
  // count taken before the tap, `at(-1)` could return the request of an earlier one.
  const next = async (text: string, figures: object = {}) => {
    world.answer(`${path}/condition`, successWith(offers))
    world.answer(`${path}/data`, successWith(figures))
    const before = sent(`${path}/data`).length
    await tap(text)
    await vi.waitFor(() => expect(sent(`${path}/data`)).toHaveLength(before + 1))
    return sent(`${path}/data`).at(-1)!
  }
  expect(await next('小装')).toMatchObject({ customerType: 'CASH', structureCode: '', structureCodes: '' })
  // `findValues` overwrites `customerType` with undefined for `terminal`, so the choice reaches
  // `/data` but not `/condition`.
  expect(sent(`${path}/condition`).at(-1)).not.toHaveProperty('customerType')
  await view.findByText('ASC001公司')
  // The server offered this company too, but the filter reads the list with `withoutOwn`, which
  // drops it.
  expect(view.queryByText('QDRC01公司')).toBeNull()
  expect(await next('ASC001公司')).toMatchObject({ structureCode: 'ASC001', structureCodes: '' })
  expect(await next('PCC001公司')).toMatchObject({ structureCode: '', structureCodes: 'ASC001,PCC001' })
  // With two companies chosen, `choose` stops at the message and no request follows. `next` would
  // wait for one in vain, hence the plain `tap`. The blank `managerIds` in the next request shows
  // that the refused choice left nothing behind.
  await tap('张三')
  expect(toasts[0]?.text).toBe('暂不支持多分公司多选，请先选择一个分公司查询哦！')

  const figures = { tlfinancialSales: 1234.567, wvPrice: '10', gdQty: 12, zcZdQty: 3, gdPrice: 99.999 }
  expect(await next('收款销量', figures)).toMatchObject({ salesType: 'PK_SALES', managerIds: '' })
  // Only the line `TL` is ticked at first, so the 10 of `wvPrice` isn't counted. The same 1234.567
  // is expected rounded in this headline and cut to 1,234.56 in the row.
  await isThere('2026年12月01日~2026年12月26日 合计收款销量1,234.57元')
  expect(sales.row('Harlund漆-涂料')).toEqual(['¥-', '¥1,234.56', '-%'])
  expect(table('档次桶数销售概况').headline()).toContain('99.99元（合计销售12.00桶，主材3.00桶）')
  // `zcZdQty` belongs to another grade, so this row has 0 main material, although the headline,
  // which adds up all grades, has 3.00.
  expect(table('档次桶数销售概况').row('高端')).toEqual(['12', '0', '¥99.99'])
  // Ticks all lines: 1234.567 + 10 = 1244.567, shown as 1,244.57. Unticking the first line then
  // leaves 10.00 and clears this box too.
  await user.click(view.getByRole('checkbox', { name: '产品名称' }))
  await isThere('1,244.57元')
  await tap('Harlund漆-涂料')
  await isThere('10.00元')
  expect(view.getByRole('checkbox', { name: '产品名称', checked: false })).toBeTruthy()
})

test('the name of a long row takes back the stores chosen in its list', async () => {
  const { view, world, tap, sent, isThere, user } = await openTerminal()
  await isThere('.')
  // Three stores reach the `from: 3` of the store filter, so they are chosen in a list that must
  // be confirmed.
  const stores = [1, 2, 3].map(storeId => ({ storeId, storeName: `${storeId}号店` }))
  const chosen = async (ids: string) =>
    vi.waitFor(() => expect(sent(`${path}/data`).at(-1)).toMatchObject({ storeIds: ids }))
  world.answer(`${path}/condition`, successWith({ appStoreListResponse: stores }))
  await tap('小装')
  await tap('请选择门店')
  const list = await inView('sortItemList')
  for (const text of ['1号店', '3号店', '确定']) await user.click(await list.findByText(text))
  await chosen('1,3')
  await tap('门店名称')
  await chosen('')
  // `storeIds` is blank for a single store as well, so only the prompt proves that no store is
  // left.
  await view.findByText('请选择门店')
})

test('no figure stands under another choice, tab or period; whoever sees none reads why', async () => {
  const { view, world, tap, sent, isThere, user } = await openTerminal()
  await isThere('.')
  // An infinite delay holds the answer back until the returned function is called. By then another
  // choice is the newest, so `findValues` must end before it takes the old offers or lets `/data`
  // be asked.
  const late = world.answer(`${path}/condition`, {
    ...successWith({ storeTypeListResponse: [{ ZY: '过时' }] }),
    delay: Infinity,
  })
  await tap('旗舰店')
  await isThere('-元')
  world.answer(`${path}/data`, successWith({ tlfinancialSales: 2 }))
  await tap('非旗舰店')
  await isThere('2.00元')
  const before = sent(`${path}/data`).length
  late()

  const lateFigures = world.answer(`${path}/data`, {
    ...successWith({ tlfinancialSales: 3 }),
    delay: Infinity,
  })
  await tap('收款销量')
  // Exactly one more request: the released answer to the earlier choice must not have caused its
  // own.
  await vi.waitFor(() => expect(sent(`${path}/data`)).toHaveLength(before + 1))
  expect(view.queryByText('过时')).toBeNull()
  // This refusal has no message, so `findValues` supplies its general one. The figures released
  // after the change of tab must not appear here either.
  world.answer(`${asExamined}/condition`, { body: { code: -1 } })
  await tap('考核销量')
  lateFigures()
  expect(await view.findAllByText('获取业绩筛选条件失败，请下拉刷新重试！')).not.toHaveLength(0)
  await isThere('合计财务销量-元')
  world.answer(`${asExamined}/data`, successWith({ tlfinancialSales: 4 }))
  await tap('重试')
  await isThere('4.00元')

  // If the period is longer than a year, the app doesn't ask the server, and the user must choose again.
  const asked = sent(`${asExamined}/data`).length
  await user.click(view.getByLabelText('开始日期'))
  for (const text of ['2024', '确认']) await tap(text)
  expect(toasts[0]?.text).toBe('您选择的起止日期大于1年了哦，请重新选择！')
  // This puts back the period whose figures are already shown, so neither confirmation may cause a
  // request.
  for (const text of ['2026', '确认']) await tap(text)
  await vi.waitFor(() => expect(view.queryByText('确认')).toBeNull())
  expect(sent(`${asExamined}/data`)).toHaveLength(asked)
})

test('the orders behind a figure open as what they are, with names in part', async () => {
  const { view, world, tap, user, sent, isThere } = await openTerminal()
  await isThere('.')
  await tap('考核销量')
  await isThere('.')
  const order = { date: Date.parse('2026-12-05T10:00:00'), price: 1234.567, qty: 3, orderType: 1 }
  // One order for each way through `open`. `TH2` opens as a return because of its `orderType`; the
  // T in a number only matters for `批发`, as in `CHT4`. `RE5` is refused by its number alone, since
  // its `sourceType` is an ordinary one.
  const orders = [
    { ...order, orderNumber: 'XS1', customerName: '欧阳小明', sourceType: '零售', manageId: 9 },
    { ...order, orderNumber: 'TH2', customerName: '刘二', sourceType: '零售', orderType: -1, manageId: 9 },
    { ...order, orderNumber: 'CHD3', customerName: '锦江加盟旗舰店', sourceType: '批发' },
    { ...order, orderNumber: 'CHT4', customerName: '退', sourceType: '批发' },
    { ...order, orderNumber: 'RE5', customerName: '领用部', sourceType: '零售' },
  ]
  world.answer(`${asExamined}OrderList/data`, successWith([]))
  await user.click(view.getByRole('button', { name: 'Harlund漆-涂料订单' }))
  await view.findByText('2026-12-01~2026-12-26，没有订单列表数据，请更换日期查询！')
  world.answer(`${asExamined}OrderList/data`, successWith(orders))
  await user.click(view.getByRole('button', { name: '高端订单' }))
  // Four characters lose one at each end. The 3 barrels appear because the list was opened from a
  // grade; a product line has no such column.
  const row = await view.findByRole('button', { name: '*阳小* 2026-12-05 3 ¥1,234.56' })
  // Code 2 is a grade, so it is sent as `goodsGrade` with `TS`; a product line would be sent as
  // `goodsType` with `XL`.
  expect(sent(`${asExamined}OrderList/data`).at(-1)).toMatchObject({
    findType: 'TS',
    goodsGrade: '2',
    empIds: '',
    size: '10',
  })
  await user.click(row)
  expect(findView('myOrderDetail')?.extras).toEqual({ orderNo: 'XS1', manageId: 9, isButton: 'no' })
  await tap('*二')
  expect(findView('myOrderRTdetail')?.extras).toEqual({ orderNo: 'TH2', manageId: 9, isButton: 'no' })
  await tap('**加盟旗**')
  // The title depends on the chosen sales type: it would be `要货单` under `PK_SALES`.
  expect(findView('myJMSOrderDetail')?.extras).toEqual({ orderNo: 'CHD3', titleName: '出货单' })
  await tap('退')
  expect(toasts[0]?.text).toBe('暂不能查看退单详情')
  await tap('*用*')
  // The message about the return can still be on the page, so the newest is read.
  expect(toasts.at(-1)?.text).toBe('暂不能查看领用订单详情')
})

// One name for each rule on length. Five characters keep only the third; eight keep the third to
// the fifth, and the three dropped at the end still become two stars.
test.each([
  ['', '-'],
  ['ab', '*b'],
  ['abcde', '**c**'],
  ['abcdefgh', '**cde**'],
])('of the name %j can be read %s', (name, shown) => expect(maskedCustomerName(name)).toBe(shown))

test('companies stand side by side, and add up as they are ticked; each opens into its stores', async () => {
  const { view, world, tap, user, sent, table } = await openTerminal()
  const compared = '/app/new/sales/find/sales/statistical'
  const companies = [
    { structureCode: 'A', structureName: '甲公司', zdPrice: 1000.5, khPrice: 20 },
    { structureCode: 'B', structureName: '乙公司', zdPrice: 1 },
    { structureName: '无编号' },
  ]
  world.answer(`${compared}/structure`, successWith(companies))
  await tap('统计')
  const overview = table('统计信息')
  const adds = (text: string) => vi.waitFor(() => expect(overview.headline()).toContain(text))
  await adds('合计终端销量1,001.50元，合计考核销量20.00元')
  expect(overview.row('乙公司')).toEqual(['1.00', '0.00'])
  expect(view.queryByText('无编号')).toBeNull()
  await tap('甲公司')
  await adds('合计终端销量1.00元，合计考核销量0.00元')

  // Ten rows fill the first page, so more can be asked for; the next request must carry page 2 and
  // the same company.
  world.answer(
    `${compared}/store`,
    successWith(Array.from({ length: 10 }, () => ({ storeName: '一店', zdPrice: 5 }))),
  )
  await user.click(view.getByRole('button', { name: '乙公司订单' }))
  world.answer(`${compared}/store`, successWith([{ khPrice: 7 }]))
  await tap('+ 点击加载更多')
  await view.findByText('7.00')
  expect(sent(`${compared}/store`).at(-1)).toMatchObject({ structureCode: 'B', page: '2', productLines: '' })

  // An answer with a message but no companies must show that message, and a dash instead of a
  // total of zero.
  world.answer(`${compared}/structure`, { body: { code: 0, message: '统计维护中', content: [] } })
  await tap('找平')
  await view.findByText('统计维护中')
  expect(sent(`${compared}/structure`).at(-1)).toMatchObject({
    productLines: 'QDR_ZP',
    salesType: 'FINANCE_SALES',
  })
  expect(overview.headline()).toContain('合计终端销量-元')
})

test('members are counted by the month, also when nothing is known that narrows them', async () => {
  // Set before the page opens, because `salesSourceTabs` reads it while it builds the list of
  // tabs.
  isShown.salesMembers = true
  const { view, world, tap, asked } = await openTerminal()
  // Members must be asked for despite this refusal: their tab is set up with `countsAnyway`.
  world.answer(figuresPath, { body: { code: -1, message: '统计维护中' } })
  await tap('会员')
  await view.findByText('会员结构')
  await vi.waitFor(() => expect(asked('HYS').at(-1)).toMatchObject({ year: '2026', month: '12' }))
  await tap('会员')
  await tap('查询城市')
  await tap('直营')
  await vi.waitFor(() => expect(asked('HYS').at(-1)).toMatchObject({ storeType: 'ZY', cityId: '' }))
})

test('the home can lead here: staff read whose figures they see, those of an unknown post why they see none', async () => {
  isShown.terminalSales = true
  await startTestApp()
  await signInAs('seller')
  openDestination('业绩统计')
  const view = await inView('achievementNewTest')
  await view.findByText('高新旗舰店')
  expect(view.getAllByRole('tab').map(tab => tab.textContent)).toEqual(['考核销量', '统计'])

  const app = await startTestApp()
  // This post isn't in the list that `checkPostType` accepts, so the alert appears and no tab
  // opens by itself. The tabs are still there, and a tap on one loads its figures.
  await signInAs('operations', { postType: 'DELIVERY_CENTER' })
  const page = await app.open({ view: 'page/guide/achievementInfo' })
  expect(await readAlert()).toContain('权限配置异常，请联系开发人员检查！')
  expect(page.queryByText('销售概况')).toBeNull()
  await app.user.click(page.getByRole('tab', { name: /终端销量/ }))
  await page.findByText('销售概况')
})
