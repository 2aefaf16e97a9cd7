import type { Context } from 'hono'
import { getContext } from 'hono/context-storage'
import { getCookie, setCookie } from 'hono/cookie'
import { servicesUrl } from './drawings'
import { records, refuse, type Area, type World } from './world'

// Simulates WeChat for the company's server and for web pages: its login, and its browser, in which people outside the
// app pay.

interface Failure {
  errcode?: number
  errmsg?: string
}

/** The address of the real WeChat server. Without this setting, the stand-in answers in its place. */
const { WECHAT_API: api } = process.env

export async function askWeChat<T>(path: string, query: Record<string, string>, body?: object) {
  const address = `${api ?? servicesUrl('/wechat')}/${path}?${new URLSearchParams(query)}`
  const headers = { 'Content-Type': 'application/json' }
  const request = body && { method: 'POST', headers, body: JSON.stringify(body) }
  const reply = (await (await fetch(address, request)).json()) as T & Failure
  return reply.errcode ? refuse(reply.errmsg ?? '') : reply
}

/** Returns the WeChat id of the person who uses this browser. The first visit creates one. */
function weChatIdOfBrowser(context: Context, world: World) {
  const known = getCookie(context, 'wechat-user')
  if (known) return known
  const user = `oTestPayer${world.nextId()}`
  setCookie(context, 'wechat-user', user, { path: '/' })
  return user
}

const loginCodes = records(() => new Map<string, string>())

/** Returns the WeChat id that belongs to a login code, or an empty text. Each code works once. */
export function redeemLoginCode(world: World, code = '') {
  const user = loginCodes(world).get(code) ?? ''
  loginCodes(world).delete(code)
  return user
}

export const services: Area = server => {
  const fields = ['appid', 'redirect_uri', 'response_type', 'scope', 'state']
  server.route(
    '/wechat/connect/oauth2/authorize',
    { fields, takes: 'query', open: true },
    ({ world, fields: { redirect_uri = '', response_type, scope, state = '' } }) => {
      const context = getContext()
      const here = context.req.url
      const page = new URL(redirect_uri, here)
      if (page.origin !== new URL(here).origin) refuse('redirect_uri域名与后台配置不一致')
      if (response_type !== 'code' || scope !== 'snsapi_base') refuse('Scope 参数错误或没有 Scope 权限')
      const code = `code${world.nextId()}`
      loginCodes(world).set(code, weChatIdOfBrowser(context, world))
      page.search += `${page.search ? '&' : '?'}code=${code}&state=${encodeURIComponent(state)}`
      return context.redirect(page.href)
    },
  )

  const refusal = (message: string) => ({ message })
  server.route('/wechat/signature', { fields: ['url'], open: true, refusal }, ({ fields: { url = '' } }) => ({
    data: {
      appId: 'wx0000000000000000',
      timestamp: 1,
      noncestr: 'example',
      signature: `signature of ${url}`,
    },
  }))
  server.app.get('/wechat/library', context =>
    context.body(`(${simulateWeChatLibrary})()`, 200, { 'Content-Type': 'text/javascript; charset=utf-8' }),
  )
}

/** Adds a simulated payment to the HTML of a page if it opens in WeChat's browser. */
export function addWeChatPayment(html: string, context: Context, world: World) {
  if (!context.req.header('User-Agent')?.includes('MicroMessenger')) return html
  const script = `<script>(${simulatePayment})('${weChatIdOfBrowser(context, world)}')</script>`
  return html.replace('</head>', end => script + end)
}

/** The object `WeixinJSBridge`, which WeChat's browser adds to a page. */
interface Bridge {
  invoke: (name: string, fields: object, answer: (result: { err_msg: string }) => void) => void
}

/** Runs inside the web page. The tester chooses whether the payment succeeds. */
function simulatePayment(openid: string) {
  const outcomes = { 支付成功: 'ok', 取消支付: 'cancel', 支付失败: 'fail' }

  const choose = () =>
    new Promise<string>(resolve => {
      const sheet = document.createElement('div')
      sheet.setAttribute('role', 'dialog')
      sheet.style.cssText =
        'position: fixed; right: 0; bottom: 0; left: 0; z-index: 99999; padding: 16px; background: #fff; color: #000; box-shadow: 0 0 0 999px #0008; text-align: center'
      sheet.append('模拟微信支付')
      for (const [name, outcome] of Object.entries(outcomes)) {
        const button = document.createElement('button')
        button.style.cssText =
          'display: block; width: 100%; margin-top: 12px; padding: 12px; border: 1px solid #ccc'
        button.textContent = name
        button.onclick = () => {
          sheet.remove()
          resolve(outcome)
        }
        sheet.append(button)
      }
      document.body.append(sheet)
    })

  async function pay(fields: Record<string, unknown>) {
    const names = ['appId', 'timeStamp', 'nonceStr', 'package', 'signType', 'paySign']
    const wrong = names.filter(name => typeof fields[name] !== 'string' || !fields[name])
    if (wrong.length) {
      console.error(`WeChat takes no payment without these texts: ${wrong.join()}`)
      return 'fail'
    }
    const outcome = await choose()
    if (outcome !== 'ok') return outcome
    // The real WeChat reports a payment to the back-end. Here the page does it.
    const body = new URLSearchParams({ number: String(fields.package).replace('prepay_id=', ''), openid })
    const reply = await fetch('/servers/services/phone-payments/paid', { method: 'POST', body })
    return (await reply.json()).code === 0 ? 'ok' : 'fail'
  }

  const bridge = {
    async invoke(name: string, fields: Record<string, unknown>, answer: (result: object) => void) {
      if (name !== 'getBrandWCPayRequest') return answer({ err_msg: 'system:function_not_exist' })
      const outcome = await pay(fields).catch(() => 'fail')
      answer({ err_msg: `get_brand_wcpay_request:${outcome}` })
    },
  }
  // WeChat's browser adds the bridge shortly after the page has loaded.
  addEventListener('load', () =>
    setTimeout(() => {
      Object.assign(window, { WeixinJSBridge: bridge })
      document.dispatchEvent(new Event('WeixinJSBridgeReady'))
    }, 300),
  )
}

/**
 * Runs inside the web page, in place of WeChat's library. The console shows what the page shares, and when WeChat would
 * close it.
 */
export function simulateWeChatLibrary() {
  let asked: { appId?: string; signature?: string; jsApiList?: string[] } = {}
  const isSigned = () => asked.signature === `signature of ${location.href.split('#')[0]}`
  const set = (name: string) => (card: object) => {
    if (asked.jsApiList?.includes(name)) console.info(name, card)
    else console.error(`WeChat has not opened ${name} to this page`)
  }
  const wx = {
    config: (options: typeof asked) => (asked = options),
    ready: (then: () => void) => setTimeout(() => isSigned() && then()),
    error: (then: (refusal: object) => void) =>
      setTimeout(() => isSigned() || then({ errMsg: 'config:invalid signature' })),
    updateAppMessageShareData: set('updateAppMessageShareData'),
    updateTimelineShareData: set('updateTimelineShareData'),
    onMenuShareAppMessage: set('onMenuShareAppMessage'),
    onMenuShareTimeline: set('onMenuShareTimeline'),
    checkJsApi: ({ jsApiList, complete }: { jsApiList: string[]; complete: (answer: object) => void }) =>
      complete({ checkResult: Object.fromEntries(jsApiList.map(name => [name, name in wx])) }),
    chooseWXPay({
      timestamp,
      complete,
      ...fields
    }: {
      timestamp: string
      complete: (answer: object) => void
    }) {
      if (!asked.jsApiList?.includes('chooseWXPay'))
        return complete({ errMsg: 'chooseWXPay:permission denied' })
      const { WeixinJSBridge } = window as unknown as { WeixinJSBridge: Bridge }
      const payment = { ...fields, appId: asked.appId, timeStamp: timestamp }
      WeixinJSBridge.invoke('getBrandWCPayRequest', payment, ({ err_msg }) =>
        complete({ errMsg: err_msg.replace(/.*:/, 'chooseWXPay:') }),
      )
    },
    closeWindow: () => console.info('closeWindow'),
  }
  Object.assign(window, { wx })
}
