import { registerPlugin } from '@capacitor/core'
import { whileUserActs } from './dialogs'
import { simulation } from './simulation'
import { openMiniProgram, type MiniProgram } from './wechat'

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

/**
 * The native halves wrap the kits of WeChat and Alipay. Each payment ends with a result, at the latest when the user is
 * back in the app; only one that could not start rejects.
 */
export interface PaymentPlugin {
  getChannels(): Promise<{ channels: PayChannel[] }>
  pay(options: { channel: PayChannel; order: WeChatOrder | string }): Promise<PayResult>
}

const Payment = registerPlugin<PaymentPlugin>('Payment', { web: simulation })

/** The channels whose apps the phone has. */
export const payChannels = async () => (await Payment.getChannels()).channels

export const payWithWeChat = (order: WeChatOrder) =>
  orFailure(
    Payment.pay({
      channel: 'wxpay',
      order: {
        ...order,
        package: order.package || 'Sign=WXPay',
        timestamp: Math.trunc(Number(order.timestamp)),
      },
    }),
  )

/** Alipay takes the text as the back-end made it. */
export const payWithAlipay = (order: string) => orFailure(Payment.pay({ channel: 'alipay', order }))

/** Pays in a mini program of WeChat. It takes the order in its address and hands back "paid", or why it was not. */
export function payInMiniProgram({ path, ...program }: MiniProgram, order: WeChatOrder) {
  const fields = Object.entries(order).map(([name, value]) => [name, String(value)])
  const answer = openMiniProgram({ ...program, path: `${path}?${new URLSearchParams(fields)}` })
  return orFailure(
    answer.then(said => {
      if (said === 'paid') return { outcome: 'paid' }
      return said ? { outcome: 'failed', message: said } : { outcome: 'unknown' }
    }),
  )
}

const orFailure = (payment: Promise<PayResult>) =>
  whileUserActs(payment).catch((error): PayResult => {
    console.error('The payment did not start', error)
    return { outcome: 'failed' }
  })
