/*
 * Logs staff and members in by their WeChat account. Both logins first fetch the profile, then
 * send its `openid` as the credential through `tryToLogIn`, and hand an accepted reply to
 * `./replies`, which signs the user in. Certain refusals lead to a form instead: staff bind an
 * account, members register with the data of the profile.
 */
import type { Credential } from '@/core/user/credential'
import { failureText, post, Refusal, postAllowingRefusal, type Envelope } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import type { User } from '@/core/user'
import { toast } from '@/platform/dialogs'
import { PhoneFailure } from '@/platform/phone-failure'
import { getWeChatLoginCode } from '@/platform/wechat'
import {
  finishMemberLogin,
  finishStaffLogin,
  tryToLogIn,
  explainLoginRefusal,
  type LoginView,
} from './replies'

interface WeChatProfile {
  /** The id that WeChat gives the user for this app. */
  openid: string
  nickname: string
  /** The address of the user's picture. */
  headimgurl: string
  /** 1 for men, 2 for women. WeChat seldom sends it. */
  sex: number | string
}

/** Asks WeChat who the user is. Throws a `PhoneFailure` if WeChat doesn't tell. */
export async function loadWeChatProfile(): Promise<WeChatProfile> {
  if (settings.usesLocalWeChatLogin)
    return { openid: settings.localWeChatOpenId, nickname: '测试', headimgurl: '', sex: '' }
  // Stays outside the `try`, so a failure here reaches the caller unchanged, without the text
  // added below.
  const code = await getWeChatLoginCode()
  try {
    const options = { base: settings.weChatProfile, token: false } as const
    const profile = await post<WeChatProfile | undefined>('', { code }, options)
    // A login needs the `openid`, so an answer without it counts as a failure. The `Refusal` is
    // caught just below and leaves as a `PhoneFailure`.
    if (profile?.openid) return profile
    throw new Refusal({ code: -1 })
  } catch (error) {
    throw new PhoneFailure('failed', `获取用户信息失败：${failureText(error)}`)
  }
}

/**
 * A refusal or a missing flag counts as no: only code 0 with a literal `true` allows the login.
 */
export async function isWeChatLoginAllowed(version: string) {
  const path = '/app/system/setting/weChatLoginStatus'
  const { envelope } = await postAllowingRefusal<{ isWeChatLoginAllowed?: boolean }>(
    path,
    { version },
    { token: false },
  )
  return envelope.code === 0 && envelope.content?.isWeChatLoginAllowed === true
}

export async function logInStaffWithWeChat(view: LoginView) {
  const { openid: openId } = await view.still(loadWeChatProfile())
  const login: Credential = { kind: 'staffWeChat', fields: { openId } }
  const reply = await tryToLogIn(login, view)
  if (!reply) return
  const { code, content } = reply.envelope
  if (code === 0) return finishStaffLogin(login, reply, view)
  // Only 10400 goes on to the binding form. 10500, for example, ends in `showWeChatLoginRefusal`.
  if (code !== 10400) return showWeChatLoginRefusal(reply.envelope)
  toast('您的微信该没有绑定员工帐号，请先绑定哦！')
  const hotlineList = content?.supportHotlineResponses
  view.open({ view: 'page/personal/accountWeixin', extrasobj: { openId, hotlineList, fromView: 'login' } })
}

/** Tells staff why their WeChat login was refused. If their store is no longer valid, shows the hotlines, too. */
export function showWeChatLoginRefusal(envelope: Envelope<User>) {
  const { code, message, content } = envelope
  // An empty list is truthy, so the hotlines open even if the server sent none. With undefined,
  // `explainLoginRefusal` would show just a toast.
  if (code === 10500) explainLoginRefusal(envelope, content?.supportHotlineResponses ?? [])
  else toast(message || '微信登录异常，请稍后再试！')
}

export async function logInMemberWithWeChat(view: LoginView) {
  const { openid, headimgurl: picurl, sex, nickname: nick } = await view.still(loadWeChatProfile())
  const login: Credential = { kind: 'memberWeChat', fields: { openId: openid } }
  const reply = await tryToLogIn(login, view)
  if (!reply) return
  const { code, message } = reply.envelope
  // `finishMemberLogin` also explains refusals, so it gets each reply except code -1 with a
  // message, which leads to the registration.
  if (code !== -1 || !message) return finishMemberLogin(login, reply, view)
  toast(message)
  view.open({ view: 'reg', extrasobj: { openid, picurl, sex, nick } })
}
