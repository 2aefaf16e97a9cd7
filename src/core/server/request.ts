import { PhoneFailure } from '@/platform/phone-failure'
import { store } from '@/platform/store'
import { withoutCounting } from '@/platform/transfer'
import {
  envelopeIn,
  exchange,
  isEnvelope,
  Refusal,
  TransportFailure,
  type Envelope,
  type Question,
} from './exchange'
import { settings } from '../app/settings'

export { Refusal, TransportFailure, type Envelope }

/** A page of a long list. */
export interface Page<T> {
  list?: T[]
  pages?: number
  hasNextPage?: boolean
  total?: number
}

/** The stored token had expired, and a new one is there. What reads asks again; what writes is left to the user. */
export class TokenRenewed extends Error {
  constructor() {
    super('登录信息失效，已为您更新信息，请重试!')
  }
}

/**
 * The stored token had expired, and there is no new one, for the reason that the user reads: nothing has happened, and
 * nothing of what was asked was refused.
 */
export class RenewalFailure extends Error {}

/** Unless said otherwise: the back-end, 30 seconds, the stored token. */
export type RequestOptions = Partial<Question>

declare module '@/platform/store' {
  interface Stored {
    /** The login token. */
    oldToken: string
  }
}

export const getToken = () => store.get('oldToken') ?? ''

/** With what a request goes out, and when. */
export const sentNow = () => ({ token: getToken(), time: Date.now() })
export type Sent = ReturnType<typeof sentNow>

type Renewal = (expired: Sent) => Promise<never>
let renewal: Renewal | undefined

/** Sets what replaces an expired token, and throws what the request ends with then. */
export const renewTokensBy = (renew: Renewal) => void (renewal = renew)

/** Throws when the answer says that the stored token, which was sent, has expired. */
export async function checkToken({ code, message }: Envelope, sent: Sent) {
  if (code === 1000 && message === 'TOKEN过期') await renewal?.(sent)
}

/** For what reads: asks once more when a new token has come. The fields are made anew, for they name the user. */
export async function withFreshToken<T>(ask: () => Promise<T>): Promise<T> {
  try {
    return await withoutCounting(ask).catch(error => {
      if (error instanceof TokenRenewed) return withoutCounting(ask)
      throw error
    })
  } catch (error) {
    if (error instanceof TransportFailure) error.hasOnlyRead = true
    throw error
  }
}

/** Sends a request and gives its content. Throws a `Refusal` for any code but 0, a `TransportFailure` without an answer. */
export async function post<T>(path: string, fields?: object, options?: RequestOptions): Promise<T> {
  const { content } = await postForEnvelope<T>(path, fields, options)
  return content as T
}

/** `post` for whoever also wants the server's words. */
export async function postForEnvelope<T>(path: string, fields?: object, options?: RequestOptions) {
  const { envelope } = await send<T>(path, fields, options)
  if (envelope.code === 0) return envelope
  throw new Refusal(envelope)
}

/** Sends a request and gives the whole envelope, whatever its code, and the token that came with it. */
export async function send<T>(path: string, fields: object = {}, options: RequestOptions = {}) {
  const answer = await ask(path, fields, options)
  return { envelope: envelopeIn<T>(answer), token: answer.token }
}

/** For paths that answer a web page. Throws a `Refusal` when an envelope comes in its place. */
export async function postForPage(path: string, fields: object) {
  const { text, body } = await ask(path, fields, {})
  if (isEnvelope(body)) throw new Refusal(body)
  return text
}

async function ask(path: string, fields: object, options: RequestOptions) {
  const sent = sentNow()
  const { base = settings.serverUrl, timeout = settings.isTimeOut, token = sent.token, as } = options
  const question = () => exchange(path, fields, { base, as, timeout, token })
  // A login changes no record.
  const answer = await (token === false ? withoutCounting(question) : question())
  if (options.token === undefined && isEnvelope(answer.body)) await checkToken(answer.body, sent)
  return answer
}

/** For what runs beside the user: he hears of no failure, and what is a fault of the app is logged. */
export const ignoreFailure = (failure: unknown) => void failureText(failure)

/** For what a screen can do without: nothing in place of a failure. An expired token is renewed all the same. */
export const orNothing = <T>(ask: () => Promise<T>): Promise<T | undefined> =>
  withFreshToken(ask).catch((failure: unknown) => {
    ignoreFailure(failure)
    return undefined
  })

/** What the user reads when no answer came over the network: it can be asked for again once there is one. */
const cutOff: Partial<Record<string, string>> = {
  timeout: '网络连接超时，请重试！',
  abort: '网络连接中断，请重试！',
}
export const isCutOff = (text: string) => Object.values(cutOff).includes(text)

/** What the user reads when something failed; the server's own words come first. */
export function failureText(failure: unknown, fallback = ''): string {
  const general = fallback || '操作失败，请重试！'
  if (failure instanceof Refusal) return failure.message || general
  if (failure instanceof PhoneFailure || failure instanceof TokenRenewed || failure instanceof RenewalFailure)
    return failure.message
  if (!(failure instanceof TransportFailure)) {
    console.error(failure)
    return general
  }
  const cut = cutOff[failure.kind]
  if (cut) return cut
  if (failure.kind === 'parsererror') return '请求参数错误，请联系开发人员！'
  if (failure.status === 502) return general
  const message = (failure.body as { message?: unknown } | undefined)?.message
  if (typeof message === 'string' && message)
    return message.includes('过期') ? `${message}，请重新登录！` : message
  if (failure.status === 404) return '网络链接异常：404，请联系开发人员！'
  return fallback || `网络链接异常：${failure.status}，请联系开发人员！`
}

/** The same for what is loaded. Its fallback can say that there is none, which a server that fails has not said. */
export const loadFailureText = (failure: unknown, fallback?: string) =>
  failureText(failure, failure instanceof TransportFailure && failure.status !== 502 ? '' : fallback)
