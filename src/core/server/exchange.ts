import { readJson, writeJson } from '@/platform/json'
import { RequestTimeout, sendHttpRequest } from '@/platform/transfer'

// Requests to a server and their answers, for the app and for web pages outside it.

/** The form of every answer of the back-end. */
export interface Envelope<T = unknown> {
  code: number
  message?: string
  content?: T
}

/** Thrown when the back-end says no to a request. */
export class Refusal extends Error {
  constructor(
    readonly envelope: Envelope,
    /**
     * True if an upload got no readable answer: the server may have done what was asked, and the message is the app's
     * own.
     */
    readonly mayHaveHappened = false,
  ) {
    super(envelope.message ?? '')
  }
  get code() {
    return this.envelope.code
  }
}

/** Thrown when no readable answer comes, or when the answer is an HTTP error. */
export class TransportFailure extends Error {
  /** The request only read data, so nothing can have changed on the server. */
  hasOnlyRead = false
  constructor(
    /** "abort" means that the connection broke, or that there was none. */
    readonly kind: 'timeout' | 'abort' | 'parsererror' | 'error',
    readonly status = 0,
    readonly body: unknown = undefined,
    /** The server's text for the HTTP status. Some connections don't carry it. */
    readonly statusText = '',
  ) {
    super(`${kind} ${status}`)
  }
}

type Value = string | number | boolean | null | undefined

export interface RequestSettings {
  base: string
  /**
   * "form" is the default, "json" is for paths that take JSON. "query" sends the fields in the address, without a body.
   */
  as?: 'form' | 'json' | 'query'
  /** In milliseconds. */
  timeout: number
  /** `false` sends no `Authorization` header. */
  token: string | false
}

/**
 * Sends a request and returns the server's answer. Throws a `TransportFailure` if no answer comes, or if it is an HTTP
 * error.
 */
export async function sendRequest(
  path: string,
  fields: object,
  { base, as = 'form', timeout, token }: RequestSettings,
) {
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
  const response = await sendHttpRequest(address, request, async answer => ({
    status: answer.status,
    ok: answer.ok,
    statusText: answer.statusText,
    token: answer.headers.get('token') ?? '',
    text: await answer.text(),
  })).catch(error => {
    throw new TransportFailure(error instanceof RequestTimeout ? 'timeout' : 'abort')
  })
  const body = parseAnswer(response.text)
  if (!response.ok) throw new TransportFailure('error', response.status, body, response.statusText)
  return { ...response, body }
}

/**
 * Reads the JSON of an answer. Some paths send the code as text, the message as a number, or an empty text for missing
 * content: this is corrected.
 */
export function parseAnswer(text: string): unknown {
  const body = readJson<{ code?: unknown; message?: unknown; content?: unknown }>(text)
  if (/^-?\d+$/.test(body?.code as string)) body!.code = Number(body!.code)
  if (body?.message !== undefined) body.message = String(body.message)
  if (body?.content === '') body.content = undefined
  return body
}

export const isEnvelope = (body: unknown): body is Envelope =>
  typeof body === 'object' && body !== null && 'code' in body

/** Throws a `TransportFailure` if the answer has another form. */
export function requiredEnvelope<T>({ status, body }: { status: number; body: unknown }) {
  if (!isEnvelope(body)) throw new TransportFailure('parsererror', status)
  return body as Envelope<T>
}
