import { isShown } from '@/core/app/hidden'
import { keptIn } from '../kept'
import { webSettings } from '../settings'

// WeChat around the page: who pays, and the payment itself.

/** What WeChat's login adds to the page's address. A forwarded link still has it. */
const loginMarks = /[?&](code|state)=.*/s

/** The page's own address, as it can be passed on. */
export const ownAddress = () => location.href.replace(loginMarks, '')

export const hasLoginCode = () => /[?&]code=/.test(location.href)

/** The payer's identity, which the server fills into the page. A place that it has left unfilled names nobody. */
export function payerId() {
  const value = document.querySelector<HTMLInputElement>('#openId')?.value ?? ''
  return /^[\w-]+$/.test(value) ? value : ''
}

/** Leaves for WeChat's login, which asks the payer nothing and comes back to this page. */
export function logIn() {
  const query = new URLSearchParams({
    appid: webSettings.wechatAccount,
    redirect_uri: ownAddress(),
    response_type: 'code',
    scope: 'snsapi_base',
    state: 'STATE',
  })
  location.replace(`${webSettings.wechatLogin}/connect/oauth2/authorize?${query}#wechat_redirect`)
}

const triedKey = 'wechatLoginTried'

/**
 * Does so for a payer who is not known yet, and says whether it does. A login that has brought no identity is not
 * repeated by itself: the page would never show. Where the browser keeps nothing, the code in the address tells of it.
 */
export function logInOnce() {
  const kept = keptIn('sessionStorage')
  if (payerId()) kept.remove(triedKey)
  else if (!kept.get(triedKey) && (kept.set(triedKey, 'yes') || !hasLoginCode())) {
    logIn()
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
  /** The signature. */
  paySign?: string
}

/** The same as the back-end sends it. */
export interface WeChatPayment extends Omit<PaymentFields, 'timeStamp'> {
  timeStamp: string | number
  /** What WeChat itself calls the signature; with the processor it is `paySign`. */
  sign?: string
}

interface Bridge {
  invoke: (name: string, fields: object, answer: (result: { err_msg?: string }) => void) => void
}

/** WeChat adds it to the page, sometimes after the page has loaded. */
const bridge = () =>
  new Promise<Bridge>(resolve => {
    const found = () => (window as { WeixinJSBridge?: Bridge }).WeixinJSBridge
    const known = found()
    if (known) resolve(known)
    else document.addEventListener('WeixinJSBridgeReady', () => resolve(found()!), { once: true })
  })

/** Asks the payer in WeChat for a payment, and gives WeChat's word for how that ended. */
export type PaymentSheet = (fields: PaymentFields) => Promise<string | undefined>

const bridgeSheet: PaymentSheet = async fields => {
  const wechat = await bridge()
  return new Promise(resolve =>
    wechat.invoke('getBrandWCPayRequest', fields, ({ err_msg }) => resolve(err_msg)),
  )
}

/** The sheet of WeChat's library, where that is switched on and works; the one of its browser otherwise. */
export async function findSheet() {
  if (!isShown.libraryPayment) return bridgeSheet
  try {
    const { openLibrarySheet } = await import('./library-payment')
    return (await openLibrarySheet()) ?? bridgeSheet
  } catch (error) {
    console.error(error)
    return bridgeSheet
  }
}

/** Takes a payment through such a sheet, and tells how that ended; nothing when WeChat gives no clear answer. */
export async function payInWeChat(payment: WeChatPayment, askPayer: PaymentSheet) {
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
