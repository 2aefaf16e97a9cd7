import { page, popup } from '@/platform/screens'
import type { Collection } from './collection'
import type { CodeKind } from './pay-code'
import type { ReceiptRecord } from './records'

interface CodeQuestion extends Collection {
  /** The kind of the first code. */
  kind: CodeKind
  /** Leaves out who pays, and for whom. */
  isBrief?: boolean
}

const screens = {
  'page/guide/myPaymentCode': page(() => import('./myPaymentCode.vue')),
  'page/guide/myPaymentCodeRecord': page(() => import('./myPaymentCodeRecord.vue')),
  'page/guide/myPaymentCodeRecordDetail': page<{ info: Pick<ReceiptRecord, 'advOrderNo'> }>(
    () => import('./myPaymentCodeRecordDetail.vue'),
  ),
  /** Has no entry any more. */
  'page/guide/myFinancePaymentRecord': page(() => import('./myPaymentCodeRecord.vue'), { isOlder: true }),
  /** Answers once the payment has come in. */
  'commonview/qdrPayCodeView': popup<CodeQuestion, 'paid'>(() => import('./qdrPayCodeView.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
