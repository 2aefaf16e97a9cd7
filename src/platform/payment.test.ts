import { expect, test, vi } from 'vitest'
import { alipayOrder, wechatOrder } from '../../backend/payment/phone-payments'
import { startTestApp } from '../../test/app'
import { choices } from './dialogs'
import { payWithAlipay, payWithWeChat, type PayResult } from './payment'

test('a payment counts only when the back-end has heard of it', async () => {
  const { world } = await startTestApp()
  const arrived = vi.fn()
  const outcome = async (payment: Promise<PayResult>, option?: number) => {
    await vi.waitFor(() => expect(choices).toHaveLength(1))
    choices[0]!.answer(option)
    return (await payment).outcome
  }
  const [pay, fail, returnSilently] = [0, 1, 2]
  expect(await outcome(payWithWeChat(wechatOrder(world, arrived)), fail)).toBe('failed')
  expect(await outcome(payWithWeChat(wechatOrder(world, arrived)))).toBe('cancelled')
  expect(await outcome(payWithWeChat(wechatOrder(world, arrived)), returnSilently)).toBe('unknown')
  expect(await outcome(payWithAlipay('out_trade_no=unknown'), pay)).toBe('failed')
  expect(arrived).not.toHaveBeenCalled()
  expect(await outcome(payWithWeChat(wechatOrder(world, arrived)), pay)).toBe('paid')
  expect(await outcome(payWithAlipay(alipayOrder(world, arrived)), pay)).toBe('paid')
  expect(arrived).toHaveBeenCalledTimes(2)
})
