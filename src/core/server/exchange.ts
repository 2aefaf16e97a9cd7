import { readJson, writeJson } from '@/platform/json'
import { Late, transfer } from '@/platform/transfer'

// What a question to a server and its answer look like, for the app as well as for pages outside it.

/** Every answer of the back-end. */
export interface Envelope<T = unknown> {
  code: number
  message?: string
  content?: T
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

/** No readable answer came. */
export class TransportFailure extends Error {
  /** Nothing was to be changed. */
  hasOnlyRead = false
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

export interface Question {
  /** The server's base address. */
  base: string
  /** "form" unless the path takes JSON; a query has no body. */
  as?: 'form' | 'json' | 'query'
  /** In milliseconds. */
  timeout: number
  /** False sends no `Authorization` at all. */
  token: string | false
}

/** Sends a request and gives the answer as it came; without a good one it throws a `TransportFailure`. */
export async function exchange(
  path: string,
  fields: object,
  { base, as = 'form', timeout, token }: Question,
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
  const response = await transfer(address, request, async answer => ({
    status: answer.status,
    ok: answer.ok,
    statusText: answer.statusText,
    token: answer.headers.get('token') ?? '',
    text: await answer.text(),
  })).catch(error => {
    throw new TransportFailure(error instanceof Late ? 'timeout' : 'abort')
  })
  const body = readAnswer(response.text)
  if (!response.ok) throw new TransportFailure('error', response.status, body, response.statusText)
  return { ...response, body }
}

/**
 * What the server has sent. Its message is shown, and is text whatever came; some paths write the code as text, and an empty
 * one where there is no content.
 */
export function readAnswer(text: string): unknown {
  const body = readJson<{ code?: unknown; message?: unknown; content?: unknown }>(text)
  if (/^-?\d+$/.test(body?.code as string)) body!.code = Number(body!.code)
  if (body?.message !== undefined) body.message = String(body.message)
  if (body?.content === '') body.content = undefined
  return body
}

export const isEnvelope = (body: unknown): body is Envelope =>
  typeof body === 'object' && body !== null && 'code' in body

/** The envelope that an answer must be. */
export function envelopeIn<T>({ status, body }: { status: number; body: unknown }) {
  if (!isEnvelope(body)) throw new TransportFailure('parsererror', status)
  return body as Envelope<T>
}
