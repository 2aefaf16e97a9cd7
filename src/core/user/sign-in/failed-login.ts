import { store } from '@/platform/store'
import { isStored, type StoredCredential } from '../credential'
import { failureText, Refusal, RenewalFailure, TransportFailure, type Envelope } from '../../server/request'
import type { User } from '..'
import { endText, isMemberLogin, requestLogin, type LoginReply } from './login'

// When the server is in trouble all phones need a new token at once, and none may ask for it more often than it must. So a
// login that has failed counts for whoever needs one, as long as it is the stored one and none has been accepted since:
// - without an answer: for all who wait for it, and for five seconds, because a start asks in several waves;
// - refused: for a minute;
// - refused for good: until the user signs in himself, because a wrong password sent again and again can lock his account.

type Reply = LoginReply | TransportFailure

interface FailedLogin {
  login: Pick<StoredCredential, 'kind' | 'secret'>
  reply: Reply
  time: number
  until: number
}

let last: FailedLogin | undefined

/** The one that counts for whoever asked at this moment, however late he learns that his token has expired. */
export function lastFailure(asked = Date.now()) {
  // The phone's clock may have been set back since.
  const isOver = last && last.until < Infinity && (asked >= last.until || Date.now() < last.time)
  return last && isStored(last.login) && !isOver ? last : undefined
}

function durationOf(login: FailedLogin['login'], reply: Reply) {
  if (reply instanceof TransportFailure) return 5_000
  return isForGood(login, reply.envelope) ? Infinity : 60_000
}

/**
 * Tells whether the server never takes this login again. A busy server and a wrong password can have the same code: the
 * words tell them apart. Of a member's login only -1 says anything.
 */
export const isForGood = ({ kind }: Pick<StoredCredential, 'kind'>, envelope: Envelope) =>
  !isForNow(envelope) &&
  (envelope.code === 10400 ||
    envelope.code === 10500 ||
    ((envelope.code === -1 || !isMemberLogin(kind)) && /密码|验证码|账号|帐号/.test(envelope.message ?? '')))

/** Tells whether the server only asks to wait. Where it names the password, another try can lock the account. */
const isForNow = ({ message }: Envelope) => /稍后/.test(message ?? '') && !/密码/.test(message ?? '')

/** Tells whether the reply speaks against the login: a member's is good with any other code than these. */
export const isRefused = ({ kind }: StoredCredential, { envelope }: LoginReply) =>
  envelope.code !== 0 &&
  !isForNow(envelope) &&
  (!isMemberLogin(kind) || [-1, 10400, 10500].includes(envelope.code))

export const isAccepted = (reply: Reply): reply is LoginReply =>
  !(reply instanceof TransportFailure) && reply.envelope.code === 0

/** Sends the stored login. */
export async function logIn(login: StoredCredential) {
  const reply = await requestLogin(login).catch((error: unknown) => {
    if (error instanceof TransportFailure) return error
    throw error
  })
  const { kind, secret } = login
  const time = Date.now()
  last = isAccepted(reply)
    ? undefined
    : { login: { kind, secret }, reply, time, until: time + durationOf(login, reply) }
  // Another login may have taken its place meanwhile.
  if (!isStored(login)) return reply
  if (isAccepted(reply)) store.remove('isLoginRefused')
  else if (durationOf(login, reply) === Infinity) store.set('isLoginRefused', 'true')
  return reply
}

/** The phone is connected anew: what got no answer before can get one now. */
export function forgetUnanswered() {
  if (last?.reply instanceof TransportFailure) last = undefined
}

/** The stored login is no longer accepted: the user has to sign in again. */
export class LoginRefused extends RenewalFailure {
  constructor(
    readonly envelope: Envelope<User>,
    /** It was found out earlier, and the user has read why. */
    readonly isKnown: boolean,
  ) {
    super(envelope.message!)
  }
}

/** What comes of a request that needs a token. */
export function failureOf({ login, reply }: Pick<FailedLogin, 'login' | 'reply'>, isKnown = true) {
  if (reply instanceof TransportFailure) return new RenewalFailure(failureText(reply))
  const { envelope } = reply
  if (!isForGood(login, envelope)) return new RenewalFailure(failureText(new Refusal(envelope)))
  return new LoginRefused({ ...envelope, message: endText(login, envelope) }, isKnown)
}
