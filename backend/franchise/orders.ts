import type { FranchiseGoodsLine, RequisitionPayment } from '../../src/franchise/order'
import type { OrderState } from '../../src/franchise/states'
import { requisitionDesigns } from '../artpaint/designs'
import { findGoods, sum, types, yuan, type Goods } from '../company/catalogue'
import { wallEffects } from '../company/effects'
import { drawingUrl } from '../drawings'
import { balanceChanges } from '../wallet/balances'
import { records, refuse, type World } from '../world'
import { franchiseStores, type FranchiseStore } from './stores'

// Requisitions (要货单), with which franchise stores order goods from the company, and their shipments.

const hour = 3_600_000

export interface RequisitionLine {
  goods: Goods
  orderQty: number
  /** Set only for goods that are free, or that a coupon has already paid. */
  kind?: Pick<FranchiseGoodsLine, 'goodsLineType' | 'couponType'>
}

export interface Shipment {
  number: string
  status: OrderState
  /** Milliseconds. */
  splitAt: number
  lines: RequisitionLine[]
  freight: number
}

export interface Requisition {
  number: string
  status: OrderState
  orderType: '要货单' | '货返单' | '赠品单'
  store: FranchiseStore
  /** Milliseconds. */
  placedAt: number
  lines: RequisitionLine[]
  discount: number
  /** Paid from the pre-deposit of the store. */
  fromDeposit: number
  payments: RequisitionPayment[]
  shipments: Shipment[]
  remarks?: string
}

/** Returns the usual wholesale price of a unit, and the price that this store pays. */
const wholesalePrices = ({ goods, kind }: RequisitionLine) => ({
  wholesalePrice: yuan(goods.price * 0.7),
  settlementPrice: kind ? 0 : yuan(goods.price * 0.65),
})

export const requisitionGoodsTotal = (lines: RequisitionLine[]) =>
  sum(lines.map(line => wholesalePrices(line).settlementPrice * line.orderQty))

export const requisitionTotal = ({ orderType, lines, discount }: Requisition) =>
  orderType === '赠品单' ? 0 : yuan(requisitionGoodsTotal(lines) - discount)

/** The names of art-paint lines. Other goods have the name of their category. */
const lineNames: Partial<Record<string, string>> = {
  MV: 'Morvane艺术漆',
  SN: 'Solenne',
  WV: 'Westvale',
  QDR: 'Quendry艺术漆',
  ZP: '找平',
}

export function franchiseGoodsLine(line: RequisitionLine): FranchiseGoodsLine {
  const { goods, orderQty, kind = { goodsLineType: '本品' } } = line
  const { unit, shape, category } = types[goods.type]
  const companyFlag = wallEffects.find(({ id }) => id === goods.id)?.line
  const price = goods.price
  return {
    sku: goods.sku,
    skuName: goods.name,
    goodsSpecification: goods.specification,
    goodsUnit: unit,
    coverImageUri: drawingUrl(shape, goods.colour, goods.brand),
    goodsType: (companyFlag && lineNames[companyFlag]) ?? category,
    companyFlag: companyFlag ?? 'TL',
    ...wholesalePrices(line),
    orderQty,
    goodsGrade: price > 900 ? '高端' : price > 300 ? '中端' : price > 50 ? '低端' : '超低端',
    ...kind,
  }
}

const shipmentNumber = (requisition: string, place: number) => `C${requisition.slice(1)}0${place + 1}`

/** Makes a shipment for each status in `parts`. */
export function splitIntoShipments(requisition: Requisition, splitAt: number, ...parts: OrderState[]) {
  const { number, lines } = requisition
  const left = lines.map(({ orderQty }) => orderQty)
  requisition.shipments = parts.map((status, place) => ({
    number: shipmentNumber(number, place),
    status,
    splitAt,
    freight: 60,
    lines: lines.flatMap((line, index) => {
      const orderQty = Math.ceil(left[index]! / (parts.length - place))
      left[index]! -= orderQty
      return orderQty ? { ...line, orderQty } : []
    }),
  }))
}

type ExampleRequisition = [
  number: string,
  storeId: number,
  status: OrderState,
  hoursAgo: number,
  goods: Record<number, number>,
  more?: Partial<Requisition> & {
    /** The status of each shipment. */
    parts?: OrderState[]
    /** The goods that the store doesn't have to pay. */
    free?: Record<number, RequisitionLine['kind']>
  },
]

const exampleRequisitions: ExampleRequisition[] = [
  [
    'YHD202600021',
    20011,
    'AUDIT_WAIT',
    5,
    { 1002: 10, 1040: 2, 2005: 200 },
    { remarks: '请与上一单一起送货', free: { 1040: { goodsLineType: '赠品' } } },
  ],
  ['YHD202600022', 20011, 'AUDIT_WAIT', 30, { 1004: 12, 3001: 100 }, { discount: 100 }],
  ['YHD202600023', 20011, 'AUDIT_WAIT', 50, { 1006: 4 }, { orderType: '货返单' }],
  ['YHD202600024', 20011, 'UNPAID', 3, { 1010: 2 }],
  ['YHD202600025', 20011, 'PENDING_ALLOCATED', 60, { 1002: 20 }],
  [
    'YHD202600026',
    20011,
    'SHIPMENT_ING',
    120,
    { 1004: 30, 2008: 400 },
    {
      parts: ['PENDING_RECEIVED', 'PENDING_CONFIRM'],
      free: { 2008: { goodsLineType: '产品券', couponType: '货返' } },
    },
  ],
  ['YHD202600027', 20011, 'PIECE_CANCELED', 400, { 1011: 8 }, { parts: ['FINISHED', 'CANCELED'] }],
  ['YHD202600028', 20011, 'CANCELED', 420, { 1003: 5 }],
  [
    'YHD202600029',
    20011,
    'FINISHED',
    450,
    { 1040: 6 },
    { orderType: '赠品单', parts: ['FINISHED'], free: { 1040: { goodsLineType: '赠品' } } },
  ],
  ['YHD202400007', 20011, 'FINISHED', 24 * 730, { 1002: 16, 2005: 100 }, { parts: ['FINISHED', 'FINISHED'] }],
  ['YHD202600031', 20012, 'AUDIT_WAIT', 8, { 1002: 6 }],
  ['YHD202600032', 20012, 'SHIPMENT_ING', 90, { 1012: 9 }, { parts: ['PENDING_SHIPMENT'] }],
  ['YHD202600041', 20071, 'AUDIT_WAIT', 12, { 1015: 30 }],
  ['YHD202600042', 20071, 'PENDING_ALLOCATED', 70, { 1006: 10 }],
  ['YHD202600051', 20052, 'AUDIT_WAIT', 20, { 1002: 8, 4001: 20 }],
  ['YHD202600052', 20052, 'SHIPMENT_ING', 100, { 1004: 10 }, { parts: ['PENDING_SHIPMENT', 'CONTAINED'] }],
  // Every store orders once a month.
  ...franchiseStores.flatMap(({ id }, index) =>
    Array.from({ length: 11 }, (_, month): ExampleRequisition => {
      const number = `YHD2025${String(index * 100 + month + 1).padStart(5, '0')}`
      const goods = { [1002 + month]: 4 + index, 2005: 50 }
      return [number, id, 'FINISHED', (month * 30 + 25 + index) * 24, goods, { parts: ['FINISHED'] }]
    }),
  ),
]

function createExample(
  world: World,
  [number, storeId, status, hoursAgo, goods, { parts = [], free = {}, ...more } = {}]: ExampleRequisition,
): Requisition {
  const placedAt = world.now().getTime() - hoursAgo * hour
  const requisition: Requisition = {
    number,
    status,
    orderType: '要货单',
    store: franchiseStores.find(({ id }) => id === storeId)!,
    placedAt,
    lines: Object.entries(goods).map(([id, orderQty]) => ({
      goods: findGoods(world, id),
      orderQty,
      kind: free[Number(id)],
    })),
    discount: 0,
    fromDeposit: 0,
    payments: [],
    shipments: [],
    ...more,
  }
  splitIntoShipments(requisition, placedAt + 20 * hour, ...parts)
  return requisition
}

/** Adds a bank transfer that pays the requisition, or a part of it. */
function addTransfer(world: World, requisition: Requisition, part = 1) {
  const { placedAt, orderType, payments } = requisition
  if (orderType === '要货单')
    payments.push({
      id: world.nextId(),
      payType: 'TRANSFER_ACCOUNTS',
      payTime: placedAt + hour,
      money: yuan(requisitionTotal(requisition) * part),
      beneficiaryBank: franchiseBanks[0],
      remark: '货款',
      photoUrl: drawingUrl('card', 'b0c4de', '转账凭证'),
    })
  return requisition
}

export const franchiseBanks = ['建设银行成都分行', '工商银行成都分行', '农业银行成都分行']

/** Returns the example requisition that the log of its store's account also shows. A card has paid 3000 yuan of it. */
function exampleFromAccountLog(world: World): Requisition {
  const number = 'YHD202600011'
  const [order, payment] = balanceChanges(world, 'store 20011').filter(one => one.orderNumber === number)
  const requisition = createExample(world, [number, 20011, 'FINISHED', 502, { 1002: 10, 1004: 4 }])
  const fromDeposit = -order!.money
  const { posNumber, beneficiaryBank, photoUrl } = payment!.requisition!
  const { payType, money, time: payTime } = payment!
  const noted = { id: world.nextId(), payType, money, payTime, posNumber, beneficiaryBank, photoUrl }
  const discount = yuan(requisitionGoodsTotal(requisition.lines) - fromDeposit)
  Object.assign(requisition, { fromDeposit, discount, payments: [noted] })
  splitIntoShipments(requisition, order!.time + hour, 'FINISHED')
  return requisition
}

export const requisitions = records(world => {
  const seeded = exampleRequisitions.map(seed => createExample(world, seed))
  for (const requisition of seeded)
    if (!['AUDIT_WAIT', 'UNPAID', 'CANCELED'].includes(requisition.status)) addTransfer(world, requisition)
  // Half of this requisition is paid: finance can approve it, and the store can add a payment.
  addTransfer(
    world,
    seeded.find(({ number }) => number === 'YHD202600022')!,
    0.5,
  )
  const designed = requisitionDesigns(world).map(({ number, line, placedAt, storeId }) => {
    const effect = wallEffects.find(one => one.line === line)!
    const hoursAgo = (world.now().getTime() - placedAt) / hour
    return addTransfer(
      world,
      createExample(world, [number, storeId, 'PENDING_ALLOCATED', hoursAgo, { [effect.id]: 40, 1002: 2 }]),
    )
  })
  return [...seeded, exampleFromAccountLog(world), ...designed].toSorted(
    (one, other) => other.placedAt - one.placedAt,
  )
})

export const findRequisition = (world: World, number?: string) =>
  requisitions(world).find(one => one.number === number) ?? refuse('要货单不存在！')
