/*
 * Tests the points exchange from the taps on the screen down to the request, and the functions for
 * totals, limits and search on their own. Before each test, `beforeEach` puts a newly started app
 * into `app`, which the helpers `openExchange` and `takeOffer` then use. The screen tests sign in
 * and change the simulated server's accounts or answers, to bring about lost replies, new prices
 * or a frozen account. Several of them count the requests sent to `path`, because a request too
 * many could spend points twice.
 */
import { within } from '@testing-library/dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { inView, readAlert, screen, waitUntilSettled, startTestApp } from '../../../test/app'
import { setNow } from '../../../test/clock'
import { breakLineAfter } from '../../../test/lost-answer'
import { comeBackAt } from '../../../test/phone'
import { signInAs } from '../../../test/sign-in'
import { pointsAccounts } from '../../../backend/loyalty/points'
import { tellChange } from '@/core/server/changes'
import { questions, toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { closeView, goBack } from '@/platform/views'
import { ownPointsAccounts, type PointsAccount } from './accounts'
import { searchOffers, highestWishQuantity, wishTotals, type PointsOffer, type Wish } from './exchange'
// Loaded in advance: the first import takes longer than a test waits.
import './integralExchange.vue'

const path = '/app/integral/exchange/exchange/goods'

let app: Awaited<ReturnType<typeof startTestApp>>
beforeEach(async () => {
  app = await startTestApp()
})

const openExchange = () => app.open({ view: 'page/personal/integralExchange' })
type Exchange = Awaited<ReturnType<typeof openExchange>>

/** Taps the button of the first offer with this name. */
async function takeOffer(exchange: Exchange, name: string) {
  // The buttons of all offers have the same label, so the search is limited to the cell that
  // contains the name.
  const row = (await exchange.findByText(name)).closest<HTMLElement>('.van-cell')!
  await app.user.click(within(row).getByRole('button', { name: '兑换' }))
}

test('a member gets a coupon and goods that come to his home, and all screens agree', async () => {
  await signInAs('member')
  const centre = await app.open({ view: 'center' })
  await centre.findByRole('button', { name: '2,280 我的积分' })
  // Read from the button rather than fixed, so that the end of the test can expect exactly one
  // coupon more.
  const coupons = Number(/\d+/.exec((await centre.findByRole('button', { name: /优惠券/ })).textContent)![0])
  const info = await app.open({ view: 'page/personal/integralInfo' })
  await app.user.click(await info.findByRole('button', { name: '积分兑换' }))

  const exchange = await inView('integralExchange')
  await takeOffer(exchange, '10元运费抵扣券')
  await takeOffer(exchange, 'Harlund 羊毛滚筒 9寸')
  await app.user.click(exchange.getByRole('button', { name: '立即兑换(2)' }))
  await app.user.click(await exchange.findByText('快递到家'))
  const confirm = exchange.getByRole('button', { name: '确认兑换' })
  for (const [field, text, missing] of [
    ['请输入收货人姓名', '李 业主', '联系人姓名'],
    ['请输入收货人电话', '138 0000 0006', '联系人电话'],
    ['请输入收货人详细地址', '天府大道 88号', '收货地址'],
  ] as const) {
    // Each pass confirms with one field fewer missing: the toast names the first empty field,
    // which is then filled. None of these taps may send a request, as the count after the exchange
    // shows.
    await app.user.click(confirm)
    expect(toasts[0]?.text).toBe(`请补充【快递到家】${missing}！`)
    await app.user.type(exchange.getByPlaceholderText(field), text)
  }
  // The sheet keeps the delivery details when it closes.
  goBack()
  await app.user.click(exchange.getByRole('button', { name: '立即兑换(2)' }))
  // The double tap must lead to a single exchange; the count of requests below would otherwise be
  // 2.
  await app.user.dblClick(confirm)

  await vi.waitFor(() => expect(toasts[0]?.text).toBe('兑换成功！'))
  // The coupon costs 100 points and the roller 300, so 2,280 becomes 1,880.
  await exchange.findByText('1,880')
  expect(app.sent(path)).toHaveLength(1)
  const [freight, roller] = JSON.parse(app.sent(path)[0]!.exchangeGoodsJson!) as object[]
  // A freight coupon isn't handed over by the store, so the chosen delivery applies to the roller
  // alone.
  expect(freight).not.toHaveProperty('deliveryType')
  // The spaces typed into the fields are gone from the request: '138 0000 0006' arrives as
  // '13800000006'.
  expect(roller).toMatchObject({
    exchangeQty: 1,
    deliveryType: '快递到家',
    addressee: '李业主',
    addresseePhone: '13800000006',
    deliveryAddress: '天府大道88号',
  })

  goBack()
  // This screen has been open since before the exchange, so the new balance must reach it without
  // reopening.
  await info.findByText('1,880')
  await app.user.click(info.getByText('兑换记录'))
  await app.user.click((await info.findAllByRole('button', { name: '领取信息' }))[0]!)
  await info.findByText('天府大道88号')
  goBack()
  // Lets the first step back, which closes the delivery details, take effect before the next one
  // leaves the screen.
  await nextTick()
  goBack()
  await centre.findByRole('button', { name: '1,880 我的积分' })
  await centre.findByRole('button', { name: `${coupons + 1} 优惠券` })
})

test('an exchange without an answer costs the points once', async () => {
  await signInAs('member')
  const exchange = await openExchange()
  await takeOffer(exchange, '50元商品现金抵扣券')
  // The server exchanges the points, but its answer gets lost.
  const { world } = app
  // This is the simulated server's own account object, so a change to it shows up when the app
  // next loads the accounts.
  const [account] = pointsAccounts(world)
  world.answer(path, { status: 502, body: '' })
  account!.balance -= 500
  await app.user.click(exchange.getByRole('button', { name: '立即兑换(1)' }))
  expect(await readAlert()).toContain('操作可能已经成功')
  // The member sees the exchange records, and the points that are left.
  await exchange.findByText('1,780')
  await exchange.findByRole('tab', { name: '兑换记录', selected: true })
  await app.user.click(exchange.getByText('积分商品'))
  // The wish is still chosen after the lost answer, which is why a second exchange is only one tap
  // away.
  await app.user.click(await exchange.findByRole('button', { name: '立即兑换(1)' }))
  await screen.findByText('上一次兑换没有收到确认，可能已经成功，请先核对【兑换记录】！')
  // Turning to the records in the dialog drops the second attempt, so the count stays at 1.
  await app.user.click(screen.getByText('兑换记录', { selector: '.van-dialog *' }))
  expect(app.sent(path)).toHaveLength(1)
})

test('who could not see what his points have become sees it before he spends more, or is asked', async () => {
  await signInAs('member')
  // Reassigned when the view is opened again; `confirm` and `spend` read the variable at each call
  // and so use the current screen.
  let exchange = await openExchange()
  const confirm = () => app.user.click(exchange.getByRole('button', { name: '立即兑换(1)' }))
  const spend = async () => {
    await takeOffer(exchange, '10元运费抵扣券')
    await confirm()
  }
  const isDone = async () => {
    await vi.waitFor(() => expect(toasts[0]?.text).toBe('兑换成功！'))
    await waitUntilSettled()
    // Checked again once everything has settled: the lost connection after the exchange must not
    // replace the success message.
    expect(toasts[0]?.text).toBe('兑换成功！')
  }
  const reconnect = breakLineAfter(path)
  await spend()
  await isDone()
  reconnect()
  // This tap sends no exchange. The app first gets the balance it missed, 2,280 - 100 = 2,180, and
  // asks for another look. The coupon stays chosen, so `confirm` alone is enough next time.
  await spend()
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('内容已更新，请核对后再操作！'))
  await exchange.findByText('2,180')

  const reconnectAgain = breakLineAfter(path)
  await confirm()
  await isDone()
  reconnectAgain()
  closeView('integralExchange')
  await nextTick()
  exchange = await openExchange()
  await spend()
  await screen.findByText('刚刚已成功兑换过一次，请先核对【兑换记录】！')
  // Both requests belong to the successful exchanges; the notice and the dialog each held back
  // another one.
  expect(app.sent(path)).toHaveLength(2)
})

test('what is chosen outlasts a reload, as far as the points still reach', async () => {
  await signInAs('member')
  const exchange = await openExchange()
  await takeOffer(exchange, '50元商品现金抵扣券')
  const [account] = pointsAccounts(app.world)
  account!.balance -= 100
  // Makes the open screen load the points again. The coupon for 500 is still within the 2,180
  // points, so it stays chosen.
  tellChange('exchange')
  await exchange.findByText('2,180')
  const button = await exchange.findByRole('button', { name: '立即兑换(1)' })
  // The member has spent points on another phone. After the refusal, the app shows the points that are left.
  account!.balance = 200
  await app.user.click(button)
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('积分不足！'))
  // `spendablePoints` subtracts the frozen points, so a balance of 200 shows as 100.
  await exchange.findByText('100', { selector: 'strong' })
  await app.user.click(button)
  expect(await readAlert()).toBe('您的积分不够了，请重新修改兑换商品或数量！')
  // The one request is the refused one. With the new balance loaded, the app stops the second tap
  // itself.
  expect(app.sent(path)).toHaveLength(1)
})

test('what costs other points on another day says so before it is exchanged', async () => {
  // Fixes the day before the offers load, so that coming back later counts as another day.
  setNow('2027-03-10 10:00')
  await signInAs('member')
  const exchange = await openExchange()
  await takeOffer(exchange, '50元商品现金抵扣券')
  const offer = { id: 2, skuName: '50元商品现金抵扣券', exchangeIntegralQty: 600 }
  const content = { exchangeGoodsListVO: [offer] }
  // Nothing shows this price yet; the app asks for the offers again when the member comes back the
  // next day.
  app.world.answer('/app/integral/exchange/list/pending/evaluation', { body: { code: 0, content } })
  comeBackAt('2027-03-11 08:00')
  expect(await readAlert()).toBe('已用积分已由500变为600，请核对后再提交！')
  // The coupon stays chosen at its new price; the member only has to confirm.
  exchange.getByRole('button', { name: '立即兑换(1)' })
})

test('whoever turns to another store is asked before he loses what he has chosen', async () => {
  await signInAs('member')
  const exchange = await openExchange()
  await takeOffer(exchange, '50元商品现金抵扣券')
  await app.user.click(exchange.getByRole('button', { name: /高新旗舰店/ }))
  await app.user.click(exchange.getByText('锦江店'))
  await app.user.click(await screen.findByText('取消', { selector: '.van-dialog *' }))
  exchange.getByRole('button', { name: '立即兑换(1)' })
  // Cancelling leaves the list of stores open, so the other store can be tapped again directly.
  await app.user.click(exchange.getByText('锦江店'))
  // In this dialog, '关闭' gives up the chosen goods and lets the change of store go ahead.
  await app.user.click(await screen.findByText('关闭'))
  await exchange.findByText('累计购买：35')
})

test('more than the points reach for is not taken', async () => {
  await signInAs('member')
  const exchange = await openExchange()
  await takeOffer(exchange, 'Telmar 工具箱 16寸')
  const [quantity] = exchange.getAllByRole('spinbutton')
  await app.user.click(quantity!)
  await app.user.keyboard('5{Enter}')
  expect(await readAlert()).toBe('您的积分不够了，请重新修改兑换商品或数量！')
  // A toolbox costs 800 points, so 2,280 points reach for 2. The quantity is lowered to that limit
  // rather than reset to 1.
  await exchange.findByRole('button', { name: '立即兑换(2)' })
  await vi.waitFor(() => expect(questions).toHaveLength(0))
  // The personal centre loads the points again. The chosen quantity stays.
  await ownPointsAccounts.renew()
  // 680 points are left.
  expect(exchange.queryAllByRole('button', { name: '兑换' })).toHaveLength(3)
})

test('the store of the last choice shows again; one that takes no part in the exchange is not chosen for its records', async () => {
  await signInAs('member', { storeId: 299 })
  const exchange = await openExchange()
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('请选择积分兑换门店！'))
  await exchange.findByText('请选择积分的门店！')
  await app.user.click(exchange.getByText('锦江店'))
  await exchange.findByText('累计购买：35')
  // The choice is kept in the store under this key, which lets another screen start with it.
  expect(store.record('integralStoreDic')).toMatchObject({ storeId: 297 })

  await app.user.click(exchange.getByText('兑换记录'))
  // Without `content`, the answer means that the store takes no part in the exchange.
  app.world.answer('/app/integral/exchange/list/pending/evaluation', { body: { code: 0, message: '' } })
  await app.user.click(exchange.getByRole('button', { name: /锦江店/ }))
  await app.user.click(exchange.getByText('高新旗舰店'))
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('您的账户不存在积分兑换功能！'))

  goBack()
  // These are the purchases at 锦江店: the rejected store has not replaced the remembered one.
  await (await app.open({ view: 'page/personal/integralInfo' })).findByText('累计购买：35')
})

test('a frozen account exchanges nothing', async () => {
  await signInAs('foreman')
  // Set before the screen opens, so the first load already finds the account frozen. `isFrozen`
  // treats every status other than true as frozen.
  pointsAccounts(app.world).find(({ type }) => type === 'XZ')!.status = false
  const exchange = await openExchange()
  await exchange.findByText(/您的积分被冻结了/)
  await exchange.findByText('10元运费抵扣券')
  // The offers remain visible, but the pattern rules out both the button of an offer and the one
  // that confirms the exchange.
  expect(exchange.queryByRole('button', { name: /兑换/ })).toBeNull()
})

const offer = (id: number, exchangeIntegralQty: number, more: Partial<PointsOffer> = {}): PointsOffer => ({
  id,
  gid: id,
  exchangeIntegralQty,
  ...more,
})
const wish = (exchangeQty: number, of: PointsOffer): Wish => ({ ...of, exchangeQty })

test('what wishes cost, and how many more there can be', () => {
  const account = { balance: 1100.9, freezeBalance: 100 } as PointsAccount
  const [roller, box] = [offer(1, 300), offer(2, 400)]
  const freight = offer(3, 0, { useType: '运费抵扣券', denomination: 10 })
  const wishes = [wish(1, box), wish(2, freight)]
  // Of the 1100.9 points, 100 are frozen and the box uses 400. That leaves 600.9, and the fraction
  // is dropped. The two freight coupons cost nothing but count towards the quantity, and are worth
  // 2 × 10 yuan.
  expect(wishTotals(account, wishes)).toEqual({ used: 400, left: 600, quantity: 3, worth: 20 })
  // The roller fits 600 / 300 = 2 times. For the box, the 400 points of its own wish count as
  // available again: 1000 / 400 gives 2 after rounding down. An offer that costs no points has no
  // limit.
  expect([roller, box, freight].map(one => highestWishQuantity(one, account, wishes))).toEqual([
    2,
    2,
    Infinity,
  ])
})

test('offers are found by name or code, in capitals or not', () => {
  const offers = [offer(1, 1, { skuName: '羊毛滚筒', sku: 'jf-9a' }), offer(2, 1, { skuName: '工具箱' })]
  // The code is stored in small letters here, so the match must ignore case.
  expect(searchOffers(offers, 'JF-9A').map(({ id }) => id)).toEqual([1])
  expect(searchOffers(offers, '工具').map(({ id }) => id)).toEqual([2])
})
