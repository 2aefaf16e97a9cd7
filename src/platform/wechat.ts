import { registerPlugin } from '@capacitor/core'
import { PhoneFailure } from './phone-failure'

/** Who the user is in WeChat. */
export interface WeChatProfile {
  /** His identity for this app. */
  openid: string
  nickname: string
  /** His picture's address. */
  headimgurl: string
  sex: string
}

/** The native halves wrap WeChat's own kit. A refused authorisation rejects. */
export interface WeChatPlugin {
  isInstalled(): Promise<{ installed: boolean }>
  authorize(): Promise<void>
  getProfile(): Promise<WeChatProfile>
}

const WeChat = registerPlugin<WeChatPlugin>('WeChat', { web: () => import('./simulated') })

/** Signs in through WeChat. Throws a `PhoneFailure` with the words for the user. */
export async function signInWithWeChat() {
  const { installed } = await step('获取登录认证失败：', WeChat.isInstalled())
  if (!installed) throw new PhoneFailure('notInstalled', '您尚未安装微信客户端')
  await step('登录认证失败：', WeChat.authorize())
  return step('获取用户信息失败：', WeChat.getProfile())
}

async function step<T>(text: string, answer: Promise<T>) {
  try {
    return await answer
  } catch (error) {
    throw new PhoneFailure('failed', text + (error as Error).message)
  }
}
