/*
 * Checks how the ways to pay turn what a payment app answers, or its silence, into "paid",
 * "cancelled", "failed" or "unknown". The first test plays whole payments: the simulated app opens
 * a dialog, the test picks an option, and the test back-end reports what has arrived. The later
 * tests put spies on single methods of the simulated plugins, so that the code in `payment.ts`,
 * the wait for the other app and the reading of errors still run around them.
 */
import { expect, test, vi } from 'vitest'
import { alipayAppPayment, weChatAppPayment } from '../../backend/payment/phone-payments'
import { startTestApp } from '../../test/app'
import { comeBack, leaveApp, onPhone, pluginError, noAnswer } from '../../test/phone'
import { choices } from './dialogs'
import {
  installedPaymentApps,
  payInMiniProgram,
  payWithAlipay,
  payWithWeChat,
  type PayResult,
} from './payment'
import * as simulated from './simulated'

test('a payment counts only when the back-end has heard of it', async () => {
  const { world } = await startTestApp()
  const arrived = vi.fn()
  // The caller has already started `payment`, which can't settle while its dialog is open. So this
  // answers the dialog first and awaits the result afterwards. Without an `option`, the dialog
  // gets `undefined`, which counts as cancelled.
  const outcome = async (payment: Promise<PayResult>, option?: number) => {
    await vi.waitFor(() => expect(choices).toHaveLength(1))
    choices[0]!.answer(option)
    return (await payment).outcome
  }
  const [pay, fail, returnSilently] = [0, 1, 2]
  expect(await outcome(payWithWeChat(weChatAppPayment(world, arrived)), fail)).toBe('failed')
  expect(await outcome(payWithWeChat(weChatAppPayment(world, arrived)))).toBe('cancelled')
  expect(await outcome(payWithWeChat(weChatAppPayment(world, arrived)), returnSilently)).toBe('unknown')
  expect(await outcome(payWithAlipay('out_trade_no=unknown'), pay)).toBe('failed')
  // Must stay before the two successful payments: it proves that none of the four outcomes above
  // reached the back-end.
  expect(arrived).not.toHaveBeenCalled()
  expect(await outcome(payWithWeChat(weChatAppPayment(world, arrived)), pay)).toBe('paid')
  expect(await outcome(payWithAlipay(alipayAppPayment(world, arrived)), pay)).toBe('paid')
  expect(arrived).toHaveBeenCalledTimes(2)
})

/**
 * The half second shows the rounding: 1767225600.5 must reach the plugin as the text "1767225600".
 * `package` is left out, so the request has to contain the default "Sign=WXPay".
 */
const order = {
  appid: 'wx1',
  partnerid: '1',
  prepayid: 'pay1',
  noncestr: 'n',
  timestamp: 1_767_225_600.5,
  sign: 's',
}

// The words of the error decide, not its code: "cancelled" in the message gives "cancelled" even
// without a code, and the other errors give "failed".
test.each([
  ['paid', undefined],
  ['cancelled', pluginError('User cancelled', '-2')],
  ['cancelled', pluginError('User cancelled the WeChat operation.')],
  ['failed', pluginError('WeChat error (-1)', '-1')],
  ['failed', pluginError('WeChat returned error code -1.')],
  ['failed', pluginError('WeChat is not installed on this device.')],
])('a payment is %s when WeChat answers with %s', async (outcome, error) => {
  onPhone()
  // `toPhoneFailure` logs errors that match none of its patterns, such as "WeChat error (-1)". The
  // spy keeps them out of the test's output.
  vi.spyOn(console, 'error').mockReturnValue()
  const pay = vi.spyOn(simulated.weChat, 'sendPaymentRequest')
  if (error) pay.mockRejectedValue(error)
  else pay.mockResolvedValue()
  expect(await payWithWeChat(order)).toEqual({ outcome })
  expect(pay.mock.lastCall).toEqual([
    {
      partnerId: '1',
      prepayId: 'pay1',
      nonceStr: 'n',
      timeStamp: '1767225600',
      package: 'Sign=WXPay',
      sign: 's',
    },
  ])
})

test.each([
  ['9000', 'paid'],
  ['6001', 'cancelled'],
  ['4000', 'failed'],
  ['8000', 'unknown'],
  ['6004', 'unknown'],
  ['', 'unknown'],
])('the code "%s" of Alipay says: %s', async (status, outcome) => {
  vi.spyOn(simulated.alipay, 'pay').mockResolvedValue({ status })
  expect(await payWithAlipay('order')).toEqual({ outcome })
})

// `payInMiniProgram` by itself would report a rejection that says "cancelled" as cancelled. For
// "unknown", `openMiniProgram` has to turn that rejection into an answer without text.
test.each([
  [{ extMsg: 'paid' }, { outcome: 'paid' }],
  [{ extMsg: '余额不足' }, { outcome: 'failed', message: '余额不足' }],
  [{}, { outcome: 'unknown' }],
  // A user who leaves the mini program may have paid there.
  [pluginError('User cancelled', '-2'), { outcome: 'unknown' }],
  [pluginError('WeChat is not installed on this device.'), { outcome: 'failed' }],
])('a mini program that answers %j', async (answer, result) => {
  const open = vi.spyOn(simulated.weChat, 'openMiniProgram')
  if (answer instanceof Error) open.mockRejectedValue(answer)
  else open.mockResolvedValue(answer)
  expect(await payInMiniProgram({ id: 'gh_1', path: 'pages/pay', type: 0 }, order)).toEqual(result)
  expect(open.mock.lastCall![0]).toMatchObject({
    username: 'gh_1',
    path: expect.stringMatching(/^pages\/pay\?appid=wx1&.*prepayid=pay1/),
  })
})

test('who comes back from paying without a word may have paid, unless the answer follows at once', async () => {
  vi.useFakeTimers()
  onPhone()
  let answer = () => {}
  const pay = vi.spyOn(simulated.weChat, 'sendPaymentRequest')
  pay.mockImplementationOnce(() => new Promise(resolve => (answer = resolve)))
  pay.mockImplementationOnce(noAnswer)
  const ended = vi.fn()
  // Lets the lazy imports and waiting promises finish, so that the payment is under way before the
  // test leaves the app.
  const start = async () => {
    void payWithWeChat(order).then(ended)
    await vi.dynamicImportSettled()
    await vi.advanceTimersByTimeAsync(0)
  }

  await start()
  // An iPhone may show this app for a moment before it opens WeChat: the user hasn't come back yet.
  leaveApp()
  // This return starts the timer of two seconds, and leaving again clears it. Otherwise the
  // payment would end as "unknown" during the minute away.
  comeBack()
  leaveApp()
  await vi.advanceTimersByTimeAsync(60_000)
  comeBack()
  // Only 1000 of the 2000 milliseconds have passed, so the answer still wins the race.
  await vi.advanceTimersByTimeAsync(1000)
  expect(ended).not.toHaveBeenCalled()
  answer()
  await vi.advanceTimersByTimeAsync(0)
  expect(ended).toHaveBeenLastCalledWith({ outcome: 'paid' })

  await start()
  leaveApp()
  comeBack()
  await vi.advanceTimersByTimeAsync(2000)
  expect(ended).toHaveBeenLastCalledWith({ outcome: 'unknown' })
})

test('only the channels count whose apps the phone has', async () => {
  vi.spyOn(simulated.weChat, 'isInstalled').mockResolvedValue({ installed: false })
  expect(await installedPaymentApps()).toEqual(['alipay'])
})
