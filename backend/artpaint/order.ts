import type {
  ArtPaintOrder,
  ArtOrderStatus,
  OrderLine,
  Surcharge,
  DispatchRecord,
  ArtRequisition,
} from '../../src/artpaint/order'
import type { Order } from '../orders/order'
import type { Session } from '../world'

// Orders of art paint: the work on the walls, from the deposit to the last repair. Every payment is an order of its own
// in the lists of orders.

export interface ClockIn {
  /** The title of its kind. */
  workStatus: string
  /** Milliseconds. */
  signinTime: number
  name?: string
  mobile?: string
  signinPosition: string
  /** Of a report: its facts, as JSON. */
  remarks: string
  /** Joined by commas. */
  signinImgUrl: string
}

export interface ArtOrder extends Pick<
  ArtPaintOrder,
  | 'baseInspectTime'
  | 'constructTime'
  | 'decoration'
  | 'orderPhotos'
  | 'recommender'
  | 'recommenderPhone'
  | 'remark'
  | 'designerName'
  | 'designerPhone'
  | 'assistEmpId'
  | 'assistEmpName'
  | 'assistEmpPhone'
  | 'assistStoreId'
  | 'assistStoreName'
> {
  number: string
  status: ArtOrderStatus
  /** The customer manager does what else the dispatch and the delivery centre do. */
  sellerDispatch: boolean
  /** Milliseconds. */
  placedAt: number
  canceledAt?: number
  creator: Session
  customer: Session
  storeId: number
  site: Order['delivery']
  /** The designer's rebate, as a part of 1. */
  tessaryMoney?: string
  rebateType?: string
  lines: OrderLine[]
  surcharges: Surcharge[]
  /** The newest first. */
  records: DispatchRecord[]
  /** What was filed at the site, the newest first. */
  clockIns: ClockIn[]
  /** The oldest first. */
  payments: Order[]
  couponIds: number[]
  /** To whom it was handed over; else all dispatchers have it. */
  dispatchers?: number[]
  requisitions?: ArtRequisition[]
  /** Everybody who finds it in the schedule may read it. */
  isOpenToAll?: boolean
  /** The effects are designed before they are sold. */
  designStatus?: DesignStatus
}

export type DesignStatus = 'NOT_HANDLE' | 'SEND_FINISH' | 'CANCEL'
