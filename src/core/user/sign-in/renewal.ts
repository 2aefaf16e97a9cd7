import { toast } from '@/platform/dialogs'
import { fire, openview } from '@/platform/views'
import { store } from '@/platform/store'
import { isStored, readCredential, type StoredCredential } from '../credential'
import {
  getToken,
  RenewalFailure,
  sentNow,
  TokenRenewed,
  TransportFailure,
  type Envelope,
  type Sent,
} from '../../server/request'
import { userId, type User } from '..'
import { failureOf, isAccepted, isRefused, lastFailure, logIn, LoginRefused } from './failed-login'
import { demandNewPassword, isInOtherStore, refusalText, storeLogin } from './login'

let underWay: Promise<unknown> = Promise.resolve()

/** Silent logins run one after another: a token that one of them brings serves all who wait for one. */
function inTurn<T>(signIn: () => Promise<T>) {
  const done = underWay.then(signIn)
  underWay = Promise.allSettled([done])
  return done
}

/**
 * Logs in with the stored credential and signs in whom the answer names, if that is still wanted. From the first moment on
 * a request whose token has expired waits for it, and doesn't send the same login itself.
 */
export function signInAgain(
  viewId: string,
  choose = readCredential,
  isWorthAnotherTry: (login: StoredCredential, failure: TransportFailure) => boolean = () => false,
) {
  let before = lastFailure()
  return inTurn(async () => {
    for (;;) {
      const login = await choose()
      if (!login) return {}
      const failure = lastFailure()
      // The same login has failed while this one waited for its turn, or it fails in any case.
      const isOver = failure && (failure !== before || failure.until === Infinity)
      const reply = isOver ? failure.reply : await logIn(login)
      before = lastFailure()
      if (reply instanceof TransportFailure && isWorthAnotherTry(login, reply)) continue
      const isWanted = isAccepted(reply) && isStored(login)
      return { login, reply, user: isWanted ? await storeLogin(login, reply, viewId) : undefined }
    }
  })
}

/** Replaces the token, unless another login has taken the place of the one that brings it. */
async function renew(asked: number) {
  const known = lastFailure(asked)
  if (known) throw failureOf(known)
  // Nobody is signed in.
  if (!getToken()) return
  const login = await readCredential()
  if (!login) {
    const message = '登录信息失效，请重新登录！'
    toast(message)
    throw new LoginRefused({ code: 1000, message }, true)
  }
  const reply = await logIn(login)
  if (!isStored(login)) return
  if (!isAccepted(reply)) {
    const failure = failureOf({ login, reply }, false)
    if (!(reply instanceof TransportFailure) && isRefused(login, reply)) toast(failure.message)
    throw failure
  }
  const user = reply.envelope.content!
  // After a switch of accounts the credential can be another user's, who is not signed in yet.
  if (String(user.userId) !== userId()) return
  store.set('oldToken', reply.token)
  // The home signs in anew, and ends what was begun in the former store.
  if (isInOtherStore(user)) fire('index', 'refreshpage')
}

/** Whether there is another token than the expired one, which is renewed if need be. */
const hasNewToken = ({ token: expired, time }: Sent) =>
  inTurn(async () => {
    if (getToken() === expired) await renew(time)
    return !['', expired].includes(getToken())
  })

let signInFirst: (() => unknown) | undefined

/** Sets what signs in whoever has only just started the app, for requests that come before; gives the function that ends it. */
export function signInFirstBy(signIn: () => unknown) {
  signInFirst = signIn
  return () => {
    if (signInFirst === signIn) signInFirst = undefined
  }
}

/** For a request whose token had expired: throws what has come of it. */
export async function replaceToken(sent: Sent): Promise<never> {
  if (!sent.token) {
    await underWay
    if (!getToken() && !lastFailure(sent.time)) await signInFirst?.()
  }
  throw (await hasNewToken(sent)) ? new TokenRenewed() : new RenewalFailure('登录信息失效，请重试！')
}

/** Gets a new token in the background, before the old one expires. Nothing else of the login changes. */
export const renewToken = () =>
  hasNewToken(sentNow()).catch(error => {
    if (error instanceof RenewalFailure) return false
    throw error
  })

/**
 * Logs in again to bring the user's role and rights up to date. False when the screen can't rely on it: while the server is
 * in trouble it goes on with what it knows, in every other case the user has been led elsewhere.
 */
export async function loginAppWithType(viewId: string) {
  const { login, reply, user } = await signInAgain(viewId)
  if (!login) {
    openview({ view: 'identify' })
    return false
  }
  if (reply instanceof TransportFailure || !isStored(login)) return false
  if (!isAccepted(reply)) {
    const failure = failureOf({ login, reply })
    if (failure instanceof LoginRefused && leadsOn(failure.envelope)) leadToLogins(failure.envelope)
    else toast(failure.message)
    return false
  }
  return user !== undefined && !(await demandNewPassword(user, 'indexVC'))
}

/** Without hotlines, whose store has closed only reads so. */
const leadsOn = ({ code, content }: Envelope<User>) =>
  code !== 10500 || content?.supportHotlineResponses !== undefined

/** Whom to call when the user's store is no longer valid. */
const hotlinesOf = ({ code, content }: Envelope<User>) =>
  code === 10500 ? (content?.supportHotlineResponses ?? []) : undefined

/** Opens the choice between the logins, with the hotlines to call and the reason for that. */
export function openIdentify(envelope: Envelope<User>) {
  const hotlineList = hotlinesOf(envelope)
  const extrasobj = hotlineList ? { hotlineList, tipsInfo: refusalText(envelope) } : {}
  openview({ view: 'identify', extrasobj })
}

/** Tells why a login was refused, and lets the user choose another one. */
export function leadToLogins(envelope: Envelope<User>) {
  // A toast would cover the hotlines, which name the reason themselves.
  if (!hotlinesOf(envelope)?.length) toast(refusalText(envelope))
  openIdentify(envelope)
}
