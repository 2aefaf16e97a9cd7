import { readJson, writeJson } from '@/platform/json'
import { PhoneFailure } from '@/platform/phone-failure'
import { store } from '@/platform/store'
import { Late, transfer } from '@/platform/transfer'
import { settings } from './settings'

/** Every answer of the back-end. */
export interface Envelope<T = unknown> {
  code: number
  message?: string
  content?: T
}

/** A page of a long list. */
export interface Page<T> {
  list?: T[]
  pages?: number
  hasNextPage?: boolean
  total?: number
}

/** The back-end understood the request and said no. */
export class Refusal extends Error {
  constructor(
    readonly envelope: Envelope,
    /** No answer came to an upload: the words are the app's, and the server may have done it. */
    readonly mayHaveHappened = false,
  ) {
    super(envelope.message ?? '')
  }
  get code() {
    return this.envelope.code
  }
}

/** The stored token had expired, and a new one is there. What reads asks again; what writes is left to the user. */
export class TokenRenewed extends Error {
  constructor() {
    super('登录信息失效，已为您更新信息，请重试!')
  }
}

/** No readable answer came. */
export class TransportFailure extends Error {
  constructor(
    /** "abort": the connection broke, or there was none. */
    readonly kind: 'timeout' | 'abort' | 'parsererror' | 'error',
    readonly status = 0,
    readonly body: unknown = undefined,
    /** The server's own words for the status, where the connection carries them. */
    readonly statusText = '',
  ) {
    super(`${kind} ${status}`)
  }
}

type Value = string | number | boolean | null | undefined

export interface RequestOptions {
  /** The server's base address; the back-end's unless another one is named. */
  base?: string
  /** "form" unless the path takes JSON; a query has no body. */
  as?: 'form' | 'json' | 'query'
  /** Milliseconds; 30 seconds unless said otherwise. */
  timeout?: number
  /** Another token than the stored one; false sends no `Authorization` at all. */
  token?: string | false
}

export const getToken = () => store.get('oldToken') ?? ''

type Renewal = (expired: string) => Promise<void>
let renewal: Renewal | undefined

/**
 * Sets what replaces an expired token, and throws what the request ends with then. Pages outside the app have nothing
 * of the kind.
 */
export const renewTokensBy = (renew: Renewal) => void (renewal = renew)

/** Throws when the answer says that the stored token, which was sent, has expired. */
export async function checkToken({ code, message }: Envelope, sent: string) {
  if (code === 1000 && message === 'TOKEN过期') await renewal?.(sent)
}

/** For what reads: asks once more when a new token has come. The fields are made anew, for they name the user. */
export async function withFreshToken<T>(ask: () => Promise<T>) {
  try {
    return await ask()
  } catch (error) {
    if (error instanceof TokenRenewed) return ask()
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
  const { status, token, body } = await ask(path, fields, options)
  if (!isEnvelope(body)) throw new TransportFailure('parsererror', status)
  return { envelope: body as Envelope<T>, token }
}

/** For paths that answer a web page. Throws a `Refusal` when an envelope comes in its place. */
export async function postForPage(path: string, fields: object) {
  const { text, body } = await ask(path, fields, {})
  if (isEnvelope(body)) throw new Refusal(body)
  return text
}

async function ask(path: string, fields: object, options: RequestOptions) {
  const { base = settings.serverUrl, as = 'form', timeout = settings.isTimeOut } = options
  const stored = getToken()
  const token = options.token ?? stored
  const values = Object.entries(fields as Record<string, Value>).filter(([, value]) => value !== undefined)
  const form = new URLSearchParams(values.map(([name, value]) => [name, value === null ? '' : String(value)]))
  const headers: Record<string, string> = token === false ? {} : { Authorization: token }
  if (as === 'json') headers['Content-Type'] = 'application/json'

  const address = base + path + (as === 'query' && values.length ? `?${form}` : '')
  const request = {
    method: as === 'query' ? 'GET' : 'POST',
    headers,
    body: as === 'json' ? writeJson(Object.fromEntries(values)) : as === 'form' ? form : undefined,
    timeout,
  }
  const response = await transfer(address, request, async answer => ({
    status: answer.status,
    ok: answer.ok,
    statusText: answer.statusText,
    token: answer.headers.get('token') ?? '',
    text: await answer.text(),
  })).catch(error => {
    throw new TransportFailure(error instanceof Late ? 'timeout' : 'abort')
  })
  const body = readJson(response.text)
  if (!response.ok) throw new TransportFailure('error', response.status, body, response.statusText)
  if (options.token === undefined && isEnvelope(body)) await checkToken(body, stored)
  return { ...response, body }
}

const isEnvelope = (body: unknown): body is Envelope =>
  typeof body === 'object' && body !== null && 'code' in body

/** For what runs beside the user: he hears of no failure, and what is a fault of the app is logged. */
export const ignoreFailure = (failure: unknown) => void failureText(failure)

/** For what a screen can do without: nothing in place of a failure. An expired token is renewed all the same. */
export const orNothing = <T>(ask: () => Promise<T>): Promise<T | undefined> =>
  withFreshToken(ask).catch((failure: unknown) => {
    ignoreFailure(failure)
    return undefined
  })

/** What the user reads when something failed; the server's own words come first. */
export function failureText(failure: unknown, fallback = ''): string {
  const general = fallback || '操作失败，请重试！'
  if (failure instanceof Refusal) return failure.message || general
  if (failure instanceof PhoneFailure || failure instanceof TokenRenewed) return failure.message
  if (!(failure instanceof TransportFailure)) {
    console.error(failure)
    return general
  }
  if (failure.kind === 'timeout') return '网络连接超时，请重试！'
  if (failure.kind === 'abort') return '网络连接中断，请重试！'
  if (failure.kind === 'parsererror') return '请求参数错误，请联系开发人员！'
  if (failure.status === 502) return general
  const message = (failure.body as { message?: unknown } | undefined)?.message
  if (typeof message === 'string' && message)
    return message.includes('过期') ? `${message}，请重新登录！` : message
  if (failure.status === 404) return '网络链接异常：404，请联系开发人员！'
  return fallback || `网络链接异常：${failure.status}，请联系开发人员！`
}
