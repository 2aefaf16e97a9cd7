import { App } from '@capacitor/app'
import type { SharePlugin } from '@capacitor/share'
import { h } from 'vue'
import type { BadgePlugin } from '@capawesome/capacitor-badge'
import type { LiveUpdatePlugin } from '@capawesome/capacitor-live-update'
import type { CapacitorWechatPlugin } from '@capgo/capacitor-wechat'
import type { Contact } from './contacts'
import { pickOptionIndex, askYesOrNo } from './dialogs'
import { restartApp } from './life-cycle'
import type { AlipayPlugin } from './payment'
import type { PhonePlugin } from './phone'
import { PhoneFailure } from './phone-failure'
import { store } from './store'

// Simulates services that only a phone has, for development in a browser. The developer chooses the answer of each
// service.

/** The accounts for a simulated login with WeChat. The stand-in knows them by these codes. */
const wechatAccounts = { 微信员工: 'seller', 微信会员: 'member', 未绑定的微信: 'nobody' }

export const weChat: Omit<CapacitorWechatPlugin, 'initialize' | 'chooseInvoice' | 'getPluginVersion'> = {
  isInstalled: async () => ({ installed: true }),

  async auth({ state }) {
    const codes = Object.values(wechatAccounts)
    const answer = await pickOptionIndex(
      [...Object.keys(wechatAccounts), '拒绝授权', '未安装微信'],
      '模拟微信登录',
    )
    const code = codes[answer ?? codes.length]
    if (code) return { code, state }
    throw new PhoneFailure(answer === codes.length + 1 ? 'notInstalled' : 'cancelled')
  },

  share: ({ scene, text, title, description, link, thumbUrl, imageUrl, ...program }) => {
    const texts = {
      标题: title,
      内容: description ?? text,
      链接: link,
      小程序: program.miniProgramUsername,
      页面: program.miniProgramPath,
    }
    return showShared(scene === 1 ? '分享到朋友圈' : '分享到微信好友', texts, [thumbUrl, imageUrl])
  },

  sendPaymentRequest: ({ prepayId }) => simulatePayment(prepayId, '模拟微信支付'),

  /** Simulates a payment: the app opens mini programs only to pay. */
  async openMiniProgram({ path }) {
    const number = new URLSearchParams(path?.split('?')[1]).get('prepayid')
    const payment = simulatePayment(number, '模拟收银小程序').then(() => 'paid')
    return { extMsg: await payment.catch(({ message }: Error) => message) }
  },
}

export const alipay: AlipayPlugin = {
  async pay({ order }) {
    await simulatePayment(new URLSearchParams(order).get('out_trade_no'), '模拟支付宝')
    return { status: '9000' }
  },
}

export const shareSheet: Pick<SharePlugin, 'share'> = {
  async share({ dialogTitle = '分享', title, text, url, files = [] }) {
    await showShared(dialogTitle, { 标题: title, 内容: text, 链接: url }, files)
    return {}
  },
}

/** Shows what the other app would receive, and asks whether the sharing succeeds. */
async function showShared(
  what: string,
  texts: Record<string, string | undefined>,
  pictures: (string | undefined)[],
) {
  const content = () =>
    h('div', { style: 'text-align: left; overflow-wrap: anywhere' }, [
      ...Object.entries(texts).flatMap(([name, text]) => (text ? h('p', `${name}：${text}`) : [])),
      ...pictures.flatMap(src => (src ? h('img', { src, style: 'max-width: 100%' }) : [])),
    ])
  const choice = { title: `模拟${what}`, yes: '分享成功', no: '分享失败', content }
  if ((await askYesOrNo('', choice)) !== 'yes') throw new PhoneFailure('failed')
}

async function simulatePayment(number: string | null, title: string) {
  const answer = await pickOptionIndex(['支付成功', '支付失败', '返回应用，没有结果'], title)
  if (answer === undefined) throw new PhoneFailure('cancelled')
  if (answer === 1) throw new PhoneFailure('failed', '支付失败')
  if (answer === 2) return returnWithoutAnswer()
  // A real payment app reports the payment to the company's server. Here the app itself reports it to the stand-in.
  const body = new URLSearchParams({ number: number ?? '' })
  const reply = await fetch('/servers/services/phone-payments/paid', { method: 'POST', body })
  const { code, message } = await reply.json()
  if (code !== 0) throw new PhoneFailure('failed', message)
}

/** Simulates a user who comes back from another app that sends no answer. Never returns. */
async function returnWithoutAnswer() {
  // Gives the app time to register its listeners for the user's return.
  await App.getState()
  document.dispatchEvent(new Event('visibilitychange'))
  await new Promise(() => {})
}

const contacts: Contact[] = [
  { name: '陈晓明', phones: ['138 0000 1001'] },
  { name: '重庆李工', phones: ['+86 139-0000-1002', '023-6000 1002'] },
  { name: 'Amy', phones: ['13700001003'] },
  { name: '8号楼物业', phones: ['028-80001004'] },
  { name: '没有电话的人', phones: [] },
]

export async function simulateContacts() {
  const answer = await pickOptionIndex(['读取示例通讯录', '拒绝', '拒绝且不再询问'], '模拟通讯录')
  if (answer !== 0) throw new PhoneFailure(answer === 2 ? 'blocked' : 'refused')
  return contacts
}

let badge = 0

export const getBadge: PhonePlugin['getBadge'] = async () => ({ count: badge })

export const set: BadgePlugin['set'] = async ({ count }) => {
  badge = count
}

/**
 * Lets the tester choose whether the fingerprint matches. If it doesn't, throws an error with the same code as on a
 * phone.
 */
export async function simulateFingerprint() {
  const answer = await pickOptionIndex(['指纹匹配', '指纹不匹配', '多次不匹配'], '模拟指纹识别')
  const codes = [undefined, 'authenticationFailed', 'biometryLockout']
  const code = answer === undefined ? 'userCancel' : codes[answer]
  if (code) throw Object.assign(new Error(code), { code })
}

/** The simulated update packages by their ids. They are stored, because they must survive a restart. */
interface SimulatedPackages {
  running?: string
  next?: string
  failed: string[]
  /** What the developer has chosen for the newest package: an index of `packageOutcomes`. */
  outcome?: number
}
declare module './store' {
  interface Stored {
    simulatedPackages: SimulatedPackages
  }
}

const packagesNow = (): SimulatedPackages => ({ failed: [], ...store.record('simulatedPackages') })
const changePackages = (change: Partial<SimulatedPackages>) =>
  store.set('simulatedPackages', { ...packagesNow(), ...change })

export const getCurrentBundle: LiveUpdatePlugin['getCurrentBundle'] = async () => ({
  bundleId: packagesNow().running ?? null,
})
export const getNextBundle: LiveUpdatePlugin['getNextBundle'] = async () => ({
  bundleId: packagesNow().next ?? null,
})
export const getBlockedBundles: LiveUpdatePlugin['getBlockedBundles'] = async () => ({
  bundleIds: packagesNow().failed,
})

const packageOutcomes = ['更新成功', '下载失败', '安装失败', '安装后无法启动']

export const downloadBundle: LiveUpdatePlugin['downloadBundle'] = async () => {
  const outcome = (await pickOptionIndex(packageOutcomes, '模拟更新包')) ?? 1
  if (outcome === 1) throw new Error('Bundle could not be downloaded.')
  changePackages({ outcome })
}

export const setNextBundle: LiveUpdatePlugin['setNextBundle'] = async ({ bundleId }) => {
  if (packagesNow().outcome === 2) throw new Error('bundle not found.')
  changePackages({ next: bundleId ?? undefined })
}

export const reload: LiveUpdatePlugin['reload'] = async () => {
  const { next, running, failed, outcome } = packagesNow()
  if (next && next !== running && outcome === 3)
    changePackages({ running: undefined, next: undefined, failed: [...failed, next] })
  else changePackages({ running: next })
  await restartApp()
}
