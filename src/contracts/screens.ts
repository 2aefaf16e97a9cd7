/*
 * Maps the paths of the contract views to pages that load their component on demand, and types the
 * extras where a view takes some.
 */
import { page } from '@/platform/screens'
import type { CartExtras, Contract } from './contract'

const screens = {
  'page/contractmanager/contractmanager': page(() => import('./contractmanager.vue')),
  'page/contractmanager/contractDetail': page<Pick<CartExtras, 'contractId'>>(
    () => import('./contractDetail.vue'),
  ),
  'page/contractmanager/contractSalesPromotionPolicy': page<{ detailDic: Contract }>(
    () => import('./contractSalesPromotionPolicy.vue'),
  ),
  'page/contractmanager/contractCart': page<CartExtras>(() => import('./contractCart.vue')),
}
export default screens

/**
 * Merges the paths above into `Views`, so a new entry in `screens` needs no second declaration.
 */
type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
