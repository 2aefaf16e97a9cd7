import { h } from 'vue'
import type { LiveUpdatePlugin } from '@capawesome/capacitor-live-update'
import type { BadgePlugin } from './badge'
import type { Contact } from './contacts'
import { choose, confirm } from './dialogs'
import { restartApp } from './life-cycle'
import type { PaymentPlugin, PayResult } from './payment'
import { PhoneFailure } from './phone-failure'
import type { SharingPlugin } from './sharing'
import { store } from './store'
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

/** Shows what the other app would get. */
export const share: SharingPlugin['share'] = async ({ service, message }) => {
  const { miniProgram, thumbs = [], pictures = [] } = message
  const moments = message.scene === 'WXSceneTimeline'
  const target = service === 'qq' ? 'QQ' : moments ? '朋友圈' : '微信好友'
  const texts = {
    标题: message.title,
    内容: message.content,
    链接: message.href,
    小程序: miniProgram?.id,
    页面: miniProgram?.path,
  }
  const content = () =>
    h('div', { style: 'text-align: left; overflow-wrap: anywhere' }, [
      ...Object.entries(texts).flatMap(([name, text]) => (text ? h('p', `${name}：${text}`) : [])),
      ...thumbs.map(src => h('img', { src, height: 48 })),
      ...pictures.map(src => h('img', { src, width: '100%' })),
    ])
  const choice = { title: `模拟分享到${target}`, yes: '分享成功', no: '分享失败', content }
  if ((await confirm('', choice)) !== 'yes') throw new PhoneFailure('failed')
}

export const getChannels: PaymentPlugin['getChannels'] = async () => ({ channels: ['wxpay', 'alipay'] })

export const pay: PaymentPlugin['pay'] = ({ order }) =>
  typeof order === 'string'
    ? payFor(new URLSearchParams(order).get('out_trade_no'), '模拟支付宝')
    : payFor(order.prepayid, '模拟微信支付')

async function payFor(number: string | null, title: string): Promise<PayResult> {
  const answer = await choose(['支付成功', '支付失败', '返回应用，没有结果'], title)
  if (answer === undefined) return { outcome: 'cancelled' }
  if (answer > 0) return { outcome: answer === 1 ? 'failed' : 'unknown' }
  // The channel itself tells the back-end about a payment, here the stand-in.
  const body = new URLSearchParams({ number: number ?? '' })
  const reply = await fetch('/servers/services/phone-payments/paid', { method: 'POST', body })
  const { code, message } = await reply.json()
  return code === 0 ? { outcome: 'paid' } : { outcome: 'failed', message }
}

/** The app opens only mini programs that take payments. */
export const openMiniProgram: WeChatPlugin['openMiniProgram'] = async ({ path }) => {
  const number = new URLSearchParams(path.split('?')[1]).get('prepayid')
  const { outcome, message = '支付失败' } = await payFor(number, '模拟收银小程序')
  return outcome === 'unknown' ? {} : { answer: outcome === 'paid' ? 'paid' : message }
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

/** The app's packages by their ids, also after the restart: which one runs, which one the next start takes. */
interface Packages {
  running?: string
  next?: string
  /** Could not start. */
  failed: string[]
  /** What the tester has chosen for the package that was loaded last. */
  outcome?: number
}
declare module './store' {
  interface Stored {
    simulatedPackages: Packages
  }
}

const packagesKey = 'simulatedPackages'
const packages = (): Packages => ({ failed: [], ...store.record(packagesKey) })
const changePackages = (change: Partial<Packages>) => store.set(packagesKey, { ...packages(), ...change })

export const getCurrentBundle: LiveUpdatePlugin['getCurrentBundle'] = async () => ({
  bundleId: packages().running ?? null,
})
export const getNextBundle: LiveUpdatePlugin['getNextBundle'] = async () => ({
  bundleId: packages().next ?? null,
})
export const getBlockedBundles: LiveUpdatePlugin['getBlockedBundles'] = async () => ({
  bundleIds: packages().failed,
})

const packageOutcomes = ['更新成功', '下载失败', '安装失败', '安装后无法启动']

export const downloadBundle: LiveUpdatePlugin['downloadBundle'] = async () => {
  const outcome = (await choose(packageOutcomes, '模拟更新包')) ?? 1
  if (outcome === 1) throw new Error('Bundle could not be downloaded.')
  changePackages({ outcome })
}

export const setNextBundle: LiveUpdatePlugin['setNextBundle'] = async ({ bundleId }) => {
  if (packages().outcome === 2) throw new Error('bundle not found.')
  changePackages({ next: bundleId ?? undefined })
}

export const reload: LiveUpdatePlugin['reload'] = async () => {
  const { next, running, failed, outcome } = packages()
  if (next && next !== running && outcome === 3)
    changePackages({ running: undefined, next: undefined, failed: [...failed, next] })
  else changePackages({ running: next })
  await restartApp()
}
