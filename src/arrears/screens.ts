import { page } from '@/platform/screens'
import type { Chosen } from './bills'

const screens = {
  'page/guide/debtsQuery': page(() => import('./debtsQuery.vue')),
  'page/guide/debtsRepaymentRecord': page(() => import('./debtsRepaymentRecord.vue')),
  'page/guide/debateAudit': page(() => import('./debateAudit.vue')),
  'page/guide/guideCredit': page(() => import('./guideCredit.vue')),
  'page/guide/creditLimitJMS': page(() => import('./creditLimitJMS.vue')),
  'page/guide/creditLimitJMSList': page<Chosen & { typeName: 'all' | 'crediLimitRecord' }>(
    () => import('./creditLimitJMSList.vue'),
  ),
  'page/guide/creditLimitJMSDetail': page<Chosen & { typeName: 'all' | 'detail'; billNo: string }>(
    () => import('./creditLimitJMSDetail.vue'),
  ),
  'page/guide/debateQuery': page(() => import('./debateQuery.vue')),
  'page/guide/repayment': page(() => import('./repayment.vue')),
  'page/guide/repaymentInfo': page<{ orderNo: string }>(() => import('./repaymentInfo.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
