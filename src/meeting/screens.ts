import { page } from '@/platform/screens'
import type { Narrowing } from './requests'

interface SellerExtras {
  empId: number | string
  /** The seller's name, for the title of the page. */
  empName?: string
  /** Such as "2026年03月05日". The default is today. */
  tempDate?: string
}

const load = () => import('./MeetingPage.vue')

const screens = {
  'page/dailyStatistics/sellerLog': page(load, { version: 'own' }),
  'page/dailyStatistics/sellerDetail': page<
    SellerExtras & {
      /** The filter of the list from which the seller was opened. */
      narrowing?: Narrowing
    }
  >(load, { version: 'seller' }),

  // No menu leads to the older pages of the meeting sheet. Push messages open them.
  'page/personal/sellerLog/sellerLog': page(load, { version: 'olderOwn' }),
  'page/personal/sellerLog/sellerDetail': page<SellerExtras>(load, { version: 'olderSeller' }),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
