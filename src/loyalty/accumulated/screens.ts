/*
 * Maps three goods-exchange view names to lazily imported Vue components, together with the extras
 * that two of them take. The module declaration merges this map and the `updateAPI` event into the
 * shared `Views` and `Events` interfaces.
 */
import { page } from '@/platform/screens'
import type { AccumulatedPurchases, AccumulationLog } from './accumulations'

const screens = {
  'page/personal/goodsExchange': page(() => import('./goodsExchange.vue')),
  'page/personal/goodsExchangeDetail': page<{ info: AccumulatedPurchases; typeName: AccumulationLog }>(
    () => import('./goodsExchangeDetail.vue'),
  ),
  'page/personal/goodsExchangeGift': page<{ info: AccumulatedPurchases }>(
    () => import('./goodsExchangeGift.vue'),
  ),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
  interface Events {
    /** The new total of an activity, after the exchange screen has loaded it. */
    updateAPI: { info: AccumulatedPurchases }
  }
}
