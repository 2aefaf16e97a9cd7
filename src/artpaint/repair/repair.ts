import type { OrderPlace } from '@/address/address'
import { parseList, parseNumber, withBooleans } from '@/core/server/answers'
import type { ArtLine } from '@/core/trade/art-lines'
import { formatServerMoment } from '@/core/texts/dates'
import { knownArtRights } from '@/core/server/feeds'
import { minus, sum, type Amount } from '@/core/texts/format'
import { orNothing, post, Refusal } from '@/core/server/request'
import { me } from '@/core/user'
import {
  loadOrderByNumber,
  loadOptionalOrder,
  userRoleIn,
  type ArtPaintOrder,
  type DispatchRecord,
  type RepairSummary,
} from '../order'

// A repair of finished walls, as the server sends it, and its price.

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
  /** The number of the order whose walls are repaired. */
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
  /** Whether the line belongs to the repair. Other lines don't count for the price, and aren't reported. */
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
  /** The payment that was left to finance. */
  unpaidInfo?: { status?: string }
  /** Balances that can pay for the repair. A balance is missing if the user may not use it. */
  sellerPreDeposit?: Amount
  storeCreditMoney?: Amount
  /** The order with its effects and workers. Missing if it could not be loaded. */
  order?: ArtPaintOrder
}

/** Loads a repair without its order. This is enough to know what is due. */
export async function loadRepairWithoutOrder(repairOrderNo: string): Promise<Repair> {
  const repair = await post<Repair | undefined>('/app/artLacquer/getFwRepairInfo', { ...me(), repairOrderNo })
  if (!repair?.fwRepairInfoDO) throw new Refusal({ code: 0 })
  const timeOf = ({ createTime }: DispatchRecord) => formatServerMoment('isHMS', createTime)
  const records = [...(repair.dispatchedWorkerList ?? [])]
  records.sort((one, other) => timeOf(other).localeCompare(timeOf(one)))
  return {
    ...repair,
    repairConstructInfoDOList: parseList(withBooleans(repair.repairConstructInfoDOList ?? [], ['status'])),
    repairPaymentDetailsDOList: parseList(repair.repairPaymentDetailsDOList ?? []),
    dispatchedWorkerList: records,
  }
}

/**
 * Loads a repair and its order. `before` is the repair as it was loaded last: if the order can't be loaded this time,
 * the old one stays. Both requests then run at once.
 */
export async function loadRepair(repairOrderNo: string, before?: Repair): Promise<Repair> {
  const former = before?.order
  const renewed = former && orNothing(() => loadOrderByNumber(former.fwOrderNo))
  const repair = await loadRepairWithoutOrder(repairOrderNo)
  const order = former
    ? ((await renewed) ?? former)
    : await loadOptionalOrder(() => loadOrderByNumber(repair.fwRepairInfoDO.fwOrderNo))
  return { ...repair, order }
}

/** Returns the sum, or undefined if one of the amounts is missing. */
function knownSum(amounts: Amount[]) {
  const numbers = amounts.map(parseNumber)
  return numbers.includes(undefined) ? undefined : sum(numbers)
}

/**
 * Returns the repaired area, the price, what was paid, and the rest. The rest is negative if too much was paid. An
 * unknown amount is undefined, not 0.
 */
export function repairAmounts(repair: Repair) {
  const { fwRepairInfoDO, repairConstructInfoDOList = [], repairPaymentDetailsDOList = [] } = repair
  const lines = repairConstructInfoDOList.filter(({ status }) => status)
  // If the server sends no lines, use the total of the repair. Otherwise the repair would seem to be free.
  const price = knownSum((lines.length ? lines : [fwRepairInfoDO]).map(({ totalPrice }) => totalPrice))
  const paid = knownSum(repairPaymentDetailsDOList.map(({ amount }) => amount))
  const rest = price === undefined || paid === undefined ? undefined : minus(price, paid)
  return { area: sum(lines.map(({ acreage }) => acreage)), price, paid, rest }
}

export function roleInRepair({ fwRepairInfoDO }: Repair) {
  const { isSeller, isCentre, isDispatcher } = userRoleIn(fwRepairInfoDO, { configArtInfo: knownArtRights() })
  return { isCreator: isSeller, isCentre, isDispatcher }
}
