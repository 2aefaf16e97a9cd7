import { registerPlugin } from '@capacitor/core'
import { isAppInstalled, waitForOtherApp } from './other-app'
import { toPhoneFailure } from './phone-failure'
import { loadSimulation } from './simulation'
import { isWeChatInstalled, openMiniProgram, WeChat, type MiniProgramPage } from './wechat'

export type PaymentApp = 'wxpay' | 'alipay'

/** The order that the server has prepared for WeChat Pay. */
export interface WeChatPayOrder {
  appid: string
  noncestr: string
  package?: string
  partnerid: string
  prepayid: string
  timestamp: string | number
  sign: string
}

export interface PayResult {
  /** "unknown": the user has come back, but the payment app has sent no answer. The user may have paid. */
  outcome: 'paid' | 'cancelled' | 'failed' | 'unknown'
  /** Why the payment failed, as a text for the user. Missing if the payment app gives no reason. */
  message?: string
}

/**
 * The plugin that passes an order to Alipay's app. Its code is in `android/` and `ios/`. `status` is Alipay's result
 * code.
 */
export interface AlipayPlugin {
  pay(options: { order: string }): Promise<{ status: string }>
}

const Alipay = registerPlugin<AlipayPlugin>('Alipay', { web: async () => (await loadSimulation()).alipay })

export async function installedPaymentApps() {
  const isThere: Record<PaymentApp, boolean> = {
    wxpay: await isWeChatInstalled(),
    alipay: await isAppInstalled('alipay'),
  }
  return (Object.keys(isThere) as PaymentApp[]).filter(channel => isThere[channel])
}

const unknown: PayResult = { outcome: 'unknown' }

export function payWithWeChat(order: WeChatPayOrder) {
  const payment = WeChat.sendPaymentRequest({
    partnerId: order.partnerid,
    prepayId: order.prepayid,
    nonceStr: order.noncestr,
    // The plugin needs whole seconds, as a text.
    timeStamp: String(Math.trunc(Number(order.timestamp))),
    package: order.package || 'Sign=WXPay',
    sign: order.sign,
  })
  return orFailedResult(
    waitForOtherApp<PayResult>(
      payment.then(() => ({ outcome: 'paid' })),
      unknown,
    ),
  )
}

/** Alipay's codes for payments that have certainly ended. With any other code, the user may have paid. */
const alipayResults: Partial<Record<string, PayResult>> = {
  9000: { outcome: 'paid' },
  6001: { outcome: 'cancelled' },
  4000: { outcome: 'failed' },
  // The phone had no connection.
  6002: { outcome: 'failed' },
}

/** `order` is the text that the server has prepared, unchanged. */
export function payWithAlipay(order: string) {
  const payment = Alipay.pay({ order })
  return orFailedResult(
    waitForOtherApp(
      payment.then(({ status }) => alipayResults[status] ?? unknown),
      unknown,
    ),
  )
}

/**
 * Pays in a mini program of WeChat. The address of the program contains the order. The program answers "paid", or why
 * the payment failed.
 */
export function payInMiniProgram({ path, ...program }: MiniProgramPage, order: WeChatPayOrder) {
  const fields = Object.entries(order).map(([name, value]) => [name, String(value)])
  const answer = openMiniProgram({ ...program, path: `${path}?${new URLSearchParams(fields)}` })
  return orFailedResult(
    answer.then(said => {
      if (said === 'paid') return { outcome: 'paid' }
      return said ? { outcome: 'failed', message: said } : unknown
    }),
  )
}

const orFailedResult = (payment: Promise<PayResult>) =>
  payment.catch((error): PayResult => ({
    outcome: toPhoneFailure(error).reason === 'cancelled' ? 'cancelled' : 'failed',
  }))
