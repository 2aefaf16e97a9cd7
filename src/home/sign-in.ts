import {
  hasVisitorCredential,
  isLoginRefused,
  isStored,
  protectCredential,
  readCredential,
  storeCredential,
  type StoredCredential,
} from '@/core/user/credential'
import { failureText, getToken, Refusal, TransportFailure } from '@/core/server/request'
import {
  demandNewPassword,
  endText,
  isForGood,
  isRefused,
  isVisitors,
  leadToLogins,
  openOwnScreen,
  signInAgain,
  visitorOf,
  type LoginReply,
} from '@/core/user/sign-in'
import { currentUser, ownScreens } from '@/core/user'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { closeView, findView, fire, openview, shownBase, topView, type View } from '@/platform/views'

/**
 * Restores the login without asking the user, or signs in a visitor. `signIn` answers true when the home is to be
 * shown for the user who is signed in now; in every other case it has led the user elsewhere, or nothing has changed.
 */
export function useSignIn() {
  const view = useView()
  let staffFailures = 0
  /** The logins to which a server in trouble has led the user. His own is still good. */
  let logins: View | undefined

  async function signIn(): Promise<boolean> {
    const { login, reply, user } = await signInAgain(view.id, chooseLogin, isWorthAnotherTry)
    if (view.ended) return false
    if (!login) {
      openview({ view: 'identify' })
      return false
    }
    // Somebody signed in or out meanwhile: that counts, not this answer.
    if (!isStored(login)) return signIn()
    if (reply instanceof TransportFailure) return goOn(reply)
    if (reply.envelope.code !== 0)
      return isRefused(login, reply) ? refuse(login, reply) : goOn(new Refusal(reply.envelope))
    if (!user) return false
    closeView(logins)
    if ((await demandNewPassword(user, 'indexVC')) || openOwnScreen()) return false
    // The badge counts what others have added; whoever is looking at the list already stays undisturbed.
    if (shownBase.value === view.id) fire('cart.html', 'refreshGoodsInfo')
    // The former user may have worked on a screen of his own.
    Object.keys(ownScreens).forEach(closeView)
    return true
  }

  /** Without a useful answer the user goes on as the one he was. */
  async function goOn(failure: TransportFailure | Refusal) {
    if (isLedAway()) return false
    if (isLoginRefused()) {
      openview({ view: 'identify' })
      return false
    }
    const user = currentUser()
    if (!user) toast(failureText(failure))
    return user !== undefined && !(await demandNewPassword(user, 'indexVC')) && !openOwnScreen()
  }

  /** A staff login whose connection broke is sent again, at most twice as long as the launch view lives. */
  function isWorthAnotherTry({ kind }: StoredCredential, failure: TransportFailure) {
    if (kind === 'staffCode' || kind === 'memberCode') toast(`网络链接失败:${failure.status}`)
    if (kind !== 'staffAccount' && kind !== 'staffWeChat') return false
    staffFailures++
    return failure.kind === 'abort' && staffFailures < 3 && !view.ended
  }

  function refuse(login: StoredCredential, reply: LoginReply) {
    const isOpen = findView('identify') ?? findView('login')
    leadOn(login, reply)
    if (isForGood(login, reply.envelope)) logins = undefined
    else if (!isOpen) {
      logins = topView.value
      // From his first tap on he signs in himself.
      document.addEventListener('click', () => (logins = undefined), { capture: true, once: true })
    }
    return false
  }

  /** Whether a further try can lead the user back, who has touched nothing since. */
  const isLedAway = () => logins?.ended === false

  return { signIn, isLedAway }
}

/** The login that is stored; without a signed-in user a visitor's. */
async function chooseLogin() {
  const stored = await readCredential()
  const token = getToken()
  // A visitor whose login can't be read any more gets another one.
  if (token && (stored || !hasVisitorCredential())) return stored
  if (!isVisitors({ quiet: true })) return undefined
  if (stored?.kind === 'memberWeChat') return stored
  const visitor = await protectCredential(visitorOf())
  // Somebody signed in meanwhile.
  if (getToken() !== token) return readCredential()
  storeCredential(visitor)
  return visitor
}

function leadOn(login: StoredCredential, { envelope }: LoginReply) {
  const { code, message = '' } = envelope
  const reason = endText(login, envelope)
  if (login.kind === 'memberCode' && code === -1) {
    const unknown = message.includes('注册') ? '\n您还没有注册账号，点击“微信快捷登录”，先来注册一个吧！' : ''
    toast((message === '请先获取临时密码！' ? '请先获取验证码！' : reason) + unknown)
    openview({ view: 'login', extrasobj: { loginType: 'cus', fromVC: 'indexVC' } })
  } else leadToLogins({ ...envelope, message: reason })
}
