/*
 * Keeps the repairs of finished art-paint orders and supplies the example ones. A repair points to
 * the order that it mends and holds its own lines, work records, payments and the payments left to
 * finance. Its price and the amount paid are not stored but summed from the lines and payments on
 * each call, so they follow these lists. The list of a world is kept newest first, and findRepair
 * looks numbers up in that same list.
 */
import type { DispatchRecord } from '../../src/artpaint/order'
import type { RepairLine as SentLine } from '../../src/artpaint/repair/repair'
import type { ArtLine } from '../../src/core/trade/art-lines'
import type { StoredPayment } from '../wallet/balances'
import { sum } from '../company/catalogue'
import { newNumber } from '../numbers'
import { firstWorkerFields } from '../company/workers'
import { dayText, momentText, records, refuse, type Session, type World } from '../world'
import { artOrders } from './orders'
import type { ArtOrder } from './order'

// Repairs of art paint after the work was finished.

export type RepairStatus = 'SUBMIT' | 'REPAIRING' | 'COMPLETED' | 'FINISHED' | 'CANCELED'

export const repairTexts: Record<RepairStatus, string> = {
  SUBMIT: '提交',
  REPAIRING: '修补中',
  COMPLETED: '收尾款',
  FINISHED: '结案',
  CANCELED: '取消',
}

/**
 * The sent line may hold these two amounts in another form. Here they must be numbers, because
 * repairPrice adds them up.
 */
type Amounts = keyof Pick<SentLine, 'acreage' | 'totalPrice'>
export type RepairLine = Required<Omit<SentLine, Amounts | 'createTime'>> & Record<Amounts, number>

export interface Repair {
  number: string
  order: ArtOrder
  status: RepairStatus
  /** Milliseconds. */
  createdAt: number
  /**
   * The user who ordered the repair, who may differ from the creator of the order. Paying and
   * canceling are checked against this user.
   */
  creator: Session
  lines: RepairLine[]
  /** The newest first. */
  records: DispatchRecord[]
  /**
   * Only money that was received. An amount that finance still has to collect stays in `left` and
   * doesn't count as paid.
   */
  payments: StoredPayment[]
  /** Payments that were left to finance, the newest last. */
  left: { amount: number; status: 'UNPAID' | 'PAID' | 'CANCELED'; createdAt: number }[]
}

export const repairPrice = ({ lines }: Repair) => sum(lines.map(({ totalPrice }) => totalPrice))
export const repairAmountPaid = ({ payments }: Repair) => sum(payments.map(({ amount }) => amount))

export const findRepair = (world: World, number?: string) =>
  repairs(world).find(one => one.number === number) ?? refuse('修补单不存在！')

/**
 * Example repairs: the status, the amount that was paid of 300 yuan, the product line, and the creator of the repaired
 * order.
 */
const exampleRepairs: [RepairStatus, paid: number, line?: ArtLine, creator?: number][] = [
  ['SUBMIT', 0],
  ['REPAIRING', 100],
  ['COMPLETED', 100],
  ['COMPLETED', 450],
  ['FINISHED', 300],
  ['CANCELED', 0],
  ['REPAIRING', 300, 'SN'],
  ['SUBMIT', 0, 'MV', 104],
  ['REPAIRING', 0, 'MV', 119],
  ['FINISHED', 300, 'SN'],
]

/** The newest first. */
export const repairs = records((world): Repair[] => {
  const begin = world.now().getTime()
  const record = (
    kind: DispatchRecord['fwDispatchType'],
    companyFlag: ArtLine,
    time: number,
  ): DispatchRecord => ({
    id: world.nextId(),
    fwDispatchType: kind,
    deliveryResult: 'QUALIFIED',
    companyFlag,
    ...firstWorkerFields(companyFlag),
    constructTime: time,
    finish: time,
    createTime: momentText(time),
    createDate: dayText(time),
  })
  // Each repair is 5 hours older than the one before it: the first was created 5 hours ago, the
  // second 10. This keeps the list newest first.
  return exampleRepairs.map(([status, paid, companyFlag = 'MV', creator = 100], index): Repair => {
    // The example orders must include a finished order of each creator used above, and its first
    // match must have a line of the wanted product line. Otherwise building the list fails.
    const order = artOrders(world).find(one => one.status === 'FINISHED' && one.creator.userId === creator)!
    const line = order.lines.find(one => one.companyFlag === companyFlag)!
    const createdAt = begin - (index + 1) * 5 * 3600_000
    // Work that is done has both records, the report an hour after the dispatch and placed before
    // it. A repair in progress has the dispatch only.
    const isDone = status === 'COMPLETED' || status === 'FINISHED'
    return {
      number: newNumber(world, 'XB', createdAt),
      order,
      status,
      createdAt,
      creator: order.creator,
      lines: [
        {
          id: world.nextId(),
          sku: line.sku!,
          skuName: line.skuName!,
          companyFlag,
          colorNumber: line.colorNumber!,
          area: line.area!,
          acreage: 3,
          totalPrice: 300,
          remarks: '墙角磕碰',
          status: true,
        },
      ],
      records: [
        ...(isDone ? [record('REPAIR_CONSTRUCTION', companyFlag, createdAt + 2 * 3600_000)] : []),
        ...(isDone || status === 'REPAIRING'
          ? [record('REPAIR_WORKER', companyFlag, createdAt + 3600_000)]
          : []),
      ],
      payments: paid ? [{ payType: 'WECHAT', amount: paid, time: createdAt + 600_000 }] : [],
      // One example repair has a payment that waits for finance.
      left: index === 1 ? [{ amount: 200, status: 'UNPAID', createdAt }] : [],
    }
  })
})
