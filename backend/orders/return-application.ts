import type { ReturnRequest } from '../../src/orders/returns/application'
import type { ReturnAddress, ReturnWay } from '../../src/orders/returns/delivery'
import type { SentGroup, SentLine } from '../../src/orders/returns/returnable'
import { findGoods, goodsFields } from '../company/catalogue'
import { storeOf } from '../company/company'
import { contractLine, findContract } from '../contracts/contracts'
import { personOf } from '../company/people'
import { promotions } from '../goods/promotions'
import { refuse, type Area, type Call, type World } from '../world'
import { ownOrder } from './actions'
import { addressOf, namedPerson } from './records'
import type { Order } from './order'
import {
  addReturn,
  findReturn,
  promotionOf,
  refundPrice,
  returnableOf,
  takenOf,
  type Return,
} from './returns'

// Customers apply for a return: what they can give back, what they get for it, and how it comes back.

type Quantities = Return['quantities']

const ways: ReturnWay[] = ['HOUSE_PICK', 'DELIVERY_STORE']

function finishedOrder(call: Call, number?: string) {
  const order = ownOrder(call, number)
  return order.status === 'FINISHED' ? order : refuse('订单未完成，不能申请退货！')
}

/** Whoever repeats a return finds chosen what it had, as far as it is still there. */
function linesOf(world: World, order: Order, repeated?: Quantities) {
  const lines = order.lines.map((line): SentLine => {
    const left = returnableOf(world, line)
    return {
      ...goodsFields(findGoods(world, line.id)),
      id: line.lineId,
      goodsLine: line.goodsLineType,
      returnableQuantity: left,
      selectedReturnableQuantity: repeated && Math.min(left, repeated.get(line.lineId) ?? 0),
      promotionId: promotionOf(world, order, line) ?? '0',
    }
  })
  const left = lines.filter(({ returnableQuantity }) => returnableQuantity)
  return left.length ? left : refuse('该订单的商品已全部退货！')
}

const lineOf = ({ lines }: Order, id: SentLine['id']) =>
  lines.find(({ lineId }) => lineId === id) ?? refuse('订单中没有该商品！')

/** Only goods that were sold by themselves have a price. */
const singleLines = (world: World, order: Order, repeated?: Quantities) =>
  linesOf(world, order, repeated).map((line): SentLine => ({
    ...line,
    returnPrice: line.promotionId === '0' ? refundPrice(order, lineOf(order, line.id)) : undefined,
  }))

const perGroup = (order: Order, id: SentLine['id']) => lineOf(order, id).goodsQty / (order.groups ?? 1)

function groupsOf(world: World, order: Order, repeated?: Quantities) {
  const lines = linesOf(world, order, repeated)
  const ids = new Set(lines.map(({ promotionId }) => promotionId!))
  // What was sold without a promotion comes last.
  return [...ids]
    .toSorted(id => (id === '0' ? 1 : -1))
    .map((promotionId): SentGroup => {
      const own = lines.filter(line => line.promotionId === promotionId)
      const promotion = promotions(world).find(one => one.promotionId === promotionId)
      if (!promotion)
        return { promotionId, isPromotion: false, actName: '非促销商品', returnOrderGoodsList: own }
      const left = own.map(({ id, returnableQuantity = 0 }) => returnableQuantity / perGroup(order, id))
      return {
        promotionId,
        isPromotion: true,
        actName: promotion.act.title,
        groupNumberAble: Math.min(...left),
        returnOrderGoodsList: own.map((line): SentLine => ({ ...line, groupQty: perGroup(order, line.id) })),
      }
    })
}

/** What the goods of a contract come to without those that come back. */
function settle(
  world: World,
  { contractNumber = '', lines }: Order,
  returned: { sku?: string; qty: number }[],
) {
  const contract = findContract(world, contractNumber)
  return returned.map(({ sku, qty }) => {
    const { id } = lines.find(line => line.sku === sku) ?? refuse('订单中没有该商品！')
    return contractLine(world, contract, id, takenOf(world, contractNumber, id), -qty)
  })
}

/** The goods that an application names; refused unless they can be returned like this. */
function readGoods(world: World, order: Order, { returnGoodsInfo, actInfos = [] }: ReturnRequest) {
  const quantities: Quantities = new Map()
  for (const { id, qty, goodsLineType } of returnGoodsInfo) {
    const line = lineOf(order, id)
    if (line.goodsLineType !== goodsLineType) refuse('商品类型错误！')
    if (!/^[1-9]\d*$/.test(qty)) refuse('退货数量错误！')
    if (Number(qty) > returnableOf(world, line)) refuse(`${line.goodsName}的退货数量超过可退数量！`)
    quantities.set(line.lineId, Number(qty))
  }
  if (!quantities.size) refuse('请选择商品')
  for (const line of order.groups ? order.lines : []) {
    const promotionId = promotionOf(world, order, line)
    const count = Number(actInfos.find(one => one.promotionId === promotionId)?.groupNumber ?? 0)
    if (promotionId && count * perGroup(order, line.lineId) !== (quantities.get(line.lineId) ?? 0))
      refuse('促销商品须按组退货！')
  }
  return quantities
}

/** The store that takes the goods back: where they were collected, or that of whoever has sold them. */
function storeFor(world: World, { creator, delivery }: Order) {
  const { storeId, salesConsultStoreId } = personOf(world, creator)?.user ?? {}
  return storeOf(delivery.bookingStoreId ?? salesConsultStoreId ?? storeId ?? 301)
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  const order = [...who, 'orderNumber']

  server.route('/app/returnOrder/goods/returnable', { fields: order }, call =>
    singleLines(call.world, finishedOrder(call, call.fields.orderNumber)),
  )
  server.route('/app/returnOrder/second/goods/returnable', { fields: order }, call =>
    groupsOf(call.world, finishedOrder(call, call.fields.orderNumber)),
  )

  server.route(
    '/app/returnOrder/second/goods/returnableAgain',
    { fields: [...who, 'retuenOrderNo'] },
    call => {
      const { orderNumber, quantities } = findReturn(call.world, call.fields.retuenOrderNo)
      const returned = finishedOrder(call, orderNumber)
      return (returned.groups ? groupsOf : singleLines)(call.world, returned, quantities)
    },
  )

  server.route('/app/returnOrder/delivery/address', { fields: order }, (call): ReturnAddress => {
    const { world, fields } = call
    const known = ownOrder(call, fields.orderNumber)
    const { delivery, creator, customer = creator } = known
    if (customer.userId !== Number(fields.userId)) refuse('无权查看他人的订单！')
    const { name, mobile } = namedPerson(world, customer)
    const store = storeFor(world, known)
    return {
      bookingStoreCode: store && `MD${store.id}`,
      bookingStoreName: store?.name,
      bookingStoreAddress: store?.address,
      receiver: delivery.receiver ?? name,
      receiverPhone: delivery.receiverPhone ?? mobile,
      deliveryProvince: delivery.deliveryProvince,
      deliveryCity: delivery.deliveryCity,
      deliveryCounty: delivery.deliveryCounty,
      deliveryStreet: delivery.deliveryStreet,
      residenceName: delivery.residenceName,
      detailedAddress: delivery.detailedAddress,
      shippingAddress: addressOf(delivery),
      ascriptionSeller: true,
    }
  })

  const counted = [...who, 'orderNo', 'returnGoodsInfo']
  server.route('/app/returnOrder/countReturnContractPrice', { fields: counted }, call => {
    const goods = JSON.parse(call.fields.returnGoodsInfo!) as { sku?: string; qty: number }[]
    return settle(call.world, finishedOrder(call, call.fields.orderNo), goods)
  })

  server.route('/app/returnOrder/create', { takes: 'json' }, call => {
    const { world, session } = call
    const asked = call.json as ReturnRequest
    if (Number(asked.userId) !== session.userId || Number(asked.identityType) !== session.identityType)
      refuse('无权操作他人的订单！')
    const returned = finishedOrder(call, asked.orderNo)
    const quantities = readGoods(world, returned, asked)
    const delivery = asked.returnDeliveryInfo
    if (!ways.includes(delivery.deliveryType)) refuse('退货方式错误！')
    if (asked.reasonInfo.length > 255) refuse('问题描述过长！')
    const fromContract = returned.lines
      .filter(line => returned.contractNumber && promotionOf(world, returned, line))
      .map(({ sku, lineId }) => ({ sku, qty: quantities.get(lineId) ?? 0 }))
      .filter(({ qty }) => qty)
    const contractLines = fromContract.length ? settle(world, returned, fromContract) : undefined
    addReturn(world, returned, { quantities, delivery, reason: asked.reasonInfo, contractLines })
  })
}
