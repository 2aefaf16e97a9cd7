import type { ContractEvent, ContractStatus } from '../../src/contracts/contract'
import type { ContractLine } from '../../src/orders/order'
import { findGoods, yuan } from '../company/catalogue'
import type { PricedLine } from '../orders/order'
import { sellers } from '../company/sellers'
import { records, refuse, type Session, type World } from '../world'

// Contracts for building projects: what was agreed. What was shipped of it follows from the orders.

export interface AgreedGoods {
  id: number
  price: number
  quantity: number
  /** Added later. */
  replenished?: number
  /** Levelling goods are shipped from this quantity on. */
  minimum?: number
  isPresale?: boolean
  /** What each piece costs less, once more than so many of them were taken. */
  tiers?: [above: number, less: number][]
}

export interface Contract {
  id: number
  contractNumber: string
  contractName: string
  status: ContractStatus
  customer: Session
  /** The customer manager. */
  sellerId: number
  storeId: number
  /** All addresses of the customer are building sites. */
  hasSites?: boolean
  /** Days from now. */
  validFrom?: number
  validTo?: number
  pickUpTo?: number
  /** How many there may be: brought, collected at a store, and at a warehouse. */
  shipments: { delivered: number; fromStore: number; fromWarehouse: number }
  /** What a shipment takes at least. */
  minQty: number
  goods: AgreedGoods[]
  /** Paid in advance. */
  paid: { amount: number; daysAgo: number; type: string; bank: string }[]
  events: ContractEvent[]
}

const day = 24 * 3600_000

type Deal = [
  status: ContractStatus,
  contractName: string,
  customer: Session,
  goods: Omit<AgreedGoods, 'price'>[],
  more?: Partial<Contract>,
]

const member: Session = { userId: 600, identityType: 6 }
const firm: Session = { userId: 102, identityType: 2 }
const largeFirm: Session = { userId: 300020, identityType: 2 }
const woman: Session = { userId: 4001, identityType: 6 }
const designer: Session = { userId: 4003, identityType: 6 }
const stranger: Session = { userId: 4005, identityType: 6 }

const gypsum = (quantity: number, minimum = 50) => ({ id: 2005, quantity, minimum })
const putty = (quantity: number, minimum = 50) => ({ id: 2008, quantity, minimum })
const paint = (quantity: number) => ({ id: 1027, quantity })
const facade = (quantity: number) => ({ id: 1018, quantity, isPresale: true })

const paidIn = (...amounts: number[]): Contract['paid'] =>
  amounts.map((amount, place) => ({ amount, daysAgo: 55 - place, type: '预收款', bank: '工商银行' }))

/** Their numbers are those of the orders that have shipped something. */
const deals: Record<string, Deal> = {
  // Of a store that decorates homes, and of a franchise store.
  GC2026020: [
    '生效',
    '宏景集团办公楼',
    largeFirm,
    [putty(300), paint(120)],
    { sellerId: 120, storeId: 20021, paid: paidIn(6000) },
  ],
  GC2026019: ['生效', '龙泉驿民宿', woman, [gypsum(260), paint(60)], { sellerId: 119, storeId: 20011 }],
  GC2026018: [
    '新增',
    '云顶雅居样板房',
    designer,
    [gypsum(200)],
    { validFrom: undefined, validTo: undefined },
  ],
  GC2026017: ['待审核', '天府花园二期', member, [gypsum(300), facade(40)]],
  GC2026016: ['待审核', '晨光设计中心', firm, [putty(500), paint(60)], { paid: paidIn(8000) }],
  GC2026015: ['待审核', '东大街商铺', woman, [paint(80)], { sellerId: 116, storeId: 297 }],
  GC2026014: ['驳回', '益州名邸9栋', designer, [gypsum(150)]],
  // Every kind of goods, for three building sites.
  GC2026002: [
    '生效',
    '天府花园一期',
    member,
    [gypsum(400), putty(200), facade(90), { id: 1042, quantity: 60 }, { id: 1043, quantity: 20 }],
    { hasSites: true, minQty: 30 },
  ],
  GC2026001: [
    '生效',
    '益州名邸8栋',
    designer,
    [gypsum(600, 20), putty(300, 20)],
    { paid: paidIn(12000, 5000) },
  ],
  // One shipment is left.
  GC2026003: [
    '生效',
    '东大街30号',
    woman,
    [paint(200), { id: 1033, quantity: 120 }],
    { shipments: { delivered: 2, fromStore: 0, fromWarehouse: 0 }, paid: paidIn(20000) },
  ],
  // What was paid in doesn't last for the next shipment.
  GC2026004: [
    '生效',
    '晨光装饰办公楼',
    firm,
    [{ ...putty(800), replenished: 50 }, paint(150)],
    { paid: paidIn(4500) },
  ],
  // A few more, and all of them cost less: the next shipment brings money back.
  GC2026005: [
    '生效',
    '晨光公寓改造',
    firm,
    [
      {
        ...gypsum(400, 10),
        tiers: [
          [0, 0],
          [200, 10],
          [350, 12],
        ],
      },
    ],
    { minQty: 10 },
  ],
  GC2026006: [
    '生效',
    '滨江外墙翻新',
    woman,
    [facade(120), { id: 1020, quantity: 60, isPresale: true }],
    { shipments: { delivered: 0, fromStore: 0, fromWarehouse: 0 } },
  ],
  GC2026007: ['生效', '麓湖别墅', designer, [gypsum(300), paint(40)]],
  GC2026008: ['生效', '光华家园6栋', member, [gypsum(250)], { pickUpTo: -3 }],
  GC2026009: ['生效', '锦里民宿', stranger, [gypsum(260), paint(30)], { sellerId: 1201 }],
  GC2026010: ['过期', '晨光装饰仓库', firm, [putty(100)], { validFrom: -400, validTo: -35, pickUpTo: -35 }],
  GC2026011: ['失效', '桂溪幼儿园', member, [paint(90)], { validFrom: -300, validTo: -10, pickUpTo: -10 }],
  GC2026012: ['结案', '中和社区中心', designer, [gypsum(120)], { validFrom: -380 }],
  GC2026013: ['作废', '建设路餐厅', woman, [paint(25)]],
}

/** What has become of a contract on the way to its state. */
function firstEvents(world: World, status: ContractStatus, sellerId: number): ContractEvent[] {
  const seller = sellers(world).find(({ empId }) => empId === sellerId)!.name
  const event = (daysAgo: number, operationerName: string, changeTypeStr: string, remarks?: string) => ({
    operationTime: world.now().getTime() - daysAgo * day,
    operationerName,
    changeTypeStr,
    remarks,
  })
  const isPassed = !['新增', '待审核', '驳回'].includes(status)
  return [
    event(62, seller, '新增合同'),
    ...(status === '新增' ? [] : [event(61, seller, '提交审核')]),
    ...(status === '驳回' ? [event(60, '何经理', '审核驳回', '单价低于底价')] : []),
    ...(isPassed ? [event(60, '何经理', '审核通过')] : []),
    ...(isPassed && status !== '生效' ? [event(9, '系统', `合同${status}`)] : []),
  ]
}

export const contracts = records((world): Contract[] =>
  Object.entries(deals).map(([contractNumber, [status, contractName, customer, goods, more]]) => ({
    id: 9000 + Number(contractNumber.slice(-3)),
    contractNumber,
    contractName,
    status,
    customer,
    sellerId: 100,
    storeId: 301,
    validFrom: -60,
    validTo: 300,
    pickUpTo: 240,
    shipments: { delivered: 8, fromStore: 2, fromWarehouse: 2 },
    minQty: 50,
    paid: [],
    ...more,
    goods: goods.map(one => ({ ...one, price: yuan(findGoods(world, one.id).price * 0.9) })),
    events: firstEvents(world, status, more?.sellerId ?? 100),
  })),
)

/** Whoever opens a contract from an order knows its number, and no id. */
export const findContract = (world: World, idOrNumber?: number | string) =>
  contracts(world).find(({ id, contractNumber }) =>
    [String(id), contractNumber].includes(String(idOrNumber)),
  ) ?? refuse('合同不存在！')

const agreed = (contract: Contract | undefined, id: number | string) =>
  contract?.goods.find(goods => goods.id === Number(id))

/** The step that a quantity reaches: what each piece costs less with it. */
export const reductionFor = ({ tiers = [] }: AgreedGoods, quantity: number) =>
  tiers.findLast(([above]) => quantity > above)?.[1] ?? 0

/** Goods of a contract cost what was agreed, any others what they cost elsewhere. */
export function atAgreedPrice(contract: Contract | undefined, line: PricedLine): PricedLine {
  const price = agreed(contract, line.id)?.price
  return price ? { ...line, retailPrice: price, vipPrice: price, purchasePrice: price, isAgreed: true } : line
}

/** What goods come to with those shipped now, when so many were taken before. Returned ones count below zero. */
export function contractLine(
  world: World,
  contract: Contract,
  id: number | string,
  before: number,
  shippingQty: number,
): ContractLine {
  const goods = agreed(contract, id) ?? refuse('合同中没有该商品！')
  const { name: skuName, sku } = findGoods(world, id)
  const priceFor = (quantity: number) => yuan(goods.price - reductionFor(goods, quantity))
  const totalShippingQty = before + shippingQty
  const settlementPrice = priceFor(totalShippingQty)
  const totalSettlementPrice = yuan(totalShippingQty * settlementPrice)
  const paidMoney = yuan(before * priceFor(before))
  const totalTransactionPrice = yuan(totalSettlementPrice - paidMoney)
  return {
    skuName,
    sku,
    totalShippingQty,
    settlementPrice,
    totalSettlementPrice,
    paidMoney,
    shippingQty,
    transactionPrice: shippingQty ? yuan(totalTransactionPrice / shippingQty) : 0,
    totalTransactionPrice,
  }
}
