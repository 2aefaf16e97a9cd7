/*
 * Checks the page behind a payment link, which asks who pays, asks for the cashier's address and
 * then leaves for it. `leaveFor` records the departure, and the requests go to the simulated
 * back-end of a newly started app. `answers` prepares both requests and has to run before `open`,
 * because the page begins to ask without a tap.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { startTestApp } from '../../test/app'
import { readQrCode } from '../../test/qr-code'
import { signInAs } from '../../test/sign-in'
import { openWebPage } from '../../test/web-page'
import PayPage from './PayPage.vue'
import { webSettings } from './settings'

let app: Awaited<ReturnType<typeof startTestApp>>
beforeEach(async () => void (app = await startTestApp()))

const open = (query: string) => openWebPage(PayPage, `/productPromotion/qdrPay${query}`)
const cashier = 'https://cashier.example/pay'
const payerPath = '/app/tonglianPay/getOrderDetail'
const cashierPath = '/app/tonglianPay/payBySMS'

const answers = (payer: { status?: number; body?: object }) => {
  app.world.answer(payerPath, payer)
  app.world.answer(cashierPath, { body: { code: 0, content: cashier } })
}

test('the code of a collection leads to the cashier, and the app hears of the payment', async () => {
  // Just the intervals are faked, so the app's wait for the payment can be skipped below while
  // timeouts run as usual.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  await signInAs('seller')
  const payer = { cusId: 4001, cusName: '王女士', cusPhone: '13800004001', customerType: 'MEMBER' }
  const seller = { sellerId: 105, sellerName: '何经理', sellerPhone: '13900000105' }
  const extrasobj = { payer, seller, amount: '100', remark: '', kind: 'H5_CASHIER_VSP_ORG' }
  const { popup, answer } = await app.ask({ view: 'commonview/qdrPayCodeView', extrasobj })
  const link = await readQrCode(await popup.findByRole('img', { name: '付款码' }))

  const { leaveFor } = openWebPage(PayPage, link!)
  await vi.waitFor(() => expect(leaveFor).toHaveBeenCalled())
  const choices = await fetch(leaveFor.mock.calls[0]![0]).then(page => page.text())
  expect(choices).toContain('¥100')
  await fetch(`${leaveFor.mock.calls[0]![0]}&way=微信支付`)
  vi.advanceTimersByTime(3000)
  expect(await answer).toBe('paid')
})

// `%26` is an encoded `&`, so both requests must carry the order number 'A&1' uncut. A payer in a
// good answer comes first, then the one in the link, here L1. In the last row code 1 makes the
// answer's P1 invalid, and the default payer is used.
test.each([
  ['?bizOrderNo=A%261', { body: { code: 0, content: { payerId: 'P1' } } }, 'P1'],
  ['?bizOrderNo=A%261&bizUserId=L1', { body: { code: 0, content: { payerId: '' } } }, 'L1'],
  ['?bizOrderNo=A%261&bizUserId=', { status: 500 }, ''],
  ['?bizOrderNo=A%261', { body: { code: 1, content: { payerId: 'P1' } } }, webSettings.defaultPayer],
])('%s leads to the cashier, whatever is known of the payer', async (query, payer, bizUserId) => {
  answers(payer)
  const { leaveFor } = open(query)
  await vi.waitFor(() => expect(leaveFor).toHaveBeenCalledExactlyOnceWith(cashier))
  expect(app.sent(payerPath)).toEqual([{ outTradeNo: 'A&1' }])
  expect(app.sent(cashierPath)).toEqual([{ bizUserId, bizOrderNo: 'A&1' }])
})

test('without a cashier it says why, and tries again for the same payer', async () => {
  answers({ body: { code: 0, content: { payerId: 'P1' } } })
  // Answers for a path are used up in order. The good one from `answers` has to go, or it would
  // come before the two failures.
  app.world.specialAnswers.delete(cashierPath)
  app.world.answer(cashierPath, { status: 404, body: 'no page' })
  app.world.answer(cashierPath, { body: { code: 0, message: '', content: '' } })
  const page = open('?bizOrderNo=A1')
  // `webFailureText` prefers the status text and falls back on the general message, so either may
  // appear.
  await page.findByText(/^(Not Found|请求异常，请联系【Quendry】客服人员！)$/)
  page.getByText('刷新').click()
  await page.findByText('获取信息失败！')
  expect(page.leaveFor).not.toHaveBeenCalled()
  app.world.answer(cashierPath, { body: { code: 0, content: cashier } })
  page.getByText('刷新').click()
  await vi.waitFor(() => expect(page.leaveFor).toHaveBeenCalledWith(cashier))
  // The cashier was asked three times but the payer once: a refresh keeps the payer already found.
  expect(app.sent(payerPath)).toHaveLength(1)
})

test('a link without a payment says so at once', async () => {
  open('').getByText('信息错误，请联系[客户经理]重新发送链接或更换付款方式！')
  expect(app.world.log).toEqual([])
})
