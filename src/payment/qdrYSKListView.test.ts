/*
 * Checks which advance receipts and credit accounts can be chosen, first by calling
 * `receiptProblem` directly, then by tapping rows in the popup of a running app. `app.ask` opens
 * the popup with its extras and returns `answer`, a promise that settles once a choice is
 * accepted. The app, its world and the signed-in seller are made anew before each test, so changed
 * server answers stay within one test.
 */
import { beforeEach, expect, test } from 'vitest'
import { usableReceipts } from '../../backend/wallet/receipts'
import { inView, startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import { questions, toasts } from '@/platform/dialogs'
import { findView } from '@/platform/views'
import { receiptProblem, type AdvanceReceipt, type ReceiptQuestion } from './receipts'

let app: Awaited<ReturnType<typeof startTestApp>>

beforeEach(async () => {
  app = await startTestApp()
  await signInAs('seller')
})

const view = 'commonview/qdrYSKListView'

/**
 * The cast is needed because `id` and `payAmount` are left out; `receiptProblem` doesn't read
 * them.
 */
const [ordinary, subsidised, earmarked] = [
  { advOrderNo: 'A' },
  { advOrderNo: 'B', guobuAmount: 30 },
  { advOrderNo: 'C', guobuAmount: 30, actNumber: 'ZK1' },
] as AdvanceReceipt[]

// The promotion is checked before the subsidy: receipt C has both, and for an ordinary order the
// text names “专款专用”, not “国补”. A receipt number in `subsidised` admits only that receipt, so "A"
// still refuses B.
test.each<[AdvanceReceipt | undefined, Partial<ReceiptQuestion>, string]>([
  [ordinary, {}, ''],
  [ordinary, { isZKZY: true }, '请选择“专款专用”的预收款哦！'],
  [earmarked, { isZKZY: true, subsidised: 'any' }, ''],
  [earmarked, {}, '请选择不含“专款专用”的预收款哦！'],
  [subsidised, {}, '请选择不含“国补”的预收款哦！'],
  [subsidised, { subsidised: 'A' }, '请选择不含“国补”的预收款哦！'],
  [subsidised, { subsidised: 'B' }, ''],
  [subsidised, { subsidised: 'any' }, ''],
])('%j for an order %j: "%s"', (receipt, question, problem) => {
  expect(receiptProblem(receipt!, { receipts: [], ...question })).toBe(problem)
})

test('a refused receipt leaves the choice open, its activity explains why, another one is the answer', async () => {
  const receipts = usableReceipts(app.world, 301, 600)
  const { popup, answer } = await app.ask({ view, extrasobj: { receipts, amount: 800 } })
  await popup.findByText('预收款付款（应付：¥800）')

  await app.user.click(popup.getByText('真石漆专供活动'))
  const activity = await inView('qdrCommonView')
  await activity.findByText('¥3,000')
  await app.user.click(activity.getByLabelText('关闭'))

  // The extras leave out `isZKZY`, so a receipt for a promotion is refused with a question and
  // `answer` stays pending.
  await app.user.click(popup.getByText('¥5,000'))
  expect(questions[0]?.text).toBe('请选择不含“专款专用”的预收款哦！')
  questions[0]!.answer('yes')
  await app.user.click(popup.getByText('¥3,000'))
  expect(await answer).toBe(receipts[0]!.advOrderNo)
})

test('an activity that can’t be found leaves everything as it is', async () => {
  const receipts = usableReceipts(app.world, 301, 600)
  const { popup } = await app.ask({ view, extrasobj: { receipts } })
  app.world.answer('/app/goodsCondition/paymentHead/detail', { status: 500 })
  await app.user.click(await popup.findByText('真石漆专供活动'))
  await expect.poll(() => toasts[0]?.text).toBe('没有找到专款活动信息！')
  expect(findView('qdrYSKListView')).toBeDefined()
})

test('a credit account without enough money can’t be chosen', async () => {
  // With 100 due, 99.99 is too little and exactly 100 is enough. A missing limit counts as 0, and
  // the account without `status` isn't listed, despite its 9000.
  const accounts = [
    { accountType: 'OLD', creditLimitAvailable: 9000 },
    { status: true, accountType: 'SHORT', creditLimitAvailable: 99.99 },
    { status: true, accountType: 'EVEN', creditLimitAvailable: 100 },
    { status: true, accountType: 'UNKNOWN' },
  ]
  const { popup, answer } = await app.ask({ view, extrasobj: { accounts, amount: 100 } })
  await app.user.click(await popup.findByText('可用¥99.99'))
  await app.user.click(popup.getByText('可用¥0.00'))
  expect(popup.queryByText('可用¥9,000.00')).toBeNull()
  await app.user.click(popup.getByText('可用¥100.00'))
  // This also proves that the two taps before gave no answer.
  expect(await answer).toBe('EVEN')
})
