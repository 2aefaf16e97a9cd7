import { toast } from '@/platform/dialogs'
import { openview } from '@/platform/views'
import { store } from '@/platform/store'
import { isStored, readCredential, type StoredCredential } from '../credential'
import { getToken, Refusal, TokenRenewed, TransportFailure, type Envelope } from '../request'
import { userId, type User } from '../user'
import {
  demandNewPassword,
  endText,
  isMemberLogin,
  refusalText,
  requestLogin,
  storeLogin,
  type LoginReply,
} from './login'

let underWay: Promise<unknown> = Promise.resolve()

/** Silent logins run one after another: a token that one of them brings serves all who wait for one. */
function inTurn<T>(signIn: () => Promise<T>) {
  const done = underWay.then(signIn)
  underWay = Promise.allSettled([done])
  return done
}

const orFailure = (error: unknown) => {
  if (error instanceof TransportFailure) return error
  throw error
}

/**
 * Logs in with the stored credential and signs in whom the answer names, if that is still wanted. From the first moment on
 * a request whose token has expired waits for it, and doesn't send the same login itself.
 */
export const signInAgain = (viewId: string, choose = readCredential) =>
  inTurn(async () => {
    const login = await choose()
    if (!login) return {}
    const reply = await requestLogin(login).catch(orFailure)
    if (reply instanceof TransportFailure || !isStored(login)) return { login, reply }
    refused = isRefused(login, reply) ? refusalOf(login, reply) : undefined
    return { login, reply, user: reply.envelope.code ? undefined : await storeLogin(login, reply, viewId) }
  })

/** Any other code than these says nothing about a member's login. */
export const isRefused = ({ kind }: StoredCredential, { envelope: { code } }: LoginReply) =>
  code !== 0 && (!isMemberLogin(kind) || [-1, 10400, 10500].includes(code))

/** The stored login is no longer accepted: the user has to sign in again. */
export class LoginRefused extends Refusal {
  declare readonly envelope: Envelope<User>
  constructor(
    envelope: Envelope<User>,
    /** It was found out earlier, and the user has read why. */
    readonly isKnown: boolean,
  ) {
    super(envelope)
  }
}

/** Whether the server has refused what was asked, and not the user's login. */
export const isRequestRefused = (error: unknown): error is Refusal =>
  error instanceof Refusal && !(error instanceof LoginRefused)

interface RefusedLogin {
  secret?: string
  /** With the words that the user reads. */
  envelope: Envelope<User>
}
const refusalOf = (login: StoredCredential, { envelope }: LoginReply): RefusedLogin => ({
  secret: login.secret,
  envelope: { ...envelope, message: endText(login, envelope) },
})

/** The last login that was refused; no token is asked for with it before it has been accepted once more. */
let refused: RefusedLogin | undefined

async function renew() {
  const login = await readCredential()
  if (refused && refused.secret === login?.secret) throw new LoginRefused(refused.envelope, true)
  if (!login) return refuse({ envelope: { code: 1000, message: '登录信息失效，请重新登录！' } })
  const reply = await requestLogin(login).catch(orFailure)
  // Without an answer the next request tries again; a newer login has a token of its own.
  if (reply instanceof TransportFailure || !isStored(login)) return false
  const { envelope, token } = reply
  if (isRefused(login, reply)) return refuse(refusalOf(login, reply))
  // After a switch of accounts the credential can be another user's, who is not signed in yet.
  if (envelope.code !== 0 || !token || String(envelope.content?.userId) !== userId()) return false
  store.set('oldToken', token)
  return true
}

function refuse(login: RefusedLogin): never {
  refused = login
  toast(login.envelope.message)
  throw new LoginRefused(login.envelope, false)
}

/** Whether there is another token than the expired one, which is renewed if need be. */
const hasNewToken = (expired: string) =>
  inTurn(async () => {
    const token = getToken()
    return token !== '' && (token !== expired || renew())
  })

let signInFirst: (() => unknown) | undefined

/** Sets what signs in whoever has only just started the app, for requests that come before; gives the function that ends it. */
export function signInFirstBy(signIn: () => unknown) {
  signInFirst = signIn
  return () => {
    if (signInFirst === signIn) signInFirst = undefined
  }
}

/** For a request whose token had expired: throws what has come of it. It returns when a new one was not to be had now. */
export async function replaceToken(expired: string) {
  if (!expired) await signInFirst?.()
  if (await hasNewToken(expired)) throw new TokenRenewed()
}

/** Gets a new token in the background, before the old one expires. Nothing else of the login changes. */
export const renewToken = () =>
  hasNewToken(getToken()).catch(error => {
    if (error instanceof LoginRefused) return false
    throw error
  })

/**
 * Logs in again to bring the user's role and rights up to date. False when the screen can't rely on it: without an
 * answer it goes on with what it knows, in every other case the user has been led elsewhere.
 */
export async function loginAppWithType(viewId: string) {
  const { login, reply, user } = await signInAgain(viewId)
  if (!login) {
    openview({ view: 'identify' })
    return false
  }
  if (reply instanceof TransportFailure || !isStored(login)) return false
  if (reply.envelope.code !== 0) {
    const told = refusalOf(login, reply).envelope
    if (told.code !== 10500 || told.content?.supportHotlineResponses) leadToLogins(told)
    else toast(told.message)
    return false
  }
  return user !== undefined && !(await demandNewPassword(user, 'indexVC'))
}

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
