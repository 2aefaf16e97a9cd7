/*
 * Builds the example art-paint orders from a compact table. Each row gives the seller, customer,
 * status, walls and special facts, and exampleOrder turns it into a full order with dates, work
 * records, clock-ins and payments that fit the status. The position of the status in `states`
 * decides which records and payments exist. The payments are added one after another, because the
 * time of each and the amount of the last depend on those before it. The position of a row also
 * sets the age, the site and the due day of its order.
 */
import type {
  ArtRequisition,
  ArtOrderStatus,
  ArtWorker,
  DispatchKind,
  DispatchRecord,
  ArtOrderLine,
} from '../../src/artpaint/order'
import type { ArtLine } from '../../src/core/trade/art-lines'
import type { PaymentKind, Order } from '../orders/order'
import { sum, yuan } from '../company/catalogue'
import { drawingUrl } from '../drawings'
import { storeIdOf } from '../cart/material-list'
import { newNumber } from '../numbers'
import { findUser } from '../company/people'
import { places } from '../company/places'
import { firstWorkerFields, recordedWorkerFields, workersForLine } from '../company/workers'
import { dayText, type Session, type World } from '../world'
import { artOrderLine, costOfLines, artPaymentLines, priceAccount, surchargeTotal } from './lines'
import type { ArtOrder } from './order'
import { exampleClockIns } from './clock-in-seeds'

// Example orders of art paint.

const seller: Session = { userId: 100, identityType: 0 }
/**
 * The example repairs look for finished orders created by users 100, 104 and 119, so these ids and
 * a FINISHED row for each must stay.
 */
const head: Session = { userId: 104, identityType: 4 }
const westvale: Session = { userId: 118, identityType: 0 }
const boss: Session = { userId: 119, identityType: 0 }
const interior: Session = { userId: 120, identityType: 0 }

const woman: Session = { userId: 4001, identityType: 6 }
const retail: Session = { userId: 4005, identityType: 6 }
const designer: Session = { userId: 4003, identityType: 6 }
const smallFirm: Session = { userId: 102, identityType: 2 }
const largeFirm: Session = { userId: 300020, identityType: 2 }

/**
 * The area is in square metres: exampleOrder uses it as the inspected and the final area, and
 * derives the size of murals from it.
 */
type Wall = [sku: string, area: number, where: string, colour: string]

interface ExampleFacts extends Partial<ArtOrder> {
  /** The parts of the price that were paid: 0.3 is 30 %. */
  paid?: [deposit: number, first?: number]
  /** A payment that was left to finance or the store's boss. It is unpaid if it has no status. */
  left?: { kind: PaymentKind; leftTo: 'FINANCE' | 'ONLINE'; status?: 'FINISHED' | 'CANCELED' }
  /** The workers on this order. By default, the first worker for each product line. */
  workers?: ArtWorker[]
}

const livingRoom: Wall = ['MV1001', 36, '客厅', 'MV-12']
const bedroom: Wall = ['MV2001', 18, '主卧', 'MV-35']
const mural: Wall = ['SN1001', 8, '客厅', '青绿山水']
/**
 * The total is worked out from price and quantity: 0.8 × 50 = 40 for the first surcharge below and
 * 5 × 36 = 180 for the second, 220 together.
 */
const surcharge = (id: number, name: string, code: string, unitPrice: number, unit: string, qty: number) => ({
  id,
  companyFlag: 'MV' as const,
  surchargeType: name,
  surchargeTypeValue: code,
  unitPrice,
  unit,
  qty,
  totalPrice: unitPrice * qty,
})
const surcharges = [
  surcharge(1, '远程费', 'LONG_RANGE', 0.8, '元/公里', 50),
  surcharge(2, '遮蔽费', 'SHELTER', 5, '元/㎡', 36),
]

/**
 * Gives the numbers LY20260001 to LY20260003. The one with status 2 comes from a store and has a
 * store name; the other two come from a warehouse and have a warehouse name instead.
 */
const requisitions = [1, 2, 5].map((status, index): ArtRequisition => {
  const isWarehouses = status !== 2
  return {
    transNumber: `LY2026000${index + 1}`,
    recipientsName: '方师傅',
    status,
    recipientsCss: isWarehouses ? 'CKLY' : 'MDLY',
    ...(isWarehouses ? { whName: '武侯中心仓' } : { storeName: '高新旗舰店' }),
    receiverName: '王女士',
    recipientsPhone: '13800004001',
    remarks: '施工前一天送到',
  }
})

/**
 * The kind matters: examplePayment treats a payment as left only if its kind is the same, and
 * exampleOrder adds a payment of this kind even if the status of the order is too early for it.
 */
const leftToFinance = (kind: PaymentKind, status?: 'FINISHED' | 'CANCELED') => ({
  kind,
  leftTo: 'FINANCE' as const,
  status,
})

/** Each example order begins with its seller and its customer. */
const exampleOrders: [Session, Session, ArtOrderStatus, Wall[], ExampleFacts?][] = [
  [seller, woman, 'DISTRIBUTION', [livingRoom]],
  [seller, woman, 'DISTRIBUTION', [livingRoom, mural]],
  [seller, retail, 'TO_BE_CONFIRMED', [['XIAOGUO-DJ', 1, '', '']], { paid: [1] }],
  [seller, woman, 'PENDING_INSPECTION', [livingRoom, mural]],
  [seller, woman, 'PENDING_INSPECTION_COMPLETED', [livingRoom, bedroom]],
  [seller, designer, 'PENDING_INSPECTION_COMPLETED', [bedroom], { left: leftToFinance('FIRST_ORDER') }],
  [seller, smallFirm, 'PENDING_INSPECTION_COMPLETED', [livingRoom]],
  [seller, woman, 'NOT_CONSTRUCTION', [livingRoom]],
  [seller, woman, 'UNDER_CONSTRUCTION', [livingRoom, mural], { requisitions, designStatus: 'SEND_FINISH' }],
  [seller, woman, 'DISTRIBUTION', [mural], { designStatus: 'NOT_HANDLE' }],
  [seller, woman, 'COMPLETED', [livingRoom], { surcharges }],
  [seller, smallFirm, 'COMPLETED', [livingRoom], { paid: [0.4, 0.8] }],
  [seller, woman, 'FINISHED', [livingRoom, mural], { surcharges }],
  [seller, woman, 'CANCELED', [bedroom], { designStatus: 'CANCEL' }],
  [head, woman, 'DISTRIBUTION', [livingRoom, mural], { designStatus: 'NOT_HANDLE' }],
  [head, woman, 'DISTRIBUTION', [livingRoom], { sellerDispatch: true }],
  [head, woman, 'PENDING_INSPECTION', [livingRoom, mural], { sellerDispatch: true }],
  [head, woman, 'PENDING_INSPECTION_COMPLETED', [livingRoom], { sellerDispatch: true }],
  [head, woman, 'UNDER_CONSTRUCTION', [livingRoom], { sellerDispatch: true, isOpenToAll: true }],
  [head, woman, 'COMPLETED', [livingRoom], { sellerDispatch: true, surcharges }],
  [head, woman, 'TO_BE_CONFIRMED', [['XIAOGUO-DJ', 1, '', '']], { paid: [1] }],
  [head, woman, 'PENDING_INSPECTION_COMPLETED', [livingRoom, mural]],
  // The deposit covered the price of the whole order.
  [head, woman, 'PENDING_INSPECTION_COMPLETED', [bedroom], { paid: [1] }],
  [head, woman, 'COMPLETED', [bedroom], { surcharges }],
  [
    westvale,
    retail,
    'PENDING_INSPECTION_COMPLETED',
    [['WV1001', 40, '客厅', 'WV-08']],
    {
      couponIds: [7012],
      designerName: '张设计',
      designerPhone: '13800004003',
      tessaryMoney: '0.150',
      rebateType: 'percentage',
    },
  ],
  [boss, woman, 'PENDING_INSPECTION_COMPLETED', [livingRoom]],
  // The deposit was higher than the amount that the store has to pay before the work.
  [boss, woman, 'PENDING_INSPECTION_COMPLETED', [bedroom], { paid: [0.6] }],
  [boss, woman, 'COMPLETED', [livingRoom]],
  [boss, woman, 'COMPLETED', [bedroom], { left: { kind: 'TAIL_ORDER', leftTo: 'ONLINE' } }],
  [interior, largeFirm, 'PENDING_INSPECTION_COMPLETED', [livingRoom]],
  [seller, woman, 'DISTRIBUTION', [bedroom], { left: leftToFinance('DEPOSIT_ORDER') }],
  [seller, woman, 'COMPLETED', [bedroom], { paid: [0.4, 0.7], left: leftToFinance('TAIL_ORDER') }],
  [seller, woman, 'CANCELED', [livingRoom], { left: leftToFinance('CANCEL_ORDER') }],
  [seller, woman, 'NOT_CONSTRUCTION', [bedroom], { left: leftToFinance('FIRST_ORDER', 'FINISHED') }],
  [
    seller,
    woman,
    'PENDING_INSPECTION_COMPLETED',
    [bedroom],
    { left: leftToFinance('FIRST_ORDER', 'CANCELED') },
  ],
  [boss, woman, 'COMPLETED', [livingRoom], { surcharges, left: leftToFinance('TAIL_ORDER') }],
  [boss, woman, 'CANCELED', [livingRoom], { left: { kind: 'CANCEL_ORDER', leftTo: 'ONLINE' } }],
  [
    boss,
    woman,
    'PENDING_INSPECTION_COMPLETED',
    [livingRoom],
    { left: { kind: 'FIRST_ORDER', leftTo: 'ONLINE' } },
  ],
  // Dispatchers may change the effects and prices of this store's orders.
  [westvale, woman, 'DISTRIBUTION', [['WV1002', 30, '客厅', 'WV-21']], { storeId: 11290 }],
  [
    seller,
    woman,
    'UNDER_CONSTRUCTION',
    [livingRoom],
    { workers: workersForLine('MV').slice(0, 2).toReversed() },
  ],
  [seller, retail, 'UNDER_CONSTRUCTION', [bedroom], { site: { deliveryType: 'HOUSE_DELIVERY' } }],
  [boss, woman, 'UNDER_CONSTRUCTION', [bedroom], { workers: workersForLine('MV').slice(1, 2) }],
  [boss, retail, 'PENDING_INSPECTION', [livingRoom]],
  [boss, retail, 'FINISHED', [livingRoom]],
  [head, retail, 'FINISHED', [bedroom]],
  [seller, retail, 'PENDING_INSPECTION', [bedroom]],
  [seller, smallFirm, 'PENDING_INSPECTION', [['QDR1001', 60, '前台', 'QDR-03']]],
  [seller, smallFirm, 'DISTRIBUTION', [bedroom]],
  // The showroom in Zhengzhou, which serves the customers of other stores, sells this order.
  [boss, retail, 'DISTRIBUTION', [livingRoom], { storeId: 13643 }],
  [seller, smallFirm, 'UNDER_CONSTRUCTION', [livingRoom]],
  // Two walls of this order have sample boards.
  [seller, woman, 'DISTRIBUTION', [livingRoom, bedroom, mural]],
  // At this store, dispatchers may change the effects even while the inspection is still open.
  [westvale, woman, 'PENDING_INSPECTION', [['WV1001', 32, '客厅', 'WV-08']], { storeId: 11290 }],
]

const hour = 3600_000
/**
 * The order matters: the index of a status is the step that exampleOrder and exampleRecords
 * compare with. TO_BE_CONFIRMED and CANCELED are absent, so their step is -1: they get no work
 * records, and only a deposit unless another payment was left.
 */
const states: ArtOrderStatus[] = [
  'DISTRIBUTION',
  'PENDING_INSPECTION',
  'PENDING_INSPECTION_COMPLETED',
  'NOT_CONSTRUCTION',
  'UNDER_CONSTRUCTION',
  'COMPLETED',
  'FINISHED',
]

/**
 * The index of a row feeds into its dates, site and due day, so a row inserted in the middle
 * changes these for the rows after it.
 */
export const exampleArtOrders = (world: World) =>
  exampleOrders.map((one, index) => exampleOrder(world, index, ...one))

/**
 * The last parameter is one row of the table, spread. `paid`, `left` and `workers` steer the
 * building and are taken out; the other facts go straight into the order.
 */
function exampleOrder(
  world: World,
  index: number,
  ...[
    creator,
    customer,
    status,
    walls,
    { paid, left, workers, ...facts } = {},
  ]: (typeof exampleOrders)[number]
): ArtOrder {
  // By default, 30 % of the price is the deposit and 50 % the first payment. A row that gives only
  // a deposit keeps the 50 %.
  const [deposit, first = 0.5] = paid ?? [0.3]
  // The first order is 30 hours old and each later one 20 hours older, so the list runs from the
  // newest to the oldest.
  const placedAt = world.now().getTime() - (30 + index * 20) * hour
  const account = priceAccount({ creator, customer })
  const lines = walls.map(([sku, area, where, colorNumber]): ArtOrderLine => {
    const wall = { area: where, colorNumber, baseInspectAcreage: area, constructAcreage: area }
    // Murals get a size in centimetres at a fixed height of 250. A mural of 8 m² is 8 × 10,000 /
    // 250 = 320 wide. For other goods this is false, and spreading it adds nothing.
    const size = sku.startsWith('SN') && { height: 250, width: (area * 10_000) / 250 }
    return {
      ...artOrderLine(world, storeIdOf(world, account), { sku, colorNumber }),
      id: world.nextId(),
      ...wall,
      ...size,
    }
  })
  /** Some customers have not yet chosen the days of the inspection and the work. */
  const hasDates = status !== 'DISTRIBUTION' || (walls.length === 1 && !facts.sellerDispatch)
  // The facts of the row come after the defaults and replace them, for example the store or the
  // site. Requisitions come after the facts because they get a shipping date here, unless their
  // status is 1. Records, clock-ins and payments begin empty and are filled below, where the
  // functions need the order itself.
  const order: ArtOrder = {
    number: newNumber(world, 'FW', placedAt),
    status,
    sellerDispatch: false,
    placedAt,
    canceledAt: status === 'CANCELED' ? placedAt + 5 * hour : undefined,
    creator,
    customer,
    storeId: storeIdOf(world, creator) ?? 0,
    site: exampleSites[(index * 5) % exampleSites.length]!,
    ...(hasDates && {
      baseInspectTime: dayText(placedAt + 48 * hour),
      constructTime: dayText(placedAt + 240 * hour),
    }),
    lines,
    surcharges: [],
    records: [],
    clockIns: [],
    payments: [],
    couponIds: [],
    ...facts,
    requisitions: facts.requisitions?.map(one => ({
      ...one,
      shipDate: one.status === 1 ? undefined : placedAt + 20 * hour,
    })),
  }
  // For example, UNDER_CONSTRUCTION is step 4: the deposit and the first payment exist, but not
  // the final one, which needs step 6.
  const step = states.indexOf(status)
  // Open inspections are due today, tomorrow or the day after, by the row's index modulo 3.
  order.records = exampleRecords(world, order, { step, workers, dueIn: index % 3 })
  order.clockIns = exampleClockIns(world, order)
  // The price of the goods alone. Surcharges enter only the final payment.
  const price = costOfLines(world, account, lines).total
  // A payment exists once the order has reached its step, or earlier if the row says that it was
  // left to someone.
  const isDue = (kind: PaymentKind, from: number) => step >= from || left?.kind === kind
  // Adds to the list at once, so that the next payment sees the earlier ones.
  const pay = (kind: PaymentKind, money: number) =>
    order.payments.push(examplePayment(world, order, { kind, money: yuan(money), left }))
  pay('DEPOSIT_ORDER', price * deposit)
  if (isDue('FIRST_ORDER', 3)) pay('FIRST_ORDER', price * first)
  // The rest after the payments so far. With a price of 1000, surcharges of 220 and the default
  // parts, it is 1220 - 300 - 500 = 420. It is negative if too much was paid: parts of 0.4 and 0.7
  // leave -10 % of the price.
  if (isDue('TAIL_ORDER', 6))
    pay('TAIL_ORDER', sum([price, surchargeTotal(order), ...order.payments.map(({ total }) => -total)]))
  // A refund is a payment with a negative amount, here the whole deposit.
  if (left?.kind === 'CANCEL_ORDER') pay('CANCEL_ORDER', -price * deposit)
  return order
}

const owners = [
  ['王女士', '13800004001'],
  ['陈先生', '13800004021'],
  ['刘女士', '13800004022'],
  ['杨先生', '13800004023'],
] as const

/** Building sites all over Chengdu, each with its owner. */
export const exampleSites = places
  .filter(({ kind, city }) => kind === '小区' && city === '成都市')
  .map((place, index): Order['delivery'] => {
    // The owners repeat in turn, so the fifth site has the first owner again.
    const [name, phone] = owners[index % owners.length]!
    return {
      deliveryType: 'HOUSE_DELIVERY',
      receiver: name,
      receiverPhone: phone,
      ownerName: name,
      ownerPhone: phone,
      deliveryProvince: place.province,
      deliveryCity: place.city,
      deliveryCounty: place.county,
      deliveryStreet: place.town,
      residenceName: place.name,
      detailedAddress: `${place.address}6栋2单元1801`,
    }
  })

function examplePayment(
  world: World,
  order: ArtOrder,
  { kind, money, left }: { kind: PaymentKind; money: number; left: ExampleFacts['left'] },
): Order {
  const { creator, customer, lines, number: fwOrderNo } = order
  // Payments are 4 hours apart. The number of payments already in the order gives the place of
  // this one, so it must be built before it is added.
  const placedAt = order.placedAt + order.payments.length * 4 * hour
  const isLeft = left?.kind === kind
  // A canceled order without a left payment got its deposit back. If the refund itself was left,
  // the deposit still counts as paid and the separate negative payment stands for the refund.
  const isRefunded = order.status === 'CANCELED' && !left
  // The status of a left payment comes from the row and is UNPAID by default. For the others, it
  // follows from the refund.
  const status = isLeft ? (left.status ?? 'UNPAID') : isRefunded ? 'CANCELED' : 'FINISHED'
  const receipt = { bankCode: '建设银行', replyCode: '8800123', remarks: '', voucherPicture: '' }
  // The money arrives a tenth of an hour, 6 minutes, after the payment was placed.
  const paid = { amount: money, time: placedAt + hour / 10 }
  // Only an unpaid payment still has an amount payable, and only a finished one lists money
  // received. A left payment also has a least amount: a tenth for the first payment, the full
  // amount for other kinds. Proof of a transfer is added only for positive amounts left to
  // finance, so refunds have none.
  return {
    orderNumber: newNumber(world, 'XS', placedAt),
    placedAt,
    status,
    creator,
    customer,
    lines: artPaymentLines(world, lines).map(line => ({ ...line, lineId: world.nextId() })),
    delivery: order.site,
    costs: { freight: [] },
    total: money,
    amountPayable: status === 'UNPAID' ? money : 0,
    payments:
      status === 'FINISHED'
        ? [isLeft ? { payType: 'TRANSFER_ACCOUNTS', receipt, ...paid } : { payType: 'WECHAT', ...paid }]
        : [],
    artPayment: {
      fwOrderNo,
      kind,
      ...(isLeft && { leftTo: left.leftTo, least: kind === 'FIRST_ORDER' ? yuan(money / 10) : money }),
      ...(isLeft && money > 0 && left.leftTo === 'FINANCE' && transferProof(placedAt)),
    },
  }
}

const transferProof = (time: number) => ({
  voucherPicture: drawingUrl('card', '3c6e8f', '转账凭证'),
  transferTime: dayText(time),
})

/**
 * Returns the work records of each product line, the newest first. An inspection that is still open is due in `dueIn`
 * days.
 */
function exampleRecords(
  world: World,
  { creator, lines, placedAt, sellerDispatch }: ArtOrder,
  { step, workers, dueIn }: { step: number; workers?: ArtWorker[]; dueIn: number },
) {
  // Walls of the same product line share their records. Lines without a product line are dropped,
  // because flatMap removes the empty array.
  const flags = [...new Set(lines.flatMap(({ companyFlag }) => companyFlag ?? []))]
  const creatorName = findUser(world, creator)?.user.name
  const record = (kind: DispatchKind, line: ArtLine, number: number, isDue: boolean): DispatchRecord => {
    const isInspection = kind === 'DISTRIBUTION' || kind === 'BASIC_INSPECTION'
    // Each kind of work is recorded 6 hours after the one before it, counted from when the order
    // was placed.
    const time = placedAt + number * 6 * hour
    // Work that is still due begins now rather than in the past, so that it appears in the current
    // schedule. Only an open inspection, at step 1, is moved by `dueIn` days.
    const begin = isDue ? world.now().getTime() + (step === 1 ? dueIn * 24 * hour : 0) : time
    // An inspection fills baseInspectTime and other work constructTime, never both. A due
    // inspection ends when it begins, due work lasts 48 hours, and past work 6.
    return {
      id: world.nextId(),
      fwDispatchType: kind,
      deliveryResult: 'QUALIFIED',
      companyFlag: line,
      ...(workers ? recordedWorkerFields(...workers) : firstWorkerFields(line)),
      baseInspectTime: isInspection ? begin : undefined,
      constructTime: isInspection ? undefined : begin,
      finish: begin + (isDue ? (isInspection ? 0 : 48) : 6) * hour,
      createDate: dayText(time),
      creatorName,
    }
  }
  // The step from which each record exists. Dispatches and reports alternate in the order in which
  // they happen, and the times rely on this order.
  const kinds: [DispatchKind, from: number][] = [
    ['DISTRIBUTION', 1],
    ['BASIC_INSPECTION', 2],
    ['DISPATCHED_WORKER', 4],
    ['CONSTRUCTION', 5],
  ]
  // Orders that the seller dispatches have no DISTRIBUTION record. The number is counted after
  // this filter, so their inspection report takes the first time. A record is due only if it is a
  // dispatch and the order has just reached its step: at step 4, that is DISPATCHED_WORKER, while
  // DISTRIBUTION is past. The final reversal puts the newest first.
  return kinds
    .filter(([kind, from]) => step >= from && !(sellerDispatch && kind === 'DISTRIBUTION'))
    .flatMap(([kind, from], number) =>
      flags.map(flag => record(kind, flag, number, step === from && kind.startsWith('DIS'))),
    )
    .toReversed()
}
