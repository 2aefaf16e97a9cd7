import type { BadgePlugin } from './badge'
import type { Contact } from './contacts'
import { choose } from './dialogs'
import type { PaymentPlugin } from './payment'
import { PhoneFailure } from './phone-failure'
import type { SharingPlugin } from './sharing'
import type { WeChatPlugin, WeChatProfile } from './wechat'

// Services that only a phone has, for development in a browser: the tester chooses how they answer.

const picture = { headimgurl: '', sex: '' }
const people: WeChatProfile[] = [
  { openid: 'oTest0000000000000000000seller', nickname: '微信员工', ...picture },
  { openid: 'oTest0000000000000000000member', nickname: '微信会员', ...picture },
  { openid: 'oTest0000000000000000000nobody', nickname: '未绑定的微信', ...picture },
]
let person: WeChatProfile | undefined

export const isInstalled: WeChatPlugin['isInstalled'] = async () => {
  const names = people.map(({ nickname }) => nickname)
  const answer = (await choose([...names, '拒绝授权', '未安装微信'], '模拟微信登录')) ?? people.length
  person = people[answer]
  return { installed: answer <= people.length }
}

export const authorize: WeChatPlugin['authorize'] = async () => {
  if (!person) throw new PhoneFailure('cancelled')
}

export const getProfile: WeChatPlugin['getProfile'] = async () => person!

export const getServices: SharingPlugin['getServices'] = async () => ({ services: ['weixin', 'qq'] })

export const share: SharingPlugin['share'] = async ({ service, message }) => {
  const moments = message.scene === 'WXSceneTimeline'
  const target = service === 'qq' ? 'QQ' : moments ? '朋友圈' : '微信好友'
  const answer = await choose(['分享成功', '分享失败'], `模拟分享到${target}：${message.title ?? ''}`)
  if (answer !== 0) throw new PhoneFailure(answer === 1 ? 'failed' : 'cancelled')
}

export const getChannels: PaymentPlugin['getChannels'] = async () => ({ channels: ['wxpay', 'alipay'] })

export const pay: PaymentPlugin['pay'] = async ({ channel, order }) => {
  const answer = await choose(['支付成功', '支付失败'], channel === 'wxpay' ? '模拟微信支付' : '模拟支付宝')
  if (answer === undefined) return { outcome: 'cancelled', message: '用户取消' }
  if (answer === 1) return { outcome: 'failed', message: '模拟的支付失败' }
  // The channel itself tells the back-end about a payment, here the stand-in.
  const number = typeof order === 'string' ? new URLSearchParams(order).get('out_trade_no') : order.prepayid
  const body = new URLSearchParams({ number: number ?? '' })
  const reply = await fetch('/servers/services/phone-payments/paid', { method: 'POST', body })
  const { code, message } = await reply.json()
  return { outcome: code === 0 ? 'paid' : 'failed', message }
}

const contacts: Contact[] = [
  { name: '陈晓明', phones: ['138 0000 1001'] },
  { name: '重庆李工', phones: ['+86 139-0000-1002', '023-6000 1002'] },
  { name: 'Amy', phones: ['13700001003'] },
  { name: '8号楼物业', phones: ['028-80001004'] },
  { name: '没有电话的人', phones: [] },
]

export async function readContacts() {
  const answer = await choose(['读取示例通讯录', '拒绝', '拒绝且不再询问'], '模拟通讯录')
  if (answer !== 0) throw new PhoneFailure(answer === 2 ? 'blocked' : 'refused')
  return contacts
}

let badge = 0

export const get: BadgePlugin['get'] = async () => ({ count: badge })

export const set: BadgePlugin['set'] = async ({ count }) => {
  badge = count
}

/** Rejects with the codes of the phone's own check. */
export async function authenticate() {
  const answer = await choose(['指纹匹配', '指纹不匹配', '多次不匹配'], '模拟指纹识别')
  const codes = [undefined, 'authenticationFailed', 'biometryLockout']
  const code = answer === undefined ? 'userCancel' : codes[answer]
  if (code) throw Object.assign(new Error(code), { code })
}
