import { page, popup } from '@/platform/screens'
import type { BankExtras } from './bank-card'
import type { CreditQuestion, ReceiptQuestion } from './receipts'

const screens = {
  /**
   * Lets the user choose what pays. The answer is the number of an advance receipt, or the type of a credit account.
   */
  'commonview/qdrYSKListView': popup<ReceiptQuestion | CreditQuestion, string | undefined>(
    () => import('./qdrYSKListView.vue'),
  ),
  /** Shows the bank's payment page. The answer is what the user says about the payment. */
  'page/personal/UnionPayYGoPay': page<BankExtras, 'paid' | 'unpaid'>(() => import('./UnionPayYGoPay.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
