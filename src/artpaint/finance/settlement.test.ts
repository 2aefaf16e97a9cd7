/*
 * Plays settlements through the real screens as finance or as a boss, against a test backend whose
 * orders and balances can be read and changed. Each test opens a payment from the list with
 * `openFirstPayment`, taps through the screen, and compares the requests sent, the texts shown or
 * the backend's records. Several tests make an answer fail or change the payment behind the user's
 * back, because money must then not move twice.
 */
import { expect, test, vi } from 'vitest'
import { tellChange } from '@/core/server/changes'
import { sum } from '@/core/texts/format'
import { questions, toasts, type DialogOutcome } from '@/platform/dialogs'
import { artOrders } from '../../../backend/artpaint/orders'
import type { Order } from '../../../backend/orders/order'
import { balanceOf } from '../../../backend/wallet/balances'
import type { World } from '../../../backend/world'
import { inView, readAlert, screen, startTestApp } from '../../../test/app'
import { loseAnswersOf } from '../../../test/lost-answer'
import { signInAs } from '../../../test/sign-in'
import { goBack } from '@/platform/views'

/**
 * Without this right, `settlementRights` lets only a boss settle, so the tests of bosses leave it
 * out.
 */
const finance = { configArtInfo: { unpaidinfo: true } }

async function answer(question: string, outcome: DialogOutcome) {
  // The rejection makes `waitFor` try again until a question is there.
  const { text, answer: give } = await vi.waitFor(
    () => questions[0] ?? Promise.reject(new Error('No question')),
  )
  // The text is compared before the answer is given, so a wrong question never gets a yes.
  expect(text).toBe(question)
  give(outcome)
}

type App = Awaited<ReturnType<typeof startTestApp>>

/**
 * Opens the first payment of this kind from the user's list. `meanwhile` changes the payment after the list was loaded.
 */
async function openFirstPayment(name: string, kind: string, extrasobj = {}, meanwhile?: (app: App) => void) {
  const app = await startTestApp()
  await signInAs(name)
  const list = await app.open({ view: 'page/artPaint/artPaintManagerFinance', extrasobj })
  const [first] = await list.findAllByText(kind)
  // The list still shows the old row at this point, while the payment's own screen loads the
  // changed state.
  meanwhile?.(app)
  await app.user.click(first!)
  const payment = await inView('artPaintDetailFinance')
  const tap = async (text: string) => app.user.click(await payment.findByText(text))
  // Waits for the screen to go and fails if it stays. It returns no boolean, so it must be
  // awaited.
  const isClosed = () =>
    vi.waitFor(() => expect(document.querySelector('[data-view=artPaintDetailFinance]')).toBeNull())
  // Reads the backend, not the screen. It throws if no payment has this number.
  const received = (orderNumber?: string) =>
    artOrders(app.world)
      .flatMap(({ payments }) => payments)
      .find(order => order.orderNumber === orderNumber)!.payments
  return { ...app, list, payment, tap, isClosed, received }
}

// The deposit needs at least 1771.2. The first try adds up to -100 + 1800 = 1700 and is refused.
// The second makes -20 + 1800.50 = 1780.50, which is enough, as a deposit may be higher than
// required.
test('finance receives a deposit with two vouchers, once, though the answer gets lost', async () => {
  const { list, payment, user, tap, sent, received } = await openFirstPayment('finance', '定金单', finance)
  const path = '/app/artLacquer/repaymentNew'
  // The fields are looked up anew each time, because adding a voucher or choosing its kind changes
  // which ones exist.
  const fields = (name: string) => payment.getAllByPlaceholderText(name)
  const pick = async (name: string, at: number, option: string) => {
    await user.click(fields(name)[at]!)
    await user.click(await screen.findByText(option))
  }
  await tap('确认收款')
  expect(toasts[0]?.text).toBe('请选择收款方式！')
  // The field isn't tapped here, so the options have to be on the screen after the refused
  // confirmation.
  await user.click(await screen.findByText('现金'))
  await user.type(fields('输入收款金额')[0]!, '-100')
  await user.click(payment.getByRole('button', { name: '删除图片' }))

  await tap('+ 添加凭证')
  await pick('选择收款方式', 1, '转账')
  await user.type(fields('输入收款金额')[1]!, '1800')
  // The bank is at 0 although this is the second voucher, because cash has no bank field. The same
  // holds for the number below.
  await pick('选择收款银行', 0, '招商银行')
  // The space here and the brackets in the remark must not reach the server: it gets `8801` and
  // `定金全`.
  await user.type(fields('选择输入交易凭证')[0]!, '88 01')
  await user.type(fields('备注信息（最大可输入字数255个）')[1]!, '定金(全)')
  // `getByRole` fails on two matches, so this also shows that the first voucher has no picture
  // left.
  await user.click(payment.getByRole('button', { name: '删除图片' }))
  await user.click(payment.getAllByRole('button', { name: '添加图片' })[1]!)
  await user.click(await (await inView('qdrCustomAlertView')).findByText('客户经理凭证-1'))
  await payment.findByRole('button', { name: '删除图片' })
  await tap('确认收款')
  expect(await readAlert()).toBe('收款金额必须大于或等于1771.2元，请重新编辑！')
  expect(sent(path)).toEqual([])

  // A changed repair reloads the payment. The entries must stay.
  tellChange('repair')
  await vi.waitFor(() => expect(sent('/app/artLacquer/getUnpaidInfoDetail')).toHaveLength(2))
  // This is appended to the 1800 typed before the reload. Had the entry been lost, the amount sent
  // would not be 1800.50.
  await user.type(fields('输入收款金额')[1]!, '.50')
  await user.clear(fields('输入收款金额')[0]!)
  await user.type(fields('输入收款金额')[0]!, '-20')
  loseAnswersOf(path)
  await tap('确认收款')
  expect(await readAlert()).toContain('没有收到服务器的确认')
  // The button has to go, or the user could send the same receipt again.
  await vi.waitFor(() => expect(payment.queryByText('确认收款')).toBeNull())

  const [{ orderNumber, receiptDetails } = {}] = sent(path)
  expect(JSON.parse(receiptDetails!)).toEqual([
    expect.objectContaining({ payType: 'CASH', amount: '-20', bankCode: '', voucherPicture: '' }),
    {
      payType: 'TRANSFER_ACCOUNTS',
      bankCode: '招商银行',
      amount: '1800.50',
      transferTime: expect.stringMatching(/^\d{4}-\d\d-\d\d$/),
      replyCode: '8801',
      voucherPicture: expect.stringMatching(/^http.+svg$/),
      remarks: '定金全',
      orderNumber,
    },
  ])
  // One record for each voucher: the receipt was booked, although its answer got lost.
  expect(received(orderNumber)).toHaveLength(2)
  goBack()
  await vi.waitFor(() => expect(list.queryByText(orderNumber!)).toBeNull())
  await user.click(list.getByText('已处理'))
  await list.findByText(orderNumber!)
})

// The fields of a request arrive as texts, even the calculated total. Inside the JSON of
// `receiptDetails`, a receipt keeps the typed text, while a refund is a negative number.
test.each([
  ['修补单', '收款', '200', '/app/artLacquer/repaymentArtRepair', { allAmount: '200' }],
  ['退款单', '退款', '2138.4', '/app/artLacquer/cancelUnpaidInfo', { orderType: 'CANCEL_ORDER' }],
])('finance settles a %s by its %s of %s', async (kind, word, amount, path, fields) => {
  const { world, payment, user, tap, sent, isClosed } = await openFirstPayment('finance', kind, finance)
  // Must be read before the settlement, since the check below compares the change.
  const balance = balanceOf(world, 'store 301')
  await user.click(await payment.findByPlaceholderText(`选择${word}方式`))
  await user.click(await screen.findByText('门店预存款'))
  await user.type(payment.getByPlaceholderText(`输入${word}金额`), amount)
  if (word === '退款') {
    await tap('确认退款')
    // Only a refund asks first. After a no, nothing may be sent, and the button must still work.
    await answer('是否已完成退款操作？', 'no')
    expect(sent(path)).toEqual([])
    await tap('确认退款')
    await answer('是否已完成退款操作？', 'yes')
  } else await tap('确认收款')
  await isClosed()
  expect(sent(path)).toEqual([expect.objectContaining(fields)])
  // A receipt takes the money out of the store's pre-deposit, and a refund puts it back.
  const change = word === '退款' ? Number(amount) : -Number(amount)
  expect(balanceOf(world, 'store 301')).toBe(sum([balance, change]))
  const [entry] = JSON.parse(sent(path)[0]!.receiptDetails!) as { amount: unknown }[]
  expect(entry!.amount).toBe(word === '退款' ? -Number(amount) : amount)
})

// Neither kind is a deposit, which can't be returned to the customer manager. The two requests
// name the payment in different fields, so the test takes whichever is filled.
test.each([
  ['首款单', '/app/artLacquer/cancelOrderUnpaid'],
  ['修补单', '/app/artLacquer/cancelrepairUnpaid'],
])('a %s goes back to its customer manager', async (kind, path) => {
  const { list, user, tap, sent, isClosed } = await openFirstPayment('finance', kind, finance)
  await tap('取消支付')
  await answer('取消支付后，需要客户经理重新提交，确定取消支付吗？', 'yes')
  await isClosed()
  const [{ orderNumber, repairOrderNo } = {}] = sent(path)
  await vi.waitFor(() => expect(list.queryByText((orderNumber ?? repairOrderNo)!)).toBeNull())
  await user.click(list.getByText('已取消'))
  await list.findByText((orderNumber ?? repairOrderNo)!)
})

// The screen asks for an amount, then compares it with the minimum, and only then wants a way to
// pay. Typing `00` after the refused 10 makes 1000.
test('a boss pays a part of what was left to him from the pre-deposit of his store', async () => {
  const { payment, user, tap, sent, isClosed } = await openFirstPayment('boss', '首款单')
  await tap('支付')
  expect(toasts[0]?.text).toBe('请输入付款金额！')
  const amount = payment.getByPlaceholderText('输入支付金额')
  await user.type(amount, '10')
  await tap('支付')
  expect(await readAlert()).toMatch(/^您输入的金额小于最低付款金额\d+/)
  expect(questions).toEqual([])
  await user.type(amount, '00')
  await tap('支付')
  expect(toasts[0]?.text).toBe('请选择付款方式！')
  await tap('门店预存款')
  await tap('支付')
  await isClosed()
  expect(toasts[0]?.text).toBe('支付成功！！！')
  expect(sent('/app/order/handle/payCredit')).toEqual([
    expect.objectContaining({ payType: 'ST_PREPAY', payAmount: '1000' }),
  ])
})

test('what was paid on another phone is not paid again', async () => {
  const { world, payment, user, tap, sent } = await openFirstPayment('boss', '首款单')
  await user.type(payment.getByPlaceholderText('输入支付金额'), '1000')
  await tap('门店预存款')
  const left = artOrders(world).flatMap(({ payments }) => payments)
  // Settles whatever is left to a boss, the opened payment included, without telling the screen.
  // The tap must notice this itself before it sends `payCredit`.
  for (const one of left) if (one.artPayment?.leftTo === 'ONLINE') one.status = 'FINISHED'
  await tap('支付')
  await vi.waitFor(() => expect(toasts[0]?.text).toBe('该笔支付已变更，请核对后再操作！'))
  await vi.waitFor(() => expect(payment.queryByText('支付')).toBeNull())
  expect(sent('/app/order/handle/payCredit')).toEqual([])
})

/** Returns the payments that nobody has settled yet, each with its order. */
const unsettledPayments = (world: World) =>
  artOrders(world).flatMap(order =>
    order.payments
      .filter(({ artPayment, status }) => artPayment?.leftTo && status === 'UNPAID')
      .map(left => ({ order, left })),
  )
/**
 * One cash payment covers the whole total, so the finished payment has records to match its state.
 */
const paidFields = ({ total: amount, placedAt: time }: Order) => ({
  status: 'FINISHED' as const,
  payments: [{ payType: 'CASH', amount, time }],
})

function replaceByPaidPayment(world: World) {
  for (const { order, left } of unsettledPayments(world)) {
    // The copy needs a number of its own and takes its paid state from `paidFields`, which
    // overrides the unpaid one. The loop runs over a list made beforehand, so it doesn't reach the
    // copies.
    order.payments.push({ ...left, ...paidFields(left), orderNumber: `${left.orderNumber}0` })
    left.status = 'CANCELED'
  }
}

function payAndCancelOrder(world: World) {
  for (const { order, left } of unsettledPayments(world)) {
    // Changes the backend's own object, so the next request for this payment sees it as paid.
    Object.assign(left, paidFields(left))
    order.status = 'CANCELED'
  }
}

const isOver = '该笔支付已取消，无需再操作！'
/**
 * Finance may hold a voucher for money that did arrive, so it is told to ask the customer manager.
 * The boss only learns that nothing is left to do.
 */
const mayHaveArrived = '该笔支付已取消！若凭证中的款项已到账，请联系客户经理核对。'

test.each([
  ['finance', 'was taken back, and received in another', replaceByPaidPayment, finance, mayHaveArrived],
  ['boss', 'was taken back, and received in another', replaceByPaidPayment, {}, isOver],
  ['finance', 'came in before another pays all back', payAndCancelOrder, finance, mayHaveArrived],
])('%s pays nothing back for a payment that %s', async (name, _, change, extras, said) => {
  // The change happens between the list and the payment, so a row that is already out of date gets
  // opened.
  const { list, payment } = await openFirstPayment(name, '首款单', extras, ({ world }) => change(world))
  // Waiting for this text first matters: on a screen that is still loading, the check below would
  // pass without proving anything.
  await payment.findByText(said)
  expect(payment.queryByText(/^本次应|^应退金额|^确认|^申请/)).toBeNull()
  goBack()
  await vi.waitFor(() => expect(list.queryByText('首款单')).toBeNull())
})

test('after a request without an answer a boss sees the payment anew before he can ask again', async () => {
  const { payment, tap, sent, world, received, isClosed } = await openFirstPayment('boss', '退款单')
  const path = '/app/artLacquer/cancelUnpaidInfoOfOnline'
  world.answer(path, { status: 500 })
  world.answer('/app/artLacquer/getUnpaidInfoDetail', {})
  // Of the two answers set for loading, the failing one comes second. The check before the request
  // still passes, and the reload after the failed request doesn't.
  world.answer('/app/artLacquer/getUnpaidInfoDetail', { status: 500 })
  await tap('申请退款')
  expect(await readAlert()).toContain('您的操作超时了')
  await payment.findByText('重新加载')
  // As long as the state is unknown, the user can only reload, not ask for the refund again.
  expect(payment.queryByText('申请退款')).toBeNull()
  await tap('重新加载')
  await tap('申请退款')
  await isClosed()
  expect(toasts[0]?.text).toBe('提交成功！！！')
  // The second request is the one that counts, and the money has gone back once.
  expect(received(sent(path)[1]!.orderNumber)).toHaveLength(1)
})
