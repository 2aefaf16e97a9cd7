import { readJson } from '@/platform/json'
import { download } from '@/platform/transfer'
import { Refusal, TransportFailure } from './request'
import { settings } from './settings'

/** Asks a service of another company, which answers in JSON of its own kind. Throws a `TransportFailure` without an answer. */
export async function askOutside<T>(
  address: string,
  fields: Record<string, string>,
  headers?: Record<string, string>,
): Promise<T> {
  const question = `${address}?${new URLSearchParams(fields)}`
  const answer = await download(question, { timeout: settings.isTimeOut, headers })
  if (!answer) throw new TransportFailure('abort')
  const reply = readJson<T>(await new Response(answer).text())
  if (reply === undefined) throw new TransportFailure('parsererror')
  return reply
}

/** For the caller to throw: the service understood the question and said no, in these words. */
export const outsideRefusal = (message = '') => new Refusal({ code: -1, message })
