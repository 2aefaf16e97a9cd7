import { page } from '@/platform/screens'
import type { Narrowing } from './requests'

interface SellerExtras {
  empId: number | string
  /** Without it the title names nobody. */
  empName?: string
  /** Like "2026年03月05日"; today without it. */
  tempDate?: string
}

const load = () => import('./MeetingPage.vue')

const screens = {
  'page/dailyStatistics/sellerLog': page(load, { version: 'own' }),
  'page/dailyStatistics/sellerDetail': page<
    SellerExtras & {
      /** How the list was narrowed that the seller stood in. */
      narrowing?: Narrowing
    }
  >(load, { version: 'seller' }),

  // No menu leads to these.
  'page/personal/sellerLog/sellerLog': page(load, { version: 'olderOwn' }),
  'page/personal/sellerLog/sellerDetail': page<SellerExtras>(load, { version: 'olderSeller' }),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
