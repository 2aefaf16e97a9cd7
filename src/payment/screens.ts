import { page, popup } from '@/platform/screens'
import type { BankExtras } from './bank-card'
import type { CreditQuestion, ReceiptQuestion } from './receipts'

const screens = {
  /** Answers the number of the receipt, or the type of the account. */
  'commonview/qdrYSKListView': popup<ReceiptQuestion | CreditQuestion, string | undefined>(
    () => import('./qdrYSKListView.vue'),
  ),
  /** Answers whether the user says he has paid. */
  'page/personal/UnionPayYGoPay': page<BankExtras, 'paid' | 'unpaid'>(() => import('./UnionPayYGoPay.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
