import { isShown } from '@/core/app/hidden'
import { safeStorage } from '../kept'
import { webSettings } from '../settings'

// The payer's login and the payment in WeChat.

/** What WeChat's login adds to the page's address. Forwarded links still contain it. */
const loginParameters = /[?&](code|state)=.*/s

/** Returns the address of this page for other people, without the parameters of a WeChat login. */
export const shareableAddress = () => location.href.replace(loginParameters, '')

export const hasLoginCode = () => /[?&]code=/.test(location.href)

/**
 * Returns the payer's WeChat id, which the server writes into the page. Returns an empty text if the server has written
 * none.
 */
export function weChatPayerId() {
  const value = document.querySelector<HTMLInputElement>('#openId')?.value ?? ''
  return /^[\w-]+$/.test(value) ? value : ''
}

/** Opens WeChat's login, which doesn't ask the payer anything and returns to this page. */
export function openWeChatLogin() {
  const query = new URLSearchParams({
    appid: webSettings.wechatAccount,
    redirect_uri: shareableAddress(),
    response_type: 'code',
    scope: 'snsapi_base',
    state: 'STATE',
  })
  location.replace(`${webSettings.wechatLogin}/connect/oauth2/authorize?${query}#wechat_redirect`)
}

const triedKey = 'wechatLoginTried'

/**
 * Opens WeChat's login if the payer's id is missing, and returns whether it does. A login that has brought no id isn't
 * repeated, because the page would never show. If the browser can't store that there was a login, the code in the
 * address proves it.
 */
export function openWeChatLoginOnce() {
  const kept = safeStorage('sessionStorage')
  if (weChatPayerId()) kept.remove(triedKey)
  else if (!kept.get(triedKey) && (kept.set(triedKey, 'yes') || !hasLoginCode())) {
    openWeChatLogin()
    return true
  }
  return false
}

/** What WeChat needs to take a payment. */
interface PaymentFields {
  appId: string
  timeStamp: string
  nonceStr: string
  package: string
  signType: string
  paySign?: string
}

/** The fields of a payment, as the back-end sends them. */
export interface WeChatPayment extends Omit<PaymentFields, 'timeStamp'> {
  timeStamp: string | number
  /** The signature, if WeChat is paid directly. Payments through the processor have `paySign`. */
  sign?: string
}

interface Bridge {
  invoke: (name: string, fields: object, answer: (result: { err_msg?: string }) => void) => void
}

/** Returns WeChat's functions for web pages. WeChat sometimes adds them after the page has loaded. */
const weChatBridge = () =>
  new Promise<Bridge>(resolve => {
    const found = () => (window as { WeixinJSBridge?: Bridge }).WeixinJSBridge
    const known = found()
    if (known) resolve(known)
    else document.addEventListener('WeixinJSBridgeReady', () => resolve(found()!), { once: true })
  })

/** Asks the payer in WeChat for a payment, and returns WeChat's text for how the payment ended. */
export type PaymentFunction = (fields: PaymentFields) => Promise<string | undefined>

const payThroughWeChatBridge: PaymentFunction = async fields => {
  const wechat = await weChatBridge()
  return new Promise(resolve =>
    wechat.invoke('getBrandWCPayRequest', fields, ({ err_msg }) => resolve(err_msg)),
  )
}

/**
 * Returns the function that asks the payer: through WeChat's library if that is switched on and works, or else through
 * WeChat's browser.
 */
export async function loadWeChatPaymentFunction() {
  if (!isShown.libraryPayment) return payThroughWeChatBridge
  try {
    const { loadWeChatLibraryPayment } = await import('./library-payment')
    return (await loadWeChatLibraryPayment()) ?? payThroughWeChatBridge
  } catch (error) {
    console.error(error)
    return payThroughWeChatBridge
  }
}

/**
 * Asks the payer for a payment through `askPayer`, and returns how the payment ended. Returns nothing if WeChat gives
 * no clear answer.
 */
export async function payInWeChat(payment: WeChatPayment, askPayer: PaymentFunction) {
  const { appId, timeStamp, nonceStr, signType, sign, paySign = sign } = payment
  const fields = {
    appId,
    timeStamp: String(timeStamp),
    nonceStr,
    package: payment.package,
    signType,
    paySign,
  }
  const answer = (await askPayer(fields)) ?? ''
  return /^(?:get_brand_wcpay_request|chooseWXPay):(ok|cancel|fail)/.exec(answer)?.[1] as
    'ok' | 'cancel' | 'fail' | undefined
}
