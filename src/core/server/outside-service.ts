import { readJson } from '@/platform/json'
import { download } from '@/platform/transfer'
import { Refusal, TransportFailure } from './request'
import { settings } from '../app/settings'

type Fields = Record<string, string>

/** Asks a service of another company, which answers in JSON of its own kind. Throws a `TransportFailure` without an answer. */
export const askOutside = <T>(address: string, fields: Fields, headers?: Fields) =>
  read<T>(`${address}?${new URLSearchParams(fields)}`, { headers })

/** The same with the fields as a form: for what changes something there, or takes nothing else. */
export const tellOutside = <T>(address: string, fields: Fields) =>
  read<T>(address, { method: 'POST', body: new URLSearchParams(fields) })

async function read<T>(address: string, request: RequestInit): Promise<T> {
  const answer = await download(address, { timeout: settings.isTimeOut, ...request })
  if (!answer) throw new TransportFailure('abort')
  const reply = readJson<T>(await new Response(answer).text())
  if (reply === undefined) throw new TransportFailure('parsererror')
  return reply
}

/** For the caller to throw: the service understood the question and said no, in these words. */
export const outsideRefusal = (message = '') => new Refusal({ code: -1, message })
