import type { OrderPlace } from '@/address/address'
import { listIn, numberIn, withFlags } from '@/core/server/answers'
import type { ArtLine } from '@/core/trade/art-lines'
import { shortenedMoment } from '@/core/texts/dates'
import { knownArtRights } from '@/core/server/feeds'
import { minus, sum, type Amount } from '@/core/texts/format'
import { orNothing, post, Refusal } from '@/core/server/request'
import { me } from '@/core/user'
import {
  loadOrderByNumber,
  orderBehind,
  roleIn,
  type ArtPaintOrder,
  type DispatchRecord,
  type RepairSummary,
} from '../order'

// A repair of finished walls: ordered, dispatched, reported done and paid.

type Time = RepairSummary['createTime']

export interface RepairRecord
  extends
    OrderPlace,
    Pick<
      ArtPaintOrder,
      | 'storeName'
      | 'sellerId'
      | 'sellerName'
      | 'cusType'
      | 'customerName'
      | 'customerPhone'
      | 'ownerName'
      | 'ownerPhone'
    > {
  repairOrderNo: string
  /** Of the order whose walls are repaired. */
  fwOrderNo: string
  status: 'SUBMIT' | 'REPAIRING' | 'COMPLETED' | 'FINISHED' | 'CANCELED'
  statusDesc?: string
  createTime?: Time
  totalPrice?: Amount
}

export interface RepairLine {
  id?: number | string
  sku?: string
  skuName?: string
  companyFlag?: ArtLine
  colorNumber?: string
  area?: string
  acreage?: Amount
  totalPrice?: Amount
  remarks?: string
  /** Only then it counts. */
  status?: boolean
  createTime?: Time
}

export interface RepairPayment {
  payTime?: Time
  payTypeDesc?: string
  amount?: Amount
}

export interface Repair {
  fwRepairInfoDO: RepairRecord
  repairConstructInfoDOList?: RepairLine[]
  dispatchedWorkerList?: DispatchRecord[]
  repairPaymentDetailsDOList?: RepairPayment[]
  /** What was left to finance. */
  unpaidInfo?: { status?: string }
  /** Balances that can pay for it, as far as the user may use them. */
  sellerPreDeposit?: Amount
  storeCreditMoney?: Amount
  /** The order with its effects and workers, unless it could not be loaded. */
  order?: ArtPaintOrder
}

/**
 * Loads a repair with its order. `before` is the repair as it was loaded last: with it both are asked for at once, and an
 * order that doesn't come stays as it was.
 */
export async function loadRepair(repairOrderNo: string, before?: Repair): Promise<Repair> {
  const former = before?.order
  const renewed = former && orNothing(() => loadOrderByNumber(former.fwOrderNo))
  const repair = await post<Repair | undefined>('/app/artLacquer/getFwRepairInfo', { ...me(), repairOrderNo })
  if (!repair?.fwRepairInfoDO) throw new Refusal({ code: 0 })
  const timeOf = ({ createTime }: DispatchRecord) => shortenedMoment('isHMS', createTime)
  const records = [...(repair.dispatchedWorkerList ?? [])]
  records.sort((one, other) => timeOf(other).localeCompare(timeOf(one)))
  const order = former
    ? ((await renewed) ?? former)
    : await orderBehind(() => loadOrderByNumber(repair.fwRepairInfoDO.fwOrderNo))
  return {
    ...repair,
    repairConstructInfoDOList: listIn(withFlags(repair.repairConstructInfoDOList ?? [], ['status'])),
    repairPaymentDetailsDOList: listIn(repair.repairPaymentDetailsDOList ?? []),
    dispatchedWorkerList: records,
    order,
  }
}

/** Nothing when one of them isn't known. */
function knownSum(amounts: Amount[]) {
  const numbers = amounts.map(numberIn)
  return numbers.includes(undefined) ? undefined : sum(numbers)
}

/** What the repair costs, and what is still to be paid: below zero when too much was. What isn't known is not 0. */
export function amountsOf(repair: Repair) {
  const { fwRepairInfoDO, repairConstructInfoDOList = [], repairPaymentDetailsDOList = [] } = repair
  const lines = repairConstructInfoDOList.filter(({ status }) => status)
  // Without its lines a repair is not free.
  const price = knownSum((lines.length ? lines : [fwRepairInfoDO]).map(({ totalPrice }) => totalPrice))
  const paid = knownSum(repairPaymentDetailsDOList.map(({ amount }) => amount))
  const rest = price === undefined || paid === undefined ? undefined : minus(price, paid)
  return { area: sum(lines.map(({ acreage }) => acreage)), price, paid, rest }
}

/** The user's part in a repair. */
export function roleInRepair({ fwRepairInfoDO }: Repair) {
  const { isSeller, isCentre, isDispatcher } = roleIn(fwRepairInfoDO, { configArtInfo: knownArtRights() })
  return { isCreator: isSeller, isCentre, isDispatcher }
}
