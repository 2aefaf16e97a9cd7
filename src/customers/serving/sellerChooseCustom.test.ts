/*
 * Tests the sheet `sellerChooseCustom`, in which staff switch from one customer to the next while
 * they look at goods. An empty screen `hotGoods` is opened first and records the calls of
 * `refreshGoodsInfo`. The tests check the customer in the store, the mark that goods need loading
 * anew, the questions that refuse a choice, and the answer given to the asking screen. Since the
 * sheet can close after a choice, `serve` opens it again when needed, and `sheet` and `answer`
 * then refer to the latest one.
 */
import { fireEvent } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { inView, startTestApp } from '../../../test/app'
import { openEmptyScreen } from '../../../test/opener'
import { signInAs } from '../../../test/sign-in'
import { questions, toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { askPopup, findView, type ExtrasOf } from '@/platform/views'

async function openChooser(account: string, extrasobj: ExtrasOf<'sellerChooseCustom'> = {}, storeId = 301) {
  const app = await startTestApp()
  await signInAs(account, { storeId })
  const opener = openEmptyScreen('hotGoods', 'refreshGoodsInfo')
  let answer: ReturnType<typeof askPopup<'sellerChooseCustom'>> | undefined
  const open = () => {
    answer = askPopup({ view: 'sellerChooseCustom', extrasobj })
    return inView('sellerChooseCustom')
  }
  let sheet = await open()
  // Reads `sheet` at each tap, so it also works on a sheet that `serve` has opened later.
  const tap = async (text: string | RegExp) => app.user.click(await sheet.findByText(text))
  async function search(text: string) {
    const field = sheet.getByRole('searchbox')
    await app.user.clear(field)
    await app.user.type(field, text)
    fireEvent.keyPress(field, { keyCode: 13, charCode: 13 })
  }
  return {
    ...app,
    opener,
    // A function, because a plain property would keep pointing to the first sheet after it was
    // opened again.
    sheet: () => sheet,
    answer: () => answer,
    tap,
    search,
    /** Opens the screen if it has closed, and chooses a customer. */
    async serve(tab: '装饰公司' | '会员', keywords: string, name: string) {
      sheet = findView('sellerChooseCustom') ? sheet : await open()
      await tap(tab)
      await search(keywords)
      await tap(name)
    },
  }
}

const served = () => store.record('customerInfo')
const hasNewPrices = () => store.get('isUpdateDataGoodsInfo') === '1'

test.each(['seller', 'head'])(
  'a %s serves one customer after the other, and goods are loaded anew when prices change',
  async account => {
    const { serve, tap, opener } = await openChooser(account)
    await serve('会员', '王', '王建国')
    expect(served()).toEqual({
      cusId: 4002,
      cusName: '王建国',
      cusPhone: '13800004002',
      identityType: '6',
      customerType: 'MEMBER',
    })
    expect(hasNewPrices()).toBe(false)
    expect(await opener.answered('sellerChooseCustom')).toEqual([['refreshGoodsInfo', undefined]])

    // The spaces around the name must not hinder the search. The result tells the two ids apart:
    // 300111 is the manager, 30011 his company.
    await serve('装饰公司', ' 青禾 ', '杨经理')
    expect(served()).toEqual({
      cusId: 300111,
      cusName: '杨经理',
      cusPhone: '13700300111',
      identityType: '2',
      customerType: 'COMPANY',
      storeId: 30011,
      storeName: '青禾装饰',
      buyingCoupons: false,
    })
    expect(hasNewPrices()).toBe(true)

    // Leaving a company for a member changes the prices back, so the mark is set here as well.
    // From member to member, as in the next step, it must be gone again.
    await serve('会员', '李业主', '李业主')
    expect(hasNewPrices()).toBe(true)
    await serve('会员', '张设计', '张设计')
    expect(hasNewPrices()).toBe(false)

    // Gives the served customer an outdated name. Choosing the same person again must take over
    // the name from the list, and the sheet is expected to stay open, so that the reset can be
    // tapped in it.
    store.set('customerInfo', { ...served()!, cusName: '张工' })
    await serve('会员', '张设计', '张设计')
    expect(served()).toMatchObject({ cusName: '张设计' })
    expect(findView('sellerChooseCustom')).toBeTruthy()
    await tap('重置')
    expect(served()).toBeUndefined()
  },
)

const member = { cusId: '600', cusName: '李业主', identityType: '6' } as const
const unnamedKind = { cusId: 600, cusName: '李业主' }
const nobody = { cusName: '李业主' }
const firm = { cusId: 102, cusName: '周工长', identityType: '2', storeId: '30011' } as const

// Coupons in the list bind the order to their owner. An owner without `identityType` is treated as
// a member, and one without `cusId` binds nobody. For companies `storeId` decides: with 30011, 刘经理
// of 青禾 can be served, but 周工长 of 晨光 cannot, although the owner has his name.
test.each([
  [member, '会员', '李业主', '李业主', true],
  [unnamedKind, '会员', '李业主', '李业主', true],
  [unnamedKind, '会员', '王女士', '王女士', false],
  [nobody, '会员', '王女士', '王女士', true],
  [member, '会员', '王女士', '王女士', false],
  [member, '装饰公司', '晨光', '周工长', false],
  [firm, '装饰公司', '青禾', '刘经理', true],
  [firm, '装饰公司', '晨光', '周工长', false],
] as const)(
  'with product coupons of %o in the list, %s %s %s can be served: %s',
  async (owner, tab, keywords, name, can) => {
    const { serve } = await openChooser('seller')
    // Stored while the sheet is already open, so the owner has to be looked up when a customer is
    // tapped.
    store.set('cartCouponInfo', owner)
    await serve(tab, keywords, name)
    expect(served() !== undefined).toBe(can)
    // A refusal must name the owner of the coupons. If the choice is allowed, there is no question
    // at all, hence `?? false`.
    expect(questions[0]?.text.includes(`【${owner.cusName}】`) ?? false).toBe(!can)
  },
)

test('a member is looked for by a name or a whole phone number', async () => {
  const { tap, search, sent, sheet } = await openChooser('seller')
  await tap('会员')
  for (const [text, problem] of [
    [' ', '请输入会员姓名或电话！'],
    ['1380000400', '请输入正确的手机号！'],
  ] as const) {
    await search(text)
    await vi.waitFor(() => expect(toasts[0]?.text).toBe(problem))
  }
  await search('138 0000 9999')
  await sheet().findByText('没有搜索到【13800009999】相关信息！')
  // Only the third text was sent: the blank one and the ten digits were stopped before. Its spaces
  // are removed first, so it counts as a whole phone number.
  expect(sent('/app/user/search/customer').map(({ keywords }) => keywords)).toEqual(['13800009999'])
})

test('for product coupons only companies with the right to buy them can be chosen', async () => {
  const { search, sheet } = await openChooser('seller', { forCoupons: true })
  await sheet().findByText('周工长')
  // 青禾 is found but has `buyingCoupons: false`, so a hint takes the place of its people.
  await search('青禾')
  await sheet().findByText('请联系信息部，开通买券权限')
  expect(sheet().queryByText('刘经理')).toBeNull()
})

const ofCentre = { infoDic: { cusId: 30011 } }

test('the customer centre learns to whom of a company a code is to be sent', async () => {
  const shown = await openChooser('seller', ofCentre, 297)
  await shown.tap('刘经理')
  // The earlier tap on 刘经理 gave no answer. The second button does, with 300111. If `titleName` is
  // set, as below, tapping the name itself answers, with 300110.
  await shown.user.click(shown.sheet().getAllByText('发送核销码')[1]!)
  expect(await shown.answer()).toMatchObject({ id: 300111 })

  const asked = await openChooser('seller', { ...ofCentre, titleName: '请选择装饰公司员工' }, 297)
  await asked.tap('刘经理')
  expect(await asked.answer()).toMatchObject({ id: 300110 })
  expect(served()).toBeUndefined()
})

test('a company of another seller gets no code', async () => {
  const { sheet, sent } = await openChooser('seller', { ...ofCentre, sellerInfo: { empId: 1201 } }, 297)
  // Waits for the list first, because the check for the missing button would also pass on an empty
  // sheet.
  await sheet().findByText('刘经理')
  expect(sheet().queryByText('发送核销码')).toBeNull()
  // The request goes out for seller 1201 from the extras, not for the user who signed in, and for
  // the company in `infoDic`.
  expect(sent('/app/employee/find/decorateManager')).toMatchObject([{ userId: '1201', storeId: '30011' }])
})
