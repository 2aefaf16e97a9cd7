/*
 * Maps three view names to one lazily imported component; the contract and debt entries each add a
 * flag.
 */
import { page } from '@/platform/screens'
import type { OrderDetailExtras } from './order-detail'

const screens = {
  'page/personal/myOrderDetail': page<OrderDetailExtras>(() => import('./OrderDetail.vue')),
  'page/contractmanager/contractOrderDetail': page<OrderDetailExtras>(() => import('./OrderDetail.vue'), {
    isOfContract: true,
  }),
  'page/guide/debateOrderDetail': page<OrderDetailExtras & { sellerId?: number }>(
    () => import('./OrderDetail.vue'),
    { isOfDebt: true },
  ),
}
export default screens

type Here = typeof screens
/**
 * Merges the names into `Views`, which types their extras elsewhere.
 */
declare module '@/platform/views' {
  interface Views extends Here {}
}
