import { webSettings } from '../settings'

// WeChat around the page: who pays, and the payment itself.

/** What WeChat's login adds to the page's address. A forwarded link still has it. */
const loginMarks = /[?&](code|state)=.*/s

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
    redirect_uri: location.href.replace(loginMarks, ''),
    response_type: 'code',
    scope: 'snsapi_base',
    state: 'STATE',
  })
  location.replace(`${webSettings.wechatLogin}/connect/oauth2/authorize?${query}#wechat_redirect`)
}

const triedKey = 'wechatLoginTried'

/**
 * Does so for a payer who is not known yet, and says whether it does. A login that has brought no identity is not
 * repeated by itself: the page would never show.
 */
export function logInOnce() {
  if (payerId()) sessionStorage.removeItem(triedKey)
  else if (!sessionStorage.getItem(triedKey)) {
    sessionStorage.setItem(triedKey, 'yes')
    logIn()
    return true
  }
  return false
}

/** What WeChat needs to take a payment. */
export interface WeChatPayment {
  appId: string
  timeStamp: string | number
  nonceStr: string
  package: string
  signType: string
  /** The signature; the processor calls it `paySign`. */
  sign?: string
  paySign?: string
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

/** Opens WeChat's sheet for a payment, and tells how that ended; nothing when WeChat gives no clear answer. */
export async function payInWeChat({ appId, timeStamp, nonceStr, signType, sign, ...payment }: WeChatPayment) {
  const wechat = await bridge()
  const fields = {
    appId,
    timeStamp: String(timeStamp),
    nonceStr,
    package: payment.package,
    signType,
    paySign: payment.paySign ?? sign,
  }
  const { err_msg = '' } = await new Promise<{ err_msg?: string }>(resolve =>
    wechat.invoke('getBrandWCPayRequest', fields, resolve),
  )
  return /^get_brand_wcpay_request:(ok|cancel|fail)/.exec(err_msg)?.[1] as
    'ok' | 'cancel' | 'fail' | undefined
}
