import { page } from '@/platform/screens'
import type { ClockIn } from './clock-ins'
import type { PlacePickerExtras, PlacePickerAnswer } from './place'
import type { Prospect } from './prospects/prospect'
import type { CustomerSite } from './sites/site'
import type { VisitedPerson, VisitTarget } from './targets'
import type { VisitHistory } from './visit'

interface LogExtras {
  /** The customer to be visited, as JSON. */
  cusInfo?: string
  /**
   * Opens the tab for visits if the user comes from the list of building sites. Otherwise the tab for clock-ins opens.
   */
  fromView?: 'siteManageList'
}

interface RecordsExtras {
  /** Shows only the visits to this customer. */
  cusInfo?: VisitedPerson
  /** The tab to open: `work` shows clock-ins, `visit` shows visits. Default: `work`. */
  type?: 'work' | 'visit'
}

type DetailExtras =
  | { type: 'work'; cusInfo: ClockIn }
  /** `visitInfo` is the building site, if the user comes from the list of sites. */
  | { type: 'visit'; cusInfo: VisitHistory; visitInfo?: CustomerSite }
  /** `YX` is the code for a prospect. */
  | { type: 'YX'; cusInfo: VisitedPerson }

interface VisitNoteExtras {
  /** The customer as JSON. */
  cusInfo?: string
  cusId?: number | string
  cusType?: number | string
}

const screens = {
  // `visitMyCustomer2`, `visitMyCustomer2-amap` and `visitMyCustomer` all open with the id `visitMyCustomer`, so only
  // one of them can be open.
  'page/guide/visitMyCustomer2': page<LogExtras>(() => import('./log/visitMyCustomer2.vue')),
  'page/guide/visitMyCustomer2-amap': page<LogExtras>(() => import('./log/visitMyCustomer2.vue'), {
    tracked: true,
  }),
  'page/guide/visitMyCustomer': page<VisitNoteExtras>(() => import('./log/visitMyCustomer.vue')),

  'page/guide/visitChooseCustom': page<{ visitList: VisitTarget[] }, VisitTarget[]>(
    () => import('./log/visitChooseCustom.vue'),
  ),
  'page/guide/visitChooseAddress': page<PlacePickerExtras, PlacePickerAnswer>(
    () => import('./places/visitChooseAddress.vue'),
  ),
  'page/guide/visitChooseAddress-amap': page<PlacePickerExtras, PlacePickerAnswer>(
    () => import('./places/visitChooseAddress.vue'),
    { service: 'amap' },
  ),

  'page/guide/visitMyCustomerList': page<RecordsExtras>(() => import('./records/visitMyCustomerList.vue')),
  'page/guide/visitMyCustomerDetails': page<DetailExtras>(
    () => import('./records/visitMyCustomerDetails.vue'),
  ),

  // Lists prospects. If another screen asks for an answer, the user chooses a prospect; the id is then
  // `intentionCustomer-choose`.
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
