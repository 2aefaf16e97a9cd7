import { page, popup } from '@/platform/screens'
import type { Collection } from './collection'
import type { CodeKind } from './pay-code'

interface CodeQuestion extends Collection {
  /** The kind of the first code. */
  kind: CodeKind
  /** Leaves out who pays, and for whom. */
  isBrief?: boolean
}

const screens = {
  'page/guide/myPaymentCode': page(() => import('./myPaymentCode.vue')),
  /** Answers once the payment has come in. */
  'commonview/qdrPayCodeView': popup<CodeQuestion, 'paid'>(() => import('./qdrPayCodeView.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
