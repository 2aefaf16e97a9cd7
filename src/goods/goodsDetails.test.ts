/*
 * Opens the goods view in the running app and checks prices, buying, favourites and sharing by the
 * requests sent, the texts shown, the toasts and the store. `openGoods` signs in and fills the
 * store before it opens the view, because the account and the stored customer or store decide how
 * the price is asked for. `world.answer` stages the answer to a coming request; with an infinite
 * delay it is held back until the returned function is called, so a test can look at the state in
 * between. The last test needs no app and calls `firstPromotionRows` directly.
 */
import { nextTick } from 'vue'
import { expect, test, vi } from 'vitest'
import type { StoredOrderLine } from '@/buying/hand-off'
import { cartQuantity } from '@/buying/material-list'
import type { ServedCustomer } from '@/core/user/staff'
import { choices, isAppCovered, toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { closeView, sendEvent, goBack, restartView, topView } from '@/platform/views'
import { pressBack, readAlert, screen, startTestApp } from '../../test/app'
import { fillStore } from '../../test/store'
import { sharedLink } from '../../test/shared-link'
import { signInAs } from '../../test/sign-in'
import { firstPromotionRows } from './promotions'

// Paint with reviews and a promotion; a tool with neither; delisted paint.
const [paint, tool, delisted] = [1005, 2014, 1042]

/**
 * While a seller serves this customer, the price is asked for with the customer's `cusId`,
 * `identityType` and `storeId`: "102", "2" and "30001".
 */
const firm: ServedCustomer = {
  cusId: 102,
  cusName: '周工长',
  cusPhone: '',
  identityType: '2',
  customerType: 'COMPANY',
  storeId: 30001,
  storeName: '晨光装饰',
}

/**
 * The view alone does not make special supply. The table below also opens it without the other two
 * extras, and then the ordinary price for the customer is asked for.
 */
const vip = { view: 'page/guide/goodsInfoVip', rankCode: 'ZZZZZ', isVipGoods: 'isVipGoods' }
/**
 * With these extras the buying bar is missing. `currentUserId` does not replace the account: a
 * seller still asks as user "100", not 600.
 */
const artOrderExtras = { isArtPaint: true, currentUserId: 600, currentUserType: 6 }
const buyingBar = '加入购物车'

interface Extras {
  view?: string
  [name: string]: unknown
}

/**
 * Takes `view` out of the extras and passes the rest on to the view. It does not wait for the
 * goods to load, so the tests do that themselves with `heading` or a text.
 */
async function openGoods(account: string, goodId: number, extras: Extras = {}, stored: object = {}) {
  const app = await startTestApp()
  await signInAs(account)
  fillStore(stored)
  const { view = 'page/goodsDetails', ...rest } = extras
  const goods = await app.open({ view, extrasobj: { goodId, ...rest } })
  const tap = async (text: string) => app.user.click(await goods.findByText(text))
  return { ...app, goods, tap, heading: () => goods.findByRole('heading', { level: 1 }) }
}

// For special supply, the seller's own id "100" goes together with the customer's store "30001".
// Otherwise the id and the store both come from the customer.
test.each<[account: string, stored: object, extras: Extras, asked: object, canOrder: boolean]>([
  ['member', {}, {}, { userId: '600', identityType: '6', storeId: '301' }, true],
  ['seller', { customerInfo: firm }, {}, { userId: '102', identityType: '2', storeId: '30001' }, true],
  ['seller', { customerInfo: firm }, vip, { userId: '100', rankCode: 'ZZZZZ', storeId: '30001' }, true],
  ['seller', { customerInfo: firm }, { view: vip.view }, { userId: '102', identityType: '2' }, true],
  ['finance', { changeInfo: { store: { storeId: 71 } } }, {}, { userId: '110', storeId: '71' }, false],
  ['member', {}, { isRetailMembers: 'isRetailMembers' }, { userId: '600', rankCode: 'A' }, false],
  ['artcentre', {}, artOrderExtras, { userId: '600', identityType: '6' }, false],
  ['seller', {}, artOrderExtras, { userId: '100', identityType: '0' }, false],
  ['seller', {}, { isCustomerHome: true }, { userId: '100' }, false],
])('%s with %o opens %o: the price is asked as %o', async (account, stored, extras, fields, canOrder) => {
  const { goods, heading, world } = await openGoods(account, tool, extras, stored)
  // `queryByText` below does not wait. Without a heading on the screen, a missing buying bar would
  // only mean that the goods are still loading.
  await heading()
  // Prices that depend on a `rankCode` have a path of their own, so the expected fields tell which
  // request to look for.
  const path = 'rankCode' in fields ? '/app/goods/seller/zg/goodsDetail' : '/app/goods/get/goodsDetail'
  const request = world.log.find(entry => entry.path === path)
  expect(request?.fields).toMatchObject(fields)
  expect(request?.token).toBeUndefined()
  expect(goods.queryByText(buyingBar) !== null).toBe(canOrder)
})

test('goods show their data, their first promotion and its gifts, and their reviews', async () => {
  const { goods, tap, sent } = await openGoods('member', paint)
  for (const text of ['¥239', '8001005', '净味漆买三送一', '用户评价（12）', '刚收到货，包装很好。', '匿名'])
    expect(await goods.findByText(text)).toBeTruthy()
  // An array in `toMatchObject` must also have the same length, so the visit is recorded exactly
  // once.
  expect(sent('/app/user/browseHistory/add')).toMatchObject([{ goodsId: String(paint) }])
  await tap('净味漆买三送一')
  expect(await screen.findByText('优惠信息 - 净味漆买三送一')).toBeTruthy()
  expect(await screen.findByText('Ostrel 美纹纸')).toBeTruthy()
})

test('goods that are loaded anew bring their newest reviews, also when nothing else has changed', async () => {
  const { goods, tap, sent, world } = await openGoods('member', paint)
  await goods.findByText('用户评价（12）')
  // The failed request for the favourite makes the view load the goods again. The goods come back
  // as they were, and still the reviews must be asked for a second time.
  world.answer('/app/user/collect/add', { status: 500 })
  await tap('收藏')
  await vi.waitFor(() => expect(sent('/app/order/evaluation/goods/list')).toHaveLength(2))
})

test('only staff see delisted goods, and nobody shares them', async () => {
  const seller = await openGoods('seller', delisted)
  await seller.goods.findByText('已下市')
  await seller.user.click(seller.goods.getByLabelText('分享'))
  expect(toasts[0]?.text).toBe('下市商品不能分享哦！')
  // The same paint in a new app. For the member there is nothing to share, so the toast differs
  // from the one for staff.
  const member = await openGoods('member', delisted)
  await member.goods.findByText('商品已失效，暂无详情。')
  expect(member.goods.queryByText(buyingBar)).toBeNull()
  await member.user.click(member.goods.getByLabelText('分享'))
  expect(toasts[0]?.text).toBe('无效的分享内容')
})

test('goods in a state that the app does not know are shown and sold', async () => {
  const { world, open } = await startTestApp()
  await signInAs('member')
  // Replaces the status in the answer. With its real status this paint is kept from a member, so
  // the buying bar can only come from the unknown one.
  world.rough = [{ path: '/app/goods/get/goodsDetail', field: 'content.goodsStatus', as: 'unknown code' }]
  const goods = await open({ view: 'page/goodsDetails', extrasobj: { goodId: delisted } })
  await goods.findByText(buyingBar)
})

test('what the list knew stands there at once, and is sold when the rest has come', async () => {
  const app = await startTestApp()
  await signInAs('member')
  // Keeps the full goods away, so that the screen can only show what the list passed on.
  const answer = app.world.answer('/app/goods/get/goodsDetail', { delay: Infinity })
  const known = { id: tool, goodsName: '滚筒刷', markPrice: 18 }
  const goods = await app.open({ view: 'page/goodsDetails', extrasobj: { goodId: tool, goods: known } })
  await goods.findByText('滚筒刷')
  expect(goods.getByText('平均销量')).toBeTruthy()
  expect(goods.queryByText(buyingBar)).toBeNull()
  // Tapped before the full goods are there. The choice of "微信好友" is expected after the answer, so
  // an early tap must not get lost.
  await app.user.click(goods.getByLabelText('分享'))
  answer()
  await goods.findByText(buyingBar)
  // The loaded goods have another name than "滚筒刷", so its absence shows that they have replaced
  // those from the list.
  expect(goods.queryByText('滚筒刷')).toBeNull()
  await screen.findByText('微信好友')
  pressBack()

  // Another user may have signed in, with other prices: the goods from the list must not be shown.
  app.world.answer('/app/goods/get/goodsDetail', { delay: Infinity })
  restartView('goodsDetails')
  // Gives Vue time to render the restarted view, since the next check does not wait.
  await nextTick()
  expect(screen.queryByText('滚筒刷')).toBeNull()
})

test('refused goods show the reason and can be asked for again', async () => {
  const app = await startTestApp()
  await signInAs('member')
  // Refuses one request. The retry gets the regular answer, and with it the buying bar.
  app.world.answer('/app/goods/get/goodsDetail', { body: { code: -1, message: '价格维护中' } })
  const goods = await app.open({ view: 'page/goodsDetails', extrasobj: { goodId: tool } })
  await goods.findByText('价格维护中')
  expect(goods.queryByText(buyingBar)).toBeNull()
  await app.user.click(goods.getByText('重试'))
  await goods.findByText(buyingBar)
})

test('added goods join those in the material list, once for each confirmation', async () => {
  const { goods, tap, sent, user, world } = await openGoods('member', tool)
  // Keeps the first confirmation under way while the second click of the double click arrives.
  world.answer('/app/materialList/add', { delay: 50 })
  await tap(buyingBar)
  // Selects the digit already in the field, so that typing replaces it. Otherwise "3" would join
  // the "1" and make "13".
  await user.type(await goods.findByRole('spinbutton'), '3', {
    initialSelectionStart: 0,
    initialSelectionEnd: 1,
  })
  await user.dblClick(goods.getByText('确定'))
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('加入成功'))
  await vi.waitFor(() => expect(cartQuantity(tool)).toBe(3))
  // Goods that are only added do not enter the stored order. Buying now is what fills it.
  expect(store.list('materialList')).toEqual([])

  await vi.waitFor(() => expect(goods.queryByText('确定')).toBeNull())
  await tap(buyingBar)
  // An empty field counts as one: 3 in the list and 1 more make 4.
  await user.clear(await goods.findByRole('spinbutton'))
  await user.click(goods.getByText('确定'))
  await vi.waitFor(() => expect(cartQuantity(tool)).toBe(4))
  expect(sent('/app/materialList/add').map(({ params }) => params)).toEqual([`${tool}-3`, `${tool}-1`])
})

test('buying now hands on these goods alone; a refusal leaves the sheet open', async () => {
  const { goods, tap, sent, world } = await openGoods('member', tool)
  world.answer('/app/materialList/add', { body: { code: -1, message: '库存不足' } })
  await tap('立即购买')
  await tap('确定')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('库存不足'))
  // A refused addition must not leave an order behind.
  expect(store.list('materialList')).toEqual([])
  // Confirms again without another tap on "立即购买", which works only if the sheet is still open.
  await tap('确定')
  // The request for gifts shows that the purchase has moved on to the order, so the store can be
  // read now.
  await vi.waitFor(() => expect(sent('/app/gift/list')).not.toEqual([]))
  expect(store.list('materialList')).toEqual([{ id: tool, qty: '1', goodsLineType: 'GOODS' }])
  await vi.waitFor(() => expect(goods.queryByText('确定')).toBeNull())
})

test('after an addition without an answer the user sees how many are in the list before he adds more', async () => {
  const { goods, tap, world } = await openGoods('member', tool)
  // Here the server may or may not have added the goods. This differs from a refusal with code -1,
  // after which the sheet stays open for another try.
  world.answer('/app/materialList/add', { status: 500 })
  await tap(buyingBar)
  // Staged just before the confirmation, so that it holds the count asked for after the failure
  // and not an earlier one.
  const count = world.answer('/app/materialList/list', { delay: Infinity })
  await tap('确定')
  expect(await readAlert()).toContain('没有收到服务器的确认')
  await vi.waitFor(() => expect(goods.queryByText('确定')).toBeNull())
  // The app stays covered until the count arrives, so nothing can be added on the basis of an old
  // number.
  expect(isAppCovered.value).toBe(true)
  count()
  await vi.waitFor(() => expect(isAppCovered.value).toBe(false))
})

test('who has left the goods orders them no more, however late the answer comes', async () => {
  const { tap, world } = await openGoods('member', tool)
  const answer = world.answer('/app/materialList/add', { delay: Infinity })
  await tap('立即购买')
  await tap('确定')
  // Leaves while the addition is under way. The answer released below still brings its toast, but
  // must not overwrite the order stored in the meantime.
  closeView('goodsDetails')
  const others: StoredOrderLine[] = [{ id: 1001, qty: '1', goodsLineType: 'GOODS' }]
  store.set('materialList', others)
  answer()
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('加入成功'))
  // Leaves time for steps that follow the toast, which could still change the store.
  await nextTick()
  expect(store.list('materialList')).toEqual(others)
})

test('a visitor is asked who he is before he buys', async () => {
  const { tap } = await openGoods('visitor', tool)
  await tap('立即购买')
  await vi.waitFor(() => expect(topView.value?.id).toBe('identify'))
})

test('the star marks a favourite and takes the mark off', async () => {
  const { tap } = await openGoods('member', tool)
  // The button has the same label in both states, so only the toast tells which way it went.
  // Waiting for it keeps the second tap from overtaking the first.
  for (const text of ['收藏成功', '取消成功']) {
    await tap('收藏')
    await vi.waitFor(() => expect(toasts[0]?.text).toBe(text))
  }
})

// The link contains the store that the price is asked for with: the member's own 301, or 71, which
// the finance account has in `changeInfo`.
test.each([
  ['member', {}, { userId: '600', userType: 6, rankCode: 'A', storeId: 301 }],
  ['finance', { changeInfo: { store: { storeId: 71 } } }, { userId: '110', userType: 0, storeId: 71 }],
])('the link that %s with %o shares tells the page which price to show', async (account, stored, data) => {
  const extras = { isRetailMembers: 'isRetailMembers' }
  const { goods, heading, user } = await openGoods(account, tool, extras, stored)
  await heading()
  await user.click(goods.getByLabelText('分享'))
  const shared = await sharedLink()
  expect(shared.page).toContain('/productPromotion/qdrGoodsDetail')
  expect(shared.data).toMatchObject({ goodsId: tool, structureName: 'Ashcombe分公司', ...data })
})

test('a visitor who signs in gets his own price', async () => {
  const { heading, sent } = await openGoods('visitor', tool)
  await heading()
  await signInAs('foreman')
  // The first request was the visitor's. The newest one must have the id of the new account,
  // although the view was not opened again.
  await vi.waitFor(() => expect(sent('/app/goods/get/goodsDetail').at(-1)).toMatchObject({ userId: '102' }))
})

test('another customer means another price; special supply is asked for at every change', async () => {
  const listed = { id: tool, goodsName: '滚筒刷', markPrice: 18 }
  const { goods, sent, world } = await openGoods('seller', tool, { goods: listed })
  await goods.findByText(buyingBar)
  store.set('customerInfo', firm)
  sendEvent('goodsDetails', 'refreshGoodsInfo')
  // Nothing is supposed to happen, so there is nothing to wait for. The pause gives an unwanted
  // second request time to appear.
  await new Promise(resolve => setTimeout(resolve, 20))
  expect(sent('/app/goods/get/goodsDetail')).toHaveLength(1)
  // With this entry the same event loads the goods again.
  store.set('isUpdateDataGoodsInfo', '1')
  const answer = world.answer('/app/goods/get/goodsDetail', { delay: Infinity })
  sendEvent('goodsDetails', 'refreshGoodsInfo')
  // The answer is still held back. The old price has to go at once, so that nobody sees ¥18 for a
  // customer who pays ¥17.1.
  await vi.waitFor(() => expect(goods.queryByText('¥18')).toBeNull())
  answer()
  await goods.findByText('¥17.1')

  // Without the entry, the second request below can only come from the rule for special supply,
  // which loads at every event.
  store.remove('isUpdateDataGoodsInfo')
  const special = await openGoods('seller', tool, vip)
  await special.heading()
  sendEvent('goodsInfoVip', 'refreshGoodsInfo')
  await vi.waitFor(() => expect(special.sent('/app/goods/seller/zg/goodsDetail')).toHaveLength(2))
})

test('the 3D buttons of a description open their address, its pictures can be enlarged and saved', async () => {
  const app = await startTestApp()
  await signInAs('member')
  // The class of a 3D button contains its name and its address. The first becomes the title "儿童漆 -
  // 3D效果" with a page to open; the second has no address and leads to a toast.
  const goodsDetail =
    '<p>漆</p><p><img src="/a.png" alt="色卡"></p><p class="3DButton 儿童漆3D效果https://colours.example/7">有效果</p><p class="3DButton 儿童漆">无效果</p>'
  const content = { id: tool, skuName: '漆', goodsDetail }
  app.world.answer('/app/goods/get/goodsDetail', { body: { code: 0, content } })
  const goods = await app.open({ view: 'page/goodsDetails', extrasobj: { goodId: tool } })
  await app.user.click(await goods.findByText('无效果'))
  expect(toasts[0]?.text).toBe('链接信息缺失,请刷新详情!')
  await app.user.click(goods.getByText('有效果'))
  expect((await screen.findByTitle<HTMLIFrameElement>('儿童漆 - 3D效果')).src).toBe(
    'https://colours.example/7',
  )

  // Closes the 3D page, so that the picture below it can be tapped. The next call does the same
  // for the enlarged picture.
  goBack()
  const picture = goods.getByAltText('色卡')
  await app.user.click(picture)
  await vi.waitFor(() => expect(document.querySelector('.van-image-preview')).toBeTruthy())
  goBack()
  // Presses the button without letting go. Holding the picture offers to save it, while a short
  // tap enlarges it.
  await app.user.pointer({ keys: '[MouseLeft>]', target: picture })
  await vi.waitFor(() => expect(choices[0]?.options).toEqual(['保存图片']))
})

test('a promotion is the first one of the goods, in short words', () => {
  // The code of the first entry decides: both entries with "A" are kept, although "B" stands
  // between them, and "B" is dropped.
  const [first, ...others] = firstPromotionRows([
    { actCode: 'A', promotionType: '送商品', conditionType: '数量', fullNumber: 3, giftChooseNumber: 1 },
    { actCode: 'B', promotionType: '打折', conditionType: '金额' },
    {
      actCode: 'A',
      promotionType: '立减金额',
      conditionType: '金额',
      fullAmount: 100,
      beginTime: '2026-01-01 00:00:00.0',
    },
  ])
  expect(first?.desc).toBe('买3送1')
  // A missing amount is shown as "--". The start is cut after the date, and the space that
  // followed it remains.
  expect(others).toMatchObject([{ desc: '满100元立减--元', beginTime: '2026-01-01 ' }])
})
