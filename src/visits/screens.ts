import { page } from '@/platform/screens'
import type { ClockIn } from './clock-ins'
import type { PlaceQuestion, VisitPlace } from './place'
import type { Prospect } from './prospects/prospect'
import type { Site } from './sites/site'
import type { Visited, VisitTarget } from './targets'
import type { VisitHistory } from './visit'

interface LogExtras {
  /** The customer to be visited, as JSON. */
  cusInfo?: string
  /** From a site the user comes to visit, from elsewhere to clock in. */
  fromView?: 'siteManageList'
}

interface RecordsExtras {
  /** Whose visits are shown; everybody's without him. */
  cusInfo?: Visited
  /** What is shown first: clock-ins, unless told. */
  type?: 'work' | 'visit'
}

type DetailExtras =
  | { type: 'work'; cusInfo: ClockIn }
  /** The site where he is building, if that is what the user comes from. */
  | { type: 'visit'; cusInfo: VisitHistory; visitInfo?: Site }
  /** A prospect. */
  | { type: 'YX'; cusInfo: Visited }

interface InterviewExtras {
  /** The customer as JSON. */
  cusInfo?: string
  cusId?: number | string
  cusType?: number | string
}

const screens = {
  // All of these share the id `visitMyCustomer`.
  'page/guide/visitMyCustomer2': page<LogExtras>(() => import('./log/visitMyCustomer2.vue')),
  'page/guide/visitMyCustomer2-amap': page<LogExtras>(() => import('./log/visitMyCustomer2.vue'), {
    tracked: true,
  }),
  'page/guide/visitMyCustomer': page<InterviewExtras>(() => import('./log/visitMyCustomer.vue')),

  'page/guide/visitChooseCustom': page<{ visitList: VisitTarget[] }, VisitTarget[]>(
    () => import('./log/visitChooseCustom.vue'),
  ),
  'page/guide/visitChooseAddress': page<PlaceQuestion, VisitPlace>(
    () => import('./places/visitChooseAddress.vue'),
  ),
  'page/guide/visitChooseAddress-amap': page<PlaceQuestion, VisitPlace>(
    () => import('./places/visitChooseAddress.vue'),
    { service: 'amap' },
  ),

  'page/guide/visitMyCustomerList': page<RecordsExtras>(() => import('./records/visitMyCustomerList.vue')),
  'page/guide/visitMyCustomerDetails': page<DetailExtras>(
    () => import('./records/visitMyCustomerDetails.vue'),
  ),

  // Asked, it lets the user choose a prospect; then its id is `intentionCustomer-choose`.
  'page/guide/intentionCustomer': page<undefined, Prospect>(
    () => import('./prospects/intentionCustomer.vue'),
  ),
  'page/guide/intentionCustomerDetail': page<{ tempId?: number | string }>(
    () => import('./prospects/intentionCustomerDetail.vue'),
  ),
  'page/guide/intentionCusVisit': page<{ cusInfo?: Prospect }>(
    () => import('./prospects/intentionCusVisit.vue'),
  ),

  'page/guide/siteManageList': page(() => import('./sites/siteManageList.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
