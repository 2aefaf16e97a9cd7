/*
 * Plays the way of a material list through the app: a worker sends, cancels or copies it, and a
 * project manager approves or rejects it and moves its goods into the cart. Many tests break one
 * request with `world.answer` and then count the entries in `sent`, to show that nothing is done
 * twice. They also look into the simulated server's own material list, because the screen alone
 * doesn't prove what was stored. The last test checks the texts of the facts without an app.
 */
import { expect, test, vi } from 'vitest'
import { checkOut } from '@/buying/hand-off'
import { cartPageOptions } from '@/buying/material-list'
import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { toasts } from '@/platform/dialogs'
import { findView, openView, topView } from '@/platform/views'
import { materialListOf } from '../../../backend/cart/material-list'
import { inView, pressBack, readAlert, screen, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { auditDeliveryFacts, auditTotalText } from './audit-facts'

const path = (end: string) => `/app/material/audit/${end}`
/**
 * Looks at the newest toast only, so an older one with the same text doesn't count while another
 * is on top.
 */
const waitForToast = (text: string) => vi.waitFor(() => expect(toasts.at(-1)?.text).toContain(text))

test('a worker sends his list once, though the connection breaks', async () => {
  const { user, sent, world } = await startTestApp()
  await signInAs('worker')
  const lines = [{ id: '1014', qty: '3', goodsLineType: 'GOODS' as const }]
  const begin = () => checkOut({ open: openView, ended: false }, { lines })
  openView(cartPageOptions)
  await begin()
  await user.type(await (await inView('workerMaterial')).findByLabelText('备注'), '上午送，{enter}')
  // The worker goes back to add more goods.
  pressBack()
  // Without this wait, `inView` below could still find the form that is closing.
  await vi.waitFor(() => expect(findView('workerMaterial')).toBeUndefined())
  await begin()
  const form = await inView('workerMaterial')
  const submit = async () => user.click(await form.findByRole('button', { name: '提交审核' }))

  await submit()
  await waitForToast('请选择收货地址')
  await user.click(form.getByText('请选择收货地址'))
  await user.click(await (await inView('address')).findByText(/天府家园1栋/))
  // Adds to the remark that was typed before going back. The request below contains both parts, so
  // the first one has survived the closed form.
  await user.type(await form.findByLabelText('备注'), '电梯可用')

  // The answer is lost. The overview opens above the form, so that the worker can look for the new list there.
  world.answer(path('save'), { status: 502 })
  // The first submission stopped at the missing address, so this is the first request that reaches
  // the server.
  await submit()
  await readAlert()
  await inView('workerlistCheck')
  pressBack()
  await submit()
  // The lost answer leaves open whether the list was saved, so the app asks before it sends again.
  // With the answer "再次提交", two requests are recorded.
  await user.click(await screen.findByRole('button', { name: '再次提交' }))
  await waitForToast('提交成功')
  await (await inView('workerlistCheck')).findByText('3件')
  expect([findView('workerMaterial'), findView('cart')]).toEqual([undefined, undefined])
  expect(sent(path('save'))).toHaveLength(2)
  // Here the goods are sent as JSON text with just `id` and `qty`. The request for their prices,
  // checked below, sends a list.
  expect(sent(path('save'))[1]).toMatchObject({
    userID: '103',
    goodsList: '[{"id":"1014","qty":"3"}]',
    receiver: '吴师傅',
    deliveryCity: '成都市',
    remark: '上午送，电梯可用',
  })
  expect(sent('/app/goodsMoney/worker').at(-1)).toMatchObject({ goodsList: [{ id: '1014', qty: '3' }] })
})

test('a worker whose goods are refused reads why, and is back where he was', async () => {
  const { world } = await startTestApp()
  await signInAs('worker')
  world.answer('/app/goodsMoney/worker', { body: { code: -1, message: '商品已下市' } })
  // Opens the form directly. The prices are requested at once, and their refusal closes the form
  // again.
  openView({ view: 'page/order/workerMaterial' })
  await waitForToast('商品已下市')
  await vi.waitFor(() => expect(findView('workerMaterial')).toBeUndefined())
})

test('of a list that is gone the server says why', async () => {
  const { open, world } = await startTestApp()
  await signInAs('worker')
  // The code reports success, but there is no `content` to show, so the message has to take its
  // place.
  world.answer(path('details'), { body: { code: 0, message: '料单已删除' } })
  const extrasobj = { audioNo: 'LD1', audioStatus: 1 as const }
  await (await open({ view: 'page/worker/workerCheckInfo', extrasobj })).findByText('料单已删除')
})

test('a cancelled list is found among all, and its goods can be ordered again', async () => {
  const { open, user, world, sent } = await startTestApp()
  await signInAs('worker')
  const list = await open({ view: 'page/worker/workerlistCheck' })
  const isOpen = (name: string) =>
    vi.waitFor(() => expect(list.getByRole('tab', { name, selected: true })).toBeTruthy())
  const waiting = async () => {
    await user.click(list.getByRole('tab', { name: '待审核' }))
    // The tab's title has the same text as the status on a cancelled card. One match therefore
    // means that just the title is left, and the pending lists have replaced the others.
    await vi.waitFor(() => expect(list.queryAllByText('已取消')).toHaveLength(1))
  }

  await waiting()
  await user.click((await list.findAllByRole('button', { name: '取消' }))[0]!)
  await waitForToast('取消成功')
  // A cancelled list no longer belongs to the pending ones. The screen changes to the tab with all
  // lists, where it can still be found.
  await isOpen('全部')
  // The button lies on a card that opens the details when tapped. Tapping the button mustn't open
  // them too.
  expect(findView('workerCheckInfo')).toBeUndefined()

  await waiting()
  await user.click(await list.findByText('28件'))
  await user.click(await (await inView('workerCheckInfo')).findByRole('button', { name: '取消' }))
  await isOpen('全部')

  // An empty message makes the app fall back on its own text, "操作失败".
  world.answer(path('copy'), { body: { code: -1, message: '' } })
  const again = async () => user.click((await list.findAllByRole('button', { name: '再来一单' }))[0]!)
  await again()
  await waitForToast('操作失败')
  await again()
  await waitForToast('操作成功')
  await inView('cart')
  expect(materialListOf(world, me()).lines).toMatchObject([{ goodsId: 1014 }, { goodsId: 2008, qty: 12 }])
  expect(sent(path('copy'))[1]).toMatchObject({ userId: '103', auditHeaderId: expect.any(String) })
})

/** Signs in as a project manager, and opens the material lists. */
async function openAuditList() {
  const app = await startTestApp()
  await signInAs('foreman')
  const list = await app.open({ view: 'page/manager/listCheck' })
  // The newest list stands first, so the first match belongs to it.
  const openNewest = async () => {
    await app.user.click((await list.findAllByText('15件'))[0]!)
    return inView('listCheckInfo')
  }
  const tap = async (name: string) =>
    app.user.click(await (await inView('listCheckInfo')).findByRole('button', { name }))
  // Reads the simulated server's data, not the screen. The number of lines shows whether goods
  // were moved, and whether they were moved twice.
  const audited = () => materialListOf(app.world, me()).lines.filter(({ section }) => section === 'audited')
  return { ...app, list, openNewest, tap, audited }
}

test('a list that was passed but not moved reaches the cart later, and only once', async () => {
  const { list, openNewest, tap, audited, world, sent } = await openAuditList()
  await list.findByRole('tab', { name: '待审核(2)' })
  await openNewest()
  // The approval succeeds and the move after it fails. The list is then passed, so the number of
  // pending ones falls from 2 to 1, but its goods aren't in the cart.
  world.answer(path('manager/transform/materialList'), { body: { code: -1, message: '系统繁忙' } })
  await tap('通过')
  await waitForToast('系统繁忙')
  pressBack()
  await list.findByRole('tab', { name: '待审核(1)' })
  await list.findByText('尚未转入')
  expect(audited()).toHaveLength(0)

  // The server has already moved the goods, but the app doesn't know this, as after a lost answer.
  await openNewest()
  const { auditNo } = sent(path('manager/check'))[0]!
  const { userId: userID, identityType } = me()
  // Sent past the screen, so the open details still offer the button for moving.
  await post(path('manager/transform/materialList'), { userID, identityType, auditNo })
  await tap('转入下料清单')
  await inView('cart')
  expect(audited()).toHaveLength(2)
  expect(sent(path('manager/check'))).toHaveLength(1)
  // These are the refused request and the one that this test has posted itself. The tap on the
  // button has added none, and the cart still has two lines.
  expect(sent(path('manager/transform/materialList'))).toHaveLength(2)
  expect(findView('listCheckInfo')).toBeUndefined()

  // The goods were moved, so the button is gone.
  pressBack()
  const detail = await openNewest()
  await detail.findByText('已审核')
  expect(detail.queryByRole('button', { name: '转入下料清单' })).toBeNull()
  expect(list.queryByText('尚未转入')).toBeNull()
})

test('an approval without an answer is looked up before anything else is done', async () => {
  const { openNewest, tap, audited, world, sent } = await openAuditList()
  const detail = await openNewest()
  await detail.findByText('待审核')
  const { auditNo } = sent(path('details'))[0]!
  const { userId: userID, identityType } = me()
  // Approves the list before the tap does. Together with the 502 below this looks like an approval
  // that arrived but whose answer was lost.
  await post(path('manager/check'), { userID, identityType, auditNo, isAudited: true })
  world.answer(path('manager/check'), { status: 502 })
  await tap('通过')
  await readAlert()
  // The button belongs to a passed list. That it can be tapped shows that the app has read the new
  // status after the failure.
  await tap('转入下料清单')
  await vi.waitFor(() => expect(audited()).toHaveLength(2))
  // One request comes from this test and one from the tap on "通过". The approval isn't repeated
  // after the lost answer.
  expect(sent(path('manager/check'))).toHaveLength(2)
})

test('a list that is being ordered is never moved again', async () => {
  const { openNewest, tap, world, sent } = await openAuditList()
  const detail = await openNewest()
  // It stays open whether the goods were moved, so the details keep offering the button for now.
  world.answer(path('manager/transform/materialList'), { status: 502 })
  await tap('通过')
  await readAlert()
  await detail.findByRole('button', { name: '转入下料清单' })
  const { auditNo } = sent(path('manager/check'))[0]!
  // `auditNo` ties the ordered line to the list. Without it, the details couldn't tell that these
  // goods are being ordered.
  const lines = [{ id: '1014', qty: '3', goodsLineType: 'GOODS' as const, auditNo }]
  await checkOut({ open: openView, ended: false }, { from: 'materialList', lines })
  // `hidden` includes buttons that are covered by another view. Without it, the query could find
  // nothing merely because the order lies above the details, and the test would prove nothing.
  await vi.waitFor(() => expect(detail.queryByRole('button', { hidden: true, name: /下料清单/ })).toBeNull())
})

test('a project manager looks up the goods of a list', async () => {
  const { openNewest, user, sent } = await openAuditList()
  await user.click(await (await openNewest()).findByText('共15件'))
  await user.click(await (await inView('materialCheckList')).findByText(/工程专供内墙漆/))
  await inView('goodsDetails')
  expect(findView('goodsDetails')?.extras).toMatchObject({ goodId: 1014 })
  // The details and the view with the goods each load the list.
  expect(sent(path('details'))).toHaveLength(2)
})

test('its goods can also come as those of a material list', async () => {
  const { open, user, world } = await startTestApp()
  await signInAs('foreman')
  // The two numbers differ on purpose: the details of the goods must open with `goodsId` 1014, not
  // with the line's `id` 7.
  const goodsList = [{ id: 7, goodsId: 1014, skuName: '墙漆', qty: 3 }]
  world.answer(path('details'), { body: { code: 0, content: { auditNo: 'LD1', goodsList } } })
  const lines = await open({ view: 'page/manager/materialCheckList', extrasobj: { audioNo: 'LD1' } })
  await lines.findByText('×3')
  await user.click(lines.getByText('墙漆'))
  await vi.waitFor(() => expect(findView('goodsDetails')?.extras).toMatchObject({ goodId: 1014 }))
})

test('quick taps reject a list once', async () => {
  const { openNewest, sent, list } = await openAuditList()
  const button = await (await openNewest()).findByRole('button', { name: '驳回' })
  // Two direct clicks without a wait between them, so the screen has no time to disable or remove
  // the button.
  button.click()
  button.click()
  await waitForToast('审核成功')
  await vi.waitFor(() => expect(topView.value?.id).toBe('listCheck'))
  // One of the three matches is the title of the tab.
  await vi.waitFor(() => expect(list.getAllByText('已取消')).toHaveLength(3))
  // A rejection uses the same request as an approval, with `isAudited` false. It is recorded as
  // text.
  expect(sent(path('manager/check'))).toMatchObject([{ isAudited: 'false' }])
})

test('what a worker has left open stays blank for him; his project manager reads so', () => {
  const empty = { auditNo: 'LD1' }
  const shown = (...audit: Parameters<typeof auditDeliveryFacts>) =>
    auditDeliveryFacts(...audit).map(({ label, value }) => `${label} ${value}`)
  // The empty facts are gone for the worker. These two remain because they have a fixed text for a
  // missing value.
  expect(shown(empty, 'worker')).toEqual(['业主收货 否', '备注 无备注'])
  expect(shown(empty, 'manager').slice(0, 3)).toEqual(['收货人 无', '配送地址 无', '配送时间 无'])
  const known = { ...empty, ownerName: '何女士', deliveryCity: '成都市', detailedAddress: '1栋' }
  // The receiver is missing, so the address comes first. It is joined from the city and the
  // detailed address, without a space.
  expect(shown(known, 'worker').slice(0, 2)).toEqual(['配送地址 成都市1栋', '业主 何女士'])
  // The owner's name is known here, but it is meant for the worker and mustn't appear for the
  // project manager.
  expect(shown(known, 'manager').join()).not.toContain('何女士')
  expect([0, undefined, 12.5].map(totalPrice => auditTotalText({ ...empty, totalPrice }))).toEqual([
    '待计算',
    '待计算',
    '¥12.50',
  ])
})
