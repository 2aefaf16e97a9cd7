import { toast } from '@/platform/dialogs'
import { sendEvent, openView } from '@/platform/views'
import { store } from '@/platform/store'
import { isLoginStillStored, readCredential, type StoredCredential } from '../credential'
import {
  getToken,
  RenewalFailure,
  tokenSentNow,
  TokenRenewed,
  TransportFailure,
  type Envelope,
  type SentToken,
} from '../../server/request'
import { userId, type User } from '..'
import {
  loginError,
  isAccepted,
  isRefused,
  failedLoginNotToRepeat,
  sendStoredLogin,
  LoginRefused,
} from './failed-login'
import { openPasswordChangeIfDue, hasChangedStore, loginRefusalText, signInFromReply } from './login'

let lastLogin: Promise<unknown> = Promise.resolve()

/**
 * Runs logins in the background one after another, so that all requests that wait for a token can use the
 * first new one.
 */
function runInTurn<T>(signIn: () => Promise<T>) {
  const done = lastLogin.then(signIn)
  lastLogin = Promise.allSettled([done])
  return done
}

/**
 * Logs in with the stored login and signs in the user of the reply, unless another login was stored
 * meanwhile. Requests with an expired token wait for this login, and don't send the same one again.
 */
export function signInAutomatically(
  viewId: string,
  choose = readCredential,
  isWorthAnotherTry: (login: StoredCredential, failure: TransportFailure) => boolean = () => false,
) {
  let before = failedLoginNotToRepeat()
  return runInTurn(async () => {
    for (;;) {
      const login = await choose()
      if (!login) return {}
      const failure = failedLoginNotToRepeat()
      // Don't send the login again if it has failed while this call waited for its turn, or if it was refused for good.
      const isOver = failure && (failure !== before || failure.until === Infinity)
      const reply = isOver ? failure.reply : await sendStoredLogin(login)
      before = failedLoginNotToRepeat()
      if (reply instanceof TransportFailure && isWorthAnotherTry(login, reply)) continue
      const isWanted = isAccepted(reply) && isLoginStillStored(login)
      return { login, reply, user: isWanted ? await signInFromReply(login, reply, viewId) : undefined }
    }
  })
}

/** Gets a new token with the stored login. The old token stays if another login was stored meanwhile. */
async function renewStoredToken(asked: number) {
  const known = failedLoginNotToRepeat(asked)
  if (known) throw loginError(known)
  if (!getToken()) return
  const login = await readCredential()
  if (!login) {
    const message = '登录信息失效，请重新登录！'
    toast(message)
    throw new LoginRefused({ code: 1000, message }, true)
  }
  const reply = await sendStoredLogin(login)
  if (!isLoginStillStored(login)) return
  if (!isAccepted(reply)) {
    const failure = loginError({ login, reply }, false)
    if (!(reply instanceof TransportFailure) && isRefused(login, reply)) toast(failure.message)
    throw failure
  }
  const user = reply.envelope.content!
  // The stored login can belong to another user, who was chosen but isn't signed in yet.
  if (String(user.userId) !== userId()) return
  store.set('oldToken', reply.token)
  // The home page signs in again, and deletes the unfinished work of the former store.
  if (hasChangedStore(user)) sendEvent('index', 'refreshpage')
}

/** Renews the token if no other request has done so. Returns whether there is a new token. */
const renewExpiredToken = ({ token: expired, time }: SentToken) =>
  runInTurn(async () => {
    if (getToken() === expired) await renewStoredToken(time)
    return !['', expired].includes(getToken())
  })

let firstSignIn: (() => unknown) | undefined

/**
 * Sets the function that signs the user in at the start of the app. Requests without a token call it. Returns a
 * function that removes it.
 */
export function setSignInAtStart(signIn: () => unknown) {
  firstSignIn = signIn
  return () => {
    if (firstSignIn === signIn) firstSignIn = undefined
  }
}

/** Always throws: `TokenRenewed` if there is a new token, or else the reason why there is none. */
export async function renewTokenAndThrow(sent: SentToken): Promise<never> {
  if (!sent.token) {
    await lastLogin
    if (!getToken() && !failedLoginNotToRepeat(sent.time)) await firstSignIn?.()
  }
  throw (await renewExpiredToken(sent)) ? new TokenRenewed() : new RenewalFailure('登录信息失效，请重试！')
}

/** Gets a new token in the background, before the old one expires. Nothing else of the login changes. */
export const renewToken = () =>
  renewExpiredToken(tokenSentNow()).catch(error => {
    if (error instanceof RenewalFailure) return false
    throw error
  })

/**
 * Logs in again to update the user's role and rights. Returns `false` if this fails. If the server hasn't answered, or
 * if another login was stored meanwhile, the user reads nothing. Otherwise the user has read why, or another screen has
 * been opened.
 */
export async function refreshRightsByLogin(viewId: string) {
  const { login, reply, user } = await signInAutomatically(viewId)
  if (!login) {
    openView({ view: 'identify' })
    return false
  }
  if (reply instanceof TransportFailure || !isLoginStillStored(login)) return false
  if (!isAccepted(reply)) {
    const failure = loginError({ login, reply })
    if (failure instanceof LoginRefused && needsLoginChoice(failure.envelope))
      showLoginRefusal(failure.envelope)
    else toast(failure.message)
    return false
  }
  return user !== undefined && !(await openPasswordChangeIfDue(user, 'indexVC'))
}

/**
 * Tells whether to open the choice between staff and customer login. If the user's store has closed and the server
 * names no hotlines, a message is enough.
 */
const needsLoginChoice = ({ code, content }: Envelope<User>) =>
  code !== 10500 || content?.supportHotlineResponses !== undefined

/** Returns the hotlines to call if the user's store has closed, or `undefined` after any other refusal. */
const closedStoreHotlines = ({ code, content }: Envelope<User>) =>
  code === 10500 ? (content?.supportHotlineResponses ?? []) : undefined

/**
 * Opens the screen on which the user chooses the staff or the customer login. If the user's store has closed, this
 * screen also shows why, and the hotlines.
 */
export function openStaffOrCustomerLogin(envelope: Envelope<User>) {
  const hotlineList = closedStoreHotlines(envelope)
  const extrasobj = hotlineList ? { hotlineList, tipsInfo: loginRefusalText(envelope) } : {}
  openView({ view: 'identify', extrasobj })
}

/** Tells the user why a login was refused, and opens the choice between staff and customer login. */
export function showLoginRefusal(envelope: Envelope<User>) {
  // If there are hotlines, the screen itself names the reason, and a toast would cover them.
  if (!closedStoreHotlines(envelope)?.length) toast(loginRefusalText(envelope))
  openStaffOrCustomerLogin(envelope)
}
