import { page } from '@/platform/screens'
import type { Accumulation, Log } from './accumulations'

const screens = {
  'page/personal/goodsExchange': page(() => import('./goodsExchange.vue')),
  'page/personal/goodsExchangeDetail': page<{ info: Accumulation; typeName: Log }>(
    () => import('./goodsExchangeDetail.vue'),
  ),
  'page/personal/goodsExchangeGift': page<{ info: Accumulation }>(() => import('./goodsExchangeGift.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
  interface Events {
    /** What is left after an exchange. */
    updateAPI: { info: Accumulation }
  }
}
