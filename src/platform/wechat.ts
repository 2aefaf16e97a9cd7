import { registerPlugin } from '@capacitor/core'
import type { CapacitorWechatPlugin } from '@capgo/capacitor-wechat'
import { waitForOtherApp } from './other-app'
import { toPhoneFailure, PhoneFailure } from './phone-failure'
import { loadSimulation } from './simulation'

export interface MiniProgramPage {
  id: string
  path: string
  /** 0 opens the released version, 2 the trial version. */
  type: 0 | 2
}

export const WeChat = registerPlugin<CapacitorWechatPlugin>('CapacitorWechat', {
  web: async () => (await loadSimulation()).weChat,
})

export const isWeChatInstalled = async () => (await WeChat.isInstalled()).installed

/** Returns a code that tells the company's server who the user is. Throws a `PhoneFailure`. */
export async function getWeChatLoginCode() {
  // WeChat sends `state` back with its answer. If another app sends the code of somebody else, `state` is wrong.
  const state = crypto.getRandomValues(new Uint32Array(4)).join('-')
  try {
    const login = await waitForOtherApp(WeChat.auth({ scope: 'snsapi_userinfo', state }), undefined)
    if (!login) throw new PhoneFailure('cancelled')
    if (login.state !== state) throw new PhoneFailure('refused')
    return login.code
  } catch (error) {
    const { reason, message } = toPhoneFailure(error)
    if (reason === 'notInstalled') throw new PhoneFailure(reason, '您尚未安装微信客户端')
    throw new PhoneFailure(reason, `登录认证失败：${message}`)
  }
}

/** Returns the answer of the mini program, or nothing if the user comes back without one. */
export async function openMiniProgram({ id, path, type }: MiniProgramPage) {
  try {
    const { extMsg } = await waitForOtherApp(WeChat.openMiniProgram({ username: id, path, type }), {})
    return extMsg || undefined
  } catch (error) {
    const failure = toPhoneFailure(error)
    if (failure.reason === 'cancelled') return undefined
    throw failure
  }
}
