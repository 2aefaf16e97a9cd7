/*
 * Works the screen `page/order/chooseCustom` in a running test app the way a seller would: pick a
 * tab, search, tap a name. `openChooser` signs in, stores a former customer if there is one, opens
 * the screen and returns the helpers that the tests tap and search with. A choice then shows in
 * two places: the customer kept under `customerInfo` and the extras of the screen that opens next.
 * If another screen asked for the customer, the choice comes back as `answer` instead and the
 * store stays empty.
 */
import { fireEvent } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { inView, scrollToEnd, startTestApp } from '../../../test/app'
import { registerEmptyScreens } from '../../../test/opener'
import { signInAs } from '../../../test/sign-in'
import type { User } from '@/core/user'
import { isShown } from '@/core/app/hidden'
import { questions } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { askPopup, closeView, findView, goBack, openView, type ExtrasOf } from '@/platform/views'

const confirmation = 'page/artPaint/artPaintSureOrder'
registerEmptyScreens(confirmation)

type Extras = ExtrasOf<'page/order/chooseCustom'>

async function openChooser(
  extrasobj: Extras = {},
  { user, customer, asks = false }: { user?: Partial<User>; customer?: object; asks?: boolean } = {},
) {
  const app = await startTestApp()
  await signInAs('seller', user)
  // Stored before the screen opens, so that it counts as the customer served before. The test of
  // turning back expects exactly this value again.
  if (customer) store.set('customerInfo', customer)
  const options = { view: 'page/order/chooseCustom', extrasobj } as const
  // `void` leaves `answer` undefined when nobody waits for a customer. The promise of `askPopup`
  // travels inside the returned object, so awaiting `openChooser` does not wait for a choice.
  const answer = asks ? askPopup(options) : void openView(options)
  const chooser = await inView('chooseCustom')
  const tap = async (text: string) => app.user.click(await chooser.findByText(text))
  async function search(text: string) {
    const field = await chooser.findByRole('searchbox')
    // `type` adds to what the field already holds, so a second search would otherwise be appended
    // to the first.
    await app.user.clear(field)
    await app.user.type(field, text)
    // Typing the text does not submit it. This event is the Enter key, code 13.
    fireEvent.keyPress(field, { keyCode: 13, charCode: 13 })
  }
  return { ...app, chooser, answer, tap, search }
}

const served = () => store.record('customerInfo')
const effect = { id: '1', companyFlag: 'MV' } as const
/**
 * The goods arrive as `goodsList` but leave for the confirmation as `list`, which the third case
 * below checks.
 */
const artPaint: Extras = { orderType: 'DEPOSIT_ORDER', mvCartList: [effect], goodsList: [effect] }

// Each case gives the extras of the opening, the taps, the customer expected in the store, the
// next screen and its extras. In the second case `cusId` 300020 is the project manager and
// `storeId` 30002 his company. Member 4002 is marked as retail in `customerType2` for product
// coupons, but in `memberType` for art paint.
test.each<[Extras, [tab: string, keywords: string, name: string], object, string, object]>([
  [
    { buyType: 'COUPON' },
    ['会员', '王建国', '王建国'],
    { cusId: 4002, identityType: '6', customerType: 'MEMBER', customerType2: 'RETAIL' },
    'chooseGift',
    { cusId: 4002, customerType: 'MEMBER', buyType: 'COUPON' },
  ],
  [
    {},
    ['装饰公司', '宏景', '刘经理'],
    { cusId: 300020, identityType: '2', customerType: 'COMPANY', storeId: 30002, buyingCoupons: true },
    'chooseGift',
    { cusId: 300020, customerType: 'COMPANY' },
  ],
  [
    artPaint,
    ['装饰公司', '宏景', '刘经理'],
    { customerType: 'COMPANY-DZ' },
    'artPaintSureOrder',
    { cusId: 300020, customerType: 'COMPANY-DZ', mvCartList: [effect], list: [effect] },
  ],
  [
    { ...artPaint, hasZGGoods: true },
    ['设计师', '王建国', '王建国'],
    { customerType: 'MEMBER', memberType: 'RETAIL' },
    'artPaintSureOrder',
    { cusId: 4002, customerType: 'MEMBER', orderType: 'DEPOSIT_ORDER' },
  ],
])('an order with %o for %o', async (extras, [tab, keywords, name], customer, next, nextExtras) => {
  const { tap, search } = await openChooser(extras)
  await tap(tab)
  await search(keywords)
  await tap(name)
  expect(findView(next)?.extras).toMatchObject(nextExtras)
  expect(served()).toMatchObject(customer)
  // The chooser stays open below the next screen, so the user can come back to it and choose
  // again.
  expect(findView('chooseCustom')).toBeTruthy()
})

// With `undefined` nobody was served before, so turning back must empty the store again and not
// leave the customer just tapped.
test.each([undefined, { cusId: 600, cusName: '李业主', cusPhone: '', identityType: '6' }])(
  'who turns back from the order serves the same customer as before: %o',
  async customer => {
    const { tap } = await openChooser({}, { customer })
    await tap('装饰公司')
    await tap('周工长')
    expect(served()).toMatchObject({ cusId: 102 })
    // The screen for gifts closes by itself if there are no gifts.
    await vi.waitFor(() => expect(findView('chooseGift')).toBeUndefined())
    closeView('order')
    goBack()
    await vi.waitFor(() => expect(served()).toEqual(customer))
  },
)

test('special-supply goods are sold to special-supply members only', async () => {
  const { tap, search } = await openChooser({ hasZGGoods: true })
  // Seven digits are only part of a phone number, which `useCustomerSearch` turns down for members
  // with a message. The next search must work all the same.
  await search('1380000')
  await search('李')
  await tap('李业主')
  expect(questions[0]?.text).toContain('请选择专供会员')
  expect(findView('chooseGift')).toBeUndefined()
  // The refusal leaves the list as it was: once the question is answered, another member can be
  // tapped without a new search.
  questions[0]!.answer('yes')
  await tap('李小龙')
  expect(served()).toMatchObject({ cusId: 4004, customerType: 'MEMBER' })
})

// Both cases are asked by another screen, yet the titles differ: `customerChoicePurpose` looks at
// `orderType` before it looks at `isAsked`.
test.each<[Extras, title: string]>([
  [{}, '选择会员'],
  [{ orderType: 'DEPOSIT_ORDER' }, '选择顾客'],
])('who asks for a customer with %o gets one as an answer, and nobody is served', async (extras, title) => {
  const { chooser, tap, search, answer } = await openChooser(extras, { asks: true })
  await chooser.findByText(title)
  await tap('装饰公司')
  await search('宏景')
  await tap('刘经理')
  expect(await answer).toMatchObject({ cusId: 300020, customerType: 'COMPANY', fitCompayType: 'MONTHLY' })
  expect(served()).toBeUndefined()
})

test('companies come page by page; with product coupons of one company only its people can order', async () => {
  const { chooser, tap, sent } = await openChooser()
  await tap('装饰公司')
  await chooser.findByText('晨光装饰')
  scrollToEnd()
  await chooser.findByText('华庭装饰集团')
  await chooser.findByText('没有更多相关信息')
  // One scroll to the end loads page 2, and no third page is requested after the last one.
  expect(sent('/app/employee/find/decorateManager').map(({ page }) => page)).toEqual(['1', '2'])

  // Starts a second app within the same test, so the checks below must use the chooser of
  // `ofCompany`. Here `cusId` 30001 is the company itself, not one of its people.
  const ofCompany = await openChooser({ cusId: 30001, cusType: 'COMPANY' })
  await ofCompany.chooser.findByText('周工长')
  expect(ofCompany.chooser.queryByText('会员')).toBeNull()
  expect(ofCompany.chooser.queryByText('青禾装饰')).toBeNull()
})

test('home-decoration sellers order art paint for large companies', async () => {
  // This number and post make `sellsOnlyToLargeFirms` true for the seller, which leads to the
  // purpose `artPaintForLargeFirms`. Its search leaves out smaller companies.
  const { chooser } = await openChooser(artPaint, {
    user: { number: 'TWK001', postType: 'SALES_POST_HOME' },
  })
  await chooser.findByText('选择家装客户')
  await chooser.findByText('华庭装饰集团')
  expect(chooser.queryByText('晨光装饰')).toBeNull()
})

test('an art-paint order that began with a proofing order looks for its customer', async () => {
  const baseInfo = { customerType: 'XZ', customerStoreName: '青禾装饰', customerName: '刘经理' } as const
  const { chooser, sent } = await openChooser({ ...artPaint, proofingOrderInfo: { baseInfo } })
  await chooser.findByText('刘经理')
  // `XZ` counts as a company in `findProofingCustomer`, so the company's name is searched for and
  // not 刘经理. The array must match in length too: the full list is not loaded first.
  expect(sent('/app/employee/find/decorateManager')).toMatchObject([{ keywords: '青禾装饰' }])
})

test('who buys product coupons can be added as a retail member', async () => {
  const { chooser, tap, user } = await openChooser({ buyType: 'COUPON' })
  await tap('新增')
  const dialog = await inView('qdrCustomInputAlertView')
  await user.type(await dialog.findByPlaceholderText('输入零售会员姓名'), '赵新')
  await user.type(dialog.getByPlaceholderText('输入零售会员电话'), '13800001001')
  await user.click(dialog.getByText('确认'))
  await chooser.findByText('赵新')
  await tap('赵新')
  expect(served()).toMatchObject({ cusName: '赵新', customerType2: 'RETAIL' })
})

test('switched on: who keeps the books can still book the order as a shipment of the store', async () => {
  isShown.bookingWithCustomer = true
  const { chooser, tap } = await openChooser({}, { user: { openKeepAccounts: true } })
  await chooser.findByRole('checkbox', { name: '门店出货记账' })
  await tap('门店出货记账')
  expect(store.get('jmsKeepAccounts')).toBe('1')
  await tap('门店出货记账')
  // Unticking removes the mark; it does not store another value such as '0'.
  expect(store.get('jmsKeepAccounts')).toBeUndefined()
})
