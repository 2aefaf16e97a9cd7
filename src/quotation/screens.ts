import { page } from '@/platform/screens'

const screens = {
  'page/quotations/quotations': page(() => import('./quotations.vue')),
  'page/quotations/quotationsDetail': page<{ orderNo: string }>(() => import('./quotationsDetail.vue')),
  // Returns the ids of the items that the user has ticked, in the order of the taps.
  'page/quotations/quotationsGoodsList': page<{ areaName?: string }, string[]>(
    () => import('./quotationsGoodsList.vue'),
  ),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
