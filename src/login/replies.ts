import type { Credential } from '@/core/user/credential'
import { TransportFailure, type Envelope } from '@/core/server/request'
import {
  demandNewPassword,
  isVisitors,
  leadStaffOn,
  refusalText,
  requestLogin,
  restartTabs,
  storeLogin,
  type LoginReply,
} from '@/core/user/sign-in'
import { ownScreens, signedInUser, userId, type User } from '@/core/user'
import { toast } from '@/platform/dialogs'
import { store } from '@/platform/store'
import type { useView } from '@/platform/use-view'
import { closeView, reload, stack } from '@/platform/views'
import { showHotlines } from '@/popups/hotlines'

// What follows a login on a screen. It stands outside the screens, because it goes on after they have closed.

/** The screen on which the user logs in. An answer that comes after it has closed signs nobody in, and leads nowhere. */
export type LoginView = Pick<ReturnType<typeof useView>, 'id' | 'open' | 'close' | 'still' | 'mustBeOpen'>

/** Logs in. Without an answer he is told, and nothing comes back. */
export async function logIn(login: Credential, view: LoginView): Promise<LoginReply | undefined> {
  try {
    return await view.still(requestLogin(login))
  } catch (error) {
    if (!(error instanceof TransportFailure)) throw error
    toast(`网络链接失败:${error.status}`)
    return undefined
  }
}

/** Signs in staff whose login was accepted, and leads them to their first screen; everybody else reads why not. */
export async function finishStaffLogin(login: Credential, reply: LoginReply, view: LoginView) {
  view.mustBeOpen()
  if (reply.envelope.code !== 0) return showRefusal(reply.envelope)
  const isWeChat = login.kind === 'staffWeChat'
  store.remove('customerInfo')
  if (!isWeChat) store.remove('changeInfo')
  const user = await takeOver(login, reply, view)
  if (!user) return
  // Through WeChat, the rights of the post come with the new password.
  if (isWeChat && user.info) store.remove('sellerType', 'empStructureList')
  const isOnLogin = view.id === 'login' || view.id === 'loginSMSCode'
  if (await demandNewPassword(user, isOnLogin ? 'loginVC' : 'indexVC')) {
    // Back leads to the logins, never to what lies beneath another screen.
    if (!isOnLogin) view.close()
    return
  }
  toast('登录成功!')
  if (leadStaffOn()) reload('index')
  view.close()
}

/** Signs in a member whose login was accepted; everybody else reads why not. */
export async function finishMemberLogin(
  login: Credential,
  reply: LoginReply,
  view: LoginView,
  text = '登录成功',
) {
  view.mustBeOpen()
  if (reply.envelope.code !== 0) return showRefusal(reply.envelope)
  await takeOver(login, reply, view)
  restartTabs()
  reload('index')
  toast(text)
  view.close()
}

/** Shows why a login was refused, and whom to call when the server names somebody. */
export function showRefusal(envelope: Envelope<User>, hotlines = envelope.content?.supportHotlineResponses) {
  const reason = refusalText(envelope)
  if (hotlines) showHotlines(hotlines, reason)
  else toast(reason)
}

/** The ways to a login, and the screens of their own that some staff begin at. */
const loginScreens = [
  'shezhi',
  'changeAccount',
  'accountWeixin',
  'identify',
  'login',
  'loginSMSCode',
  'reg',
  'fix_password',
  ...Object.keys(ownScreens),
]

/**
 * Stores the login, and closes the pages that show what another user may see. A visitor was only looking around: what he
 * looked at begins anew for the user who he turned out to be.
 */
async function takeOver(login: Credential, reply: LoginReply, view: LoginView) {
  const former = signedInUser()
  const wasVisitor = isVisitors({ quiet: true })
  // Before the login is stored: that can lead to one of them again.
  loginScreens.forEach(id => id !== view.id && closeView(id))
  const pages = stack.filter(({ id }) => id !== view.id)
  const user = await storeLogin(login, reply, view.id)
  if (signedInUser() === former) return user
  if (!wasVisitor) pages.forEach(page => closeView(page))
  else if (userId()) pages.forEach(page => reload(page))
  return user
}
