/*
 * Ties the path of each arrears view to a page whose component is imported only when its function
 * is called. The same object also supplies the types of these views, so paths and types can't
 * drift apart.
 */
import { page } from '@/platform/screens'
import type { ChosenStore } from './credit/bills'

/**
 * Where `page` has a type argument, it states the extras of that view, such as the order number
 * for `repaymentInfo`.
 */
const screens = {
  'page/guide/debtsQuery': page(() => import('./debts/debtsQuery.vue')),
  'page/guide/debtsRepaymentRecord': page(() => import('./repayments/debtsRepaymentRecord.vue')),
  'page/guide/debateAudit': page(() => import('./repayments/debateAudit.vue')),
  'page/guide/guideCredit': page(() => import('./credit/guideCredit.vue')),
  'page/guide/creditLimitJMS': page(() => import('./credit/creditLimitJMS.vue')),
  'page/guide/creditLimitJMSList': page<ChosenStore & { typeName: 'all' | 'crediLimitRecord' }>(
    () => import('./credit/creditLimitJMSList.vue'),
  ),
  'page/guide/creditLimitJMSDetail': page<ChosenStore & { typeName: 'all' | 'detail'; billNo: string }>(
    () => import('./credit/creditLimitJMSDetail.vue'),
  ),
  'page/guide/debateQuery': page(() => import('./debts/debateQuery.vue')),
  'page/guide/repayment': page(() => import('./repayments/repayment.vue')),
  'page/guide/repaymentInfo': page<{ orderNo: string }>(() => import('./repayments/repaymentInfo.vue')),
}
export default screens

/**
 * An interface can extend a named type but not a `typeof` expression, hence this alias.
 */
type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
