import { isStored, type StoredCredential } from '../credential'
import { failureText, Refusal, RenewalFailure, TransportFailure, type Envelope } from '../../server/request'
import type { User } from '..'
import { endText, requestLogin, type LoginReply } from './login'

// When the server is in trouble all phones need a new token at once, and none may ask for it more often than it must. So a
// login that has failed counts for whoever needs one, as long as it is the stored one and none has been accepted since:
// - without an answer: for all who wait for it, and for five seconds, because a start asks in several waves;
// - refused: for a minute;
// - refused for good: until the user signs in himself, because a wrong password sent again and again can lock his account.

type Reply = LoginReply | TransportFailure

interface FailedLogin {
  login: Pick<StoredCredential, 'kind' | 'secret'>
  reply: Reply
  until: number
}

let last: FailedLogin | undefined

/** The one that counts for whoever asked at this moment, however late he learns that his token has expired. */
export const lastFailure = (asked = Date.now()) =>
  last && isStored(last.login) && asked < last.until ? last : undefined

function endOf(reply: Reply) {
  if (reply instanceof TransportFailure) return Date.now() + 5_000
  return isForGood(reply.envelope) ? Infinity : Date.now() + 60_000
}

/** A busy server and a wrong password can have the same code: the words tell them apart. */
export const isForGood = ({ code, message = '' }: Envelope) =>
  code === 10400 || code === 10500 || /密码|验证码|账号|帐号/.test(message)

export const isAccepted = (reply: Reply): reply is LoginReply =>
  !(reply instanceof TransportFailure) && reply.envelope.code === 0

/** Sends the stored login. */
export async function logIn(login: StoredCredential) {
  const reply = await requestLogin(login).catch((error: unknown) => {
    if (error instanceof TransportFailure) return error
    throw error
  })
  const { kind, secret } = login
  last = isAccepted(reply) ? undefined : { login: { kind, secret }, reply, until: endOf(reply) }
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
  if (!isForGood(envelope)) return new RenewalFailure(failureText(new Refusal(envelope)))
  return new LoginRefused({ ...envelope, message: endText(login, envelope) }, isKnown)
}
