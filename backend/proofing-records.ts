import type { ArtLine } from '../src/artpaint/lines'
import type { Payment } from './balances'
import { earlierProofings } from './proofing-seeds'
import { records, refuse, type Session, type World } from './world'

// Requests for sample boards, which show a customer an effect in his colour before his walls are painted.

export type ProofingStatus =
  | 'AUDIT_WAIT'
  | 'UNPAID'
  | 'TO_BE_CONFIRMED'
  | 'PROOFING'
  | 'FINISHED'
  | 'CLOSED'
  | 'CANCELED'
  | 'AUDIT_NO_PASSED'

/** What the app says of a request when it makes one. */
export interface ProofingInfo {
  storeId: number | string
  storeName: string
  structureCode: string
  structureName: string
  salesConsultId: number | string
  salesConsultName: string
  salesConsultPhone?: string
  customerId: number | string
  customerName?: string
  customerPhone?: string
  customerType?: string
  /** The decoration firm of such a customer. */
  customerStoreId?: number | string
  customerStoreName?: string
  deliveryType: string
  receiver?: string
  receiverPhone?: string
  deliveryProvince?: string
  deliveryCity?: string
  deliveryCounty?: string
  deliveryStreet?: string
  residenceName?: string
  detailedAddress?: string
  ownerName?: string
  ownerPhone?: string
  isUrgent: boolean
  isPay: boolean
  desireConstructTime: string
  remark: string
  /** The art-paint order for which the boards are made. */
  fwOrderNo?: string
}

export interface Board {
  id: number
  gid: number
  companyFlag?: ArtLine
  sku: string
  skuName: string
  coverImageUri?: string
  colorNumber: string
  styleNumber?: string
  specification: string
  /** What the board costs, not the effect on a wall. */
  retailPrice: number
  urgentPrice: number
  /** The number that stands on the board once it is made. */
  samplePlate: string
  proofingNo: string
  constructorIds?: string
  constructorNames?: string
  constructorPhones?: string
}

/** What is known of a request beside its boards and payments. */
export interface ProofingBase extends ProofingInfo {
  proofingNo: string
  status: ProofingStatus
  createTime: string
  processTime?: string
  processRemark?: string
  confirmedTime?: string
  confirmedRemark?: string
  /** The day on which the boards shall be ready. */
  constructTime?: string
  finishTime?: string
  addressee?: string
  addresseePhone?: string
  deliveryAddress?: string
  deliveryNumber?: string
}

export interface Proofing {
  base: ProofingBase
  creator: Session
  boards: Board[]
  /** The oldest first. */
  payments: Payment[]
}

/** The newest first. */
export const proofings = records(earlierProofings)

export const findProofing = (world: World, number?: string) =>
  proofings(world).find(({ base }) => base.proofingNo === number) ?? refuse('打样单不存在！')

/** The boards that were made for an art-paint order. */
export const boardsFor = (world: World, fwOrderNo: string) =>
  proofings(world)
    .filter(({ base }) => base.fwOrderNo === fwOrderNo)
    .flatMap(({ boards }) => boards.filter(({ samplePlate }) => samplePlate))
