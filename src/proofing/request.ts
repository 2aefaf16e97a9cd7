import type { OrderPlace } from '@/address/address'
import type { SampleBoard } from '@/artpaint/budget/sample-boards'
import type { ArtWorker } from '@/artpaint/order'
import type { ListedArtOrder } from '@/artpaint/order-card'
import type { ArtLine } from '@/core/trade/art-lines'
import { stringToDate, thisMoment } from '@/core/texts/dates'
import type { Amount } from '@/core/texts/format'
import type { AdvanceReceipt } from '@/payment/receipts'

// A request for sample boards (打样单), as the server sends it. The boards show the customer some effects in the chosen
// colours before the walls are ordered.

type Id = number | string

/** `FINISHED`: the boards are made and wait to be collected. `CLOSED`: the boards were collected. */
export type RequestStatus =
  | 'AUDIT_WAIT'
  | 'UNPAID'
  | 'TO_BE_CONFIRMED'
  | 'PROOFING'
  | 'FINISHED'
  | 'CLOSED'
  | 'CANCELED'
  | 'AUDIT_NO_PASSED'

/** A sample board. It shows one effect in one colour, and gets its number (`samplePlate`) when it is made. */
export interface Board extends SampleBoard {
  id: Id
  /** The id of the goods. */
  gid?: Id
  skuName?: string
  companyFlag?: ArtLine
  coverImageUri?: string
  /** The size of the board: the `desc` of one of the `sampleBoards`. */
  specification?: string
  /**
   * The price of the board. When a request is created, `retailPrice` and `settlementPrice` contain the prices of the
   * effect instead.
   */
  retailPrice?: Amount
  settlementPrice?: Amount
  urgentPrice?: Amount
}

export interface RequestFacts extends OrderPlace {
  proofingNo: string
  status: RequestStatus
  /** The number of the art-paint order for which the boards are made. */
  fwOrderNo?: string
  isUrgent?: boolean
  /** True if the customer pays for the boards. The fee for an urgent request is due in any case. */
  isPay?: boolean
  totalGoodsPrice?: Amount
  urgentPrice?: Amount

  // People
  creatorId?: Id
  storeId?: Id
  storeName?: string
  structureCode?: string
  structureName?: string
  salesConsultId?: Id
  salesConsultName?: string
  salesConsultPhone?: string
  customerId?: Id
  customerName?: string
  customerPhone?: string
  /** "XZ" is a small decoration company, "DZ" a large one. Only these customers have a `customerStoreId`. */
  customerType?: string
  customerStoreId?: Id
  customerStoreName?: string
  receiver?: string
  receiverPhone?: string
  ownerName?: string
  ownerPhone?: string

  // Remarks and times
  remark?: string
  processRemark?: string
  confirmedRemark?: string
  /** The day on which the boards should be ready, such as "2026-01-05". */
  constructTime?: string
  createTime?: string
  processTime?: string
  confirmedTime?: string
  finishTime?: string

  // Collection of the boards
  deliveryType?: CollectionWay
  addressee?: string
  addresseePhone?: string
  deliveryAddress?: string
  /** The courier service and the number of the parcel. */
  deliveryNumber?: string
}

export type CollectionWay = '线下领取' | '自费快递'

export interface ListedRequest extends RequestFacts {
  goodsInfoList?: Board[]
}

export interface BoardPayment {
  createTime?: string
  payTypeDesc?: string
  amount?: Amount
}

export interface SampleRequest {
  baseInfo: RequestFacts
  goodsInfoList?: Board[]
  paymentDetailsList?: BoardPayment[]
  FwOrderList?: ListedArtOrder[]
  /** The workers who can make the boards. */
  simpleEmployeeParams?: ArtWorker[]

  // Ways to pay
  advOrderList?: AdvanceReceipt[]
  stPreDeposit?: Amount
  sellerPrepay?: Amount
  /** True if earmarked receipts (专款专用) can pay, too. */
  isZKZY?: boolean
}

/**
 * Returns for how many whole hours the boards have been in the making. Returns `undefined` if nobody is making them.
 */
export function hoursInWork({ status, confirmedTime }: RequestFacts, now = thisMoment()) {
  const begin = status === 'PROOFING' && stringToDate(confirmedTime)
  return begin ? Math.floor((now - begin.getTime()) / 3600_000) : undefined
}
