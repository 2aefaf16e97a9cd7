/*
 * Answers the contract list, the contract detail and the approver's decision, and gives the
 * shipment code its access check, goods quantities and advance balance. All three requests pick
 * contracts through isVisibleTo, so what a user may see is decided in one place. Progress isn't
 * stored in a contract: quantities, shipments left and money used are worked out on each request
 * from the orders and returns that carry its number. Canceled orders therefore stop using up
 * shipments and money by themselves. Only the approval route changes a contract, setting its
 * status and adding an event.
 */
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
import { cities, findBranchCompany, findStore } from '../company/company'
import { drawingUrl } from '../drawings'
import { isStoreStaff } from '../cart/material-list'
import { personContact } from '../orders/records'
import { orderStatusTexts } from '../orders/texts'
import { freightTotal, orders } from '../orders/orders'
import type { Order } from '../orders/order'
import { callerOf } from '../company/people'
import { returnedUnits, returnsOf, returnStatusTexts, unitsTakenOfContract } from '../orders/returns'
import { sellers } from '../company/sellers'
import { pageOf, refuse, type Area, type Call, type World } from '../world'
import { contracts, findContract, priceReduction, type AgreedGoods, type Contract } from './contracts'

// Lists and details of contracts, for customers, sellers and the approver.

/** The store manager, who approves or rejects the contracts of the sellers. */
const approverId = 105

/**
 * The user id alone isn't enough: the session must also be one of store staff, so a customer
 * session with the same number doesn't become the approver.
 */
const isApprover = ({ session }: Call) => session.userId === approverId && isStoreStaff(session)

/** Customers see their own contracts, staff those of their store, and the approver all that were submitted. */
function isVisibleTo(call: Call): (contract: Contract) => boolean {
  const { session } = call
  // Has to come before the staff check. The approver is staff too, and would otherwise see only
  // the contracts of one store.
  if (isApprover(call)) return ({ status }) => status !== '新增'
  if (isStoreStaff(session)) return ({ storeId }) => storeId === callerOf(call).user.storeId
  // A session with the same userId but another identityType is a different customer here, so both
  // must match.
  return ({ customer }) =>
    customer.userId === session.userId && customer.identityType === session.identityType
}

/** Refuses the request if the user may not see the contract. */
export function findVisibleContract(call: Call, idOrNumber?: number | string) {
  // An unknown number is already refused by findContract. The approval route changes the object
  // returned here, so it has to be the stored contract and not a copy.
  const contract = findContract(call.world, idOrNumber)
  return isVisibleTo(call)(contract) ? contract : refuse('无权查看该合同！')
}

/**
 * INVALID lists these statuses, and checked lists them together with 生效. 驳回 isn't among them,
 * because rejected contracts have their own code.
 */
const ended: Contract['status'][] = ['失效', '作废', '结案', '过期']

/** The contracts that the list shows for each code in the request's `status`. */
const statusFilters: Record<string, (contract: Contract) => boolean> = {
  ALL: () => true,
  STUDY_OUT: ({ status }) => status === '新增',
  SUBMIT: ({ status }) => status === '待审核',
  EFFECTIVE: ({ status }) => status === '生效',
  INVALID: ({ status }) => ended.includes(status),
  checked: ({ status }) => status === '生效' || ended.includes(status),
  REJECTED: ({ status }) => status === '驳回',
}

const day = 24 * 3600_000
/**
 * Undefined stays undefined, so a contract without dates shows none. The test is for undefined and
 * not for falsy values, because day 0 is a real day: today. With -60 the result is the present
 * time of day, 60 days ago.
 */
const inDays = (world: World, days?: number) =>
  days === undefined ? undefined : world.now().getTime() + days * day

function listedContract(world: World, contract: Contract): ListedContract {
  const { customer } = contract
  // Customers with identityType 2 appear as party B under the name of their store, others under
  // their own name.
  const { name, storeName } = personContact(world, customer)
  return {
    id: contract.id,
    contractNumber: contract.contractNumber,
    contractName: contract.contractName,
    contractType: '工程合同',
    contractStatus: contract.status,
    contractStartTime: inDays(world, contract.validFrom),
    contractEndTime: inDays(world, contract.validTo),
    partyBName: customer.identityType === 2 ? storeName : name,
    storeName: findStore(contract.storeId)!.name,
    empName: sellers(world).find(({ empId }) => empId === contract.sellerId)?.name,
  }
}

// Shipments

const shipmentsOf = (world: World, { contractNumber }: Contract) =>
  orders(world).filter(order => order.contractNumber === contractNumber)

/**
 * Used for orders and for returns, since both have a status in which CANCELED means that they no
 * longer count.
 */
const isLive = ({ status }: { status: string }) => status !== 'CANCELED'

/**
 * The total already has the discounts taken off, so this is what the goods cost after them: goods
 * of 1000 with a discount of 100 and freight of 80 have a total of 980 and give 900. The goodsCost
 * that shipments.ts imports is another function, which takes order lines.
 */
const goodsCost = ({ total, costs }: Order) => yuan(total - freightTotal(costs))

export function contractGoods(world: World, contract: Contract, agreed: AgreedGoods): ContractGoods {
  const { id, quantity, replenished = 0 } = agreed
  const { goodsStatus, coverImageUri, ...goods } = goodsFields(findGoods(world, id))
  // Collects the returned quantities. A canceled order counts with its full quantity, a live one
  // with the units sent back: 30 canceled and 5 returned give 35. Lines without isAgreed are
  // skipped, because the same goods can also be bought outside the contract.
  const lines = shipmentsOf(world, contract).flatMap(order =>
    order.lines
      .filter(line => line.isAgreed && line.id === id)
      .map(line => (isLive(order) ? returnedUnits(world, line) : line.goodsQty)),
  )
  // priceShipment uses the same count as the quantity taken before, so the remaining quantity, the
  // reduction shown here and the price of the next shipment agree with each other.
  const shippedQty = unitsTakenOfContract(world, contract.contractNumber, id)
  // The later addition raises what can still be shipped: with 800 agreed, 50 replenished and 100
  // shipped, 750 remain. The reduction in subPrice is the one already reached by the shipped
  // quantity, not the one that the next shipment may reach.
  return {
    gid: id,
    sku: goods.sku,
    skuName: goods.skuName,
    goodsUnit: goods.goodsUnit,
    goodsSpecification: goods.goodsSpecification,
    picture: coverImageUri,
    retailPrice: agreed.price,
    discountType: agreed.tiers && 'SUB',
    subPrice: agreed.tiers && priceReduction(agreed, shippedQty),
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

/**
 * Each tier ends where the next one begins, and the last ends at the whole contract quantity. For
 * 400 pieces with tiers above 0, 200 and 350, the ranges are 0 to 200, 200 to 350 and 350 to 400.
 * This needs tiers in rising order, as does priceReduction, which takes the last one that matches.
 */
function contractPromotions(agreed: AgreedGoods, goods: ContractGoods): ContractPromotion[] {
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

/** Returns whether a shipment counts towards the number that the contract allows. Presale goods don't count. */
const isCounted = (contract: Contract, { lines }: Order) =>
  !lines.some(({ id }) => contract.goods.some(goods => goods.id === id && goods.isPresale))

type ShipmentKind = 'delivered' | 'fromStore' | 'fromWarehouse'

/**
 * Any other way, and also a missing one, counts as delivered. The results are the keys of the
 * contract's shipments, so they can be used to look up the allowed number.
 */
const shipmentKind = (way?: string): ShipmentKind =>
  way === 'SELF_TAKE' ? 'fromStore' : way === 'STOREHOUSE_SELF' ? 'fromWarehouse' : 'delivered'

/**
 * Canceling an order gives its shipment back, because only live orders are counted. Each way of
 * delivery has its own number, so using up one leaves the others open.
 */
function shipmentsLeft(world: World, contract: Contract, kind: ShipmentKind) {
  const made = shipmentsOf(world, contract)
    .filter(order => isLive(order) && isCounted(contract, order))
    .filter(({ delivery }) => shipmentKind(delivery.deliveryType) === kind)
  return contract.shipments[kind] - made.length
}

/**
 * Does nothing for an order without a contract. With two deliveries allowed and one made, one is
 * left and the next order passes; after that the result is 0 and the request is refused.
 */
export function checkShipmentsLeft(world: World, contractId: string | undefined, deliveryType?: string) {
  if (contractId && shipmentsLeft(world, findContract(world, contractId), shipmentKind(deliveryType)) < 1)
    refuse('该合同此配送方式的剩余次数为0，请更换配送方式！')
}

/**
 * Returns how much of the advance payment the shipments have used, and how much was paid for their goods in other ways.
 */
function shipmentPayments(world: World, contract: Contract) {
  const live = shipmentsOf(world, contract).filter(isLive)
  // Splits the payments of an order into those from the advance payment and all others, each less
  // what was already given back.
  const paid = ({ payments }: Order, isPaidIn: boolean) =>
    sum(
      payments
        .filter(({ payType }) => (payType === 'CONTRACT') === isPaidIn)
        .map(({ amount, returned = 0 }) => yuan(amount - returned)),
    )
  // An order with 4500 from the advance payment, 800 paid otherwise and freight of 300 adds 4500
  // and 500. The advance payment can also cover freight; without the lower limit of 0, such an
  // order would reduce the online payments of the others.
  return {
    shippedAmount: sum(live.map(order => paid(order, true))),
    // The freight isn't part of the contract's price.
    onlinePay: sum(live.map(order => Math.max(0, yuan(paid(order, false) - freightTotal(order.costs))))),
  } satisfies Partial<SentContract>
}

/** Leaves out the goods that were returned. */
function shippedGoodsCost(world: World, contract: Contract) {
  const shipments = shipmentsOf(world, contract).filter(isLive)
  // Only returns of live shipments are looked up, since a canceled shipment isn't in the sum and
  // its returns would be subtracted from nothing. Canceled returns don't lower the cost either.
  const returns = returnsOf(world, shipments).filter(isLive)
  return sum([...shipments.map(goodsCost), ...returns.map(({ money }) => -money)])
}

const totalAdvance = ({ paid }: Contract) => sum(paid.map(({ amount }) => amount))

/** Returns what is left of the advance payment. */
export const contractBalance = (world: World, contract: Contract) =>
  yuan(totalAdvance(contract) - shipmentPayments(world, contract).shippedAmount)

/**
 * Unlike the sums above, the history keeps canceled orders and returns, with their status. Returns
 * are entries of their own with a negative amount, and the newest entry comes first.
 */
function shipmentHistory(world: World, contract: Contract): ContractShipment[] {
  const shipments = shipmentsOf(world, contract)
  const entry = (orderNumber: string, orderTime: number, orderTotalPrice: number, orderStatus: string) =>
    ({ orderNumber, orderTime, orderTotalPrice, orderStatus }) satisfies ContractShipment
  return [
    ...shipments.map(order =>
      entry(order.orderNumber, order.placedAt, goodsCost(order), orderStatusTexts[order.status]),
    ),
    ...returnsOf(world, shipments).map(one =>
      entry(one.returnNumber, Date.parse(one.createTime), -one.money, returnStatusTexts[one.status]),
    ),
  ].toSorted((one, other) => other.orderTime - one.orderTime)
}

// Contract details

function deliveryPlaces(world: World, { customer, hasSites }: Contract) {
  const { name, mobile } = personContact(world, customer)
  const region = { deliveryProvince: '四川省', deliveryCity: '成都市' }
  const site = { ...region, deliveryCounty: '武侯区', deliveryStreet: '桂溪街道' }
  // The order of these fields matters: shipmentAddress joins the values as they stand, from the
  // province down to the building.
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

function contractDetail({ world, session }: Call, contract: Contract): SentContract {
  const { customer } = contract
  const { name, mobile, storeName } = personContact(world, customer)
  const store = findStore(contract.storeId)!
  const company = findBranchCompany(store.company)
  // Keeps the order of contract.goods, because the promotions below find the goods of an agreement
  // by its place in this list.
  const goods = contract.goods.map(one => contractGoods(world, contract, one))
  const total = (field: 'initQty' | 'replacementQty' | 'shippedQty' | 'returnQty' | 'remainQty') =>
    sum(goods.map(one => one[field]))
  const places = deliveryPlaces(world, contract)
  // Counts, balances and goods are all calculated for this reply. The case number keeps the digits
  // of the contract number, so GC2026002 becomes BA2026002.
  return {
    ...listedContract(world, contract),
    ...places,
    deliveryNum: contract.shipments.delivered,
    surplusDeliveryNum: shipmentsLeft(world, contract, 'delivered'),
    selfTakeNum: contract.shipments.fromStore,
    surplusSelfTakeNum: shipmentsLeft(world, contract, 'fromStore'),
    storehouseSelfNum: contract.shipments.fromWarehouse,
    surplusStorehouseSelfNum: shipmentsLeft(world, contract, 'fromWarehouse'),
    ...shipmentPayments(world, contract),
    caseNumber: `BA${contract.contractNumber.slice(2)}`,
    remarks: contract.status === '生效' ? '出货前一天请与工地联系' : undefined,
    constructionSize: total('initQty') * 4,
    minQty: contract.minQty,
    contractPhotos: ['合同首页', '合同签章'].map(text => drawingUrl('card', 'c9b79c', text)).join(),
    partyAName: company.name,
    partyAMobile: store.phone,
    partyAAddress: store.address,
    // The phone of the project's office. The customer's own phone is only for the seller.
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
    payAmount: totalAdvance(contract),
    shippedGoodsAmount: shippedGoodsCost(world, contract),
    applicationGoodsQty: total('initQty'),
    replenishmentGoodsQty: total('replacementQty'),
    shipmentGoodsQty: total('shippedQty'),
    returnTotalQty: total('returnQty'),
    remainingGoodsQty: total('remainQty'),
    contractGoodsResponseList: goods,
    actGoodsResponseList: contract.goods.flatMap((one, place) => contractPromotions(one, goods[place]!)),
    contractShipmentResponseList: shipmentHistory(world, contract),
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
      // The status filter is chosen once, before any contract is tested, so an unknown code is
      // refused even if the user has no contracts. The keyword is compared with the finished list
      // entries, because party B's name is only known there. An empty keyword matches everything.
      const found = contracts(call.world)
        .filter(isVisibleTo(call))
        .filter(statusFilters[status] ?? refuse('合同状态错误！'))
        .map(contract => listedContract(call.world, contract))
        .filter(one =>
          [one.contractNumber, one.contractName, one.partyBName, isApprover(call) && one.empName]
            .join(' ')
            .includes(keyword),
        )
      return pageOf(found, call.fields, 'pages')
    },
  )

  server.route('/app/engineering/contract/detail', { fields: [...who, 'contractId'] }, call =>
    contractDetail(call, findVisibleContract(call, call.fields.contractId)),
  )

  server.route(
    '/app/engineering/contract/check/contract',
    { fields: [...who, 'contractId', 'status', 'remarks'] },
    call => {
      const { world, fields } = call
      // Being able to see a contract isn't enough to decide on it: customers and sellers pass
      // findVisibleContract for their own contracts, so this check is needed as well.
      if (!isApprover(call)) refuse('您没有审核权限！')
      const contract = findVisibleContract(call, fields.contractId)
      // A decision is final. A second one, for example from a screen that was opened earlier, is
      // refused instead of overwriting the first.
      if (contract.status !== '待审核') refuse('该合同已审核，请刷新后查看！')
      const isPassed = fields.status === 'EFFECTIVE'
      if (!isPassed && fields.status !== 'REJECTED') refuse('合同状态错误！')
      // A reason is required only for a rejection; an approval may have empty remarks.
      if (!isPassed && !fields.remarks) refuse('请输入驳回原因！')
      // Nothing is changed until all checks have passed. Status and event belong together, since
      // the detail shows the events as the contract's log.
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
