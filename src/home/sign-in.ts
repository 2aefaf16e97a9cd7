import {
  isStored,
  protectCredential,
  readCredential,
  storeCredential,
  type StoredCredential,
} from '@/core/credential'
import { getToken, TransportFailure } from '@/core/request'
import {
  demandNewPassword,
  isMemberLogin,
  isVisitors,
  leadStaffOn,
  openIdentify,
  requestLogin,
  restartTabs,
  storeLogin,
  visitorOf,
  type LoginReply,
} from '@/core/sign-in'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { closeView, openview } from '@/platform/views'

/**
 * Restores the login without asking the user, or signs in a visitor. `signIn` answers true when the home is to be
 * shown for the user who is signed in now; in every other case it has led the user elsewhere, or nothing has changed.
 */
export function useSignIn() {
  const view = useView()
  let staffFailures = 0
  let running: Promise<boolean> | undefined

  const signIn = () =>
    (running ??= run().finally(() => {
      running = undefined
    }))

  async function run(): Promise<boolean> {
    const login = await chooseLogin()
    if (!login) {
      openview({ view: 'identify' })
      return false
    }
    const reply = await requestLogin(login).catch(error => {
      if (error instanceof TransportFailure) return error
      throw error
    })
    if (view.ended) return false
    // Somebody signed in or out meanwhile: that counts, not this answer.
    if (!isStored(login)) return run()
    if (reply instanceof TransportFailure) return isWorthAnotherTry(login, reply) && run()
    if (reply.envelope.code !== 0) {
      refuse(login, reply)
      return false
    }
    const user = await storeLogin(login, reply, view.id)
    if (!user || (await demandNewPassword(user, 'indexVC'))) return false
    if (isMemberLogin(login.kind)) restartTabs()
    else if (!leadStaffOn(user)) return false
    // The former user may have worked on a screen of his own.
    closeView('dispatching')
    closeView('center')
    return true
  }

  /** A staff login whose connection broke is sent again, at most twice as long as the launch view lives. */
  function isWorthAnotherTry({ kind }: StoredCredential, { status, kind: failure }: TransportFailure) {
    if (kind === 'staffCode' || kind === 'memberCode') toast(`网络链接失败:${status}`)
    if (kind !== 'staffAccount' && kind !== 'staffWeChat') return false
    staffFailures++
    return status === 0 && failure !== 'timeout' && staffFailures < 3
  }

  return signIn
}

/** The login that is stored; without a signed-in user a visitor's. */
async function chooseLogin() {
  const stored = await readCredential()
  if (getToken()) return stored
  if (!isVisitors({ quiet: true })) return undefined
  if (stored?.kind === 'memberWeChat') return stored
  const visitor = await protectCredential(visitorOf())
  // Somebody signed in meanwhile.
  if (getToken()) return readCredential()
  storeCredential(visitor)
  return visitor
}

function refuse({ kind }: StoredCredential, { envelope }: LoginReply) {
  const { code, message = '' } = envelope
  if (isMemberLogin(kind) && ![-1, 10400, 10500].includes(code)) return
  if (kind !== 'memberCode' || code !== -1) {
    toast(message)
    openIdentify(envelope)
    return
  }
  const unknown = message.includes('注册') ? '\n您还没有注册账号，点击“微信快捷登录”，先来注册一个吧！' : ''
  toast(message.replace('请先获取临时密码！', '请先获取验证码！') + unknown)
  openview({ view: 'login', extrasobj: { loginType: 'cus' } })
}
