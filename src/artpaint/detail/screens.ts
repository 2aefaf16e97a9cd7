import type { ArtLine } from '@/core/trade/art-lines'
import { page } from '@/platform/screens'
import type {
  ArtPaintOrder,
  ArtRequisition,
  DispatchRecord,
  OrderQuestion,
  Surcharge,
  SurchargeKind,
} from '../order'
import type { ChosenForOrder, DetailExtras } from './draft'

/** A record of the work, perhaps to move its days, or the changes of the effects as JSON. */
type RecordExtras =
  | { newTitle: '派工记录'; dic: DispatchRecord; orderInfo: ArtPaintOrder; isEditType?: '' | 'isEditTime' }
  | { newTitle: '施工明细详情'; list: string }

/** The surcharges of an order, for reading unless `isEdit`. */
interface SurchargeExtras {
  selectItemList: Surcharge[]
  /** Those that the branch takes; without them the usual ones can be chosen. */
  surchargeList?: SurchargeKind[]
  /** The product lines that they can belong to. */
  brandTypeList?: ArtLine[]
  isEdit?: boolean
}

const screens = {
  'page/artPaint/artPaintDetail': page<DetailExtras>(() => import('./artPaintDetail.vue')),
  'page/artPaint/artPaintDoRecord': page<RecordExtras>(() => import('./artPaintDoRecord.vue')),
  /** `question` is the order's, by which the state of its materials is asked anew. */
  'page/artPaint/artPaintMainMaterialUserDetail': page<{
    requisition: ArtRequisition
    question: OrderQuestion
  }>(() => import('./artPaintMainMaterialUserDetail.vue')),
  'page/artPaint/artPaintPolicy': page<SurchargeExtras, Surcharge[]>(() => import('./artPaintPolicy.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
  interface Events {
    /** The days of the work have moved. */
    saveOrderInfo: undefined
    /** Other effects, from the store. */
    updateSNData: ChosenForOrder
    /** The order's effects as a request for sample boards has changed them. */
    proofedEffects: ChosenForOrder
  }
}
