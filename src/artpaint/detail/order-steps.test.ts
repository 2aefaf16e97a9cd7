/*
 * Takes orders through their steps as different users and checks the outcome in the backend's
 * `order`, the requests sent and the screens left open. `startWithArtOrder` supplies one order,
 * and `openAs` opens it as the named user with helpers for that screen. Where one user's step
 * closes the order, tests wait for that before the next user opens it, or the two would overlap.
 * Changing `order` directly stands for what other users do meanwhile.
 */
import type { UserEvent } from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { inView, readAlert, screen } from '../../../test/app'
import { waitUntilClosed, startWithArtOrder } from '../../../test/art-order'
import { openEmptyScreen } from '../../../test/opener'
import { givePhotos } from '../../../test/photos'
import { questions, toasts } from '@/platform/dialogs'
import { findView } from '@/platform/views'

const answerQuestion = async (text: RegExp, to: 'yes' | 'no' = 'yes') => {
  // Looks at the first open question only, so questions have to be answered in the order in which
  // they appear.
  await vi.waitFor(() => expect(questions[0]?.text).toMatch(text))
  questions[0]!.answer(to)
}

/** Pays on the confirmation screen that the order has opened. */
async function payWithAlipay(user: UserEvent, amount?: string) {
  const step = await inView('artPaintSureOrder')
  await step.findByText('账单明细')
  // Without an amount the field stays as the screen has filled it, which is how the tail is paid.
  if (amount) await user.type(document.querySelector('[name=payment]')!, amount)
  await user.click(step.getByText('去支付'))
  await user.click(await step.findByText('支付宝'))
  await user.click(await screen.findByText('支付成功'))
  await inView('orderSuccess')
  // Paying also closes the order behind the confirmation, so a caller may open it anew afterwards.
  await waitUntilClosed('artPaintDetail')
}

test('a line that fails its inspection is given up, and the others go on to the first payment', async () => {
  const { order, openAs, user } = await startWithArtOrder({ status: 'DISTRIBUTION', creator: 104 })
  // This line has no area for the inspection, only one for the work. Sending the inspectors must
  // fill the gap with 36, as checked below.
  Object.assign(order.lines[0]!, { baseInspectAcreage: undefined, constructAcreage: 36 })
  const centre = await openAs('artcentre')
  await centre.chooseWorkers('选择基检人员', '方师傅')
  // The last argument picks the second product line; without it the first is meant.
  await centre.chooseWorkers('选择基检人员', '柳画师', 1)
  await centre.tap('基检派工')
  await waitUntilClosed('artPaintDetail')
  expect(order.lines[0]!.baseInspectAcreage).toBe(36)

  const painter = await openAs('painter')
  await painter.tap('合格')
  await painter.tap('提交基检')
  await waitUntilClosed('artPaintDetail')
  const muralist = await openAs('muralist')
  await muralist.tap('不合格')
  await user.type(muralist.view.getByPlaceholderText(/^备注信息/), '墙面潮湿')
  await muralist.tap('提交基检')
  await waitUntilClosed('artPaintDetail')

  const head = await openAs('head')
  await head.tap('确定施工')
  // Answering no must leave the order as it is, so the same button asks again.
  await answerQuestion(/基检不合格的产品线将不再进行施工作业/, 'no')
  await head.tap('确定施工')
  await answerQuestion(/基检不合格的产品线将不再进行施工作业/)
  await head.tap('付首款')
  await payWithAlipay(user, '3000')
  // `toMatchObject` also compares the length of arrays: the failed line is gone and one remains.
  expect(order).toMatchObject({ status: 'NOT_CONSTRUCTION', lines: [{ companyFlag: 'MV' }] })
})

test('the tail is paid once the order is known as it is now and the user has looked at the surcharges', async () => {
  const wanted = { status: 'COMPLETED', creator: 104, lines: 1 } as const
  const { order, openAs, user, world } = await startWithArtOrder(wanted)
  const payer = await openAs('head')
  // The load before the payment fails. The user gets a message and isn't asked about surcharges,
  // as the order's present state is unknown.
  world.answer('/app/artLacquer/getAppArtLacquerOrderDetailInfo', { status: 502 })
  await payer.tapAndReadToast('付尾款')
  // Without this wait the check below could pass merely because the notice had not opened yet.
  await vi.waitFor(() => expect(document.querySelector('.waiting')).toBeNull())
  expect(findView('qdrCustomInputAlertView')).toBeUndefined()

  await payer.tap('付尾款')
  // Choosing to check the surcharges ends the payment; it takes another tap and the other answer
  // to go on.
  await payer.answerNotice('检查附加费')
  expect(findView('artPaintSureOrder')).toBeUndefined()
  await payer.tap('付尾款')
  await payer.answerNotice('继续付尾款')
  await payWithAlipay(user)
  expect(order.status).toBe('FINISHED')
})

test('a store head inspects, sends and finishes what he has sold, and pays it', async () => {
  const wanted = { status: 'DISTRIBUTION', creator: 104, isSellers: true, lines: 1 } as const
  const { order, openAs, user, sent } = await startWithArtOrder(wanted)
  const measure = async (area: string) => {
    // The screen is looked up on each call, because the order is closed and opened again between
    // the two measurements.
    const field = (await inView('artPaintDetail')).getByLabelText(/预估面积/)
    await user.clear(field)
    await user.type(field, area)
    await user.tab()
  }
  const { view, tap, chooseWorkers, pickToday } = await openAs('head')
  await measure('42')
  await pickToday('期望基检日期')
  await tap('合格')
  await chooseWorkers('选择基检人员', '方师傅')
  await user.click(view.getByLabelText('添加图片'))
  await user.click(await screen.findByText('相册选择'))
  await givePhotos('wall.jpg')
  await view.findByAltText('图片1')
  await tap('提交基检')
  await tap('付首款')
  await payWithAlipay(user, '4000')
  expect(order).toMatchObject({ status: 'NOT_CONSTRUCTION', lines: [{ baseInspectAcreage: 42 }] })
  // The record holds the address of an uploaded picture, not a local path.
  expect(order.records[0]!.pictures).toMatch(/^http/)

  const work = await openAs('head')
  await work.chooseWorkers('选择施工人员', '方师傅')
  await work.pickToday('选择预计完工日期')
  await work.tap('施工派工')
  await user.click(await work.view.findByRole('checkbox'))
  await measure('45')
  await work.tap('确定完工')
  await work.answerNotice('继续提交')
  await inView('qdrShareView')
  // The area measured at the end replaces the 42 from the inspection.
  expect(order).toMatchObject({ status: 'COMPLETED', lines: [{ baseInspectAcreage: 45 }] })
  // Workers are chosen twice, for the inspection and for the work, and two requests match that.
  expect(sent('/app/artLacquer/addArtDispatchedWorkerInfo')).toHaveLength(2)
})

test('a payment that was left to finance is not started again before it is taken back', async () => {
  const { order, openAs, user, sent } = await startWithArtOrder({
    status: 'PENDING_INSPECTION_COMPLETED',
    lines: 1,
  })
  const seller = await openAs('seller')
  await seller.tap('付首款')
  const step = await inView('artPaintSureOrder')
  await step.findByText('账单明细')
  await user.type(document.querySelector('[name=payment]')!, '3000')
  await user.click(step.getByText('财务代付款'))
  await inView('orderSuccess')

  const early = await openAs('seller')
  await early.view.findByText('取消本次支付')
  const left = order.payments.at(-1)!
  // Finance has cancelled the payment.
  left.status = 'CANCELED'
  // The payment is cancelled in the backend while the screen still offers to take it back. The
  // user is told so, and no request to cancel is sent: the count near the end is 1.
  expect(await early.tapAndReadToast('取消本次支付')).toMatch('已取消')
  // Puts the payment back to unpaid, so the rest of the test meets one that is still waiting.
  left.status = 'UNPAID'

  const { view, tap } = await openAs('seller')
  await tap('付首款')
  expect(await readAlert()).toMatch('您已生成代付款效果单')
  expect(findView('artPaintSureOrder')).toBeUndefined()
  await tap('取消本次支付')
  await answerQuestion(/需要客户经理重新提交/)
  await vi.waitFor(() => expect(view.queryByText('取消本次支付')).toBeNull())
  expect(sent('/app/artLacquer/cancelOrderUnpaid')).toHaveLength(1)
  // Once the payment is taken back the same button opens the confirmation again, and the order has
  // kept its status.
  await tap('付首款')
  await (await inView('artPaintSureOrder')).findByText('账单明细')
  expect(order.status).toBe('PENDING_INSPECTION_COMPLETED')
})

const cancel = '/app/artLacquer/cancel/artPaintOrder'

test('once something was inspected nothing is paid back, even if it has left the order since', async () => {
  const { order, openAs } = await startWithArtOrder({ status: 'PENDING_INSPECTION' })
  // The inspection remains in the records while the next line removes its product line. The
  // warning must therefore depend on the records, not on the lines that are left.
  order.records.unshift({ ...order.records[0]!, fwDispatchType: 'BASIC_INSPECTION', companyFlag: 'SN' })
  order.lines = order.lines.filter(({ companyFlag }) => companyFlag !== 'SN')
  const { tap } = await openAs('seller')
  await tap('取消订单')
  await answerQuestion(/系统不进行退款操作/, 'no')
})

test('an order that is cancelled without an answer is not cancelled twice', async () => {
  const { order, openAs, sent, world } = await startWithArtOrder({ status: 'PENDING_INSPECTION' })
  const { view, tap } = await openAs('seller')
  // Stands for the list behind the order and collects the `changed` events it is sent.
  const list = openEmptyScreen('artPaintManager', 'changed')
  world.answer(cancel, { body: { code: 1, message: '订单正在处理' } })
  await tap('取消订单')
  await answerQuestion(/^您确定要取消订单吗？$/)
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('订单正在处理'))

  const late = world.answer(cancel, { status: 504, delay: Infinity })
  const button = view.getByText('取消订单')
  // Plain clicks without waiting, so the second comes before the first has had any effect. Two
  // requests in all, one of them from the refused attempt, mean that the double click sent one.
  button.click()
  button.click()
  await answerQuestion(/取消订单/)
  await vi.waitFor(() => expect(sent(cancel)).toHaveLength(2))
  // The order is cancelled although the answer is a 504. Loading it again must reveal this and
  // remove the button, so the user can't repeat the step.
  Object.assign(order, { status: 'CANCELED' })
  late()
  expect(await readAlert()).toMatch('操作可能已经成功')
  await vi.waitFor(() => expect(view.queryByText('取消订单')).toBeNull())
  await vi.waitFor(() => expect(list.heard).toHaveLength(2))
})

test('when others have gone on with an order, the user reads so and finds it so in his list', async () => {
  const { order, openAs } = await startWithArtOrder({ status: 'COMPLETED', lines: 1 })
  const { view, tapAndReadToast } = await openAs('seller')
  await view.findByText('付尾款')
  const list = openEmptyScreen('artPaintManager', 'changed')
  // Changed after the screen has loaded, so the button is still there and the tap has to notice
  // the new status.
  order.status = 'FINISHED'
  expect(await tapAndReadToast('付尾款')).toBe('订单状态已变更，请核对后再操作！')
  expect(view.queryByText('付尾款')).toBeNull()
  await vi.waitFor(() => expect(list.heard).toHaveLength(1))
})

test('a design is sent to the customer once; afterwards its order is only read', async () => {
  const { order, openAs, sent } = await startWithArtOrder({ status: 'DISTRIBUTION', lines: 1 })
  order.designStatus = 'NOT_HANDLE'
  const infoDic = { companyFlag: 'SN', handleStatus: 'NOT_HANDLE' } as const
  // Opened from the list of designs, the order offers the sending of the design but no change of
  // effects.
  const { view, tap } = await openAs('seller', { infoDic }, 'artPaintOrderList')
  expect(view.queryByText('更新效果')).toBeNull()
  await tap('已寄送')
  await answerQuestion(/所有设计文件都已寄送/)
  await waitUntilClosed('artPaintDetail')
  expect(order.designStatus).toBe('SEND_FINISH')
  // One entry in the expected list also means that one request was sent.
  expect(sent('/app/effectDesignOrder/change/handleStatus')).toMatchObject([{ companyFlag: 'SN' }])
})

test('a step that the server refuses without a reason says which one it was', async () => {
  const { openAs, world } = await startWithArtOrder({ status: 'DISTRIBUTION', creator: 104 })
  // The message is empty, so the text shown has to come from the app, with a different one for
  // each step.
  const refuse = (path: string) => world.answer(path, { body: { code: -1, message: '' } })
  const centre = await openAs('artcentre')
  await centre.chooseWorkers('选择基检人员', '方师傅')
  await centre.chooseWorkers('选择基检人员', '柳画师', 1)
  refuse('/app/artLacquer/addDeliveryWorkInfo')
  await centre.tap('基检派工')
  await vi.waitFor(() => expect(toasts.at(-1)?.text).toBe('派工失败，请重试!'))

  // The refused step has changed nothing, so the same order can still be cancelled by its seller.
  const head = await openAs('head')
  refuse('/app/artLacquer/cancel/artPaintOrder')
  await head.tap('取消订单')
  await answerQuestion(/确定要取消订单/)
  await vi.waitFor(() => expect(toasts.at(-1)?.text).toBe('订单取消失败,请重试!'))
})
