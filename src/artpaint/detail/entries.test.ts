/*
 * Drives the order screen by its visible texts against a test backend, and checks which requests
 * go out and which of the user's changes survive. `openOrder` starts the app, signs in, opens an
 * order and returns helpers bound to that screen. Its `order` is the backend's own object, so a
 * test that changes it plays another user or a save whose answer was lost. Answers queued with
 * `world.answer` are used up one per request, so they must be queued before the action that needs
 * them. With `delay: Infinity` an answer waits until the returned function is called, which lets a
 * test look at the screen in between.
 */
import { within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { inView, readAlert, screen, scrollUntil, waitUntilSettled, startTestApp } from '../../../test/app'
import { givePhotos } from '../../../test/photos'
import { signInAs } from '../../../test/sign-in'
import { artOrders } from '../../../backend/artpaint/orders'
import type { ArtOrder } from '../../../backend/artpaint/order'
import { openArtOrder } from '@/core/trade/art-paint'
import { isAppCovered, questions, toasts } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { findView, sendEvent, allOpenViews, openView } from '@/platform/views'
import type { ArtOrderLine } from '../order'
import { effectLinesOf } from '../order-lines'

const changeGoods = '/app/artLacquer/changeArtLacquerOrderInfo'
const changeSurcharges = '/app/artLacquer/submitFwSurchargeInfo'

interface Opened {
  status: ArtOrder['status']
  /**
   * Compared strictly in the search, with false as the default, so a test that needs an order with
   * this flag has to ask for it.
   */
  sellerDispatch?: boolean
  /** If missing, the user's own order opens. */
  sellerId?: number
  changes?: Partial<ArtOrder>
  /**
   * Receives the order after `changes`. Its result is spread last and can therefore replace
   * `artLacquerNo`.
   */
  extras?: (order: ArtOrder) => object
}

/** Opens the first order of a seller with this status, after applying `changes`. */
async function openOrder(as: string, { status, sellerDispatch = false, sellerId, changes, extras }: Opened) {
  const app = await startTestApp()
  const { userId } = await signInAs(as)
  // Without a match `Object.assign` below throws a TypeError, so a change to the backend's sample
  // orders shows up here and not as a puzzling failure later.
  const order = artOrders(app.world).find(
    one =>
      one.creator.userId === (sellerId ?? userId) &&
      one.status === status &&
      one.sellerDispatch === sellerDispatch,
  )!
  // Must come before the screen opens, as the first load has to contain these changes.
  Object.assign(order, changes)
  const extrasobj = { artLacquerNo: order.number, ...extras?.(order) }
  const detail = await app.open({ view: 'page/artPaint/artPaintDetail', extrasobj })
  // The order is loaded by now, so tests may go on with `getBy` queries, which don't wait.
  await detail.findByText('施工明细')
  // Waits until there is at least one such button and takes the last, so several buttons with the
  // same text are no error. Pass `view` for a button on another screen.
  const tap = async (text: string | RegExp, view = detail) =>
    app.user.click((await view.findAllByRole('button', { name: text })).at(-1)!)
  // Tab leaves the field, which fires its change and blur events. Without it the typed text would
  // not count as a finished entry.
  const enter = async (label: RegExp, text: string) => {
    const field = detail.getByLabelText(label)
    await app.user.clear(field)
    await app.user.type(field, text)
    await app.user.tab()
  }
  // The lines travel as a JSON string inside the request. This is a function, so `vi.waitFor` sees
  // new requests on each try, and the result holds all requests so far, not just the last.
  const sentGoods = () =>
    app.sent(changeGoods).map(({ goodsDetails }) => JSON.parse(goodsDetails!) as ArtOrderLine[])
  return { ...app, order, detail, tap, enter, goods: sentGoods }
}

// Covers both ways in which a new line gets its id: from the server's answer, and, if that answer
// is lost, from the order as it is loaded next.
test('effects chosen in the store are saved at once, and the fee for designs stays the line that it is', async () => {
  const { world, order, detail, tap, goods, user } = await openOrder('head', {
    sellerDispatch: true,
    status: 'DISTRIBUTION',
  })
  await tap('更新效果')
  const shop = await inView('artPaintStore')
  await user.click(await shop.findByText('主题墙绘'))
  // Later clicks are limited to this article, as other goods in the shop may show the same texts.
  const card = within(
    (await scrollUntil(() => shop.getByRole('heading', { name: '定制墙绘' }))).closest('article')!,
  )
  await user.click(card.getByText('配色方案'))
  await user.type(await screen.findByPlaceholderText('请输入自定义配色方案'), '星空')
  await user.click(screen.getByText('确认'))
  await tap('预算单', shop)
  const budget = await inView('artPaintPreBuyList')
  for (const box of await budget.findAllByRole('checkbox', { name: '无样板说明' })) await user.click(box)
  await tap('确定', budget)
  await detail.findByText('墙绘图案定制费')
  // Read after the fee has appeared on the screen, because the design and the fee become lines of
  // the order with the first save.
  const [paint, design, fee] = order.lines
  // An empty id marks a line that the order doesn't have yet. One design gives a fee with the area
  // 1.
  expect(goods()).toMatchObject([
    [{ id: paint!.id }, { id: '', sku: 'SNXG-DZ' }, { id: '', sku: 'SNXG-DZF', baseInspectAcreage: 1 }],
  ])

  // The server saves a second design, but its answer is lost. The next request must contain the id of the saved line.
  const second = { ...design!, id: 990, colorNumber: '月夜' }
  const fail = world.answer(changeGoods, { status: 504, body: '', delay: Infinity })
  // `receiveShopEffects` takes this mark and saves at once. Without it the event below would only
  // change the draft, and no second request would follow.
  store.set('sureCommitUpdateGoods', '1')
  // The fee is missing here, as in what the shop returns. The second design has no id, since the
  // user's side can't know that it will become 990.
  sendEvent('artPaintDetail', 'updateSNData', {
    goodsList: effectLinesOf([paint!, design!, { ...second, id: '' }], order),
    orderInfo: {},
  })
  await vi.waitFor(() => expect(goods()).toHaveLength(2))
  // Happens while the request is still open: the order has the line before the app learns that the
  // answer failed.
  order.lines.push(second)
  fail()
  expect(await readAlert()).toMatch('没有收到服务器的确认')
  await tap('提交修改')
  await vi.waitFor(() => expect(goods()).toHaveLength(3))
  expect(goods()[2]).toMatchObject([
    { id: paint!.id },
    { id: design!.id },
    { id: 990 },
    { id: fee!.id, baseInspectAcreage: 2 },
  ])
})

test('what is entered for an effect keeps to its bounds, and is saved with the order', async () => {
  const { detail, tap, goods, enter } = await openOrder('westvale', { status: 'DISTRIBUTION' })
  await enter(/预估面积/, '0')
  expect(await readAlert()).toMatch('您不能把面积修改为0哦')
  // The refused 0 is replaced by the former area, 30.
  detail.getByDisplayValue('30')
  expect(detail.queryByText('补差')).toBeNull()
  await enter(/预估面积/, '12')
  await detail.findByText('补差')
  // A price below the limit is not kept. The last check of this test requires that more than 1 is
  // sent, without fixing the limit itself.
  await enter(/零售价/, '1')
  expect(toasts[0]?.text).toMatch(/^不能低于/)
  await tap('提交修改')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('修改成功！'))
  expect(goods()).toMatchObject([[{ baseInspectAcreage: '12', colorNumber: 'WV-21' }]])
  expect(Number(goods()[0]![0]!.actualPrice)).toBeGreaterThan(1)
})

test('saved effects cover nothing while the order is on its way; another total comes into sight then', async () => {
  const { world, enter, tap, detail } = await openOrder('westvale', { status: 'DISTRIBUTION' })
  const facts = detail.getByText('服务单号')
  const scrolled = vi.spyOn(Element.prototype, 'scrollIntoView')
  const path = '/app/artLacquer/getAppArtLacquerOrderDetailInfo'
  // The app loads the order twice before it sends the effects.
  for (const answer of [{}, {}]) world.answer(path, answer)
  // The third load hangs until `show` is called. The saved message and the uncovered screen must
  // both come before that.
  const show = world.answer(path, { delay: Infinity })
  await enter(/预估面积/, '40')
  await tap('提交修改')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('修改成功！'))
  await vi.waitFor(() => expect(isAppCovered.value).toBe(false))
  // Forgets earlier scrolling, so `contexts[0]` below is the element of the first scroll after the
  // order has arrived.
  scrolled.mockClear()
  show()
  await vi.waitFor(() => expect(scrolled.mock.contexts[0]).toSatisfy((part: Element) => part.contains(facts)))
})

test('whether a large area is meant is asked once it is saved: no alert comes under the finger', async () => {
  const { tap, goods, enter } = await openOrder('westvale', { status: 'DISTRIBUTION' })
  await enter(/预估面积/, '120')
  // The area is accepted without a question at this point; a dialog here could catch the tap meant
  // for the save button.
  expect(questions).toEqual([])
  await tap('提交修改')
  await vi.waitFor(() => expect(goods()).toMatchObject([[{ baseInspectAcreage: '120' }]]))
  expect(await readAlert()).toMatch('120平米，请确认是否输入有误？')
})

test('what small areas are topped up by is told as it is for the area typed last, or not at all', async () => {
  const { detail, enter, tap, sent, world } = await openOrder('westvale', { status: 'DISTRIBUTION' })
  await detail.findByRole('button', { name: '补差信息' })
  const trial = '/app/artLacquer/trialArtOrderInfo'
  world.answer(trial, { status: 500 })
  // Two failures are needed: one for the price requested after typing 20, one for the new try when
  // the button is tapped. With the request made on opening that gives the three counted below.
  world.answer(trial, { status: 500 })
  await enter(/预估面积/, '20')
  await tap('补差信息')
  await vi.waitFor(() => expect(sent(trial)).toHaveLength(3))
  const late = world.answer(trial, { delay: Infinity })
  await enter(/预估面积/, '12')
  await tap('补差信息')
  // The price for 12 is still on its way. Opening now would show figures for an area that is no
  // longer in the field.
  expect(findView('artPaintOrderTrialInfo')).toBeUndefined()
  late()
  const shown = await inView('artPaintOrderTrialInfo')
  await shown.findByText(/输入面积：12.00平米/)
})

test('on a weak line an area is saved after two answers: how the order stands, and that it has the area', async () => {
  const { enter, tap, world } = await openOrder('westvale', { status: 'DISTRIBUTION' })
  await enter(/预估面积/, '20')
  // Empties the log in place, so the requests of opening and typing aren't counted.
  world.log.splice(0)
  await tap('提交修改')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('修改成功！'))
  const paths = world.log.map(({ path }) => path)
  // Keeps the requests up to and including the first save. Price requests run beside it and are
  // left out. If no save was sent, `indexOf` gives -1, the slice is empty and the check fails.
  const waited = paths.slice(0, paths.indexOf(changeGoods) + 1).filter(path => !path.includes('trial'))
  expect(waited).toEqual(['/app/artLacquer/getAppArtLacquerOrderDetailInfo', changeGoods])
})

test('a saved area stays the last word, though its price is still on its way and then fails', async () => {
  const { detail, enter, tap, world } = await openOrder('westvale', { status: 'DISTRIBUTION' })
  await detail.findByRole('button', { name: '补差信息' })
  const fail = { status: 502, delay: Infinity }
  // Six held answers leave room for repeated price requests, so that none of these succeeds while
  // the effects are being saved.
  const late = Array.from({ length: 6 }, () => world.answer('/app/artLacquer/trialArtOrderInfo', fail))
  await enter(/预估面积/, '20')
  await tap('提交修改')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('修改成功！'))
  await vi.waitFor(() => expect(isAppCovered.value).toBe(false))
  late.forEach(answer => answer())
  // Gives the late failures time to show a message. Checking at once would pass even if one
  // followed.
  await waitUntilSettled()
  expect(toasts[0]?.text).toBe('修改成功！')
})

test('an open order comes to the front from everywhere, as it is now and with what was typed; another stands beside it', async () => {
  const { detail, enter, order, world } = await openOrder('westvale', { status: 'DISTRIBUTION' })
  await enter(/预估面积/, '12')
  // A bare object with `open` stands for the caller, so the order is opened without any particular
  // screen behind it.
  const view = { open: openView }
  openArtOrder(view, artOrders(world).find(one => one !== order)!.number)
  await inView('artPaintDetail-2')
  // Changed in the backend after the first load. The text can appear only if coming to the front
  // loads the order again, while the typed 12 has to outlive that load.
  order.remark = '周末不施工'
  openArtOrder(view, order.number)
  await detail.findByText('周末不施工')
  detail.getByDisplayValue('12')
  // The screen that came forward is last, and the order was not opened a second time.
  expect(allOpenViews().map(({ id }) => id)).toEqual(['artPaintDetail-2', 'artPaintDetail'])
})

test('while the work goes on its seller changes the areas, and nothing else of the effects', async () => {
  const { detail } = await openOrder('head', { sellerDispatch: true, status: 'UNDER_CONSTRUCTION' })
  const effect = detail.getByDisplayValue('36').closest('article')!
  // The one field left is the area, here 36.
  expect(within(effect).getAllByRole('textbox')).toHaveLength(1)
})

/**
 * The amounts agree with each other: 0.8 × 10 = 8. Lines made without `code` share one, so they
 * differ by `companyFlag` and id.
 */
const surcharge = (
  id: number,
  companyFlag: 'MV' | 'SN',
  surchargeType: string,
  code = 'ADD_HOTEL_EXPENSE',
) => ({
  id,
  companyFlag,
  surchargeType,
  surchargeTypeValue: code,
  unitPrice: 0.8,
  unit: '元/天',
  qty: 10,
  totalPrice: 8,
})

test('surcharges are changed line by line; refused ones stay, and are sent with their ids', async () => {
  const { world, detail, tap, user, sent } = await openOrder('head', {
    sellerDispatch: true,
    status: 'COMPLETED',
    changes: {
      surcharges: [
        surcharge(1, 'MV', '远程费', 'LONG_RANGE'),
        surcharge(2, 'MV', '遮蔽费', 'SHELTER'),
        surcharge(3, 'MV', '高空费', 'NO_LONGER_OFFERED'),
      ],
    },
  })
  await tap('编辑')
  const editor = await inView('artPaintPolicy')
  const add = async (name: string) => {
    await tap('添加', editor)
    await user.click(await screen.findByRole('button', { name }))
  }
  // A kind that is already listed is not added again. The focus moves to the quantity of the
  // existing line, which the next step types into.
  await add('远程费')
  expect(toasts[0]?.text).toBe('已存在【远程费】,请编辑数量！')
  // Selects what the field contains, so 2.5 replaces the 10 instead of being appended: 0.8 × 2.5 =
  // 2.00.
  await user.type(document.activeElement!, '2.5', { initialSelectionStart: 0, initialSelectionEnd: 9 })
  await user.click(editor.getByRole('button', { name: '删除遮蔽费' }))
  // Gets no quantity, and is therefore gone once the editor is confirmed.
  await add('住宿费')
  await add('打板费')
  // Eight digits are typed and seven stay.
  await user.type(document.activeElement!, '99999999')
  expect(toasts[0]?.text).toBe('9999999超出上限，请检查是否输入错误！')
  expect(document.activeElement).toHaveProperty('value', '9999999')
  await user.type(document.activeElement!, '35', { initialSelectionStart: 0, initialSelectionEnd: 9 })
  // 2.00 for the first line and 8 for the untouched third leave 1,750 for 35 of 打板费, which is 50
  // apiece.
  await editor.findByText('¥1,760.00')
  await user.click(editor.getByRole('button', { name: '确定' }))
  await detail.findByText('(Morvane艺术漆)远程费')
  for (const gone of [/遮蔽费/, /住宿费/]) expect(detail.queryByText(gone)).toBeNull()

  // A refusal must leave the changes in the draft, so that the next tap can send them again.
  world.answer(changeSurcharges, { body: { code: 1, message: '附加费已结算' } })
  await tap('提交修改')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('附加费已结算'))
  await tap('提交修改')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('信息修改成功！'))
  const [first, second] = sent(changeSurcharges).map(({ feeDetails }) => JSON.parse(feeDetails!) as object[])
  // The third kind is no longer on offer but stays, with its amount still a number. Edited amounts
  // are sent as text, and the added line has an empty id.
  expect(first).toMatchObject([
    { id: 1, surchargeType: 'LONG_RANGE', qty: '2.5', totalPrice: '2.00' },
    { id: 3, surchargeType: 'NO_LONGER_OFFERED', totalPrice: 8 },
    { id: '', surchargeType: 'SAMPLE_PROOFING', surchargeName: '打板费', qty: '35', companyFlag: 'MV' },
  ])
  expect(second).toEqual(first)
})

test('pictures of the contract are saved before anything else, and what fails stops there', async () => {
  const { world, order, detail, tap, goods, user, enter } = await openOrder('head', {
    sellerDispatch: true,
    status: 'DISTRIBUTION',
  })
  await tap('编辑合同')
  await tap('添加图片')
  await user.click(await screen.findByText('相册选择'))
  await givePhotos('1.jpg')
  await detail.findByRole('button', { name: '删除图片' })
  await enter(/预估面积/, '40')
  // Each round lets the next step fail: first the upload, then the saving of the addresses.
  // Neither may let the effects through, and the typed 40 must still be there.
  for (const [path, why] of [
    ['/app/goods/uploadImg', '上传图片较大'],
    ['/app/order/submitOrderPhotos', '合同已归档'],
  ] as const) {
    world.answer(path, { body: { code: 1, message: why } })
    await tap('提交修改')
    await vi.waitFor(() => expect(toasts[0]?.text).toMatch(why))
  }
  expect(goods()).toEqual([])
  detail.getByDisplayValue('40')
  await tap('提交修改')
  await detail.findByAltText('合同图片1')
  // The local path has been replaced by the address from the upload.
  expect(order.orderPhotos).toMatch(/^http/)
  expect(goods()).toHaveLength(1)
})

test('pictures of the contract from two phones all stand, up to four', async () => {
  const { order, detail, tap, user, sent } = await openOrder('head', {
    sellerDispatch: true,
    status: 'DISTRIBUTION',
    changes: { orderPhotos: 'http://a/1.jpg,http://a/2.jpg' },
  })
  await tap('编辑合同')
  await user.click((await detail.findAllByRole('button', { name: '删除图片' }))[0]!)
  await tap('添加图片')
  await user.click(await screen.findByText('相册选择'))
  await givePhotos('1.jpg', '2.jpg')
  await vi.waitFor(() => expect(detail.getAllByRole('button', { name: '删除图片' })).toHaveLength(3))
  // Someone else adds pictures 3 and 4 meanwhile. The user has 2 and two new ones, so merging
  // gives five, one over the limit, and nothing is sent.
  order.orderPhotos = 'http://a/1.jpg,http://a/2.jpg,http://a/3.jpg,http://a/4.jpg'
  await tap('提交合同')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('合同图片最多上传4张！'))
  expect(sent('/app/order/submitOrderPhotos')).toEqual([])
  await user.click(detail.getAllByRole('button', { name: '删除图片' })[1]!)
  await tap('提交合同')
  // Picture 1 stays deleted. `[^,]+` matches one address, so exactly one new picture stands
  // between 2 and 3.
  await vi.waitFor(() => expect(order.orderPhotos).toMatch(/2.jpg,http[^,]+,http:..a.3.jpg,http:..a.4.jpg$/))
})

test('a worker changes the surcharges of his own lines, and the others stay', async () => {
  const { detail, tap, user } = await openOrder('painter', {
    sellerId: 100,
    status: 'PENDING_INSPECTION',
    changes: { surcharges: [surcharge(1, 'MV', '住宿费'), surcharge(2, 'SN', '住宿费')] },
    extras: () => ({ parentTitle: '我的工单' }),
  })
  await tap('编辑')
  const editor = await inView('artPaintPolicy')
  // `getByRole` fails on two matches, so this also shows that the editor lists just one of the two
  // equal surcharges.
  await user.click(editor.getByRole('button', { name: '删除住宿费' }))
  await editor.findByText('添加附加费信息!')
  await user.click(editor.getByRole('button', { name: '确定' }))
  await vi.waitFor(() => expect(detail.queryByText('(Morvane艺术漆)住宿费')).toBeNull())
  detail.getByText('(主题墙绘)住宿费')
})

test('effects that a request for sample boards has changed are saved once; later all is saved again', async () => {
  const { detail, goods, tap, enter, order } = await openOrder('seller', { status: 'DISTRIBUTION' })
  const proofed = effectLinesOf(order.lines, order).map(line => ({ ...line, colorNumber: 'B7' }))
  sendEvent('artPaintDetail', 'proofedEffects', { goodsList: proofed, orderInfo: {} })
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('修改成功！'))
  // The whole list is compared, so a second save of the same effects would fail here.
  expect(goods()).toMatchObject([[{ colorNumber: 'B7' }]])
  await enter(/色号/, 'B8')
  await tap('提交修改')
  // The save after the board request must not stop later ones: the new colour goes out as a second
  // request.
  await vi.waitFor(() => expect(goods()).toHaveLength(2))
  await detail.findByDisplayValue('B8')
})
