import type { ArtLine } from '@/core/trade/art-lines'
import { page } from '@/platform/screens'
import type {
  ArtPaintOrder,
  ArtRequisition,
  DispatchRecord,
  OrderRequestFields,
  ArtSurcharge,
  SurchargeKind,
} from '../order'
import type { ChosenForOrder, ArtOrderExtras } from './draft'

/**
 * The screen shows either a record of the work or the changed effects. `isEditType` lets the user change the days of
 * the work. `list` contains the changed effects as JSON.
 */
type RecordExtras =
  | { newTitle: '派工记录'; dic: DispatchRecord; orderInfo: ArtPaintOrder; isEditType?: '' | 'isEditTime' }
  | { newTitle: '施工明细详情'; list: string }

/** The surcharges of an order. The user can only read them unless `isEdit` is set. */
interface SurchargeExtras {
  selectItemList: ArtSurcharge[]
  /** The kinds of surcharges that the branch charges. Without them, the user chooses from the default kinds. */
  surchargeList?: SurchargeKind[]
  /** The product lines to which a surcharge can belong. */
  brandTypeList?: ArtLine[]
  isEdit?: boolean
}

const screens = {
  'page/artPaint/artPaintDetail': page<ArtOrderExtras>(() => import('./artPaintDetail.vue')),
  'page/artPaint/artPaintDoRecord': page<RecordExtras>(() => import('./artPaintDoRecord.vue')),
  /** `question` contains the fields that load the order again, with the newest state of its materials. */
  'page/artPaint/artPaintMainMaterialUserDetail': page<{
    requisition: ArtRequisition
    question: OrderRequestFields
  }>(() => import('./artPaintMainMaterialUserDetail.vue')),
  'page/artPaint/artPaintPolicy': page<SurchargeExtras, ArtSurcharge[]>(() => import('./artPaintPolicy.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
  interface Events {
    /** The user has changed the days of a visit. */
    saveOrderInfo: undefined
    /** The user has chosen other effects in the shop. */
    updateSNData: ChosenForOrder
    /** A request for sample boards has changed the effects of the order. */
    proofedEffects: ChosenForOrder
  }
}
