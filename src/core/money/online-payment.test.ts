/*
 * Drives `payWithApp` against the simulated back-end and payment apps, and checks whether a
 * payment ends as "paid", "unpaid" or "unanswered". Each test starts a new app with a signed-in
 * seller. `pay` then sends a payment for one requisition, and the test either sets the server's
 * answer or chooses what the simulated app reports.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { findRequisition } from '../../../backend/franchise/orders'
import { screen, startTestApp } from '../../../test/app'
import { signInAs } from '../../../test/sign-in'
import { questions } from '@/platform/dialogs'
import * as simulated from '@/platform/simulated'
import { me } from '../user'
import { payWithApp, type PayMethod } from './online-payment'

let app: Awaited<ReturnType<typeof startTestApp>>

beforeEach(async () => {
  app = await startTestApp()
  await signInAs('seller')
})

const path = '/app/tonglianPay/JMSOrder/pay'
const pay = (payMethod: PayMethod = 'WXAPP') =>
  payWithApp('/JMSOrder/pay', payMethod, {
    ...me(),
    mainPurchaseNo: 'YHD202600021',
    amount: '12.5',
    remarks: '',
    payMethod,
  })
const choose = async (text: string) => app.user.click(await screen.findByText(text))

// A record with code 0 can still be a refusal. The Alipay text fails because `pay` uses WXAPP by
// default, which takes only a record.
test.each([
  [{ code: -1, message: '订单已付清' }, '订单已付清'],
  [{ code: 0, content: null }, '支付异常，请关闭弹窗，刷新订单重试！'],
  [{ code: 0, content: 'app_id=2026&sign=alipay' }, '支付异常，请关闭弹窗，刷新订单重试！'],
  [{ code: 0, content: { result_code: 'FAIL', err_code_des: '商户号异常' } }, '商户号异常'],
])('the answer %j is no payment', async (body, reason) => {
  app.world.answer(path, { body })
  expect(await pay()).toBe('unpaid')
  expect(questions[0]?.text).toBe(reason)
})

test('whoever comes back from the payment app without an outcome may have paid', async () => {
  const payment = pay('ZFBAPP')
  await choose('返回应用，没有结果')
  expect(await payment).toBe('unanswered')
  expect(questions).toEqual([])
})

test('without WeChat nothing is asked of the back-end', async () => {
  vi.spyOn(simulated.weChat, 'isInstalled').mockResolvedValueOnce({ installed: false })
  expect(await pay()).toBe('unpaid')
  expect(questions[0]?.text).toBe('您尚未安装微信客户端')
  expect(app.sent(path)).toEqual([])
})

test('the cashier mini program takes WeChat payments, and its reason counts', async () => {
  // With a cashier set, `payInWeChat` opens the mini program instead of WeChat's own payment, as
  // long as payments pass through Allinpay.
  vi.stubEnv('VITE_MINI_PROGRAM_CASHIER', 'gh_cashier')
  const refused = pay()
  await screen.findByText('模拟收银小程序')
  await choose('支付失败')
  expect(await refused).toBe('unpaid')

  const payment = pay()
  await choose('支付成功')
  expect(await payment).toBe('paid')
  // The list must match in length, too, so the refused try has left no payment behind.
  expect(findRequisition(app.world, 'YHD202600021').payments).toMatchObject([{ money: 12.5 }])
})
