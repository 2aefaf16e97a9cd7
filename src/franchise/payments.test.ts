/*
 * Follows the payments of one requisition from entry to approval and checks that none is lost,
 * doubled or approved unseen. Payments noted by hand stay on the page until they are submitted,
 * while online payments reach the server's record at once. The tests compare the screen with that
 * record and with the requests sent, after answers were lost, the line broke or somebody else
 * changed the order. The helpers open the order for a role and return the actions that the tests
 * combine.
 */
import { expect, test, vi } from 'vitest'
import { tellChange } from '@/core/server/changes'
import { questions, toasts } from '@/platform/dialogs'
import { requisitions } from '../../backend/franchise/orders'
import { inView, pressBack, readAlert, screen, waitUntilSettled, startTestApp } from '../../test/app'
import { breakLineAfter, loseAnswersOf } from '../../test/lost-answer'
import { givePhotos } from '../../test/photos'
import { signInAs } from '../../test/sign-in'

const orderNo = 'YHD202600022'
const submission = '/app/jms/order/submit/credentials/order'
const approval = '/app/jms/order/check/main/order'
/**
 * Requests to this path are counted to tell when the page has loaded the order again.
 */
const detail = '/app/jms/order/get/main/order/detail'

/**
 * Starts a new app, so the order is back in its first state. To go on with the same data as
 * another user, sign in again and call openRequisition with the existing app.
 */
async function openAs(name: string) {
  const app = await startTestApp()
  await signInAs(name)
  return openRequisition(app)
}

/** Opens the requisition. Half of it was paid by a transfer. */
async function openRequisition(app: Awaited<ReturnType<typeof startTestApp>>) {
  const { open, user, world } = app
  const view = await open({ view: 'page/myJMSOrder/myJMSOrderDetail', extrasobj: { orderNo } })
  await view.findByText('付款凭证')
  // Searches the whole screen, because the payment editor and the dialogs lie outside the order's
  // own view.
  const tap = async (text: string) => user.click(await screen.findByText(text))
  const type = async (field: string, text: string) =>
    user.type(await screen.findByPlaceholderText(field), text)
  return {
    ...app,
    view,
    tap,
    type,
    // Notes a cash payment without submitting it, with the date that the picker proposes. The
    // amount must be a whole number below 1000: "80" is awaited as "¥80.00", but larger amounts
    // are shown with a comma.
    async addCash(amount: string) {
      await tap('+ 添加凭证')
      await user.click(await screen.findByPlaceholderText('选择收款方式'))
      await tap('现金')
      await user.click(await screen.findByPlaceholderText('选择收款日期'))
      await tap('确认')
      await type('输入收款金额', amount)
      await tap('确定')
      await view.findByText(`¥${amount}.00`)
    },
    requisition: requisitions(world).find(({ number }) => number === orderNo)!,
  }
}

/**
 * Reduces the server's record to short texts, so that an amount kept as text equals the same
 * amount kept as a number.
 */
const paidOf = ({ payments }: { payments: { payType?: string; money?: string | number }[] }) =>
  payments.map(({ payType, money }) => `${payType} ${money}`)

// The cash and the scanned payment have the same amount on purpose, so they can't be told apart by
// money alone.
test('each payment stands there once, though one was refused and the answer got lost', async () => {
  const app = await openAs('franchise')
  const { view, user, tap, type, addCash, requisition, sent } = app
  await addCash('80')
  await tap('+ 添加凭证')
  await user.click(await screen.findByPlaceholderText('选择收款方式'))
  await tap('扫码')
  await user.click(screen.getByPlaceholderText('选择收款日期'))
  await tap('确认')
  await type('输入收款金额', '80')
  await tap('确定')
  await tap('工商银行成都分行')
  await tap('确定')
  await tap('相册')
  await givePhotos('receipt.jpg')
  await screen.findByRole('button', { name: '删除图片' })
  await tap('确定')
  await vi.waitFor(() => expect(view.getAllByText('未提交')).toHaveLength(2))

  await tap('支付宝')
  await type('付款金额', '500')
  await tap('去支付')
  await tap('支付失败')
  expect(await readAlert()).toBe('支付失败')
  await tap('去支付')
  await tap('支付成功')
  await view.findByText('支付宝(通联)')
  // The online payment changes the order on the server, and the two payments not yet submitted
  // must outlast that.
  expect(view.getAllByText('未提交')).toHaveLength(2)

  // The submission reaches the server, but its answer doesn't come back. The app can't tell
  // success from failure by the request itself.
  const reconnect = loseAnswersOf(submission)
  await tap('提交凭证')
  expect(await readAlert()).toContain('没有收到服务器的确认')
  await vi.waitFor(() => expect(view.queryByText('未提交')).toBeNull())
  reconnect()
  // Submitting again must not note the payments twice. The record below proves it, and the photo
  // has been uploaded once for both attempts.
  await tap('提交凭证')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('提交成功！'))
  // The online payment precedes the other two, as it was recorded before they were submitted.
  const noted = ['TRANSFER_ACCOUNTS 4271.2', 'T_ALIPAY 500', 'CASH 80', 'SCAN_CODE 80']
  expect(paidOf(requisition)).toEqual(noted)
  expect(sent('/app/goods/uploadImg')).toHaveLength(1)

  // The app is kept while the user changes, so finance sees the payments that the store has just
  // submitted.
  await signInAs('finance')
  await openRequisition(app)
  await tap('通过')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('审核成功！'))
  expect(requisition.status).toBe('PENDING_ALLOCATED')
  expect(paidOf(requisition)).toEqual(noted)
})

test('a payment that was made in the other app appears by itself, beside what is noted', async () => {
  const { view, tap, type, addCash, requisition, user } = await openAs('franchise')
  await addCash('80')
  // Only intervals are faked, before the payment starts, so the test can skip the wait for the
  // next check while timeouts still run in real time.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  const pay = async () => {
    await tap('微信')
    await type('付款金额', '500')
    await tap('去支付')
  }
  await pay()
  await tap('返回应用，没有结果')
  await readAlert()

  // Until the payment appears, the app asks the user before a second payment.
  await pay()
  await vi.waitFor(() => expect(questions[0]?.text).toContain('微信 ¥500.00'))
  questions[0]!.answer('no')
  pressBack()
  // The payment is put straight into the server's record, so the page can learn of it only by
  // asking again.
  requisition.payments.push({ id: 990, payType: 'T_WE_CHAT', payTime: Date.now(), money: 500 })
  vi.advanceTimersByTime(20_000)
  await view.findByText('微信(通联)')
  // The cash payment exists only on the page, so loading the order must not wipe it out.
  view.getByText('未提交')

  // Only the remark of an online payment can be changed.
  await user.click(view.getAllByText('修改')[1]!)
  const editor = await inView('myJMSProofInfo')
  await user.click(await editor.findByDisplayValue('微信(通联)'))
  // A tap on the kind of payment opens no choice here. The 9 typed next has no effect either: the
  // amount is still ¥500.00 at the end.
  expect(screen.queryByText('现金', { selector: 'button *' })).toBeNull()
  await type('输入收款金额', '9')
  await type('备注信息（最大可输入字数255个）', '定金')
  await tap('确定')
  await view.findByText('修改未提交')
  view.getByText('¥500.00')
  view.getByText('定金')
})

test('a payment that the line kept from being shown is seen before the next one', async () => {
  const { view, tap, type, sent } = await openAs('franchise')
  await tap('支付宝')
  await type('付款金额', '500')
  await tap('去支付')
  // The payment succeeds, but the page can't load the order afterwards and still shows the old
  // state.
  const reconnect = breakLineAfter('/phone-payments/paid')
  await tap('支付成功')
  await screen.findByText('付款成功！')
  // The failed loading has to be over before the line returns, or it could still succeed and show
  // the payment early.
  await waitUntilSettled()
  reconnect()
  // This tap loads the order first, finds the new payment and stops. A second tap, after the user
  // has seen it, opens the entry.
  await tap('支付宝')
  await screen.findByText('该要货单已变更，请核对后再操作！')
  await view.findByText('支付宝(通联)')
  expect(screen.queryByPlaceholderText('付款金额')).toBeNull()
  await tap('支付宝')
  await screen.findByPlaceholderText('付款金额')
  expect(sent('/app/tonglianPay/JMSOrder/pay')).toHaveLength(1)
})

test('nothing is sent for an order that others have taken further, and new payments are read before they pass', async () => {
  const store = await openAs('franchise')
  await store.addCash('80')
  // The state changes on the server alone, so the page still offers the button for submitting.
  store.requisition.status = 'PENDING_ALLOCATED'
  await store.tap('提交凭证')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('该要货单已变更，请核对后再操作！'))
  expect(store.sent(submission)).toEqual([])
  expect(store.view.queryByText('提交凭证')).toBeNull()
  store.view.getByText('未提交')

  const payer = await openAs('franchise')
  payer.requisition.status = 'PENDING_ALLOCATED'
  await payer.tap('微信')
  await payer.type('付款金额', '500')
  await payer.tap('去支付')
  expect(await readAlert()).toContain('已审核')
  pressBack()
  await vi.waitFor(() => expect(payer.view.queryByText('在线付款')).toBeNull())

  const finance = await openAs('finance')
  await finance.view.findByText('¥4,271.20')
  // The added payment isn't on the screen yet. The first "通过" therefore shows it and sends
  // nothing; the second one approves what finance has now seen.
  finance.requisition.payments.push({ id: 990, payType: 'CASH', payTime: Date.now(), money: 80 })
  await finance.tap('通过')
  await finance.view.findByText('¥80.00')
  expect(finance.sent(approval)).toEqual([])
  await finance.tap('通过')
  await vi.waitFor(() => expect(finance.sent(approval)).toHaveLength(1))
})

test('what is not sent yet survives a refusal and each loading, and goes only after a question', async () => {
  const { view, world, tap, type, addCash, sent } = await openAs('franchise')
  await addCash('80')
  world.answer(submission, { body: { code: -1, message: '系统繁忙' } })
  await tap('提交凭证')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('系统繁忙'))
  const loaded = sent(detail).length
  // Announces a change of this order, which makes the page load it once more.
  tellChange('requisition', orderNo)
  await vi.waitFor(() => expect(sent(detail)).toHaveLength(loaded + 1))
  view.getByText('未提交')

  // An editor in which nothing was entered closes without a question.
  await tap('+ 添加凭证')
  pressBack()
  await vi.waitFor(() => expect(document.querySelector('[data-view=myJMSProofInfo]')).toBeNull())
  await tap('+ 添加凭证')
  await type('备注信息（最大可输入字数255个）', '定金')
  // The editor goes first, then the page below it, which asks as well because the cash payment is
  // still not submitted.
  for (const name of ['myJMSProofInfo', 'myJMSOrderDetail']) {
    pressBack()
    await vi.waitFor(() => expect(questions[0]?.text).toBe('您已编辑信息，关闭后数据将会丢失！'))
    // Going back while the question is open dismisses it and keeps the view.
    pressBack()
    await inView(name)
    pressBack()
    // Until the question is there, reading its answer function throws, and waitFor tries again.
    await vi.waitFor(() => questions[0]!.answer('yes'))
    await vi.waitFor(() => expect(document.querySelector(`[data-view=${name}]`)).toBeNull())
  }
})
