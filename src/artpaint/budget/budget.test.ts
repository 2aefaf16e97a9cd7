/*
 * Plays the way from the store of effects through the budget to the customer choice, the order
 * detail or the confirmation, as a user would tap it. `openStore` starts each run and hands out
 * `tap` and `enter`, which work on whichever view they are given. What the screens have worked out
 * is mostly read from the last pricing request, by `lastPricedLines`, or from the extras of the
 * view that opens next. Other tests open the goods list, the price details and the guide directly,
 * with extras of their own.
 */
import { screen, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { inView, readAlert, scrollUntil, startTestApp } from '../../../test/app'
import { setNow } from '../../../test/clock'
import { openEmptyScreen, registerEmptyScreens } from '../../../test/opener'
import { comeBackAt } from '../../../test/phone'
import { signInAs } from '../../../test/sign-in'
import { turnBack } from '../../../test/turn-back'
import { goToTab } from '@/core/app/navigation'
import { questions, toasts } from '@/platform/dialogs'
import { serveCustomer } from '@/core/user/staff'
import { store } from '@/platform/store'
import { askPopup, findView, goBack } from '@/platform/views'
import { storeChosenEffects } from '../cart'
import { chooseEffects } from './budget'

// Some tests go on to these two screens, but look only at the extras or events that reach them.
registerEmptyScreens('page/artPaint/artPaintSureOrder', 'page/artPaint/artPaintDetail')

const trialPath = '/app/artLacquer/trialArtOrderInfo'

/**
 * An opener is put on the stack before the store, so that the store has a view to report back to.
 * Without one, it works on the user's own budget.
 */
async function openStore({ as = 'seller', extras = {}, opener = '' } = {}) {
  const app = await startTestApp()
  await signInAs(as)
  if (opener) openEmptyScreen(opener)
  const path = 'page/artPaint/artPaintStoreNew'
  const shop = await app.open({ view: path, id: 'artPaintStore', extrasobj: extras }, opener)
  // Several cards can have a button of the same name; the first one is tapped.
  const tap = async (view: typeof shop, name: string | RegExp) =>
    app.user.click((await view.findAllByRole('button', { name }))[0]!)
  // Fills in fields of one effect, found by its heading and the article around it. If the effect
  // has been copied, the first card of that name is used. Leaving each field with the tab key
  // matters, since the screens take over a value when its field loses the focus.
  async function enter(view: typeof shop, effect: string, values: Record<string, string>) {
    const [title] = await view.findAllByRole('heading', { name: effect })
    for (const [label, text] of Object.entries(values)) {
      const field = within(title!.closest('article')!).getByLabelText(new RegExp(label))
      await app.user.clear(field)
      await app.user.type(field, text)
      await app.user.tab()
    }
  }
  return { ...app, shop, tap, enter }
}

/**
 * The lines are sent as JSON text in `goodsInfo`. Only the last request counts, because each
 * change of the budget can cause another one.
 */
const lastPricedLines = (app: { sent: (path: string) => Record<string, string>[] }) =>
  JSON.parse(app.sent(trialPath).at(-1)!.goodsInfo!) as {
    id: string
    sku: string
    /**
     * Text if it was typed, a number if it was set by the program or came with an order.
     */
    materialQty: number | string
    retailPrice: number
  }[]

test('effects of several lines become a budget, which the choice of the customer gets with its prices', async () => {
  const app = await openStore()
  const { shop, tap, enter, user } = app
  await enter(shop, '流沙绒艺术漆', { 色号: 'A1', 预估面积: '12' })
  await tap(shop, '复制一下')
  expect(toasts[0]?.text).toBe('请输入色号！')
  const paint = shop.getByRole('checkbox', { name: '流沙绒艺术漆' })
  // Filling in the fields has ticked the paint already, so this click unticks it. The sum becomes
  // "-", but the colour number stays in its field for the second click.
  await user.click(paint)
  shop.getByText('合计：-')
  shop.getByDisplayValue('A1')
  await user.click(paint)
  await user.click(await shop.findByText('主题墙绘'))
  await user.click(await scrollUntil(() => shop.getByRole('checkbox', { name: '定制墙绘' })))
  await tap(shop, '预算单')

  const budget = await inView('artPaintPreBuyList')
  await budget.findByText('墙绘图案定制费')
  await budget.findByText(/定制数量：1.00/)
  // The custom mural brings a third line with it, its fee SNXG-DZF, which the user never ticked.
  expect(lastPricedLines(app).map(({ sku, materialQty }) => [sku, materialQty])).toEqual([
    ['MV1001', '12'],
    ['SNXG-DZ', '1'],
    ['SNXG-DZF', 1],
  ])
  await tap(budget, '下一步')
  expect(toasts[0]?.text).toBe('请选择【定制墙绘】配色方案！')
  // Unticking the mural must take its fee out as well: three priced lines become one.
  await user.click(budget.getByRole('checkbox', { name: '定制墙绘' }))
  await vi.waitFor(() => expect(lastPricedLines(app)).toHaveLength(1))
  const region = budget.getAllByRole('button', { name: /施工区域/ })[1]!
  // Choosing an area for the unticked mural must not bring it back into the prices, so the count
  // stays at one.
  await user.click(region)
  await user.click(await screen.findByText('电视墙'))
  await within(region).findByText('电视墙')
  expect(lastPricedLines(app)).toHaveLength(1)
  // Only the paint is left: 12 × 218 = 2,616.
  await budget.findByText(/合计金额：2,616.00/)
  await tap(budget, '下一步')
  expect(await readAlert()).toMatch('【流沙绒艺术漆】,没有样版编号')
  // A paint needs a sample board or this tick to go on. The attempt before it ended in the alert.
  await user.click(budget.getAllByRole('checkbox', { name: '无样板说明' })[0]!)
  await tap(budget, '下一步')
  await inView('chooseCustom')
  const { goodsList, mvCartList, trialInfo } = findView('chooseCustom')!.extras
  expect(goodsList).toMatchObject([{ sku: 'MV1001', colorNumber: 'A1', materialQty: '12' }])
  // With the mural unticked, all goods left are of the line MV, so both lists are equal.
  expect(mvCartList).toEqual(goodsList)
  expect(trialInfo).toMatchObject({ totalMarkPrice: 2616 })
})

// Pressing on the tick takes the focus from the colour field, which ticks the effect before the
// click arrives. A plain toggle would then untick it again. So the click has to start from what
// was visible when the pointer went down: unticked with A1 becomes true, ticked with A2 becomes
// false.
test('what a tick showed when the finger came down counts, though the tap has left a field that takes the effect in', async () => {
  const { shop, user } = await openStore()
  const tick = await shop.findByRole('checkbox', { name: '流沙绒艺术漆' })
  const colour = within(tick.closest('article')!).getByLabelText(/色号/)
  for (const [text, isIn] of [
    ['A1', 'true'],
    ['A2', 'false'],
  ] as const) {
    await user.clear(colour)
    await user.type(colour, text)
    await user.click(tick)
    expect(tick.getAttribute('aria-checked')).toBe(isIn)
  }
})

// The clock is set before the store opens and moved past midnight while the budget is open. Coming
// back must load the goods again and then price them again.
test('a budget that lay open over night has the prices of the day, and keeps what was entered', async () => {
  setNow('2027-03-10 10:00')
  const app = await openStore()
  await app.enter(app.shop, '流沙绒艺术漆', { 色号: 'A1', 预估面积: '12' })
  await app.user.click(app.shop.getByText('主题墙绘'))
  await app.user.click(await scrollUntil(() => app.shop.getByRole('checkbox', { name: '定制墙绘' })))
  await app.tap(app.shop, '预算单')
  const budget = await inView('artPaintPreBuyList')
  await budget.findAllByText(/合计金额/)
  // The priced lines have their id as text, whereas the goods of the server have a number.
  const mural = { id: Number(lastPricedLines(app)[1]!.id), companyFlag: 'SN', sku: 'SNXG-DZ' }
  // One answer for each request, in the order in which the goods are asked for: the paint, the
  // mural, the fee.
  for (const list of [
    [{ id: 7001, companyFlag: 'MV', sku: 'MV1001', markPrice: 228, retailPrice: 208 }],
    [mural],
    [{ id: 7999, companyFlag: 'SN', sku: 'SNXG-DZF', markPrice: 780, retailPrice: 700 }],
  ])
    app.world.answer('/app/artLacquer/goods', { body: { code: 0, content: { list } } })
  comeBackAt('2027-03-11 08:00')
  await vi.waitFor(() =>
    expect(lastPricedLines(app)).toMatchObject([
      { retailPrice: 208, materialQty: '12' },
      { sku: 'SNXG-DZ' },
      { sku: 'SNXG-DZF', retailPrice: 700 },
    ]),
  )
  // The new mark price; it was 218 the day before.
  await budget.findByText(/228/)
})

test('an effect that is no longer sold is named and left out: with it nothing would have a price', async () => {
  setNow('2027-03-10 10:00')
  const app = await openStore()
  const { shop, tap, enter, user, world } = app
  // Spoils a single request for goods, so it must be called right before the step that is to find
  // nothing.
  const sellNothing = () =>
    world.answer('/app/artLacquer/goods', { body: { code: 0, content: { list: [] } } })
  for (const name of ['流沙绒艺术漆', '月影丝艺术漆']) await enter(shop, name, { 色号: 'A1', 预估面积: '12' })
  await user.click(shop.getByText('主题墙绘'))
  await user.click(await scrollUntil(() => shop.getByRole('checkbox', { name: '定制墙绘' })))
  // The one empty answer loses both paints, which are named together in the alert. The mural is
  // asked for separately and stays, with its fee.
  sellNothing()
  await tap(shop, '预算单')
  expect(await readAlert()).toBe('没有找到【流沙绒艺术漆】【月影丝艺术漆】，可能已下架！')
  const budget = await inView('artPaintPreBuyList')
  await vi.waitFor(() => expect(lastPricedLines(app).map(({ sku }) => sku)).toEqual(['SNXG-DZ', 'SNXG-DZF']))

  sellNothing()
  comeBackAt('2027-03-11 08:00')
  expect(await readAlert()).toMatch('没有找到【定制墙绘】')
  // The mural's card remains in the open budget, but unticked, so that it no longer takes part in
  // the pricing.
  const tick = budget.getByRole('checkbox', { name: '定制墙绘' })
  await vi.waitFor(() => expect(tick.getAttribute('aria-checked')).toBe('false'))
})

// Goes through three states of the pricing: an answer that is still awaited, one that failed and
// one that comes too late. In none of them may old prices pass for those of the current lines.
test('no budget goes on before the server has priced the lines as they stand', async () => {
  const app = await openStore()
  const { shop, tap, enter, user, world } = app
  await enter(shop, '流沙绒艺术漆', { 色号: 'A1' })
  await tap(shop, '预算单')
  const budget = await inView('artPaintPreBuyList')
  await budget.findByText(/合计金额/)

  // The request for area 30 hangs until `end` is called.
  const end = world.answer(trialPath, { delay: Infinity })
  await enter(budget, '流沙绒艺术漆', { 预估面积: '30' })
  await tap(budget, '下一步')
  expect(toasts[0]?.text).toBe('预算信息获取中，请稍后再试！')
  // The request for area 40 is refused, and only the retry gets a price.
  world.answer(trialPath, { body: { code: 1, message: '价格未维护' } })
  await enter(budget, '流沙绒艺术漆', { 预估面积: '40' })
  await tap(budget, '重试')
  await budget.findByText(/输入面积：40.00/)
  // Now the answer for 30 arrives, after the one for 40. It is outdated and must not replace the
  // newer prices.
  end()
  // Nothing visible happens when an answer is dropped, so there is nothing to wait for but a short
  // time.
  await new Promise(resolve => setTimeout(resolve, 20))
  budget.getByText(/输入面积：40.00/)

  const area = budget.getByLabelText(/预估面积/)
  await user.clear(area)
  // No tab key here: the tap on the next button itself leaves the field. The step must therefore
  // wait for the pricing of 50 before it checks the sample boards.
  await user.type(area, '50')
  await tap(budget, '下一步')
  expect(await readAlert()).toMatch('没有样版编号')
  expect(lastPricedLines(app)).toMatchObject([{ materialQty: '50' }])
})

// A budget can be opened from the store or from the catalogue above it. Whatever it changes has to
// reach both, and a budget opened afterwards too.
test('store and catalogue show the effects as a budget has left them', async () => {
  const { shop, tap, user } = await openStore()
  const toggle = async (view: typeof shop, effect: string) =>
    user.click(await scrollUntil(() => view.getByRole('checkbox', { name: effect })))
  await user.click(await shop.findByText('主题墙绘'))
  await toggle(shop, '定制墙绘')
  await tap(shop, '效果目录')
  const catalogue = await inView('artPaintSNList')
  await tap(catalogue, '预算单')
  await user.click(await (await inView('artPaintPreBuyList')).findByRole('radio', { name: '公装' }))
  goBack()
  // The second budget gets its effects from the catalogue, so it is public only if the catalogue
  // took over what the first one returned.
  await tap(catalogue, '预算单')
  const isPublic = (view: typeof shop) =>
    view.getByRole('radio', { name: '公装' }).getAttribute('aria-checked') === 'true'
  expect(isPublic(await inView('artPaintPreBuyList'))).toBe(true)
  goBack()
  // The user types a search, but doesn't start it.
  await user.type(catalogue.getByPlaceholderText('效果名称或商品编码'), '流沙')
  await tap(catalogue, '默认配色方案')
  expect(isPublic(shop)).toBe(true)

  // The user ticks a mural in the shop, and unticks it in the budget. The shop must untick it, too, although the budget
  // returns the same effects as the last time.
  await toggle(shop, '童趣墙绘')
  await tap(shop, '预算单')
  await toggle(await inView('artPaintPreBuyList'), '童趣墙绘')
  goBack()
  // Only the custom mural from the beginning is still counted.
  await shop.findByText('合计：主题墙绘（1）')
})

// The same turning back is tried with effects that went through a budget and with effects that
// didn't. Only the latter may hold the user up with a question.
test('chosen effects are not lost without a word, unless a budget has stored them', async () => {
  const { shop, tap, enter } = await openStore()
  await enter(shop, '流沙绒艺术漆', { 色号: 'A1', 预估面积: '12' })
  await tap(shop, '预算单')
  await enter(await inView('artPaintPreBuyList'), '流沙绒艺术漆', { 预估面积: '13' })
  goToTab()
  // Leaving for a tab would drop both views at once, so it asks first. After a "no" the budget is
  // still open.
  questions[0]!.answer('no')
  expect(await turnBack()).toBe(false)
  await shop.findByDisplayValue('13')
  // The first turn leaves the budget, this one the store. Neither asks, as the area 13 has been
  // stored.
  expect(await turnBack()).toBe(false)

  const again = await openStore()
  // Area 14 is entered in the store only. No budget has stored it, hence the question.
  await again.enter(again.shop, '流沙绒艺术漆', { 预估面积: '14' })
  expect(await turnBack()).toBe(true)
  expect(findView('artPaintStore')).toBeUndefined()
})

// The customer changes after two lines have been chosen and before the third. All three must be
// priced for the new customer, so prices remembered from the time of choosing would be wrong.
test('a budget has the prices of the customer served now, for every effect', async () => {
  const app = await openStore()
  const { shop, tap, enter, user } = app
  await enter(shop, '罗马洞石艺术漆', { 色号: 'A1' })
  await tap(shop, '复制一下')
  await enter(shop, '罗马洞石艺术漆', { 色号: 'A2' })
  serveCustomer({ cusId: 102, cusName: '周工长', cusPhone: '', identityType: '2' })
  await user.click(await shop.findByText('公装艺术漆'))
  await enter(shop, '公装质感艺术漆', { 色号: 'B1' })
  await tap(shop, '预算单')
  // The copied effect appears twice at the same price, although its lines have different colour
  // numbers.
  await vi.waitFor(() =>
    expect(lastPricedLines(app).map(one => one.retailPrice)).toEqual([311.6, 311.6, 93.1]),
  )
})

/**
 * A line as an order holds it, with the quantity as a number.
 */
const line = {
  id: '7001',
  companyFlag: 'MV',
  sku: 'MV1001',
  goodsName: '流沙绒艺术漆',
  colorNumber: 'A1',
  materialQty: 20,
}
/**
 * The deposit is among the goods of an order without being an effect. The tests below expect it to
 * be gone from what the budget returns.
 */
const deposit = { id: '7900', companyFlag: 'GQ', sku: 'XIAOGUO-DJ' }
const order = {
  goodsList: [deposit, { ...line, lineId: 9 }],
  orderInfo: { creatorId: 100, creatorIdentityType: 0 },
  decoration: '公装',
}

// With an order in the extras, the store edits that order: it begins with its effects and
// decoration, and the budget ends with a confirmation that sends an event to the opener. The area
// goes from 20 to 25 in the store and to 26 in the budget, and the store must show the 26 before
// the budget is opened again.
test('changed effects of an order go back to its detail, and leave the own budget alone', async () => {
  const { shop, tap, enter, user } = await openStore({
    extras: { ...order, depositOrderNo: 'FW1' },
    opener: 'artPaintDetail',
  })
  const heard = vi.fn()
  findView('artPaintDetail')!.on('updateSNData', heard)
  await enter(shop, '流沙绒艺术漆', { 预估面积: '25' })
  await user.click(shop.getByText('主题墙绘'))
  expect(shop.getByRole('radio', { name: '公装' }).getAttribute('aria-checked')).toBe('true')
  await tap(shop, '预算单')
  await enter(await inView('artPaintPreBuyList'), '流沙绒艺术漆', { 预估面积: '26' })
  goBack()
  await user.click(shop.getByText('Morvane艺术漆'))
  await shop.findByDisplayValue('26')
  await tap(shop, '预算单')
  const budget = await inView('artPaintPreBuyList')
  await budget.findByText(/输入面积：26.00/)
  await user.click(budget.getByRole('checkbox', { name: '无样板说明' }))
  // A double click must still send the event only once.
  await user.dblClick(budget.getByRole('button', { name: '确定' }))
  await vi.waitFor(() => expect(heard).toHaveBeenCalledOnce())
  expect(heard).toHaveBeenCalledWith({
    goodsList: [expect.objectContaining({ lineId: 9, materialQty: '26' })],
    orderInfo: order.orderInfo,
  })
  expect(store.get('sureCommitUpdateGoods')).toBe('1')
  expect(findView('artPaintStore')).toBeUndefined()
  // The effects of the order never get into the record that holds the user's own budget.
  expect(store.record('artPaintGoodsInfo')).toBeUndefined()
})

// The own budget is filled beforehand, so that the comparison at the end would notice both an
// overwritten and a cleared record.
test('effects for sample boards are chosen apart from the own budget', async () => {
  const app = await startTestApp()
  await signInAs('seller')
  const mural = { ...line, id: '7011_3', companyFlag: 'SN' as const, sku: 'SN1001', goodsName: '山水墙绘' }
  storeChosenEffects({ lines: [{ ...mural, companyFlag: 'MV' }], decoration: '家装' })
  const own = store.record('artPaintGoodsInfo')
  // Not awaited here, because the promise is fulfilled only when the user confirms in the store.
  const answer = chooseEffects({ ask: askPopup }, [mural])
  const shop = await inView('artPaintStore')
  await app.user.click(await shop.findByRole('checkbox', { name: '罗马洞石艺术漆' }))
  for (const hidden of ['意向单', '施工区域']) expect(shop.queryByText(hidden)).toBeNull()
  await app.user.click(shop.getByRole('button', { name: '确定' }))
  // The mural was there first, but the paint chosen later precedes it in the result.
  expect(await answer).toMatchObject([{ sku: 'MV2001' }, { sku: 'SN1001' }])
  expect(store.record('artPaintGoodsInfo')).toEqual(own)
})

// A mural may take the sample board of a paint. The board's number is adopted, but the mural's own
// colours must remain.
test('a mural keeps its colours beside the sample board of a paint', async () => {
  const { shop, tap, user } = await openStore()
  await user.click(await shop.findByText('主题墙绘'))
  await user.click((await shop.findAllByRole('checkbox', { name: '山水墙绘' }))[0]!)
  await tap(shop, '预算单')
  const budget = await inView('artPaintPreBuyList')
  await tap(budget, '选择样板编号')
  await user.click(await (await inView('proofingList')).findByText('流沙绒艺术漆'))
  await budget.findByText(/^YB/)
  budget.getByText('青绿山水')
})

// The board's colour differs from the A1 entered, so the user is asked each time. Cancelling
// leaves the board unchosen, the second answer takes the board but keeps A1, and the third takes
// its colour MV-40 too.
test('a sample board in another colour brings its own only if the user wants it', async () => {
  const { shop, tap, enter, user } = await openStore()
  await enter(shop, '罗马洞石艺术漆', { 色号: 'A1' })
  await tap(shop, '预算单')
  const budget = await inView('artPaintPreBuyList')
  const colour = () => budget.getByLabelText<HTMLInputElement>('色号').value
  for (const [choice, board, wanted] of [
    ['取消', '选择样板编号', 'A1'],
    ['使用当前色号', /^YB/, 'A1'],
    ['使用样板色号', /^YB/, 'MV-40'],
  ] as const) {
    // The button shows the prompt at first and the number of the board once there is one.
    await tap(budget, /^(选择样板编号|YB)/)
    await user.click(await (await inView('proofingList')).findByText('罗马洞石艺术漆'))
    await user.click(await screen.findByRole('button', { name: choice }))
    await budget.findByRole('button', { name: board })
    await vi.waitFor(() => expect(colour()).toBe(wanted))
  }
})

// Members can fill in a budget but have no button to go on with it. Their change to B2 must still
// be in the store after turning back.
test('members look at a budget and read whom to call; turning back keeps it for the store', async () => {
  const { shop, tap, enter, user } = await openStore({ as: 'member' })
  await enter(shop, '流沙绒艺术漆', { 色号: 'A1' })
  await tap(shop, '预算单')
  await user.click(await (await inView('consultTel')).findByRole('button', { name: '关闭' }))
  const budget = await inView('artPaintPreBuyList')
  await enter(budget, '流沙绒艺术漆', { 色号: 'B2' })
  expect(budget.queryByRole('button', { name: '下一步' })).toBeNull()
  goBack()
  await vi.waitFor(() => expect(shop.getByDisplayValue('B2')).toBeTruthy())
})

// The paint has neither a sample board nor the tick for going without, which would stop an
// ordinary budget. An intent order goes straight to its confirmation. The total quantity is the 20
// of the paint alone, since the deposit isn't counted.
test('an intent order gets its effects where it is confirmed, without sample boards', async () => {
  const { shop, tap } = await openStore({
    extras: { ...order, orderType: 'INTENT_ORDER', depositOrderNo: 'FW1' },
    opener: 'artPaintDetail',
  })
  await tap(shop, '预算单')
  await tap(await inView('artPaintPreBuyList'), '下一步')
  await inView('artPaintSureOrder')
  expect(findView('artPaintSureOrder')!.extras).toMatchObject({
    orderType: 'INTENT_ORDER',
    depositOrderNo: 'FW1',
    list: [{ sku: 'MV1001' }],
    trialInfo: { totalQty: 20 },
  })
})

// The least price is 900, which is 90% of a retail price of 1,000. So 800 is rejected with the
// toast, and 950 is accepted and handed on as typed.
test('Westvale begins an intent order at a price of its own, not below the least one', async () => {
  const { shop, tap, user } = await openStore({ as: 'westvale' })
  await tap(shop, '意向单')
  const intent = await inView('artPaintPreBuyListIntent')
  const price = await intent.findByLabelText(/门店标价/)
  expect(intent.getByText('元/份')).toBeTruthy()
  for (const typed of ['800', '950']) {
    await user.clear(price)
    await user.type(price, typed)
    await user.tab()
  }
  expect(toasts[0]?.text).toBe('不能低于900(零售价的9折)')
  await tap(intent, '下一步')
  await inView('chooseCustom')
  expect(findView('chooseCustom')!.extras).toMatchObject({
    orderType: 'INTENT_ORDER',
    goodsList: [{ sku: 'XIAOGUO-DJ', actualPrice: '950' }],
  })
})

// The totals differ on purpose, 220 at mark prices and 200 at retail prices, so that the sum shows
// which kind was used. A deposit order shows mark prices and offers the retail ones as a discount
// budget; a tail order shows retail prices at once and has no such button.
test.each([
  ['DEPOSIT_ORDER', '门店标价：', 'artPaintOrderTrialInfo2'],
  ['TAIL_ORDER', '零售价：', undefined],
])('what a %s comes to is shown at its kind of price', async (orderType, price, discount) => {
  const app = await startTestApp()
  await signInAs('seller')
  const paint = { ...line, goodsLevelType: '畅享', markPrice: 218, retailPrice: 198 }
  const charged = { minCharge: 2000, trialQty: 2, trialTotalMoney: 200, trialTotalMarkMoney: 220 }
  const buyer = { userId: '102', identityType: '2' }
  const trialInfo = { buyer, trialTotalInfoMap: { TOTAL1: charged }, totalPrice: 200, totalMarkPrice: 220 }
  const goods = await app.open({
    view: 'page/artPaint/artPaintGoodsList',
    extrasobj: { mvCartList: [paint], trialInfo, orderType },
  })
  await goods.findByText(price, { exact: false })
  if (discount) {
    await app.user.click(goods.getByText('折扣预算'))
    // The discount budget is priced once, for the buyer named in `trialInfo`.
    await vi.waitFor(() => expect(app.sent(trialPath)).toMatchObject([buyer]))
  }
  const popup = await app.open({
    view: 'page/artPaint/artPaintOrderTrialInfo',
    extrasobj: { titleName: '明细', trialInfo, snCartList: [paint], isShowRetailPrice: !discount },
  })
  await popup.findByText(discount ? /商品总额：220.00/ : /商品总额：200.00/)
  // The row without a discount budget ends here.
  if (!discount) return expect(popup.queryByText('折扣预算')).toBeNull()
  await app.user.click(popup.getByText('折扣预算'))
  const retail = await inView(discount)
  await retail.findByText('明细(折扣预算)')
  retail.getByText(/商品总额：200.00/)
})

// Each product line has its own steps, and a tab switches to those of another line. The button
// changes its name at the end, so `next` accepts both names.
test('the guide shows each line step by step, from the one that the store lists', async () => {
  const app = await startTestApp()
  await signInAs('seller')
  const guide = await app.open({
    view: 'page/artPaint/artPaintGuide',
    extrasobj: { currentBrandFlag: 'SN' },
  })
  await guide.findByText(/点击【选择施工区域】/)
  const next = () => app.user.click(guide.getByRole('button', { name: /下一步|完成/ }))
  await next()
  guide.getByText(/点击【配色方案】/)
  await app.user.click(guide.getByText('原浆'))
  guide.getByText('25%')
  for (let step = 0; step < 3; step++) await next()
  // Going back stays within the guide: it is still open afterwards, and only the last click closes
  // it.
  goBack()
  guide.getByText('完成')
  await next()
  await vi.waitFor(() => expect(findView('artPaintGuide')).toBeUndefined())
})

// The line QDR from the extras has no tab here, so the first tab is selected.
test('whoever sells no line himself is guided through those that are filled in differently', async () => {
  const app = await startTestApp()
  await signInAs('member')
  const guide = await app.open({
    view: 'page/artPaint/artPaintGuide',
    extrasobj: { currentBrandFlag: 'QDR' },
  })
  const tabs = await guide.findAllByRole('tab')
  expect(tabs.map(tab => tab.textContent)).toEqual(['艺术漆', '主体墙绘', '原浆', '找平'])
  guide.getByRole('tab', { name: '艺术漆', selected: true })
})

test('who has no rights of his own sees what the company sells', async () => {
  const app = await startTestApp()
  await signInAs('member')
  // A successful answer without content: the user has no lines configured, and the store falls
  // back to the five tabs below.
  app.world.answer('/app/artLacquer/getFwPayProportionConfigure', { body: { code: 0 } })
  const shop = await app.open({ view: 'page/artPaint/artPaintStoreNew', id: 'artPaintStore' })
  await shop.findByRole('heading', { name: '流沙绒艺术漆' })
  expect(shop.getAllByRole('tab').map(tab => tab.textContent)).toEqual([
    'Morvane艺术漆',
    '公装艺术漆',
    '主题墙绘',
    '原浆',
    '找平',
  ])
})
