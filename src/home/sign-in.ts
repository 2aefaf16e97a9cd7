import {
  hasVisitorCredential,
  isStoredLoginRefused,
  isLoginStillStored,
  encryptCredential,
  readCredential,
  storeCredential,
  type StoredCredential,
} from '@/core/user/credential'
import { failureText, getToken, Refusal, TransportFailure } from '@/core/server/request'
import {
  openPasswordChangeIfDue,
  storedLoginRefusalText,
  isRefusedForGood,
  isRefused,
  isVisitor,
  showLoginRefusal,
  openWorkScreen,
  signInAutomatically,
  visitorLogin,
  type LoginReply,
} from '@/core/user/sign-in'
import { currentUser, workScreens } from '@/core/user'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import {
  closeView,
  findView,
  sendEvent,
  openView,
  shownPermanentId,
  topView,
  type View,
} from '@/platform/views'

/**
 * Signs in with the stored login, or as a visitor. `signIn` returns true if the home should be shown to the user.
 * Otherwise it has opened another screen, or nothing has changed.
 */
export function useAutomaticLogin() {
  const view = useView()
  let staffFailures = 0
  /** The login screen that was opened after a temporary failure of the server. The stored login can still be valid. */
  let temporaryLogin: View | undefined

  async function signIn(): Promise<boolean> {
    const { login, reply, user } = await signInAutomatically(view.id, chooseLogin, shouldRetry)
    if (view.ended) return false
    if (!login) {
      openView({ view: 'identify' })
      return false
    }
    // Somebody has logged in or out meanwhile, so this answer is outdated.
    if (!isLoginStillStored(login)) return signIn()
    if (reply instanceof TransportFailure) return continueAsBefore(reply)
    if (reply.envelope.code !== 0)
      return isRefused(login, reply)
        ? handleRefusedLogin(login, reply)
        : continueAsBefore(new Refusal(reply.envelope))
    if (!user) return false
    closeView(temporaryLogin)
    if ((await openPasswordChangeIfDue(user, 'indexVC')) || openWorkScreen()) return false
    // Updates the badge, because others may have changed the material list. If the user is looking at the list, it
    // stays as it is.
    if (shownPermanentId.value === view.id) sendEvent('cart.html', 'refreshGoodsInfo')
    // Close the work screen of the user who was signed in before.
    Object.keys(workScreens).forEach(closeView)
    return true
  }

  /** Keeps the user signed in if the server has given no useful answer. */
  async function continueAsBefore(failure: TransportFailure | Refusal) {
    if (isLoginUntouched()) return false
    if (isStoredLoginRefused()) {
      openView({ view: 'identify' })
      return false
    }
    const user = currentUser()
    if (!user) toast(failureText(failure))
    return user !== undefined && !(await openPasswordChangeIfDue(user, 'indexVC')) && !openWorkScreen()
  }

  /**
   * Returns whether to send the login again. Only staff logins are repeated after a broken connection, and at most
   * twice while the launch view is open.
   */
  function shouldRetry({ kind }: StoredCredential, failure: TransportFailure) {
    if (kind === 'staffCode' || kind === 'memberCode') toast(`网络链接失败:${failure.status}`)
    if (kind !== 'staffAccount' && kind !== 'staffWeChat') return false
    staffFailures++
    return failure.kind === 'abort' && staffFailures < 3 && !view.ended
  }

  function handleRefusedLogin(login: StoredCredential, reply: LoginReply) {
    const isOpen = findView('identify') ?? findView('login')
    openLoginScreen(login, reply)
    if (isRefusedForGood(login, reply.envelope)) temporaryLogin = undefined
    else if (!isOpen) {
      temporaryLogin = topView.value
      // After a tap on the login screen, don't close it any more: the user wants to log in by hand.
      document.addEventListener('click', () => (temporaryLogin = undefined), { capture: true, once: true })
    }
    return false
  }

  /**
   * Returns whether the app has opened a login screen that the user hasn't touched yet. If another try succeeds, the
   * screen is closed.
   */
  const isLoginUntouched = () => temporaryLogin?.ended === false

  return { signIn, isLoginUntouched }
}

/** Returns the stored login. If nobody is signed in, returns the login of a visitor. */
async function chooseLogin() {
  const stored = await readCredential()
  const token = getToken()
  // Use the stored login. But if it is a visitor's and can't be read, create another one.
  if (token && (stored || !hasVisitorCredential())) return stored
  if (!isVisitor()) return undefined
  if (stored?.kind === 'memberWeChat') return stored
  const visitor = await encryptCredential(visitorLogin())
  // Somebody has signed in meanwhile.
  if (getToken() !== token) return readCredential()
  storeCredential(visitor)
  return visitor
}

function openLoginScreen(login: StoredCredential, { envelope }: LoginReply) {
  const { code, message = '' } = envelope
  const reason = storedLoginRefusalText(login, envelope)
  if (login.kind === 'memberCode' && code === -1) {
    const unknown = message.includes('注册') ? '\n您还没有注册账号，点击“微信快捷登录”，先来注册一个吧！' : ''
    toast((message === '请先获取临时密码！' ? '请先获取验证码！' : reason) + unknown)
    openView({ view: 'login', extrasobj: { loginType: 'cus', fromVC: 'indexVC' } })
  } else showLoginRefusal({ ...envelope, message: reason })
}
