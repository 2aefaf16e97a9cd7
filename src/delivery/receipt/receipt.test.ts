/*
 * Drives the receipt forms as a signed-in driver and checks what reaches the server, what the
 * driver reads and when the form closes. `beforeEach` starts a new app, which the helpers and
 * tests share through `app`. `openReceipt` opens the job's screen and then the form, and
 * `openCollection` adds an amount and a way to pay. A test queues the answers for a path before
 * the tap that asks for them, and afterwards compares the requests sent with the order in the
 * backend.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { canHandOver, isAwaitingPickup } from '../../../backend/delivery/jobs'
import { endRefusedOrder, markDelivered, ordersOf, pickUpCodeOf } from '../../../backend/orders/orders'
import { returns } from '../../../backend/orders/returns'
import { pressBack, readAlert, screen, startTestApp } from '../../../test/app'
import { loseAnswersOf } from '../../../test/lost-answer'
import { givePhotos } from '../../../test/photos'
import { decide, findInOutbox, signInAs } from '../../../test/sign-in'
import { questions } from '@/platform/dialogs'
import { store } from '@/platform/store'
import { findView } from '@/platform/views'

const neighbour = { userId: 4022, identityType: 6 }
const partner = { userId: 7180, identityType: 2 }

const jobs = '/app/dispatching/list'
const confirmation = '/app/orderArrive/confirm'
const codes = '/app/tonglianPay/deliverOrder/qrCode/pay'
const codeState = '/app/tonglianPay/getOrderStatus'

let app: Awaited<ReturnType<typeof startTestApp>>

beforeEach(async () => {
  // Only intervals are faked: repeated questions to the server move on when the clock is advanced,
  // while timeouts still run in real time.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  app = await startTestApp()
  await signInAs('driver')
  store.set('userCity', '2')
  // Vitest calls the returned function after each test, so the fake clock doesn't leak into the
  // next one.
  return () => vi.useRealTimers()
})

/** Opens the receipt for a buyer's shipment, and enters the pickup code. */
async function openReceipt(buyer: { userId: number; identityType: number }, extras: object = {}) {
  const order = ordersOf(app.world, buyer).find(canHandOver)!
  const { orderNumber } = order
  // The job's screen has to be open beneath the form, because a finished receipt is expected to
  // close both.
  await app.open({ view: 'page/dispatching/deliveryInfo', extrasobj: { orderNumber, orderType: 0 } })
  const form = await app.open({
    view: 'page/dispatching/receipt2',
    id: 'receipt',
    extrasobj: { orderNumber, money: '0', storeId: '0', ...extras },
  })
  const write = async (hint: string, text: string) =>
    app.user.type(await form.findByPlaceholderText(hint), text)
  // Some keyboards add a space that the driver doesn't see.
  await write('输入提货码', `${pickUpCodeOf(order)} `)
  return { order, form, write, submit: () => app.user.click(form.getByText('提交')) }
}

/** Opens a receipt with money to collect, and enters an amount. */
async function openCollection() {
  // 706 is due but 600 is entered, so a test can tell the entered amount from the one that was
  // due.
  const opened = await openReceipt(neighbour, { money: '706' })
  await opened.write('输入实际收款金额', '600')
  async function payBy(method: string) {
    await app.user.click(await opened.form.findByText(method))
    // Remark and photos are still empty here, so the tap on submit brings a question first, and
    // 确定提交 answers it.
    await opened.submit()
    await app.user.click(await screen.findByText('确定提交'))
  }
  return { ...opened, payBy }
}

/**
 * Checks both views, since a form that closes alone would leave the driver on a job that is
 * already done.
 */
const waitUntilJobEnds = () =>
  vi.waitFor(() => expect([findView('receipt'), findView('deliveryInfo')]).toEqual([undefined, undefined]))

test('the partner firm gets nothing without both kinds of photos; the driver is led to all that is missing', async () => {
  store.set('userCity', '1')
  const { order, form, write, submit } = await openReceipt(partner, { storeId: '718' })
  expect(form.queryByText('付款方式')).toBeNull()
  // The pickup code is filled in and no money is due, so the first gap in the order of
  // `findMissingReceiptField` is the fee. The photos follow only after it.
  await submit()
  await screen.findByText('请输入上楼费！')
  await write('输入上楼费(必填)', '30')
  // The number is how many pictures the form shows once the photo asked for has been added.
  for (const [text, photos] of [
    ['请先上传送货单照片吧！', 1],
    ['您还需要上传材料到场照片哦！', 2],
  ] as const) {
    await submit()
    await screen.findByText(text)
    await app.user.click(await screen.findByText('相册选择'))
    await givePhotos('photo.jpg')
    await vi.waitFor(() => expect(form.getAllByRole('img')).toHaveLength(photos))
  }
  // Nothing required is missing any more. Only the remark is empty, so the question is the one
  // with the key `remark`.
  await submit()
  await screen.findByText('您还有备注没有填写哦，确定要提交吗？')
  await app.user.click(screen.getByText('填写备注'))
  // Enter puts a line break into the remark. The request below has a space in its place.
  await app.user.keyboard('放在{Enter}客厅')
  expect(app.sent(confirmation)).toEqual([])

  await submit()
  await waitUntilJobEnds()
  expect(app.sent(confirmation)).toEqual([
    {
      userId: '101',
      identityType: '1',
      pickUpCode: pickUpCodeOf(order),
      upstairsFee: '30',
      paymentMethod: ' ',
      remarks: '放在 客厅',
      collectionAmount: ' ',
      orderNo: order.orderNumber,
    },
  ])
  expect(order.handover?.photos).toHaveLength(2)
})

test('whoever turns back by mistake keeps what he has entered', async () => {
  const { form, order } = await openReceipt(neighbour)
  pressBack()
  await app.user.click(await screen.findByText('取消'))
  // The query throws if the code is gone, so the line is a check in itself.
  form.getByDisplayValue(pickUpCodeOf(order))
  pressBack()
  await app.user.click(await screen.findByText('关闭'))
  await vi.waitFor(() => expect(findView('receipt')).toBeUndefined())
})

test('a receipt whose answer is lost happens once, and the form stays as long as nobody knows', async () => {
  // The list of payment methods fails once. The driver has to load it again before `payBy` can
  // find a method.
  app.world.answer('/app/distributionAgent/list', { status: 504 })
  const { form, payBy } = await openCollection()
  await app.user.click(await form.findByText('加载失败，点击重试'))
  app.world.answer(confirmation, { status: 504 })
  // With the jobs unavailable too, the app can't find out whether the receipt went through, so it
  // must not claim either result.
  app.world.answer(jobs, { status: 504 })
  await payBy('现金')
  await screen.findByText(/操作可能已经成功/)
  form.getByDisplayValue('600')

  // The request never arrived, so the app sends it again.
  app.world.answer(confirmation, { status: 504 })
  await payBy('现金')
  await screen.findByText('图片上传失败，请稍后重试！')
  expect(app.sent(confirmation)).toHaveLength(2)

  // This request arrives, but its answer is lost. The driver reads the result after the next tap.
  const findAnswers = loseAnswersOf(confirmation)
  app.world.answer('/app/dispatching/finish/list', { status: 504 })
  await payBy('现金')
  await screen.findByText(/操作可能已经成功/)
  findAnswers()
  await payBy('现金')
  expect(await readAlert()).toContain('欠款审核（待审核）')
  await waitUntilJobEnds()
  // Four attempts with cash made three requests: the last one found the result and didn't send the
  // receipt again.
  expect(app.sent(confirmation)).toHaveLength(3)
})

test('whoever has taken cash reads that a colleague has noted a refusal meanwhile', async () => {
  const { order, payBy } = await openCollection()
  endRefusedOrder(app.world, order)
  // Without an answer to the confirmation, the app has to look up how the order ended, and so
  // comes upon the refusal.
  app.world.answer(confirmation, { status: 504 })
  await payBy('现金')
  expect(await readAlert()).toContain('已完成（已拒收）')
  await waitUntilJobEnds()
  expect(screen.queryByText('确认收货成功！')).toBeNull()
})

test('an empty list of jobs is no proof: after a wrong code the form stays', async () => {
  const { form, submit } = await openReceipt(neighbour)
  app.world.answer(confirmation, { body: { code: -1, message: '提货码错误' } })
  app.world.answer(jobs, { body: { code: 0, content: null } })
  await submit()
  await app.user.click(await screen.findByText('确定提交'))
  await screen.findByText('提货码错误')
  form.getByText('提交')
  expect(findView('receipt')).toBeDefined()
})

test.each(['现金', '微信'])(
  'a receipt with %s leads back to the jobs when the shipment was handed over elsewhere',
  async method => {
    const { order, payBy } = await openCollection()
    markDelivered(order)
    await payBy(method)
    await screen.findByText('该订单已处理，请刷新后查看！')
    await waitUntilJobEnds()
    // Neither method may leave a payment on an order that somebody else has completed.
    expect(order.payments).toEqual([])
  },
)

test('whoever has paid by a code is not asked for cash, though the code was closed and questions failed', async () => {
  const { order, form, payBy } = await openCollection()
  app.world.answer(codes, { body: { code: -1, message: '提货码错误' } })
  await payBy('支付宝')
  await screen.findByText('提货码错误')
  expect(form.queryByText('支付宝扫码支付')).toBeNull()

  await payBy('支付宝')
  await form.findByText('支付宝扫一扫，向我付钱！')
  // The link of the first code is kept, because the customer pays with it after the driver has
  // switched to another code and closed that one.
  const [paid] = await findInOutbox(/outbox\/\d+\/支付宝支付/)
  await app.user.click(form.getAllByRole('button', { name: '微信' }).at(-1)!)
  await form.findByText('微信扫一扫，向我付钱！')
  pressBack()
  await vi.waitFor(() => expect(form.queryByText('微信扫码支付')).toBeNull())
  await fetch(`/servers/main/${paid}`)

  // Two failed questions leave the first tap on cash without a result, so it ends in a warning. At
  // the second tap the answers come again and show the payment.
  for (const _ of [1, 2]) app.world.answer(codeState, { status: 502 })
  await payBy('现金')
  await screen.findByText('暂时查不到付款结果，请勿重复收款！')
  await payBy('现金')
  await screen.findByText('支付成功，确认收货成功！')
  await waitUntilJobEnds()
  expect(app.sent(confirmation)).toEqual([])
  // The refused request counts as well, hence 支付宝 twice.
  expect(app.sent(codes).map(({ paymentMethod }) => paymentMethod)).toEqual(['支付宝', '支付宝', '微信'])
  expect(order.payments).toMatchObject([{ amount: 600, payType: 'DELIVERY_ALIPAY' }])
})

// The two forms treat the same remark differently: `receipt` sends a space for the line break,
// `receiptRT` sends the break itself. The return form also sends the amount and the method empty.
test.each([
  {
    view: 'receipt',
    path: confirmation,
    fields: { upstairsFee: '5', collectionAmount: '600', paymentMethod: '微信', remarks: '放门 口' },
  },
  {
    view: 'receiptRT',
    path: '/app/dispatching/pickUp/enter',
    fields: { collectionAmount: '', paymentMethod: '', remarks: '放门\n口' },
  },
])('the $view form sends what it has at once', async ({ view, path, fields }) => {
  const isReturn = view === 'receiptRT'
  const { returnNumber } = returns(app.world).find(isAwaitingPickup)!
  const order = ordersOf(app.world, neighbour).find(canHandOver)!
  const orderNumber = isReturn ? returnNumber : order.orderNumber
  const form = await app.open({
    view: `page/dispatching/${view}`,
    id: 'receipt',
    extrasobj: { orderNumber, money: '706' },
  })
  const write = (hint: RegExp, text: string) => app.user.type(form.getByPlaceholderText(hint), text)
  // `write` looks for its field without waiting, so the form must be there first.
  await form.findByText('上传图片')
  await write(/提货码/, pickUpCodeOf(order))
  await write(/备注/, '放门{Enter}口')
  if (!isReturn) {
    await write(/上楼费/, '5')
    await write(/实际/, '600')
    await app.user.click(await form.findByText('微信'))
  }
  // No photo was added, yet no question follows: the next step already expects the form to close.
  await app.user.click(form.getByText('提交'))
  await waitUntilJobEnds()
  expect(app.sent(path)).toEqual([expect.objectContaining(fields)])
})

test('a code that can no longer be paid is told, and the driver can make a new one', async () => {
  const { form, payBy, submit } = await openCollection()
  await payBy('微信')
  await form.findByText('微信扫一扫，向我付钱！')
  await decide('拒绝支付')
  // Each try moves the clock by three seconds and then waits only 10 ms for the message, so a try
  // that comes too early fails fast and the next one moves the clock again.
  await vi.waitFor(async () => {
    vi.advanceTimersByTime(3000)
    await screen.findByText(/更换其他收款方式！/, undefined, { timeout: 10 })
  })
  expect(await readAlert()).toMatch(/^交易\S+，更换其他收款方式！$/)
  await app.user.click(form.getAllByRole('button', { name: '微信' }).at(-1)!)
  await form.findByText('微信扫一扫，向我付钱！')
  expect(app.sent(codes)).toHaveLength(2)

  pressBack()
  await vi.waitFor(() => expect(form.queryByText('微信扫码支付')).toBeNull())
  await submit()
  await screen.findByText('确定提交')
  // The customer pays while the driver reads the question.
  await decide('微信支付')
  vi.advanceTimersByTime(3000)
  await waitUntilJobEnds()
  // The question that was open when the payment came must disappear with the form, or it would ask
  // about a finished job.
  expect(questions).toEqual([])
})
