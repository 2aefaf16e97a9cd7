import { PhoneFailure } from '@/platform/phone-failure'
import { store } from '@/platform/store'
import { sendReadOnlyRequest } from '@/platform/transfer'
import {
  requiredEnvelope,
  sendRequest,
  isEnvelope,
  Refusal,
  TransportFailure,
  type Envelope,
  type RequestSettings,
} from './exchange'
import { settings } from '../app/settings'

export { Refusal, TransportFailure, type Envelope }

export interface ListPage<T> {
  list?: T[]
  pages?: number
  hasNextPage?: boolean
  total?: number
}

/**
 * Thrown after an expired login token was replaced by a new one. The app then repeats requests that only read; the user
 * repeats the others.
 */
export class TokenRenewed extends Error {
  constructor() {
    super('登录信息失效，已为您更新信息，请重试!')
  }
}

/**
 * Thrown when an expired login token could not be replaced; the message says why. The server has neither done nor
 * refused what was asked.
 */
export class RenewalFailure extends Error {}

/** By default, a request goes to the back-end with the stored token, and waits for 30 seconds. */
export type RequestOptions = Partial<RequestSettings>

declare module '@/platform/store' {
  interface Stored {
    /** The login token. */
    oldToken: string
  }
}

export const getToken = () => store.get('oldToken') ?? ''

/** Returns the stored token and the time, to know later with which token a request was sent. */
export const tokenSentNow = () => ({ token: getToken(), time: Date.now() })
export type SentToken = ReturnType<typeof tokenSentNow>

type Renewal = (expired: SentToken) => Promise<never>
let renewal: Renewal | undefined

/** `renew` replaces an expired token, then throws the error with which the request ends. */
export const setTokenRenewal = (renew: Renewal) => void (renewal = renew)

/** Replaces the expired token before it throws. `sent` is the token of the request. */
export async function throwIfTokenExpired({ code, message }: Envelope, sent: SentToken) {
  if (code === 1000 && message === 'TOKEN过期') await renewal?.(sent)
}

/**
 * Repeats a request that only reads if the login token had expired. `ask` must create the request's fields anew each
 * time, because they name the user.
 */
export async function readWithFreshToken<T>(ask: () => Promise<T>): Promise<T> {
  try {
    return await sendReadOnlyRequest(ask).catch(error => {
      if (error instanceof TokenRenewed) return sendReadOnlyRequest(ask)
      throw error
    })
  } catch (error) {
    if (error instanceof TransportFailure) error.hasOnlyRead = true
    throw error
  }
}

/**
 * Sends a request and returns the content of the answer. Throws a `Refusal` if the server says no, and a
 * `TransportFailure` if no readable answer comes.
 */
export async function post<T>(path: string, fields?: object, options?: RequestOptions): Promise<T> {
  const { content } = await postForEnvelope<T>(path, fields, options)
  return content as T
}

/** Sends a request like `post`, but returns the whole answer, with the server's message. */
export async function postForEnvelope<T>(path: string, fields?: object, options?: RequestOptions) {
  const { envelope } = await postAllowingRefusal<T>(path, fields, options)
  if (envelope.code === 0) return envelope
  throw new Refusal(envelope)
}

/** Sends a request and returns the whole answer, even if the server says no, and the login token that came with it. */
export async function postAllowingRefusal<T>(
  path: string,
  fields: object = {},
  options: RequestOptions = {},
) {
  const answer = await ask(path, fields, options)
  return { envelope: requiredEnvelope<T>(answer), token: answer.token }
}

/** Sends a request that is answered by a web page, and returns its HTML. Throws a `Refusal` if the server says no. */
export async function postForHtml(path: string, fields: object) {
  const { text, body } = await ask(path, fields, {})
  if (isEnvelope(body)) throw new Refusal(body)
  return text
}

async function ask(path: string, fields: object, options: RequestOptions) {
  const sent = tokenSentNow()
  const { base = settings.serverUrl, timeout = settings.requestTimeout, token = sent.token, as } = options
  const question = () => sendRequest(path, fields, { base, as, timeout, token })
  // A login changes no record, so it doesn't count as a change.
  const answer = await (token === false ? sendReadOnlyRequest(question) : question())
  if (options.token === undefined && isEnvelope(answer.body)) await throwIfTokenExpired(answer.body, sent)
  return answer
}

/** Ignores a failure in the background: the user reads nothing, but a fault of the app is logged. */
export const ignoreFailure = (failure: unknown) => void failureText(failure)

/**
 * Returns `undefined` if a request fails. For data that a screen can do without. An expired login token is still
 * replaced.
 */
export const orNothing = <T>(ask: () => Promise<T>): Promise<T | undefined> =>
  readWithFreshToken(ask).catch((failure: unknown) => {
    ignoreFailure(failure)
    return undefined
  })

/** What the user reads if the connection fails. Such a request can be repeated when the phone is connected again. */
const connectionFailureTexts: Partial<Record<string, string>> = {
  timeout: '网络连接超时，请重试！',
  abort: '网络连接中断，请重试！',
}
export const isConnectionFailureText = (text: string) => Object.values(connectionFailureTexts).includes(text)

/**
 * Returns what the user reads after a failure: the server's reason, if there is one, or `fallback`. Logs faults of the
 * app.
 */
export function failureText(failure: unknown, fallback = ''): string {
  const general = fallback || '操作失败，请重试！'
  if (failure instanceof Refusal) return failure.message || general
  if (failure instanceof PhoneFailure || failure instanceof TokenRenewed || failure instanceof RenewalFailure)
    return failure.message
  if (!(failure instanceof TransportFailure)) {
    console.error(failure)
    return general
  }
  const cut = connectionFailureTexts[failure.kind]
  if (cut) return cut
  if (failure.kind === 'parsererror') return '请求参数错误，请联系开发人员！'
  if (failure.status === 502) return general
  const message = (failure.body as { message?: unknown } | undefined)?.message
  if (typeof message === 'string' && message)
    return message.includes('过期') ? `${message}，请重新登录！` : message
  if (failure.status === 404) return '网络链接异常：404，请联系开发人员！'
  return fallback || `网络链接异常：${failure.status}，请联系开发人员！`
}

/**
 * Returns what the user reads if data can't be loaded. `fallback` may say that there is no such data, so it isn't used
 * if the server has not answered.
 */
export const loadFailureText = (failure: unknown, fallback?: string) =>
  failureText(failure, failure instanceof TransportFailure && failure.status !== 502 ? '' : fallback)
