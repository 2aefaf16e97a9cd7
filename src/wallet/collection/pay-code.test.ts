/*
 * Checks how a payment by code is created, asked about and settled. The table tests
 * `findPaymentResult` alone, the tests after it use the popup in which the same payer can be
 * charged again, and the last two use a small screen of their own whose charge is settled by one
 * payment. Tests prepare the backend's answers or decide for the payer, then move the faked
 * intervals on so that the app asks again. Stored codes outlast a closed popup, and several tests
 * depend on that.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import { readQrCode } from '../../../test/qr-code'
import { screen, startTestApp } from '../../../test/app'
import { setNow } from '../../../test/clock'
import { decide, signInAs } from '../../../test/sign-in'
import { settings } from '@/core/app/settings'
import { questions, toasts } from '@/platform/dialogs'
import { page, registerScreens } from '@/platform/screens'
import { share, installedShareApps } from '@/platform/sharing'
import { store } from '@/platform/store'
import { goBack } from '@/platform/views'
import { chargeForCollection } from './collection'
import PayCode from './PayCode.vue'
import { findPaymentResult, type CodeKind } from './pay-code'
import { usePayCode } from './use-pay-code'

// Vitest lifts this call above the imports, so the app's own code gets the mocked module too.
vi.mock('@/platform/sharing')

let app: Awaited<ReturnType<typeof startTestApp>>

beforeEach(async () => {
  // The date isn't faked along with the intervals. The test about expired codes moves it
  // separately with `setNow`.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  app = await startTestApp()
  await signInAs('seller')
  return () => vi.useRealTimers()
})

const collection = {
  payer: { cusId: 4001, cusName: '王女士', cusPhone: '13800004001', customerType: 'MEMBER' },
  seller: { sellerId: 105, sellerName: '何经理', sellerPhone: '13900000105' },
  amount: '1200.5',
  remark: '定金',
}

/**
 * `more` is spread last, so a test can replace the payer or add a `topUp`. The result holds the
 * popup and the promise of its answer: "paid", or undefined if it was closed.
 */
const showCode = (kind: CodeKind, more: object = {}) =>
  app.ask({ view: 'commonview/qdrPayCodeView', extrasobj: { ...collection, kind, ...more } })

/** Switches to the test server and to payments without Allinpay. */
function payDirectly() {
  store.set('SURL', settings.testServerUrl)
  store.set('isPayMethodWithTL', 'YS')
}

/** Waits until the app has asked the server again. */
async function nextQuestion() {
  const before = app.world.log.length
  await vi.waitFor(
    () => {
      // Time moves on only while no request has come, since a further step could set off a second
      // question and the exact count below would never fit. Vitest's `waitFor` also advances faked
      // timers by its interval at each check, so an interval of 1 ms keeps that extra time small.
      if (app.world.log.length === before) vi.advanceTimersByTime(3000)
      expect(app.world.log.length).toBe(before + 1)
    },
    { interval: 1, timeout: 10_000 },
  )
}

/**
 * These two channels get their content as JSON text and WeChat gets an object, so both branches of
 * `parseChannelRecord` are used.
 */
const allinpay = (orderStatus: number) => JSON.stringify({ orderStatus })
const alipay = (response: object) => JSON.stringify({ alipay_trade_query_response: response })

// A row without a text stands for a payment that is still open. State 99, for example, has no
// entry in `resultTexts`, so it counts as open just like 1 and 7. Allinpay's state 5 counts as
// paid, whereas WeChat's REFUND doesn't.
test.each<[CodeKind, unknown, string | undefined, isPaid?: boolean]>([
  ['H5_CASHIER_VSP_ORG', allinpay(1), undefined],
  ['H5_CASHIER_VSP_ORG', allinpay(99), undefined],
  ['H5_CASHIER_VSP_ORG', allinpay(7), undefined],
  ['H5_CASHIER_VSP_ORG', allinpay(4), '支付成功', true],
  ['H5_CASHIER_VSP_ORG', allinpay(5), '支付成功', true],
  ['H5_CASHIER_VSP_ORG', allinpay(8), '支付成功', true],
  ['H5_CASHIER_VSP_ORG', allinpay(3), '交易失败'],
  ['H5_CASHIER_VSP_ORG', allinpay(6), '交易关闭'],
  ['H5_CASHIER_VSP_ORG', null, undefined],
  ['WXQRCODE', { trade_state: 'USERPAYING' }, undefined],
  ['WXQRCODE', { trade_state: 'SUCCESS' }, '支付成功', true],
  ['WXQRCODE', { trade_state: 'REFUND' }, '交易失败！'],
  ['ZFBQRCODE', alipay({ code: '40004' }), undefined],
  ['ZFBQRCODE', alipay({ code: '10000', trade_status: 'WAIT_BUYER_PAY' }), undefined],
  ['ZFBQRCODE', alipay({ code: '10000', trade_status: 'TRADE_SUCCESS' }), '支付成功', true],
  ['ZFBQRCODE', alipay({ code: '10000', trade_status: 'TRADE_FINISHED' }), '交易结束！'],
])('%s with %j has ended as %s', async (kind, content, text, isPaid = false) => {
  // With Allinpay, `findPaymentResult` would ask for `getOrderStatus` whatever the kind, and the
  // answer prepared for `orderquery` would go unused.
  if (kind !== 'H5_CASHIER_VSP_ORG') payDirectly()
  const path = {
    H5_CASHIER_VSP_ORG: 'tonglianPay/getOrderStatus',
    WXQRCODE: 'wechatpay/orderquery',
    ZFBQRCODE: 'alipay/orderquery',
  }[kind]
  app.world.answer(`/app/${path}`, { body: { code: 0, message: '操作成功', content } })
  // For an open payment, `text &&` makes the expected value undefined, which is what the function
  // returns.
  expect(await findPaymentResult({ kind, orderNumber: 'QR1' })).toEqual(text && { isPaid, text })
})

test('a payment is noticed though questions before it failed or were refused', async () => {
  const { popup, answer } = await showCode('H5_CASHIER_VSP_ORG')
  const code = await readQrCode(await popup.findByRole('img', { name: '付款码' }))
  expect(code).toMatch(/\/qdrPay\?bizOrderNo=QR\d+$/)
  popup.getByText('王女士138****4001')

  app.world.answer('/app/tonglianPay/getOrderStatus', { status: 502 })
  await nextQuestion()
  await popup.findByText(/请勿重复收款/)
  app.world.answer('/app/tonglianPay/getOrderStatus', { body: { code: -1, message: '系统繁忙' } })
  await nextQuestion()
  // The first of these two questions gets the refusal. The second gets an ordinary answer again,
  // which must take the warning away.
  await nextQuestion()
  await popup.findByText('【微信/支付宝】扫一扫，向我付钱！')

  await decide('微信支付')
  await nextQuestion()
  expect(await answer).toBe('paid')
  expect(toasts[0]?.text).toBe('支付成功！')
  expect(app.sent('/app/tonglianPay/advancePayment/pay')).toEqual([
    expect.objectContaining({
      storeId: '301',
      structureCode: 'ASC001',
      salesConsultId: '105',
      customerId: '4001',
      customerType: 'MEMBER',
      payAmount: '1200.5',
      payMethod: 'H5_CASHIER_VSP_ORG',
    }),
  ])
})

test('after some minutes the seller reads that nobody asks any more', async () => {
  const { popup } = await showCode('H5_CASHIER_VSP_ORG')
  await popup.findByRole('img', { name: '付款码' })
  // 90 steps of 3000 ms are about four and a half minutes on the faked clock.
  for (let question = 0; question < 90; question++) await nextQuestion()
  await vi.waitFor(() => {
    vi.advanceTimersByTime(3000)
    popup.getByText(/之后到账的付款请在【收款记录】中查看/)
  })
  // Another minute would have room for many more questions, so the unchanged count of 90 shows
  // that the asking has stopped.
  vi.advanceTimersByTime(60_000)
  expect(app.sent('/app/tonglianPay/getOrderStatus')).toHaveLength(90)
})

test('a channel has one code at a time; after a failed payment it makes a new one', async () => {
  payDirectly()
  const { popup, answer } = await showCode('ZFBQRCODE')
  await popup.findByText('【支付宝扫码】支付')
  await popup.findByRole('img', { name: '付款码' })
  const alipay = popup.getByRole('button', { name: '支付宝' })
  // The code of this channel is still open, so the click brings a hint and no second payment.
  await app.user.click(alipay)
  expect(toasts[0]?.text).toBe('【支付宝】付款二维码已生成了，请等待付款结果！')

  await decide('拒绝支付')
  await nextQuestion()
  await popup.findByText('交易关闭，支付失败！')
  await app.user.click(alipay)
  await popup.findByRole('img', { name: '付款码' })
  // One request came from opening the popup and one from the click after the failure. The click in
  // between sent none.
  expect(app.sent('/app/alipay/advancePayment/pay')).toHaveLength(2)

  app.world.answer('/app/wechatpay/advancePayment/pay', { body: { code: -1, message: '' } })
  await app.user.click(popup.getByRole('button', { name: '微信' }))
  await popup.findByText('获取付款码失败，请重试！')
  await app.user.click(popup.getByText('重试'))
  await popup.findByRole('img', { name: '付款码' })
  goBack()
  expect(await answer).toBeUndefined()
  // After the popup has closed, a further step of the clock must not ask about the WeChat code.
  vi.advanceTimersByTime(3000)
  expect(app.sent('/app/wechatpay/orderquery')).toHaveLength(0)
})

test('before a payer gets another code, the seller learns whether he has paid the one that was closed', async () => {
  const created = () => app.sent('/app/tonglianPay/advancePayment/pay').length
  const first = await showCode('H5_CASHIER_VSP_ORG')
  await first.popup.findByRole('img', { name: '付款码' })
  goBack()
  await decide('微信支付')
  // Codes are kept by user and payer. Here the owner changes from "100,MEMBER,4001" to
  // "100,MEMBER,4002", so the paid code of the first payer raises no question.
  await showCode('H5_CASHIER_VSP_ORG', { payer: { ...collection.payer, cusId: 4002 } })
  await vi.waitFor(() => expect(created()).toBe(2))
  goBack()

  // While the earlier code can't be checked, no new one is created. The popup offers another try
  // instead.
  app.world.answer('/app/tonglianPay/getOrderStatus', { status: 502 })
  const { answer } = await showCode('H5_CASHIER_VSP_ORG')
  await app.user.click(await screen.findByText('重试'))
  await vi.waitFor(() =>
    expect(questions[0]?.text).toBe('王女士已支付之前的付款码（¥1200.5），确认再次收款吗？'),
  )
  questions[0]!.answer('no')
  expect(await answer).toBe('paid')
  expect(created()).toBe(2)
  // `askWhetherToChargeAgain` forgets codes whose end is known, whatever the seller answers. So
  // this time a code appears without a question.
  await showCode('H5_CASHIER_VSP_ORG')
  await vi.waitFor(() => expect(created()).toBe(3))
})

test('a closed code that the server no longer knows stands in the way until its time is over', async () => {
  const state = '/app/tonglianPay/getOrderStatus'
  const unknown = { body: { code: -1, message: '订单不存在' } }
  const first = await showCode('H5_CASHIER_VSP_ORG')
  await first.popup.findByRole('img', { name: '付款码' })
  goBack()
  app.world.answer(state, unknown)
  await showCode('H5_CASHIER_VSP_ORG')
  const retry = await screen.findByText('重试')

  // An Allinpay code lasts 24 hours, so after 25 hours a refusal by the server counts as expiry
  // and no longer as an error.
  setNow(Date.now() + 25 * 3_600_000)
  // A failed request says nothing about the payment, so even after the expiry it must not clear
  // the way. Only the refusal that follows does.
  app.world.answer(state, { status: 502 })
  await app.user.click(retry)
  await vi.waitFor(() => expect(app.sent(state)).toHaveLength(2))
  app.world.answer(state, unknown)
  await app.user.click(await screen.findByText('重试'))
  await screen.findByRole('img', { name: '付款码' })
  expect(app.sent('/app/tonglianPay/advancePayment/pay')).toHaveLength(2)
})

test('a closed code of which too little is known does not stand in the way of the next', async () => {
  const first = await showCode('H5_CASHIER_VSP_ORG')
  await first.popup.findByRole('img', { name: '付款码' })
  goBack()
  const codes = store.list('shownPayCodes')
  // The owner still matches the charge, so it is the filter in `storedPayCodes` that keeps these
  // records from blocking the new code. The cast is needed because required fields are missing.
  store.set('shownPayCodes', codes.map(({ owner }) => ({ owner })) as typeof codes)
  const next = await showCode('H5_CASHIER_VSP_ORG')
  await next.popup.findByRole('img', { name: '付款码' })
})

test('a top-up names its account and the payer, whose link goes to a chat', async () => {
  const path = '/app/tonglianPay/recharge/pay'
  // The answer is held back so that the link can be tapped before there is a code to share.
  const release = app.world.answer(path, {
    delay: Infinity,
    body: { code: 0, content: '{"bizOrderNo":"QR7"}' },
  })
  const { popup } = await showCode('H5_CASHIER_VSP_ORG', { topUp: 'SELLER_PRE_DEPOSIT' })
  const shareLink = await popup.findByText('分享付款链接')
  await app.user.click(shareLink)
  expect(toasts[0]?.text).toBe('付款链接异常，请关闭弹窗，重新生成二维码！')
  release()
  await popup.findByRole('img', { name: '付款码' })
  // The whole request is compared, so the fields of an advance receipt, such as `customerId`, must
  // not slip into a top-up.
  expect(app.sent(path)).toEqual([
    {
      userId: '100',
      identityType: '0',
      cityId: '1',
      money: '1200.5',
      remarks: '定金',
      payMethod: 'H5_CASHIER_VSP_ORG',
      paymentType: 'SELLER_PRE_DEPOSIT',
      customerName: '4001,王女士,13800004001',
    },
  ])

  vi.mocked(installedShareApps).mockResolvedValue(['weixin'])
  // The first attempt to share fails, and the user must read the reason.
  vi.mocked(share).mockRejectedValueOnce(new Error('已取消'))
  await app.user.click(shareLink)
  await vi.waitFor(() => expect(questions[0]?.text).toBe('分享失败：已取消'))
  expect(share).toHaveBeenCalledWith(
    'weixin',
    expect.objectContaining({
      title: '【Quendry-何经理】将为您下单，请微信付款哦！',
      content: '付款人：王女士138****4001；金额：¥1200.5；备注：定金',
      href: `${settings.paymentPageUrl}?bizOrderNo=QR7`,
      scene: 'WXSceneSession',
    }),
  )
})

/** A screen for something that is paid only once. Its codes are in a popup that can close. */
const paid = vi.fn()
const isPopupOpen = ref(true)
/**
 * Set while `door` is being set up, so it can be used only after `openDoor`. Each visit replaces
 * it.
 */
let codes: ReturnType<typeof usePayCode>
const door = defineComponent(() => {
  // Overwriting `again` turns the collection into a charge that one payment settles. The owner
  // stays the same, so a later visit finds the codes of an earlier one.
  codes = usePayCode(
    { ...chargeForCollection(collection), again: undefined },
    { paid, paidText: '确认收货成功！' },
  )
  // The codes belong to the screen and not to the popup, so hiding the popup doesn't discard them.
  return () =>
    isPopupOpen.value && h(PayCode, { of: codes, records: '已完成', prompt: '微信扫一扫，向我付钱！' })
})
registerScreens({ door: page(async () => ({ default: door })) })

/**
 * `paid` and `isPopupOpen` are shared by the tests below, so calls and a closed popup from one
 * visit must not carry over into the next.
 */
async function openDoor() {
  paid.mockClear()
  isPopupOpen.value = true
  return app.open({ view: 'door' })
}
const askedAbout = () => app.sent('/app/tonglianPay/getOrderStatus').map(({ outTradeNo }) => outTradeNo)
const created = () => app.sent('/app/tonglianPay/advancePayment/pay').length

test('what is paid once is paid by any of its codes, though it was replaced, the popup has gone and questions failed', async () => {
  const popup = await openDoor()
  expect(await codes.renew('WXQRCODE')).toBe(true)
  await popup.findByText('微信扫一扫，向我付钱！')
  expect(await codes.renew('ZFBQRCODE')).toBe(true)
  // A prepared answer serves one request, and each of the two codes is asked about, so two
  // failures are needed.
  for (const _ of [1, 2]) app.world.answer('/app/tonglianPay/getOrderStatus', { status: 502 })
  vi.advanceTimersByTime(3000)
  await popup.findByText('暂时查不到付款结果，请勿重复收款！')
  expect(new Set(askedAbout()).size).toBe(2)

  isPopupOpen.value = false
  // Keeps the app asking although the popup is gone.
  codes.follow()
  await decide('微信支付')
  await vi.waitFor(() => {
    vi.advanceTimersByTime(3000)
    expect(paid).toHaveBeenCalled()
  })
  expect(toasts[0]?.text).toBe('确认收货成功！')
  const questions = askedAbout().length
  // 9000 ms would be time for three more rounds. The counts below must not grow, since the charge
  // is settled and both calls answer without a request.
  vi.advanceTimersByTime(9000)
  expect([await codes.isPaid(), await codes.renew('WXQRCODE')]).toEqual([true, false])
  expect(paid).toHaveBeenCalledOnce()
  expect([askedAbout().length, created()]).toEqual([questions, 2])
})

test('nothing is collected in another way before it is known that no code was paid, also one of an earlier visit', async () => {
  await openDoor()
  expect(await codes.isPaid()).toBe(false)
  await codes.renew('WXQRCODE')
  goBack()
  // This visit has created no code itself. It has to find the one from the visit before in the
  // store.
  await openDoor()
  app.world.answer('/app/tonglianPay/getOrderStatus', { status: 502 })
  // An unknown outcome is thrown, not returned as false: a caller that read false could collect
  // the money a second time.
  await expect(codes.isPaid()).rejects.toThrow('暂时查不到付款结果，请勿重复收款！')
  app.world.answer('/app/tonglianPay/getOrderStatus', { status: 502 })
  expect(await codes.renew('ZFBQRCODE')).toBe(false)
  expect(await codes.isPaid()).toBe(false)

  await decide('微信支付')
  // `renew` asks about the earlier code first, finds it paid, reports that through `paid` and
  // creates nothing, so the count stays at 1.
  expect(await codes.renew('ZFBQRCODE')).toBe(false)
  expect(paid).toHaveBeenCalledOnce()
  expect(created()).toBe(1)
})
