/*
 * Opens the pages of a customer in a test app with a simulated backend, and checks what different
 * users see there, which views their taps open and which requests are sent. Most tests go through
 * `openCentre`, which signs in before it opens the page and returns `opened` for following a tap
 * into another view. `world` is the backend's data: a test can change it or prepare an answer, but
 * the open page has to be told of a change. Checks that something is missing come after a wait for
 * something that is there, since a page that is still loading lacks everything.
 */
import { expect, test, vi } from 'vitest'
import { changeCustomer, findCustomer } from '../../../backend/customers/book'
import { inView, readAlert, startTestApp } from '../../../test/app'
import { registerEmptyScreens } from '../../../test/opener'
import { signInAs } from '../../../test/sign-in'
import { tellChange } from '@/core/server/changes'
import { isShown } from '@/core/app/hidden'
import { toasts } from '@/platform/dialogs'
import type { CompanyCode } from '@/core/user/codes'
import { servedCustomer } from '@/core/user/staff'
import { store } from '@/platform/store'
import { closeView, findView, sendEvent, type ExtrasOf } from '@/platform/views'
import { customerTypeText, type OpenedCustomer } from './version'

// Of these views, the tests look at the extras that they are opened with, not at their content.
registerEmptyScreens(
  'page/guide/visitMyCustomer',
  'page/guide/visitMyCustomer2',
  'page/guide/visitMyCustomerList',
  'page/manager/backMoney',
)

type Extras = ExtrasOf<'page/guide/customerHomeInfo'>

async function openCentre(account: string, extrasobj: Extras, fields?: object) {
  const app = await startTestApp()
  await signInAs(account, fields)
  const page = await app.open({ view: 'page/guide/customerHomeInfo', extrasobj })
  /** Taps a text, and returns the extras of the view that opens. */
  async function opened(text: string, id: string) {
    await app.user.click(await page.findByText(text))
    // The rejected promise makes `waitFor` try again until the view is there. If it never comes,
    // the error names it.
    const view = await vi.waitFor(() => findView(id) ?? Promise.reject(new Error(`No ${id}`)))
    // The next tap needs the page in front. Some ids also come twice in one test, such as
    // `myOrderList`, and a view left open could be found again with its old extras.
    closeView(view)
    return view.extras
  }
  return { ...app, page, opened }
}

/**
 * Without `empId`, the row belongs to no seller.
 */
const row = (cusId: number, empId?: number) => ({ cusId, empId })
const member = { cusid: 600, cusType: '6', attendIntegral: 'true', cusInfo: row(600, 100) } as const

test('a seller sees his member, and finds all that is recorded of him', async () => {
  const { page, opened, sent, world } = await openCentre('seller', member)
  await page.findByText('¥3,480.50')
  expect(page.getByText('138****0006')).toBeTruthy()
  expect(page.getByText('未认证')).toBeTruthy()
  expect(page.queryByText('发送核销码')).toBeNull()

  const ordersExtras = { lookCusid: 600, cusName: '李业主', isNoButton: 1 }
  const customerExtras = { cusId: 600, cusName: '李业主' }
  // Both order views get the same customer fields. The tapped text decides the view and its
  // `type`, which is missing for all orders and for returns.
  expect(await opened('Ta的所有订单', 'myOrderList')).toEqual(ordersExtras)
  expect(await opened('待收货', 'myOrderList')).toEqual({ ...ordersExtras, type: 2 })
  expect(await opened('待评价', 'myOrderRTList')).toEqual({ ...ordersExtras, type: 'pingjia' })
  expect(await opened('退货', 'myOrderRTList')).toEqual(ordersExtras)
  // The kind is a number here but a text for 积分记录 below. `toEqual` tells 6 from '6', so both forms
  // are fixed by this test.
  expect(await opened('浏览记录', 'history')).toEqual({ ...customerExtras, cusType: 6 })
  expect(await opened('积分记录', 'integralInfo')).toEqual({
    ...customerExtras,
    cusType: '6',
    fromView: 'customerHome',
  })
  // `visitMyCustomer` gets the customer as JSON text, unlike `visitMyCustomerList`, which gets an
  // object.
  const { cusInfo } = (await opened('拜访日志', 'visitMyCustomer')) as { cusInfo: string }
  expect(JSON.parse(cusInfo)).toMatchObject({
    ...customerExtras,
    cusType: '6',
    name: '李业主',
    mobile: '13800000006',
  })
  // All the views above were opened from a record that was loaded once. The number 600 reaches the
  // server as text.
  expect(sent('/app/user/homeSalas')).toEqual([{ userId: '600', identityType: '6' }])

  store.set('customerInfo', { cusId: 600, cusName: '李业主', cusPhone: '13800000006', identityType: '6' })
  // This changes the backend alone. The page learns of it through `tellChange`, loads the record
  // again, and must then also renew the name in the stored customer whom the seller is serving.
  changeCustomer(world, findCustomer(world, 600, '6'), { name: '李先生' })
  tellChange('customer', 600)
  await vi.waitFor(() => expect(servedCustomer()?.cusName).toBe('李先生'))
})

test('his product coupons are counted once that is switched on', async () => {
  isShown.customerCoupons = true
  const { opened, page } = await openCentre('seller', {
    ...member,
    cusInfo: { cusId: 600, name: '李业主', customerType: 'MEMBER', empId: 100 },
  })
  // The coupon list gets the kind as `MEMBER`, although the page was opened with `6`.
  const coupons = { cusid: 600, cusName: '李业主', cusType: 'MEMBER' }
  expect(await opened('Ta的产品券', 'productCouponGoodsList')).toEqual(coupons)
  // The first number is the total, the rest are the states that add up to it. `parseInt` reads the
  // digits at the start of each text; a text without them gives NaN and fails the checks.
  const [total = 0, ...states] = ['券总数', '未提货', '已提货', '已失效', '未结清'].map(title =>
    Number.parseInt(page.getByText(title).textContent!),
  )
  // Without this check, five zeros would pass the next one.
  expect(total).toBeGreaterThan(0)
  expect(states.reduce((sum, count) => sum + count)).toBe(total)
})

test('who has proved who he is no longer has to', async () => {
  const { page, user } = await openCentre('seller', member)
  await user.click(await page.findByText('李业主', { selector: 'h2' }))
  expect(findView('integralCustomerAuth')!.extras).toEqual({ cusId: 600, cusName: '李业主', cusType: '6' })
  closeView('integralCustomerAuth')
  // The test leaves the backend's record as it is, so the page has to show 已认证 because of this
  // event.
  sendEvent('customerHomeInfo', 'doneAuthentication')
  await user.click(await page.findByText('已认证'))
  // No wait is needed: the first tap above shows that the view is there as soon as the click is
  // done.
  expect(findView('integralCustomerAuth')).toBeUndefined()
})

test('a member gets the code for his coupons himself', async () => {
  const { page, user, sent } = await openCentre('subsidy', { cusid: 4011, cusType: '6' })
  await user.click(await page.findByText('发送核销码'))
  expect(await readAlert()).toContain('核销码短信已发送')
  // The code goes to the member's own number, without a question about who should get it. A
  // company's codes go to its people, with another `cusIdentityType`.
  expect(sent('/app/cusWarrantRecord/generate')).toMatchObject([
    { userId: '4011', identityType: '6', cusIdentityType: 'CUSTOMER' },
  ])
})

test('a small company has credit, and its people browse and get the codes', async () => {
  const company = { cusid: 30011, cusType: '2', cusInfo: row(30011, 116) } as const
  const { page, opened, user, sent } = await openCentre('subsidy', company)
  expect(await opened('信用额度', 'backMoney')).toMatchObject({ cusInfo: { cusId: 30011, cusType: '2' } })
  expect(page.queryByText('待付款')).toBeNull()
  // For a company, `type` and `storeid` tell the order list that it shows a company's orders.
  expect(await opened('Ta的所有订单', 'myOrderList')).toMatchObject({ type: 'cuspg', storeid: 30011 })

  // Browsing is recorded per person, so a dialog asks for one of the company's people first. The
  // history then gets his number, 300111, and not the company's, 30011.
  await user.click(page.getByText('浏览记录'))
  await user.click(await (await inView('qdrTipsAndDelegate')).findByText('杨经理'))
  await inView('history')
  expect(findView('history')!.extras).toEqual({
    cusId: 300111,
    cusType: 2,
    cusName: expect.stringMatching(/^.+-杨经理$/),
  })
  closeView('history')

  const code = { type: 'CASH_COUPONS_CODE', source: 'App', identityType: '2' }
  await user.click(page.getByText('发送核销码'))
  await user.click(await (await inView('sellerChooseCustom')).findByText('刘经理'))
  expect(await readAlert()).toContain('核销码短信已发送')
  await user.click(page.getByText('查看'))
  // 查看 opens the list of people again. Index 1 is the second button, which belongs to 300111; 刘经理,
  // chosen before, is 300110.
  await user.click((await (await inView('sellerChooseCustom')).findAllByText('发送核销码'))[1]!)
  await readAlert()
  expect(sent('/app/cusWarrantRecord/generate')).toEqual([
    { ...code, userId: '300110', cusIdentityType: 'DECORATE_MANAGER' },
    { ...code, userId: '300111', cusIdentityType: 'DECORATE_MANAGER' },
  ])
})

// The last column is the seller whose customer this is, or undefined if the user may act for
// himself. Customer 4033 shows the difference between no row and a row without `empId`: without a
// row, the page still finds seller 1501, while a row without a seller means that the customer is
// nobody's.
test.each<[string, Extras, number | undefined]>([
  ['from the book', { cusid: 4033, cusType: '6', cusInfo: row(4033, 1501) }, 1501],
  ['chosen with his seller', { cusid: 4033, cusType: '6', sellerInfo: { empId: 1501 } }, 1501],
  ['from a visit', { cusid: 4033, cusType: '6' }, 1501],
  ['own, from a visit', { cusid: 4031, cusType: '6' }, undefined],
  ['of nobody', { cusid: 4033, cusType: '6', cusInfo: row(4033) }, undefined],
])('the head of a store reads of whom a colleague visits: a customer %s', async (_, extras, empId) => {
  const { opened, page, sent } = await openCentre('norwell', extras)
  // For a colleague's customer, the visits open as a list for reading; otherwise the user's own
  // visit log opens.
  const visits = await opened('拜访日志', empId ? 'visitMyCustomerList' : 'visitMyCustomer')
  if (empId) expect(visits.cusInfo).toMatchObject({ memberId: 4033, memberType: 'HY' })
  // The user can only change their own customers.
  expect(page.queryAllByText('编辑')).toHaveLength(empId ? 0 : 2)
  // Waits for at least four requests. The check below is for a number that must be absent, and
  // would pass at once if nothing had been sent.
  await vi.waitFor(() => expect(sent('/app/user/customer/sales').length).toBeGreaterThan(3))
  // Purchases are asked for in the name of one seller: with `empId` 1501 no request may carry 124,
  // and without it none may carry 1501.
  expect(sent('/app/user/customer/sales').map(({ userId }) => userId)).not.toContain(empId ? '124' : '1501')
})

// The columns are the page, the view that 拜访日志 opens, the texts that must be shown and those that
// must be missing.
test.each<[string, string, string[], string[]]>([
  [
    'customerBuyInfo',
    'visitMyCustomer',
    ['晨光装饰', '装饰公司(小装)', '购买信息'],
    ['账户总额', '浏览记录'],
  ],
  ['customerPage', 'visitMyCustomer', ['晨光装饰', '所有订单', '转为会员'], ['待付款', '购买信息']],
])('the other pages know a company as such, too: %s', async (name, visits, shown, missing) => {
  const { open, user } = await startTestApp()
  await signInAs('seller')
  const page = await open({ view: `page/guide/${name}`, extrasobj: { cusid: 30001, cusType: '2' } })
  // These waits come first, because the missing texts would be missing from a page that has not
  // loaded, too.
  for (const text of shown) await page.findByText(text)
  for (const text of missing) expect(page.queryByText(text)).toBeNull()
  await user.click(page.getByText('拜访日志'))
  const { cusInfo } = findView(visits)!.extras as { cusInfo: string }
  expect(JSON.parse(cusInfo)).toMatchObject({ cusId: 30001, cusType: '2' })
})

test("a customer is called what he is to the user's company", () => {
  // The text depends on the signed-in user's company, so `call` stores the user before it asks for
  // the text. `shown` overrides the page version and the kind.
  const call = (number: CompanyCode, shown: Partial<OpenedCustomer>, customerType = '专供会员') => {
    store.set('userInfo', { userId: 100, number })
    return customerTypeText({ customerType }, { version: 'centre', kind: '6', ...shown })
  }
  expect(call('ASC001', { isProVip: 'ZHY' })).toBe('专供会员【未下单】')
  // The same customer type has three results: ZOD001 sees 零售 on the centre page, TWK001 sees the
  // type itself, and on the older page ZOD001 sees the type as well, with its addition.
  expect(call('ZOD001', {})).toBe('零售')
  expect(call('TWK001', {})).toBe('专供会员')
  expect(call('ZOD001', { version: 'older', isProVip: 'ZHY' })).toBe('专供会员(准会员)')
  // Kind `2` adds 小装 to the type. The centre page puts it behind a dot, the purchases page in
  // brackets together with 准会员.
  expect(call('ASC001', { kind: '2', isProVip: 'ZHY' }, '零售')).toBe('零售 • 小装【未下单】')
  expect(call('ASC001', { kind: '2', version: 'purchases', isProVip: 'ZHY' }, '零售')).toBe(
    '零售(小装｜准会员)',
  )
})

test('a customer of a new kind is not the member with his number', async () => {
  const app = await startTestApp()
  await signInAs('subsidy')
  const record = { name: '云集团购', mobile: '13900001111', customerType: '团购', levelName: '黑金' }
  // The number 600 also belongs to a member in the backend. This prepared record makes any mix-up
  // visible, as it has another name and phone.
  app.world.answer('/app/user/homeSalas', { body: { code: 0, content: record } })
  const extrasobj = { cusid: 600, cusType: 8, attendIntegral: true }
  const page = await app.open({ view: 'page/guide/customerHomeInfo', extrasobj })
  await page.findByText('139****1111')
  await page.findByText('拜访日志')
  const ofMembers = ['Ta的所有订单', '待付款', '浏览记录', '积分记录', '转为会员', '发送核销码', '编辑']
  expect(ofMembers.filter(text => page.queryByText(text))).toEqual([])
  await app.user.click(page.getByText('云集团购', { selector: 'h2' }))
  expect(findView('integralCustomerAuth')).toBeUndefined()
  expect(app.sent('/app/order/AppOrderQuantity')).toEqual([])
  // The unknown kind is passed on as it is. For kind `6`, the same requests carry `HY`.
  expect(new Set(app.sent('/app/user/customer/sales').map(({ cusType }) => cusType))).toEqual(new Set(['8']))
  await app.user.click(page.getByText('拜访日志'))
  await vi.waitFor(() => expect(findView('visitMyCustomer')).toBeTruthy())
})

test('a customer who could not be loaded still leads to his orders, and is loaded once more', async () => {
  const app = await startTestApp()
  await signInAs('seller')
  // A prepared answer serves one request. The retry below therefore gets the record from the
  // backend.
  app.world.answer('/app/user/homeSalas', { body: { code: -1, message: '系统繁忙' } })
  const page = await app.open({
    view: 'page/guide/customerHomeInfo',
    extrasobj: { cusid: 600, cusType: '6' },
  })
  await page.findByText('系统繁忙')
  expect(page.getByText('Ta的所有订单')).toBeTruthy()
  // These extras have no `attendIntegral`, unlike those of `member`, and the tap gives a message.
  await app.user.click(page.getByText('积分记录'))
  expect(toasts.at(-1)).toMatchObject({ text: '积分兑换功能暂未开放，敬请期待！' })
  await app.user.click(page.getByRole('button', { name: /重试|重新/ }))
  await page.findByText('138****0006')
})
