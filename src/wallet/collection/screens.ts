import { page, popup } from '@/platform/screens'
import type { MoneyCollection } from './collection'
import type { CodeKind } from './pay-code'
import type { ReceiptRecord } from './records'

interface CodeQuestion extends MoneyCollection {
  /** The kind of code that is shown first. */
  kind: CodeKind
  /** Hides the store, the seller, the payer and the amount below the code. */
  isBrief?: boolean
}

const screens = {
  'page/guide/myPaymentCode': page(() => import('./myPaymentCode.vue')),
  'page/guide/myPaymentCodeRecord': page(() => import('./myPaymentCodeRecord.vue')),
  'page/guide/myPaymentCodeRecordDetail': page<{ info: Pick<ReceiptRecord, 'advOrderNo'> }>(
    () => import('./myPaymentCodeRecordDetail.vue'),
  ),
  /** An older version of the list of receipts. No menu leads to it. */
  'page/guide/myFinancePaymentRecord': page(() => import('./myPaymentCodeRecord.vue'), { isOlder: true }),
  /** Shows a code that another person pays. The answer comes when the payment has succeeded. */
  'commonview/qdrPayCodeView': popup<CodeQuestion, 'paid'>(() => import('./qdrPayCodeView.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
