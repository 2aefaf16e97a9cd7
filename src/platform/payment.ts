import { registerPlugin } from '@capacitor/core'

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
  outcome: 'paid' | 'cancelled' | 'failed'
  /** What the channel says about it. */
  message: string
}

/** The native halves wrap the kits of WeChat and Alipay. */
export interface PaymentPlugin {
  getChannels(): Promise<{ channels: PayChannel[] }>
  pay(options: { channel: PayChannel; order: WeChatOrder | string }): Promise<PayResult>
}

const Payment = registerPlugin<PaymentPlugin>('Payment', { web: () => import('./simulated') })

/** The channels whose apps the phone has. */
export const payChannels = async () => (await Payment.getChannels()).channels

export const payWithWeChat = (order: WeChatOrder) =>
  pay('wxpay', {
    ...order,
    package: order.package || 'Sign=WXPay',
    timestamp: Math.trunc(Number(order.timestamp)),
  })

/** Alipay takes the text as the back-end made it. */
export const payWithAlipay = (order: string) => pay('alipay', order)

async function pay(channel: PayChannel, order: WeChatOrder | string): Promise<PayResult> {
  try {
    return await Payment.pay({ channel, order })
  } catch (error) {
    return { outcome: 'failed', message: (error as Error).message }
  }
}
