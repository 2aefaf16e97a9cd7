import type { ContractEvent, ContractStatus } from '../../src/contracts/contract'
import type { ContractGoodsPrice } from '../../src/orders/order'
import { findGoods, yuan } from '../company/catalogue'
import type { PricedOrderLine } from '../orders/order'
import { sellers } from '../company/sellers'
import { records, refuse, type Session, type World } from '../world'

// Contracts for building projects (大宗合同), as they were agreed. What was shipped is calculated from the orders.

export interface AgreedGoods {
  id: number
  price: number
  quantity: number
  /** The quantity that was added to the contract later. */
  replenished?: number
  /** The smallest quantity in a shipment. Only levelling goods have one. */
  minimum?: number
  isPresale?: boolean
  /**
   * Price reductions for large quantities. If the total quantity is above `above`, every piece costs `less` yuan less.
   */
  tiers?: [above: number, less: number][]
}

export interface Contract {
  id: number
  contractNumber: string
  contractName: string
  status: ContractStatus
  customer: Session
  sellerId: number
  storeId: number
  /** Goods can be shipped to all addresses of the customer. */
  hasSites?: boolean
  /**
   * The first valid day, counted from today; negative in the past. `validTo` and `pickUpTo` are counted in the same
   * way.
   */
  validFrom?: number
  validTo?: number
  pickUpTo?: number
  /** How many shipments the contract allows for each way of delivery. */
  shipments: { delivered: number; fromStore: number; fromWarehouse: number }
  /** The smallest quantity of a whole shipment. */
  minQty: number
  goods: AgreedGoods[]
  /** The advance payments. */
  paid: { amount: number; daysAgo: number; type: string; bank: string }[]
  events: ContractEvent[]
}

const day = 24 * 3600_000

type ExampleContract = [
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

const advancePayments = (...amounts: number[]): Contract['paid'] =>
  amounts.map((amount, place) => ({ amount, daysAgo: 55 - place, type: '预收款', bank: '工商银行' }))

/** By number. Some example orders name these contracts. */
const exampleContracts: Record<string, ExampleContract> = {
  // Contracts of a home-decoration store and of a franchise store.
  GC2026020: [
    '生效',
    '宏景集团办公楼',
    largeFirm,
    [putty(300), paint(120)],
    { sellerId: 120, storeId: 20021, paid: advancePayments(6000) },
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
  GC2026016: ['待审核', '晨光设计中心', firm, [putty(500), paint(60)], { paid: advancePayments(8000) }],
  GC2026015: ['待审核', '东大街商铺', woman, [paint(80)], { sellerId: 116, storeId: 297 }],
  GC2026014: ['驳回', '益州名邸9栋', designer, [gypsum(150)]],
  // A contract with every kind of goods, and with several delivery addresses.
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
    { paid: advancePayments(12000, 5000) },
  ],
  // Only one shipment is left.
  GC2026003: [
    '生效',
    '东大街30号',
    woman,
    [paint(200), { id: 1033, quantity: 120 }],
    { shipments: { delivered: 2, fromStore: 0, fromWarehouse: 0 }, paid: advancePayments(20000) },
  ],
  // The advance payment is too small for the next shipment.
  GC2026004: [
    '生效',
    '晨光装饰办公楼',
    firm,
    [{ ...putty(800), replenished: 50 }, paint(150)],
    { paid: advancePayments(4500) },
  ],
  // The next shipment reaches a lower price for all pieces, so the customer gets money back.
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

/** Returns the events that led to the present status of an example contract. */
function exampleEvents(world: World, status: ContractStatus, sellerId: number): ContractEvent[] {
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
  Object.entries(exampleContracts).map(([contractNumber, [status, contractName, customer, goods, more]]) => ({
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
    events: exampleEvents(world, status, more?.sellerId ?? 100),
  })),
)

/** Screens of orders know only the number. */
export const findContract = (world: World, idOrNumber?: number | string) =>
  contracts(world).find(({ id, contractNumber }) =>
    [String(id), contractNumber].includes(String(idOrNumber)),
  ) ?? refuse('合同不存在！')

const findAgreedGoods = (contract: Contract | undefined, id: number | string) =>
  contract?.goods.find(goods => goods.id === Number(id))

/** Returns how much less each piece costs at this total quantity. */
export const priceReduction = ({ tiers = [] }: AgreedGoods, quantity: number) =>
  tiers.findLast(([above]) => quantity > above)?.[1] ?? 0

/** Goods outside the contract keep their price. */
export function withAgreedPrice(contract: Contract | undefined, line: PricedOrderLine): PricedOrderLine {
  const price = findAgreedGoods(contract, line.id)?.price
  return price ? { ...line, retailPrice: price, vipPrice: price, purchasePrice: price, isAgreed: true } : line
}

/**
 * Returns the price of contract goods in a shipment, when `before` pieces were already taken. A return has a negative
 * `shippingQty`.
 */
export function contractGoodsPrice(
  world: World,
  contract: Contract,
  id: number | string,
  before: number,
  shippingQty: number,
): ContractGoodsPrice {
  const goods = findAgreedGoods(contract, id) ?? refuse('合同中没有该商品！')
  const { name: skuName, sku } = findGoods(world, id)
  const priceFor = (quantity: number) => yuan(goods.price - priceReduction(goods, quantity))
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
