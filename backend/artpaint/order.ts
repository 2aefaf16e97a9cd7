import type {
  ArtPaintOrder,
  ArtOrderStatus,
  ArtOrderLine,
  ArtSurcharge,
  DispatchRecord,
  ArtRequisition,
} from '../../src/artpaint/order'
import type { Order } from '../orders/order'
import type { Session } from '../world'

// An art-paint order covers the work on the walls, from the deposit to the last repair. Each of its payments is also an
// order of its own in the lists of orders.

export interface WorkerClockIn {
  /** The kind of clock-in, such as `每日打卡`. */
  workStatus: string
  /** Milliseconds. */
  signinTime: number
  name?: string
  mobile?: string
  signinPosition: string
  /** The worker's remarks. For a report: its contents as JSON. */
  remarks: string
  /** URLs, separated by commas. */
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
  /** The customer manager does the tasks of the dispatcher and of the delivery centre. */
  sellerDispatch: boolean
  /** Milliseconds. */
  placedAt: number
  canceledAt?: number
  creator: Session
  customer: Session
  storeId: number
  site: Order['delivery']
  /** The designer's share of the price: 0.15 is 15 %. */
  tessaryMoney?: string
  rebateType?: string
  lines: ArtOrderLine[]
  surcharges: ArtSurcharge[]
  /** The newest first. */
  records: DispatchRecord[]
  /** The workers' clock-ins and reports from the site, the newest first. */
  clockIns: WorkerClockIn[]
  /** The oldest first. */
  payments: Order[]
  couponIds: number[]
  /** The ids of the dispatchers in charge. Missing if all dispatchers are. */
  dispatchers?: number[]
  requisitions?: ArtRequisition[]
  /** Everyone who sees this order in the schedule may open it. */
  isOpenToAll?: boolean
  /** Missing if the effects need no design of their own. */
  designStatus?: DesignStatus
}

export type DesignStatus = 'NOT_HANDLE' | 'SEND_FINISH' | 'CANCEL'
