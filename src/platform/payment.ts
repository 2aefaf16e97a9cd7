import { registerPlugin } from '@capacitor/core'
import { hasApp, inOtherApp } from './other-app'
import { failureOf } from './phone-failure'
import { simulation } from './simulation'
import { hasWeChat, openMiniProgram, WeChat, type MiniProgram } from './wechat'

export type PayChannel = 'wxpay' | 'alipay'

/** What the back-end prepares for WeChat Pay. */
export interface WeChatOrder {
  appid: string
  noncestr: string
  package?: string
  partnerid: string
  prepayid: string
  timestamp: string | number
  sign: string
}

export interface PayResult {
  /** "unknown": the user came back, and the channel said nothing. He may have paid. */
  outcome: 'paid' | 'cancelled' | 'failed' | 'unknown'
  /** Why it failed, for the user, when the channel tells. */
  message?: string
}

/** The native halves hand the order to Alipay's kit, and give the code with which it answers. */
export interface AlipayPlugin {
  pay(options: { order: string }): Promise<{ status: string }>
}

const Alipay = registerPlugin<AlipayPlugin>('Alipay', { web: async () => (await simulation()).alipay })

/** The channels whose apps the phone has. */
export async function payChannels() {
  const isThere: Record<PayChannel, boolean> = { wxpay: await hasWeChat(), alipay: await hasApp('alipay') }
  return (Object.keys(isThere) as PayChannel[]).filter(channel => isThere[channel])
}

const unknown: PayResult = { outcome: 'unknown' }

export function payWithWeChat(order: WeChatOrder) {
  const payment = WeChat.sendPaymentRequest({
    partnerId: order.partnerid,
    prepayId: order.prepayid,
    nonceStr: order.noncestr,
    // The plugin takes a text alone.
    timeStamp: String(Math.trunc(Number(order.timestamp))),
    package: order.package || 'Sign=WXPay',
    sign: order.sign,
  })
  return orFailure(
    inOtherApp<PayResult>(
      payment.then(() => ({ outcome: 'paid' })),
      unknown,
    ),
  )
}

/** The codes of Alipay that say for certain how a payment has ended; with any other the user may have paid. */
const alipayEnds: Partial<Record<string, PayResult>> = {
  9000: { outcome: 'paid' },
  6001: { outcome: 'cancelled' },
  4000: { outcome: 'failed' },
  // The phone was not connected.
  6002: { outcome: 'failed' },
}

/** Alipay takes the text as the back-end made it. */
export function payWithAlipay(order: string) {
  const payment = Alipay.pay({ order })
  return orFailure(
    inOtherApp(
      payment.then(({ status }) => alipayEnds[status] ?? unknown),
      unknown,
    ),
  )
}

/** Pays in a mini program of WeChat. It takes the order in its address and hands back "paid", or why it was not. */
export function payInMiniProgram({ path, ...program }: MiniProgram, order: WeChatOrder) {
  const fields = Object.entries(order).map(([name, value]) => [name, String(value)])
  const answer = openMiniProgram({ ...program, path: `${path}?${new URLSearchParams(fields)}` })
  return orFailure(
    answer.then(said => {
      if (said === 'paid') return { outcome: 'paid' }
      return said ? { outcome: 'failed', message: said } : unknown
    }),
  )
}

const orFailure = (payment: Promise<PayResult>) =>
  payment.catch((error): PayResult => ({
    outcome: failureOf(error).reason === 'cancelled' ? 'cancelled' : 'failed',
  }))
