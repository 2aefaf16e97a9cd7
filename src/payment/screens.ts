import { popup } from '@/platform/screens'
import type { CreditQuestion, ReceiptQuestion } from './receipts'

const screens = {
  /** Answers the number of the receipt, or the type of the account. */
  'commonview/qdrYSKListView': popup<ReceiptQuestion | CreditQuestion, string | undefined>(
    () => import('./qdrYSKListView.vue'),
  ),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
