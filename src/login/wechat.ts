import type { Credential } from '@/core/user/credential'
import { failureText, post, Refusal, send, type Envelope } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import type { User } from '@/core/user'
import { toast } from '@/platform/dialogs'
import { PhoneFailure } from '@/platform/phone-failure'
import { signInWithWeChat } from '@/platform/wechat'
import { finishMemberLogin, finishStaffLogin, logIn, showRefusal, type LoginView } from './replies'

interface WeChatProfile {
  /** His identity for this app. */
  openid: string
  nickname: string
  /** His picture's address. */
  headimgurl: string
  /** 1 and 2 for men and women; WeChat seldom tells. */
  sex: number | string
}

/** Who the user is in WeChat. Throws a `PhoneFailure` when WeChat doesn't tell. */
export async function weChatProfile(): Promise<WeChatProfile> {
  if (settings.isLocalWeiXinLogin)
    return { openid: settings.QDR_Test_OpenId, nickname: '测试', headimgurl: '', sex: '' }
  const code = await signInWithWeChat()
  try {
    const options = { base: settings.weChatProfile, token: false } as const
    const profile = await post<WeChatProfile | undefined>('', { code }, options)
    if (profile?.openid) return profile
    throw new Refusal({ code: -1 })
  } catch (error) {
    throw new PhoneFailure('failed', `获取用户信息失败：${failureText(error)}`)
  }
}

/** Whether the server lets this version of the app offer sign-in through WeChat. */
export async function isWeChatLoginAllowed(version: string) {
  const path = '/app/system/setting/weChatLoginStatus'
  const { envelope } = await send<{ isWeChatLoginAllowed?: boolean }>(path, { version }, { token: false })
  return envelope.code === 0 && envelope.content?.isWeChatLoginAllowed === true
}

export async function logInStaffWithWeChat(view: LoginView) {
  const { openid: openId } = await view.still(weChatProfile())
  const login: Credential = { kind: 'staffWeChat', fields: { openId } }
  const reply = await logIn(login, view)
  if (!reply) return
  const { code, content } = reply.envelope
  if (code === 0) return finishStaffLogin(login, reply, view)
  if (code !== 10400) return showWeChatRefusal(reply.envelope)
  toast('您的微信该没有绑定员工帐号，请先绑定哦！')
  const hotlineList = content?.supportHotlineResponses
  view.open({ view: 'page/personal/accountWeixin', extrasobj: { openId, hotlineList, fromView: 'login' } })
}

/** Staff read why their WeChat identity was refused, and whom to call when their store is no longer valid. */
export function showWeChatRefusal(envelope: Envelope<User>) {
  const { code, message, content } = envelope
  if (code === 10500) showRefusal(envelope, content?.supportHotlineResponses ?? [])
  else toast(message || '微信登录异常，请稍后再试！')
}

export async function logInMemberWithWeChat(view: LoginView) {
  const { openid, headimgurl: picurl, sex, nickname: nick } = await view.still(weChatProfile())
  const login: Credential = { kind: 'memberWeChat', fields: { openId: openid } }
  const reply = await logIn(login, view)
  if (!reply) return
  const { code, message } = reply.envelope
  if (code !== -1 || !message) return finishMemberLogin(login, reply, view)
  toast(message)
  view.open({ view: 'reg', extrasobj: { openid, picurl, sex, nick } })
}
