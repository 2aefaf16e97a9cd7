/*
 * Ties the wallet's view paths to pages that load on demand, and adds them to `Views`. Two paths
 * share `StoreAccount.vue`, told apart by `older`.
 */
import { page } from '@/platform/screens'

const screens = {
  'page/wallet': page(() => import('./wallet.vue')),
  'page/guide/sellerPreDepositb': page(() => import('./sellerPreDepositb.vue')),
  'page/guide/storePreDepositb2': page(() => import('./StoreAccount.vue')),
  'page/guide/storePreDepositb': page(() => import('./StoreAccount.vue'), { older: true }),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
