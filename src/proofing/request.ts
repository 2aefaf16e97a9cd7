import type { OrderPlace } from '@/address/address'
import type { SampleBoard } from '@/artpaint/budget/sample-boards'
import type { ArtWorker } from '@/artpaint/order'
import type { ListedOrder } from '@/artpaint/order-card'
import type { ArtLine } from '@/core/trade/art-lines'
import { stringToDate, thisMoment } from '@/core/texts/dates'
import type { Amount } from '@/core/texts/format'
import type { AdvanceReceipt } from '@/payment/receipts'

// A request for sample boards, as the server sends it: effects in chosen colours, for a customer to see before his walls
// are ordered.

type Id = number | string

/** `FINISHED`: the boards are made and wait to be collected; `CLOSED`: they were. */
export type RequestStatus =
  | 'AUDIT_WAIT'
  | 'UNPAID'
  | 'TO_BE_CONFIRMED'
  | 'PROOFING'
  | 'FINISHED'
  | 'CLOSED'
  | 'CANCELED'
  | 'AUDIT_NO_PASSED'

/** One effect in one colour. Its number, `samplePlate`, comes once it is made. */
export interface Board extends SampleBoard {
  id: Id
  /** Of the goods. */
  gid?: Id
  skuName?: string
  companyFlag?: ArtLine
  coverImageUri?: string
  /** The text of one of the sizes on offer. */
  specification?: string
  /** What the board costs. In a new request it is the price of the effect, as is the next. */
  retailPrice?: Amount
  settlementPrice?: Amount
  urgentPrice?: Amount
}

export interface RequestFacts extends OrderPlace {
  proofingNo: string
  status: RequestStatus
  /** The art-paint order that it belongs to. */
  fwOrderNo?: string
  isUrgent?: boolean
  /** The customer pays for the boards; an urgent request costs its fee in any case. */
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
  /** "XZ" and "DZ" are small and large decoration firms; these have a store of their own. */
  customerType?: string
  customerStoreId?: Id
  customerStoreName?: string
  receiver?: string
  receiverPhone?: string
  ownerName?: string
  ownerPhone?: string

  // What was said and done, and when
  remark?: string
  processRemark?: string
  confirmedRemark?: string
  /** The day on which the boards shall be ready, "2026-01-05". */
  constructTime?: string
  createTime?: string
  processTime?: string
  confirmedTime?: string
  finishTime?: string

  // How the boards are collected
  deliveryType?: Collection
  addressee?: string
  addresseePhone?: string
  deliveryAddress?: string
  /** The courier, with the number of the parcel. */
  deliveryNumber?: string
}

export type Collection = '线下领取' | '自费快递'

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
  FwOrderList?: ListedOrder[]
  /** Who can make the boards. */
  simpleEmployeeParams?: ArtWorker[]

  // What can pay for it
  advOrderList?: AdvanceReceipt[]
  stPreDeposit?: Amount
  sellerPrepay?: Amount
  /** Earmarked receipts can, too. */
  isZKZY?: boolean
}

/** For how many whole hours the boards have been in the making. */
export function hoursInWork({ status, confirmedTime }: RequestFacts, now = thisMoment()) {
  const begin = status === 'PROOFING' && stringToDate(confirmedTime)
  return begin ? Math.floor((now - begin.getTime()) / 3600_000) : undefined
}
