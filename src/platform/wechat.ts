import { registerPlugin } from '@capacitor/core'
import type { CapacitorWechatPlugin } from '@capgo/capacitor-wechat'
import { inOtherApp } from './other-app'
import { failureOf, PhoneFailure } from './phone-failure'
import { simulation } from './simulation'

/** A page of a mini program. */
export interface MiniProgram {
  id: string
  path: string
  /** 0 opens the released version, 2 the trial version. */
  type: 0 | 2
}

export const WeChat = registerPlugin<CapacitorWechatPlugin>('CapacitorWechat', {
  web: async () => (await simulation()).weChat,
})

export const hasWeChat = async () => (await WeChat.isInstalled()).installed

/**
 * Signs in through WeChat, and gives the code by which the company's server learns who the user is. Throws a `PhoneFailure`
 * with the words for the user.
 */
export async function signInWithWeChat() {
  // Any app could hand over an answer, and with it the login of somebody else.
  const state = crypto.getRandomValues(new Uint32Array(4)).join('-')
  try {
    const login = await inOtherApp(WeChat.auth({ scope: 'snsapi_userinfo', state }), undefined)
    if (!login) throw new PhoneFailure('cancelled')
    if (login.state !== state) throw new PhoneFailure('refused')
    return login.code
  } catch (error) {
    const { reason, message } = failureOf(error)
    if (reason === 'notInstalled') throw new PhoneFailure(reason, '您尚未安装微信客户端')
    throw new PhoneFailure(reason, `登录认证失败：${message}`)
  }
}

/** Gives what the mini program hands back; nothing when the user returned by himself. */
export async function openMiniProgram({ id, path, type }: MiniProgram) {
  try {
    const { extMsg } = await inOtherApp(WeChat.openMiniProgram({ username: id, path, type }), {})
    return extMsg || undefined
  } catch (error) {
    const failure = failureOf(error)
    if (failure.reason === 'cancelled') return undefined
    throw failure
  }
}
