import type {
  ContractGoods,
  ContractPromotion,
  ContractReceipt,
  ContractShipment,
  ListedContract,
  PromotionTier,
  SentAddress,
  SentContract,
} from '../../src/contracts/contract'
import { addressesOf } from '../address/addresses'
import { findGoods, goodsFields, sum, yuan } from '../company/catalogue'
import { cities, companyOf, storeOf } from '../company/company'
import { pictureOf } from '../drawings'
import { isStoreStaff } from '../cart/material-list'
import { namedPerson } from '../orders/records'
import { orderStatusTexts } from '../orders/texts'
import { freightOf, orders } from '../orders/orders'
import type { Order } from '../orders/order'
import { callerOf } from '../company/people'
import { returnedOf, returnsOf, statusTexts, takenOf } from '../orders/returns'
import { sellers } from '../company/sellers'
import { pageOf, refuse, type Area, type Call, type World } from '../world'
import { contracts, findContract, reductionFor, type AgreedGoods, type Contract } from './contracts'

// Contracts as their customers, their sellers and their approver see them.

/** The store manager passes or rejects what sellers hand in. */
const approverId = 105

const isApprover = ({ session }: Call) => session.userId === approverId && isStoreStaff(session)

/** Customers see their own contracts, staff those of their store, the approver all that were handed in. */
function visible(call: Call): (contract: Contract) => boolean {
  const { session } = call
  if (isApprover(call)) return ({ status }) => status !== '新增'
  if (isStoreStaff(session)) return ({ storeId }) => storeId === callerOf(call).user.storeId
  return ({ customer }) =>
    customer.userId === session.userId && customer.identityType === session.identityType
}

/** The contract that a request names by its id or its number. */
export function contractFor(call: Call, idOrNumber?: number | string) {
  const contract = findContract(call.world, idOrNumber)
  return visible(call)(contract) ? contract : refuse('无权查看该合同！')
}

const ended: Contract['status'][] = ['失效', '作废', '结案', '过期']

/** The contracts behind each code that a list is asked with. */
const listed: Record<string, (contract: Contract) => boolean> = {
  ALL: () => true,
  STUDY_OUT: ({ status }) => status === '新增',
  SUBMIT: ({ status }) => status === '待审核',
  EFFECTIVE: ({ status }) => status === '生效',
  INVALID: ({ status }) => ended.includes(status),
  checked: ({ status }) => status === '生效' || ended.includes(status),
  REJECTED: ({ status }) => status === '驳回',
}

const day = 24 * 3600_000
const inDays = (world: World, days?: number) =>
  days === undefined ? undefined : world.now().getTime() + days * day

function facts(world: World, contract: Contract): ListedContract {
  const { customer } = contract
  const { name, storeName } = namedPerson(world, customer)
  return {
    id: contract.id,
    contractNumber: contract.contractNumber,
    contractName: contract.contractName,
    contractType: '工程合同',
    contractStatus: contract.status,
    contractStartTime: inDays(world, contract.validFrom),
    contractEndTime: inDays(world, contract.validTo),
    partyBName: customer.identityType === 2 ? storeName : name,
    storeName: storeOf(contract.storeId)!.name,
    empName: sellers(world).find(({ empId }) => empId === contract.sellerId)?.name,
  }
}

// What was shipped

const shipmentsOf = (world: World, { contractNumber }: Contract) =>
  orders(world).filter(order => order.contractNumber === contractNumber)

const isLive = ({ status }: { status: string }) => status !== 'CANCELED'

const goodsCost = ({ total, costs }: Order) => yuan(total - freightOf(costs))

export function goodsOf(world: World, contract: Contract, agreed: AgreedGoods): ContractGoods {
  const { id, quantity, replenished = 0 } = agreed
  const { goodsStatus, coverImageUri, ...goods } = goodsFields(findGoods(world, id))
  const lines = shipmentsOf(world, contract).flatMap(order =>
    order.lines
      .filter(line => line.isAgreed && line.id === id)
      .map(line => (isLive(order) ? returnedOf(world, line) : line.goodsQty)),
  )
  const shippedQty = takenOf(world, contract.contractNumber, id)
  return {
    gid: id,
    sku: goods.sku,
    skuName: goods.skuName,
    goodsUnit: goods.goodsUnit,
    goodsSpecification: goods.goodsSpecification,
    picture: coverImageUri,
    retailPrice: agreed.price,
    discountType: agreed.tiers && 'SUB',
    subPrice: agreed.tiers && reductionFor(agreed, shippedQty),
    goodsStatus,
    isDelist: goodsStatus !== 0,
    goodsStauts: [0, undefined, 1][goodsStatus],
    useMinShipQty: Boolean(agreed.minimum),
    minShipQty: agreed.minimum,
    isSellingForMining: agreed.isPresale ?? false,
    initQty: quantity,
    replacementQty: replenished,
    remainQty: quantity + replenished - shippedQty,
    shippedQty,
    returnQty: sum(lines),
  }
}

function promotionOf(agreed: AgreedGoods, goods: ContractGoods): ContractPromotion[] {
  const { tiers, price, quantity, replenished = 0 } = agreed
  if (!tiers) return []
  return [
    {
      title: '多买多减',
      sku: goods.sku,
      skuName: goods.skuName,
      initQty: quantity,
      replacementQty: replenished,
      price,
      totalPrice: yuan(price * (quantity + replenished)),
      conditionType: 'LADDERQTY',
      promotionType: 'SUB',
      subPrice: goods.subPrice,
      ladderDOList: tiers.map(([above, less], place): PromotionTier => ({
        minQty: above,
        maxQty: tiers[place + 1]?.[0] ?? quantity + replenished,
        subAmount: less,
      })),
    },
  ]
}

/** Presale goods are shipped without being counted. */
const isCounted = (contract: Contract, { lines }: Order) =>
  !lines.some(({ id }) => contract.goods.some(goods => goods.id === id && goods.isPresale))

type ShipmentKind = 'delivered' | 'fromStore' | 'fromWarehouse'

const kindOf = (way?: string): ShipmentKind =>
  way === 'SELF_TAKE' ? 'fromStore' : way === 'STOREHOUSE_SELF' ? 'fromWarehouse' : 'delivered'

/** How many shipments of a kind the contract still has. */
function shipmentsLeft(world: World, contract: Contract, kind: ShipmentKind) {
  const made = shipmentsOf(world, contract)
    .filter(order => isLive(order) && isCounted(contract, order))
    .filter(({ delivery }) => kindOf(delivery.deliveryType) === kind)
  return contract.shipments[kind] - made.length
}

/** Refuses a way of delivery for which the contract has no shipment left. */
export function checkShipmentsLeft(world: World, contractId: string | undefined, deliveryType?: string) {
  if (contractId && shipmentsLeft(world, findContract(world, contractId), kindOf(deliveryType)) < 1)
    refuse('该合同此配送方式的剩余次数为0，请更换配送方式！')
}

/** What shipments have taken of the money paid in, and what was paid for their goods besides. */
function spentOf(world: World, contract: Contract) {
  const live = shipmentsOf(world, contract).filter(isLive)
  const paid = ({ payments }: Order, isPaidIn: boolean) =>
    sum(
      payments
        .filter(({ payType }) => (payType === 'CONTRACT') === isPaidIn)
        .map(({ amount, returned = 0 }) => yuan(amount - returned)),
    )
  return {
    shippedAmount: sum(live.map(order => paid(order, true))),
    // The freight is no part of what the contract costs.
    onlinePay: sum(live.map(order => Math.max(0, yuan(paid(order, false) - freightOf(order.costs))))),
  } satisfies Partial<SentContract>
}

/** What the goods shipped have cost, without those that came back. */
function shippedWorth(world: World, contract: Contract) {
  const shipments = shipmentsOf(world, contract).filter(isLive)
  const returns = returnsOf(world, shipments).filter(isLive)
  return sum([...shipments.map(goodsCost), ...returns.map(({ money }) => -money)])
}

const paidInto = ({ paid }: Contract) => sum(paid.map(({ amount }) => amount))

/** What is left of the money paid in. */
export const contractBalance = (world: World, contract: Contract) =>
  yuan(paidInto(contract) - spentOf(world, contract).shippedAmount)

function historyOf(world: World, contract: Contract): ContractShipment[] {
  const shipments = shipmentsOf(world, contract)
  const entry = (orderNumber: string, orderTime: number, orderTotalPrice: number, orderStatus: string) =>
    ({ orderNumber, orderTime, orderTotalPrice, orderStatus }) satisfies ContractShipment
  return [
    ...shipments.map(order =>
      entry(order.orderNumber, order.placedAt, goodsCost(order), orderStatusTexts[order.status]),
    ),
    ...returnsOf(world, shipments).map(one =>
      entry(one.returnNumber, Date.parse(one.createTime), -one.money, statusTexts[one.status]),
    ),
  ].toSorted((one, other) => other.orderTime - one.orderTime)
}

// The whole record

function placesOf(world: World, { customer, hasSites }: Contract) {
  const { name, mobile } = namedPerson(world, customer)
  const region = { deliveryProvince: '四川省', deliveryCity: '成都市' }
  const site = { ...region, deliveryCounty: '武侯区', deliveryStreet: '桂溪街道' }
  const whole = { ...site, residenceName: '天府花园', detailedAddress: '工地东门', estateInfo: '3栋' }
  const sites = addressesOf(world, customer.userId).map((one): SentAddress => ({
    delivererName: one.deliveryName,
    delivererPhone: one.deliveryPhone,
    deliveryProvince: one.deliveryProvince,
    deliveryCity: one.deliveryCity,
    deliveryCounty: one.deliveryCounty,
    deliveryStreet: one.deliveryStreet,
    residenceName: one.villageName,
    detailedAddress: one.detailedAddress,
    estateInfo: one.estateInfo,
  }))
  return {
    ...whole,
    deliverer: name,
    delivererPhone: mobile,
    shipmentAddress: Object.values(whole).join(''),
    deliveryAddressList: hasSites ? sites : undefined,
  } satisfies Partial<SentContract>
}

function record({ world, session }: Call, contract: Contract): SentContract {
  const { customer } = contract
  const { name, mobile, storeName } = namedPerson(world, customer)
  const store = storeOf(contract.storeId)!
  const company = companyOf(store.company)
  const goods = contract.goods.map(one => goodsOf(world, contract, one))
  const total = (field: 'initQty' | 'replacementQty' | 'shippedQty' | 'returnQty' | 'remainQty') =>
    sum(goods.map(one => one[field]))
  const places = placesOf(world, contract)
  return {
    ...facts(world, contract),
    ...places,
    deliveryNum: contract.shipments.delivered,
    surplusDeliveryNum: shipmentsLeft(world, contract, 'delivered'),
    selfTakeNum: contract.shipments.fromStore,
    surplusSelfTakeNum: shipmentsLeft(world, contract, 'fromStore'),
    storehouseSelfNum: contract.shipments.fromWarehouse,
    surplusStorehouseSelfNum: shipmentsLeft(world, contract, 'fromWarehouse'),
    ...spentOf(world, contract),
    caseNumber: `BA${contract.contractNumber.slice(2)}`,
    remarks: contract.status === '生效' ? '出货前一天请与工地联系' : undefined,
    constructionSize: total('initQty') * 4,
    minQty: contract.minQty,
    contractPhotos: ['合同首页', '合同签章'].map(text => pictureOf('card', 'c9b79c', text)).join(),
    partyAName: company.name,
    partyAMobile: store.phone,
    partyAAddress: store.address,
    // The project's office: his own phone is his seller's business.
    partyBMobile: `028-8600${contract.id}`,
    partyBAddress: places.shipmentAddress,
    cusId: customer.userId,
    cusName: name,
    cusPhone: mobile,
    identityType: customer.identityType,
    cusStoreName: customer.identityType === 2 ? storeName : undefined,
    ascriptionSeller: contract.sellerId === session.userId,
    cityName: cities.find(({ id }) => id === company.cityId)?.name,
    storeId: store.id,
    deliveryStartTime: inDays(world, contract.validFrom),
    deliveryEndTime: inDays(world, contract.pickUpTo),
    totalGoodsAmount: sum(contract.goods.map(one => one.price * (one.quantity + (one.replenished ?? 0)))),
    payAmount: paidInto(contract),
    shippedGoodsAmount: shippedWorth(world, contract),
    applicationGoodsQty: total('initQty'),
    replenishmentGoodsQty: total('replacementQty'),
    shipmentGoodsQty: total('shippedQty'),
    returnTotalQty: total('returnQty'),
    remainingGoodsQty: total('remainQty'),
    contractGoodsResponseList: goods,
    actGoodsResponseList: contract.goods.flatMap((one, place) => promotionOf(one, goods[place]!)),
    contractShipmentResponseList: historyOf(world, contract),
    contractPayDetailResponseList: contract.paid.map(({ amount, daysAgo, type, bank }): ContractReceipt => ({
      receiptTime: inDays(world, -daysAgo),
      receiptType: type,
      receiptBank: bank,
      receiptPrice: amount,
    })),
    operationLogs: contract.events,
  }
}

export const main: Area = server => {
  const who = ['userId', 'identityType']

  server.route(
    '/app/engineering/contract/list',
    { fields: [...who, 'status', 'page', 'size', 'keyword?'] },
    call => {
      const { status = '', keyword = '' } = call.fields
      const found = contracts(call.world)
        .filter(visible(call))
        .filter(listed[status] ?? refuse('合同状态错误！'))
        .map(contract => facts(call.world, contract))
        .filter(one =>
          [one.contractNumber, one.contractName, one.partyBName, isApprover(call) && one.empName]
            .join(' ')
            .includes(keyword),
        )
      return pageOf(found, call.fields, 'pages')
    },
  )

  server.route('/app/engineering/contract/detail', { fields: [...who, 'contractId'] }, call =>
    record(call, contractFor(call, call.fields.contractId)),
  )

  server.route(
    '/app/engineering/contract/check/contract',
    { fields: [...who, 'contractId', 'status', 'remarks'] },
    call => {
      const { world, fields } = call
      if (!isApprover(call)) refuse('您没有审核权限！')
      const contract = contractFor(call, fields.contractId)
      if (contract.status !== '待审核') refuse('该合同已审核，请刷新后查看！')
      const isPassed = fields.status === 'EFFECTIVE'
      if (!isPassed && fields.status !== 'REJECTED') refuse('合同状态错误！')
      if (!isPassed && !fields.remarks) refuse('请输入驳回原因！')
      contract.status = isPassed ? '生效' : '驳回'
      contract.events.push({
        operationTime: world.now().getTime(),
        operationerName: callerOf(call).user.userName,
        changeTypeStr: isPassed ? '审核通过' : '审核驳回',
        remarks: fields.remarks,
      })
    },
  )
}
