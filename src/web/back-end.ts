import { ref, shallowRef } from 'vue'
import { envelopeIn, exchange, Refusal, TransportFailure, type Question } from '@/core/server/exchange'
import { backEnds, backstage } from '@/core/app/servers'

type BackEnd = keyof typeof backEnds

/** The back-end of the server that this page comes from. Each page has its own for all other servers. */
function backEndHere(elsewhere: BackEnd) {
  const isFrom = (server: string) => new URL(server).hostname === location.hostname
  if (isFrom(backstage.release)) return backEnds.release
  return backEnds[isFrom(backstage.test) ? 'test' : elsewhere] || backEnds.release
}

/** Asks for something to show, without a login: an answer without content counts as a refusal. */
export async function askFor<T>(path: string, fields: object, elsewhere: BackEnd, as?: Question['as']) {
  const question = { base: backEndHere(elsewhere), as, token: false, timeout: 40_000 } as const
  const envelope = envelopeIn<T>(await exchange(path, fields, question))
  if (envelope.code !== 0 || !envelope.content) throw new Refusal(envelope)
  return envelope.content
}

/** For what a page can do without: nothing in place of a failure. A fault of the page itself is logged all the same. */
export async function orNothing<T>(ask: () => Promise<T>) {
  try {
    return await ask()
  } catch (error) {
    failureWords(error, '')
    return undefined
  }
}

/** What a page shows from the back-end, and what it says while there is nothing. The last question counts. */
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
      if (mine === last) tip.value = failureWords(error, failure)
    } finally {
      if (mine === last) isLoading.value = false
    }
  }
  return { answer, tip, isLoading, load }
}

/** What the reader learns of a failure; the server's own words come first. */
export function failureWords(failure: unknown, refusal: string) {
  if (failure instanceof Refusal) return failure.message || refusal
  if (!(failure instanceof TransportFailure)) console.error(failure)
  else if (failure.statusText) return failure.statusText
  return '请求异常，请联系【Quendry】客服人员！'
}
