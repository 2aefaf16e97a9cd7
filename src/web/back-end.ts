import { ref, shallowRef } from 'vue'
import {
  requiredEnvelope,
  sendRequest,
  Refusal,
  TransportFailure,
  type RequestSettings,
} from '@/core/server/exchange'
import { backEndUrls, backOfficeUrls } from '@/core/app/servers'

type BackEnd = keyof typeof backEndUrls

/**
 * Returns the address of the back-end that belongs to this page's server. `elsewhere` is the back-end for pages on any
 * other server.
 */
function backEndUrl(elsewhere: BackEnd) {
  const isFrom = (server: string) => new URL(server).hostname === location.hostname
  if (isFrom(backOfficeUrls.release)) return backEndUrls.release
  return backEndUrls[isFrom(backOfficeUrls.test) ? 'test' : elsewhere] || backEndUrls.release
}

/** Asks the back-end for data, without a login. Throws a `Refusal` if the answer has no content. */
export async function askBackEnd<T>(
  path: string,
  fields: object,
  elsewhere: BackEnd,
  as?: RequestSettings['as'],
) {
  const question = { base: backEndUrl(elsewhere), as, token: false, timeout: 40_000 } as const
  const envelope = requiredEnvelope<T>(await sendRequest(path, fields, question))
  if (envelope.code !== 0 || !envelope.content) throw new Refusal(envelope)
  return envelope.content
}

/**
 * Returns the answer of `ask`, or nothing if the request fails: for data that a page doesn't need. Faults of the page
 * itself are logged.
 */
export async function webAnswerOrNothing<T>(ask: () => Promise<T>) {
  try {
    return await ask()
  } catch (error) {
    webFailureText(error, '')
    return undefined
  }
}

/**
 * Loads the content of a page with `ask`. `tip` is the text for the reader while there is no content. If `load` is
 * called again, only the last request counts.
 */
export function useAnswer<T>(ask: () => Promise<T>, failure = '获取信息失败！') {
  const answer = shallowRef<T>()
  const tip = ref('')
  const isLoading = ref(false)
  let last = 0

  async function load() {
    const mine = ++last
    answer.value = undefined
    tip.value = '数据加载中...'
    isLoading.value = true
    try {
      const found = await ask()
      if (mine === last) answer.value = found
    } catch (error) {
      if (mine === last) tip.value = webFailureText(error, failure)
    } finally {
      if (mine === last) isLoading.value = false
    }
  }
  return { answer, tip, isLoading, load }
}

/** `refusalText` is the text if the server has refused without a message. */
export function webFailureText(failure: unknown, refusalText: string) {
  if (failure instanceof Refusal) return failure.message || refusalText
  if (!(failure instanceof TransportFailure)) console.error(failure)
  else if (failure.statusText) return failure.statusText
  return '请求异常，请联系【Quendry】客服人员！'
}
