import { registerPlugin } from '@capacitor/core'
import { whileUserActs } from './dialogs'
import { PhoneFailure } from './phone-failure'
import { simulation } from './simulation'

/** Who the user is in WeChat. */
export interface WeChatProfile {
  /** His identity for this app. */
  openid: string
  nickname: string
  /** His picture's address. */
  headimgurl: string
  sex: string
}

/** A page of a mini program. */
export interface MiniProgram {
  id: string
  path: string
  /** 0 opens the released version, 2 the trial version. */
  type: 0 | 2
}

/** The native halves wrap WeChat's own kit. A refused authorisation rejects. */
export interface WeChatPlugin {
  isInstalled(): Promise<{ installed: boolean }>
  authorize(): Promise<void>
  getProfile(): Promise<WeChatProfile>
  /** Resolves once the user is back in the app. */
  openMiniProgram(page: MiniProgram): Promise<{ answer?: string }>
}

const WeChat = registerPlugin<WeChatPlugin>('WeChat', { web: simulation })

/** Signs in through WeChat. Throws a `PhoneFailure` with the words for the user. */
export async function signInWithWeChat() {
  const { installed } = await step('获取登录认证失败：', WeChat.isInstalled())
  if (!installed) throw new PhoneFailure('notInstalled', '您尚未安装微信客户端')
  await step('登录认证失败：', whileUserActs(WeChat.authorize()))
  return step('获取用户信息失败：', WeChat.getProfile())
}

/** Gives what the mini program hands back; nothing when the user returned by himself. */
export const openMiniProgram = async (page: MiniProgram) => (await WeChat.openMiniProgram(page)).answer

async function step<T>(text: string, answer: Promise<T>) {
  try {
    return await answer
  } catch (error) {
    throw new PhoneFailure('failed', text + (error as Error).message)
  }
}
