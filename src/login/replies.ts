import type { Credential } from '@/core/user/credential'
import { TransportFailure, type Envelope } from '@/core/server/request'
import {
  openPasswordChangeIfDue,
  isVisitor,
  openWorkScreen,
  loginRefusalText,
  requestLogin,
  restartTabs,
  signInFromReply,
  type LoginReply,
} from '@/core/user/sign-in'
import { workScreens, uniqueUserId, userId, type User } from '@/core/user'
import { toast } from '@/platform/dialogs'
import { store } from '@/platform/store'
import type { useView } from '@/platform/use-view'
import { closeView, restartView, viewStack } from '@/platform/views'
import { showHotlines } from '@/popups/hotlines'

// What the app does after the server has answered a login. These functions go on after the login screen has closed.

/**
 * The screen on which the user logs in. If the user closes it before the answer comes, the login ends: nobody is signed
 * in, and no screen opens.
 */
export type LoginView = Pick<ReturnType<typeof useView>, 'id' | 'open' | 'close' | 'still' | 'mustBeOpen'>

/** If no answer comes, tells the user and returns nothing. */
export async function tryToLogIn(login: Credential, view: LoginView): Promise<LoginReply | undefined> {
  try {
    return await view.still(requestLogin(login))
  } catch (error) {
    if (!(error instanceof TransportFailure)) throw error
    toast(`网络链接失败:${error.status}`)
    return undefined
  }
}

/** Signs in staff and opens their first screen. If the server has refused the login, shows the reason instead. */
export async function finishStaffLogin(login: Credential, reply: LoginReply, view: LoginView) {
  view.mustBeOpen()
  if (reply.envelope.code !== 0) return explainLoginRefusal(reply.envelope)
  const isWeChat = login.kind === 'staffWeChat'
  store.remove('customerInfo')
  if (!isWeChat) store.remove('changeInfo')
  const former = uniqueUserId()
  const user = await switchUser(login, reply, view)
  if (!user) return
  // A WeChat login with an outdated password doesn't give the user the rights of the position. The user gets them at
  // the next login, with the new password.
  if (isWeChat && user.info) store.remove('sellerType', 'empStructureList')
  const isOnLogin = view.id === 'login' || view.id === 'loginSMSCode'
  if (await openPasswordChangeIfDue(user, isOnLogin ? 'loginVC' : 'indexVC')) {
    // Only a login screen may stay open beneath the form for the new password.
    if (!isOnLogin) view.close()
    return
  }
  toast('登录成功!')
  if (!openWorkScreen()) restartHome(former)
  view.close()
}

/** Signs in a member and opens the home page. If the server has refused the login, shows the reason instead. */
export async function finishMemberLogin(
  login: Credential,
  reply: LoginReply,
  view: LoginView,
  text = '登录成功',
) {
  view.mustBeOpen()
  if (reply.envelope.code !== 0) return explainLoginRefusal(reply.envelope)
  const former = uniqueUserId()
  await switchUser(login, reply, view)
  restartHome(former)
  toast(text)
  view.close()
}

/** Restarts the home page and the tabs. If the user has changed, `signInFromReply` has already restarted the tabs. */
function restartHome(former: string) {
  if (uniqueUserId() === former) restartTabs()
  restartView('index')
}

/** Shows why a login was refused, and the hotlines if the server has sent any. */
export function explainLoginRefusal(
  envelope: Envelope<User>,
  hotlines = envelope.content?.supportHotlineResponses,
) {
  const reason = loginRefusalText(envelope)
  if (hotlines) showHotlines(hotlines, reason)
  else toast(reason)
}

/**
 * The screens that lead to a login, and the first screens of staff who don't start on the home page. They close when a
 * user logs in.
 */
const loginScreens = [
  'shezhi',
  'changeAccount',
  'accountWeixin',
  'identify',
  'login',
  'loginSMSCode',
  'reg',
  'fix_password',
  ...Object.keys(workScreens),
]

/**
 * Stores the login. Closes all pages of the former user, because they show what the new user may not see. If the former
 * user was a visitor, the pages stay open and load again.
 */
async function switchUser(login: Credential, reply: LoginReply, view: LoginView) {
  const former = uniqueUserId()
  const wasVisitor = isVisitor()
  // Closes the old login screens before the login is stored, because `signInFromReply` can open a new one.
  loginScreens.forEach(id => id !== view.id && closeView(id))
  const pages = viewStack.filter(({ id }) => id !== view.id)
  const user = await signInFromReply(login, reply, view.id)
  if (uniqueUserId() === former) return user
  if (!wasVisitor) pages.forEach(page => closeView(page))
  else if (userId()) pages.forEach(page => restartView(page))
  return user
}
