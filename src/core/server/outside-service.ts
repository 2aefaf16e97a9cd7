import { readJson } from '@/platform/json'
import { download } from '@/platform/transfer'
import { Refusal, TransportFailure } from './request'
import { settings } from '../app/settings'

type Fields = Record<string, string>

/**
 * Asks another company's service with a GET request and returns its JSON. Throws a `TransportFailure` if no readable
 * answer comes.
 */
export const getFromOutsideService = <T>(address: string, fields: Fields, headers?: Fields) =>
  requestJson<T>(`${address}?${new URLSearchParams(fields)}`, { headers })

/** For requests that change something in another company's service, and for services that take only forms. */
export const postToOutsideService = <T>(address: string, fields: Fields) =>
  requestJson<T>(address, { method: 'POST', body: new URLSearchParams(fields) })

async function requestJson<T>(address: string, request: RequestInit): Promise<T> {
  const answer = await download(address, { timeout: settings.requestTimeout, ...request })
  if (!answer) throw new TransportFailure('abort')
  const reply = readJson<T>(await new Response(answer).text())
  if (reply === undefined) throw new TransportFailure('parsererror')
  return reply
}

/** `message` is the reason that the service gives. */
export const outsideServiceRefusal = (message = '') => new Refusal({ code: -1, message })
