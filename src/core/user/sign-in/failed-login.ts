import { store } from '@/platform/store'
import { isLoginStillStored, type StoredCredential } from '../credential'
import { failureText, Refusal, RenewalFailure, TransportFailure, type Envelope } from '../../server/request'
import type { User } from '..'
import { storedLoginRefusalText, isMemberLogin, requestLogin, type LoginReply } from './login'

// If the server has a problem, all phones need a new token at once. So that they don't overload it, the app
// remembers a failed login and doesn't repeat it for a time:
// - after no answer: for five seconds, because the app sends its first requests in several waves;
// - after a refusal: for a minute;
// - after a refusal for good: until the user signs in, because a wrong password that is sent again and again
// can lock the account.
// A successful login, or another stored one, ends this time.

type Reply = LoginReply | TransportFailure

interface FailedLogin {
  login: Pick<StoredCredential, 'kind' | 'secret'>
  reply: Reply
  time: number
  until: number
}

let lastFailed: FailedLogin | undefined

/**
 * Returns the last failed login as long as the app must not repeat it. For a request, pass the time when it was sent,
 * not when its answer came.
 */
export function failedLoginNotToRepeat(requestTime = Date.now()) {
  // The user may have set back the phone's clock.
  const isOver =
    lastFailed &&
    lastFailed.until < Infinity &&
    (requestTime >= lastFailed.until || Date.now() < lastFailed.time)
  return lastFailed && isLoginStillStored(lastFailed.login) && !isOver ? lastFailed : undefined
}

function failureDuration(login: FailedLogin['login'], reply: Reply) {
  if (reply instanceof TransportFailure) return 5_000
  return isRefusedForGood(login, reply.envelope) ? Infinity : 60_000
}

/**
 * Tells whether the server will never accept this login again. The codes 10400 and 10500 say so. A busy server and a
 * wrong password can share the other codes, so there the message decides; for members, only with the code -1.
 */
export const isRefusedForGood = ({ kind }: Pick<StoredCredential, 'kind'>, envelope: Envelope) =>
  !isAskedToWait(envelope) &&
  (envelope.code === 10400 ||
    envelope.code === 10500 ||
    ((envelope.code === -1 || !isMemberLogin(kind)) && /密码|验证码|账号|帐号/.test(envelope.message ?? '')))

/**
 * Tells whether the server only asks the user to wait. False if the message names the password, because
 * another try can lock the account.
 */
const isAskedToWait = ({ message }: Envelope) => /稍后/.test(message ?? '') && !/密码/.test(message ?? '')

/** Tells whether the server has refused this login. For members, only the codes below are refusals. */
export const isRefused = ({ kind }: StoredCredential, { envelope }: LoginReply) =>
  envelope.code !== 0 &&
  !isAskedToWait(envelope) &&
  (!isMemberLogin(kind) || [-1, 10400, 10500].includes(envelope.code))

export const isAccepted = (reply: Reply): reply is LoginReply =>
  !(reply instanceof TransportFailure) && reply.envelope.code === 0

/** Remembers a failure, so that the next requests don't repeat the login. */
export async function sendStoredLogin(login: StoredCredential) {
  const reply = await requestLogin(login).catch((error: unknown) => {
    if (error instanceof TransportFailure) return error
    throw error
  })
  const { kind, secret } = login
  const time = Date.now()
  lastFailed = isAccepted(reply)
    ? undefined
    : { login: { kind, secret }, reply, time, until: time + failureDuration(login, reply) }
  // Another login may have been stored meanwhile.
  if (!isLoginStillStored(login)) return reply
  if (isAccepted(reply)) store.remove('isLoginRefused')
  else if (failureDuration(login, reply) === Infinity) store.set('isLoginRefused', 'true')
  return reply
}

/** Allows a new login at once if the last one got no answer. Call this when the phone is connected again. */
export function allowRetryOfUnansweredLogin() {
  if (lastFailed?.reply instanceof TransportFailure) lastFailed = undefined
}

/** Thrown if the server has refused the stored login for good. The user must sign in again. */
export class LoginRefused extends RenewalFailure {
  constructor(
    readonly envelope: Envelope<User>,
    /** The login was refused earlier, and the user has already read why. */
    readonly isKnown: boolean,
  ) {
    super(envelope.message!)
  }
}

/** Returns the error with which a request must fail after the login for its token has failed. */
export function loginError({ login, reply }: Pick<FailedLogin, 'login' | 'reply'>, isKnown = true) {
  if (reply instanceof TransportFailure) return new RenewalFailure(failureText(reply))
  const { envelope } = reply
  if (!isRefusedForGood(login, envelope)) return new RenewalFailure(failureText(new Refusal(envelope)))
  return new LoginRefused({ ...envelope, message: storedLoginRefusalText(login, envelope) }, isKnown)
}
