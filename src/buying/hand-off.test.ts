/*
 * Runs `checkOut` in a started test app and checks what it leaves in `store`, which screen it
 * opens, what it asks the server and what the user reads. Each test signs in first, because
 * `signIn` starts the app and returns a `checkOut` tied to a mocked `open`. `opened` then reads
 * the latest call of that mock, so within one test it reflects the last screen opened so far.
 */
import { expect, test, vi } from 'vitest'
import { screen, startTestApp } from '../../test/app'
import { openEmptyScreen } from '../../test/opener'
import { signInAs } from '../../test/sign-in'
import { isStored } from '../../test/store'
import { toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { findView } from '@/platform/views'
import { checkOut, type Checkout, type ChosenLine } from './hand-off'

/**
 * The empty `couponId` marks a line from the material list without a coupon. It has to survive in
 * `materialList` as an empty string, unlike a missing field.
 */
const paint: ChosenLine = { id: 1001, qty: '2', couponId: '', goodsLineType: 'GOODS', lineId: 7 }
const coupon: ChosenLine = {
  id: 1003,
  qty: '1',
  couponId: 5,
  goodsLineType: 'PRODUCT_COUPON',
  materialListType: 'COUPON_TRANSFORM',
  lineId: 8,
}
/**
 * The same goods as `paint` under another line id, so the tests can tell from the 9 where a
 * delisted line ends up.
 */
const delisted: ChosenLine = { ...paint, lineId: 9, isDelisted: true }

const member = { cusId: 600, cusName: '李业主', cusPhone: '', identityType: '6', customerType: 'MEMBER' }
const firm = { cusId: 102, cusName: '周工长', cusPhone: '', identityType: '2', customerType: 'COMPANY' }

async function signIn(account: string, customer?: object) {
  const app = await startTestApp()
  await signInAs(account)
  if (customer) store.set('customerInfo', customer)
  const open = vi.fn()
  /** Returns the name and the extras of the screen that the checkout has opened. */
  const opened = () => {
    // Before the first call of `open` there is no `lastCall`, so `view` is undefined and so is the
    // result.
    const { view, extrasobj = {} } = open.mock.lastCall?.[0] ?? {}
    // The round trip through JSON drops fields that are undefined, such as a missing `buyType`, so
    // the expected extras need not list them.
    return view && [view.split('/').at(-1), JSON.parse(JSON.stringify(extrasobj))]
  }
  return { ...app, opened, checkOut: (checkout: Checkout) => checkOut({ open, ended: false }, checkout) }
}

test('the next screens find the ordered lines, and nothing of an abandoned checkout', async () => {
  const { checkOut } = await signIn('seller', firm)
  await checkOut({
    lines: [{ ...paint, auditNo: 'SH1' }, { ...paint, qty: '0', lineId: 6 }, coupon, delisted],
  })
  expect(store.list('materialList')).toEqual([
    { id: 1001, qty: '2', couponId: '', goodsLineType: 'GOODS' },
    {
      id: 1003,
      qty: '1',
      couponId: 5,
      goodsLineType: 'PRODUCT_COUPON',
      materialListType: 'COUPON_TRANSFORM',
    },
  ])
  expect(store.list('justGoods')).toEqual([{ id: 1001, qty: '2', goodsLineType: 'GOODS' }])
  expect(store.list('goodlists')).toEqual([{ id: 1001, qty: '2' }])
  expect(store.list('productCouponList')).toEqual([
    { id: 1003, qty: '1', couponId: 5, materialListType: 'COUPON_TRANSFORM' },
  ])
  expect(store.get('auditNo')).toBe('SH1')
  expect(store.list('doneOrderDeleteGoodsList')).toEqual([7, 8, 9])
  const account = { userId: 102, identityType: '2' }
  expect(store.record('listedLines')).toEqual({ account, ids: [7, 8] })

  // Sets up the remains of an abandoned checkout: a bookkeeping flag and an open order screen. The
  // next checkout has no `lineId` and no `auditNo`, so it writes none of the checked keys again,
  // and any that is still stored would be a leftover.
  store.set('jmsKeepAccounts', '1')
  openEmptyScreen('order')
  await checkOut({ lines: [{ id: 1005, qty: '1', goodsLineType: 'GOODS' }] })
  expect(findView('order')).toBeUndefined()
  expect(store.list('materialList')).toEqual([{ id: 1005, qty: '1', goodsLineType: 'GOODS' }])
  const abandoned = ['auditNo', 'doneOrderDeleteGoodsList', 'listedLines', 'jmsKeepAccounts'] as const
  expect(abandoned.filter(isStored)).toEqual([])
})

const ownerOf = (cusType: string) => ({ cusId: 600, cusType })
/**
 * What the choice of a customer receives when no coupon owner is known and no goods are special
 * supply.
 */
const nobody = { cusId: '', cusType: '', hasZGGoods: false }

// A served customer leads staff straight to the gifts. Without one, a coupon owner who isn't a
// company does the same, and otherwise staff choose the customer. A worker goes to the material
// list, except when buying coupons.
test.each<[string, object | undefined, Partial<Checkout>, [string, object]]>([
  ['seller', member, {}, ['chooseGift', { cusId: 600, customerType: 'MEMBER' }]],
  [
    'head',
    firm,
    { from: 'couponCart' },
    ['chooseGift', { cusId: 102, customerType: 'COMPANY', buyType: 'COUPON' }],
  ],
  ['seller', undefined, { couponOwner: ownerOf('') }, ['chooseGift', { cusId: 600, customerType: 'MEMBER' }]],
  [
    'seller',
    undefined,
    { couponOwner: ownerOf('COMPANY') },
    ['chooseCustom', { ...nobody, ...ownerOf('COMPANY') }],
  ],
  ['manager', undefined, {}, ['chooseCustom', nobody]],
  [
    'seller',
    undefined,
    { lines: [{ ...paint, priceType: 'A' }] },
    ['chooseCustom', { ...nobody, hasZGGoods: true }],
  ],
  ['worker', undefined, {}, ['workerMaterial', {}]],
  ['worker', undefined, { from: 'couponCart' }, ['chooseGift', { buyType: 'COUPON' }]],
  ['member', undefined, {}, ['chooseGift', {}]],
  ['foreman', undefined, {}, ['chooseGift', {}]],
])('%s serving %o with %o goes on at %o', async (account, customer, checkout, next) => {
  const { checkOut, opened } = await signIn(account, customer)
  await checkOut({ lines: [paint], ...checkout })
  expect(opened()).toEqual(next)
})

// The cart's origin changes one field at most: `type` for the material list, `orderType` for
// coupons, neither for "buy now".
test.each<[Checkout['from'], object]>([
  [undefined, {}],
  ['materialList', { type: 'MEMBER' }],
  ['couponCart', { orderType: 'COUPON' }],
])('the store is asked first whether it takes orders from %s', async (from, fields) => {
  const { checkOut, sent } = await signIn('member')
  await checkOut({ from, lines: [paint] })
  const goodsArray = JSON.stringify([{ id: 1001, qty: '2', couponId: '', goodsLineType: 'GOODS' }])
  expect(sent('/app/gift/list')).toEqual([{ userId: '600', identityType: '6', goodsArray, ...fields }])
})

// The text about delisted goods needs every line to be delisted. In the second row two other lines
// have no quantity, so the user reads that nothing is chosen.
test.each<[string, ChosenLine[], string]>([
  ['seller', [], '您还未选择要购买的商品哦！'],
  ['seller', [{ ...paint, qty: '0' }, { ...coupon, qty: '' }, delisted], '您还未选择要购买的商品哦！'],
  ['seller', [delisted], '下料清单中的商品都已下市，不能下单哦，请选择其他商品！'],
  ['visitor', [paint], '请登录'],
])('%s with %o hands nothing on', async (account, lines, text) => {
  const { checkOut, opened } = await signIn(account)
  await checkOut({ lines })
  expect(toasts[0]?.text).toBe(text)
  expect(opened()?.[0]).toBe(account === 'visitor' ? 'identify' : undefined)
  expect(store.list('materialList')).toEqual([])
})

test('staff who keep the books choose between them and a delivery, or stay', async () => {
  const { checkOut, opened, user } = await signIn('franchise', member)
  const choose = async (option: string) => {
    // Not awaited yet, because the checkout waits for the choice that the next line clicks.
    const checkout = checkOut({ lines: [paint], from: 'materialList' })
    await user.click(await screen.findByText(option))
    await checkout
  }
  await choose('取消')
  expect(opened()).toBeUndefined()
  await choose('门店出货记账')
  expect(store.get('jmsKeepAccounts')).toBe('1')
  expect(opened()).toBeTruthy()
  await choose('配送下单')
  // The previous checkout stored `1`. This one clears it at its start, and choosing delivery
  // doesn't set it again.
  expect(store.get('jmsKeepAccounts')).toBeUndefined()
})

// For gifts, code 0 without content still counts as a refusal. Only code 10500 with a hotline list
// opens another screen, and only after the user has closed the message.
test.each([
  ['member', '/app/gift/list', { code: 0, message: '暂不能下单', content: null }, undefined],
  ['worker', '/app/goodsMoney/worker', { code: -1, message: '暂不能下单', content: null }, undefined],
  [
    'member',
    '/app/gift/list',
    { code: 10500, message: '暂不能下单', content: { supportHotlineResponses: [{ name: '客服' }] } },
    ['identify', { hotlineList: [{ name: '客服' }] }],
  ],
])('a refusal to a %s by %s %o is read, and no order begins', async (account, path, body, next) => {
  const { checkOut, opened, world, user } = await signIn(account)
  world.answer(path, { body })
  const checkout = checkOut({ lines: [paint] })
  await screen.findByText('暂不能下单')
  await user.click(screen.getByRole('button', { name: '知道了' }))
  await checkout
  expect(opened()).toEqual(next)
})
