/*
 * Answers what can still be returned from a finished order, prices contract goods, proposes the
 * addresses and accepts the application. The list routes share `returnableLines`, which offers
 * what earlier returns have left, either as single lines or grouped by promotion. The create route
 * checks the request against the stored order, prices contract goods and only then hands
 * everything to `addReturn`. That order matters, because a stored return already counts as
 * returned units.
 */
import type { ReturnRequest } from '../../src/orders/returns/application'
import type { ReturnAddress, ReturnWay } from '../../src/orders/returns/delivery'
import type { ReturnableGroupAnswer, ReturnableOrderLine } from '../../src/orders/returns/returnable'
import { findGoods, goodsFields } from '../company/catalogue'
import { findStore } from '../company/company'
import { contractGoodsPrice, findContract } from '../contracts/contracts'
import { findUser } from '../company/people'
import { promotions } from '../goods/promotions'
import { refuse, type Area, type Call, type World } from '../world'
import { findOwnOrder } from './actions'
import { addressText, personContact } from './records'
import type { Order } from './order'
import {
  addReturn,
  findReturn,
  linePromotionId,
  refundPrice,
  returnableUnits,
  unitsTakenOfContract,
  type Return,
} from './returns'

// Applications for returns: which goods can be returned, how much the customer gets for them, and how they come back.

type Quantities = Return['quantities']

/**
 * The request is JSON that is only cast to its type, so the create route compares the delivery
 * type with this list at run time.
 */
const ways: ReturnWay[] = ['HOUSE_PICK', 'DELIVERY_STORE']

function finishedOrder(call: Call, number?: string) {
  // `findOwnOrder` looks the order up for the caller first; the status is checked on what it
  // finds.
  const order = findOwnOrder(call, number)
  return order.status === 'FINISHED' ? order : refuse('订单未完成，不能申请退货！')
}

/**
 * Returns the goods of an order that can be returned. `repeated` has the quantities of an earlier return: they are
 * chosen again, as far as the goods are left.
 */
function returnableLines(world: World, order: Order, repeated?: Quantities) {
  const lines = order.lines.map((line): ReturnableOrderLine => {
    // Returns on their way already count, so the same units can't be applied for twice. Gifts have
    // 0 left.
    const left = returnableUnits(world, line)
    return {
      ...goodsFields(findGoods(world, line.id)),
      id: line.lineId,
      goodsLine: line.goodsLineType,
      returnableQuantity: left,
      selectedReturnableQuantity: repeated && Math.min(left, repeated.get(line.lineId) ?? 0),
      promotionId: linePromotionId(world, order, line) ?? '0',
    }
  })
  // Lines with nothing left are dropped, gifts among them. An order with no other lines is refused
  // instead of giving an empty list.
  const left = lines.filter(({ returnableQuantity }) => returnableQuantity)
  return left.length ? left : refuse('该订单的商品已全部退货！')
}

/**
 * The comparison is strict, so an id from a request must be a number like the stored line id.
 */
const findOrderLine = ({ lines }: Order, id: ReturnableOrderLine['id']) =>
  lines.find(({ lineId }) => lineId === id) ?? refuse('订单中没有该商品！')

/**
 * Returns the goods that can be returned, with their prices. The price is missing for goods that were sold with a
 * promotion.
 */
const returnableSingleLines = (world: World, order: Order, repeated?: Quantities) =>
  returnableLines(world, order, repeated).map((line): ReturnableOrderLine => ({
    ...line,
    returnPrice: line.promotionId === '0' ? refundPrice(order, findOrderLine(order, line.id)) : undefined,
  }))

/**
 * An order for 3 groups with 12 units of a line has 4 units per group. Without groups, the whole
 * quantity counts as one group.
 */
const quantityPerGroup = (order: Order, id: ReturnableOrderLine['id']) =>
  findOrderLine(order, id).goodsQty / (order.groups ?? 1)

function returnableGroups(world: World, order: Order, repeated?: Quantities) {
  const lines = returnableLines(world, order, repeated)
  // `returnableLines` puts '0' where there is no promotion, so each line has an id here.
  const ids = new Set(lines.map(({ promotionId }) => promotionId!))
  // Goods without a promotion come last.
  return [...ids]
    .toSorted(id => (id === '0' ? 1 : -1))
    .map((promotionId): ReturnableGroupAnswer => {
      const own = lines.filter(line => line.promotionId === promotionId)
      // `linePromotionId` can also give the number of a contract, so an id needn't belong to a
      // promotion. Such lines form a plain group that keeps its id.
      const promotion = promotions(world).find(one => one.promotionId === promotionId)
      if (!promotion)
        return { promotionId, isPromotion: false, actName: '非促销商品', returnOrderGoodsList: own }
      // Counts for each line how many groups its remaining units make. The scarcest line sets the
      // limit: with 8 units left at 4 per group and 2 left at 2 per group, the results are 2 and
      // 1, so one group can be returned.
      const left = own.map(
        ({ id, returnableQuantity = 0 }) => returnableQuantity / quantityPerGroup(order, id),
      )
      return {
        promotionId,
        isPromotion: true,
        actName: promotion.act.title,
        groupNumberAble: Math.min(...left),
        returnOrderGoodsList: own.map((line): ReturnableOrderLine => ({
          ...line,
          groupQty: quantityPerGroup(order, line.id),
        })),
      }
    })
}

/**
 * Returns what the customer gets for contract goods. Their price depends on the total quantity, so a return can make
 * the other goods dearer.
 */
function contractLinesAfterReturn(
  world: World,
  { contractNumber = '', lines }: Order,
  returned: { sku?: string; qty: number }[],
) {
  const contract = findContract(world, contractNumber)
  return returned.map(({ sku, qty }) => {
    // Contract goods are matched by `sku`, while the price needs the goods id of the line.
    const { id } = lines.find(line => line.sku === sku) ?? refuse('订单中没有该商品！')
    // The units already taken are counted over all orders of the contract, not just this one. The
    // quantity is negative because goods come back, and `totalRefund` later reverses the sign of
    // the total price to get the refund.
    return contractGoodsPrice(world, contract, id, unitsTakenOfContract(world, contractNumber, id), -qty)
  })
}

/** Returns the quantities that the user wants to return. Refuses goods and quantities that can't be returned. */
function readQuantities(world: World, order: Order, { returnGoodsInfo, actInfos = [] }: ReturnRequest) {
  // The result is keyed by line id. If the request names a line twice, the last quantity counts.
  const quantities: Quantities = new Map()
  for (const { id, qty, goodsLineType } of returnGoodsInfo) {
    const line = findOrderLine(order, id)
    if (line.goodsLineType !== goodsLineType) refuse('商品类型错误！')
    // Accepts whole numbers from 1 without a leading zero: "12" passes, while "0", "-1", "1.5" and
    // "03" are refused. `Number` below can therefore rely on plain digits.
    if (!/^[1-9]\d*$/.test(qty)) refuse('退货数量错误！')
    if (Number(qty) > returnableUnits(world, line)) refuse(`${line.goodsName}的退货数量超过可退数量！`)
    quantities.set(line.lineId, Number(qty))
  }
  if (!quantities.size) refuse('请选择商品')
  // Goes through all lines of the order, not only the chosen ones, so that a line left out of a
  // group is noticed. Orders without groups skip the check.
  for (const line of order.groups ? order.lines : []) {
    const promotionId = linePromotionId(world, order, line)
    const count = Number(actInfos.find(one => one.promotionId === promotionId)?.groupNumber ?? 0)
    // Suppose a promotion has 4 units of one line and 2 of another per group. Returning 2 groups
    // then needs exactly 8 and 4; with the second line left out, 4 is compared with 0 and the
    // request is refused. A promotion missing from `actInfos` counts as 0 groups, so none of its
    // goods may be chosen. Lines without a promotion are free.
    if (promotionId && count * quantityPerGroup(order, line.lineId) !== (quantities.get(line.lineId) ?? 0))
      refuse('促销商品须按组退货！')
  }
  return quantities
}

/** Returns the store that takes the goods back: where the customer collected them, or where they were sold. */
function returnStore(world: World, { creator, delivery }: Order) {
  // These are the stores of the person who created the order, which needn't be the customer. An
  // unknown creator leaves both undefined, and store 301 is the last choice.
  const { storeId, salesConsultStoreId } = findUser(world, creator)?.user ?? {}
  return findStore(delivery.bookingStoreId ?? salesConsultStoreId ?? storeId ?? 301)
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  const order = [...who, 'orderNumber']

  server.route('/app/returnOrder/goods/returnable', { fields: order }, call =>
    returnableSingleLines(call.world, finishedOrder(call, call.fields.orderNumber)),
  )
  server.route('/app/returnOrder/second/goods/returnable', { fields: order }, call =>
    returnableGroups(call.world, finishedOrder(call, call.fields.orderNumber)),
  )

  server.route(
    '/app/returnOrder/second/goods/returnableAgain',
    { fields: [...who, 'retuenOrderNo'] },
    call => {
      // The request names only the earlier return. Its order then goes through the same checks as
      // in the other lists.
      const { orderNumber, quantities } = findReturn(call.world, call.fields.retuenOrderNo)
      const returned = finishedOrder(call, orderNumber)
      // Orders with groups get the grouped form, others the single lines. Both take the earlier
      // quantities as the preselection.
      return (returned.groups ? returnableGroups : returnableSingleLines)(call.world, returned, quantities)
    },
  )

  server.route('/app/returnOrder/delivery/address', { fields: order }, (call): ReturnAddress => {
    const { world, fields } = call
    // The status isn't checked here, so an order that isn't finished yet gets an address too.
    const known = findOwnOrder(call, fields.orderNumber)
    const { delivery, creator, customer = creator } = known
    // Only the customer gets the address. If staff created the order for somebody else, the
    // creator is refused here; without a separate customer, the creator counts as the customer.
    if (customer.userId !== Number(fields.userId)) refuse('无权查看他人的订单！')
    const { name, mobile } = personContact(world, customer)
    const store = returnStore(world, known)
    // The receiver named in the order comes before the customer's own contact. If no store is
    // found, the three store fields stay undefined.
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
      shippingAddress: addressText(delivery),
      ascriptionSeller: true,
    }
  })

  const counted = [...who, 'orderNo', 'returnGoodsInfo']
  server.route('/app/returnOrder/countReturnContractPrice', { fields: counted }, call => {
    // The goods arrive as JSON text inside a single field. The route only calculates and stores no
    // return.
    const goods = JSON.parse(call.fields.returnGoodsInfo!) as { sku?: string; qty: number }[]
    return contractLinesAfterReturn(call.world, finishedOrder(call, call.fields.orderNo), goods)
  })

  server.route('/app/returnOrder/create', { takes: 'json' }, call => {
    const { world, session } = call
    const asked = call.json as ReturnRequest
    // The ids in the body must match the session. `Number` lets them arrive as text or as numbers.
    if (Number(asked.userId) !== session.userId || Number(asked.identityType) !== session.identityType)
      refuse('无权操作他人的订单！')
    const returned = finishedOrder(call, asked.orderNo)
    const quantities = readQuantities(world, returned, asked)
    const delivery = asked.returnDeliveryInfo
    if (!ways.includes(delivery.deliveryType)) refuse('退货方式错误！')
    if (asked.reasonInfo.length > 255) refuse('问题描述过长！')
    // Picks the chosen goods that were sold under the contract; `linePromotionId` gives a value
    // only for agreed lines here. Other goods in the same order stay out and get their refund
    // through `refundPrice`.
    const fromContract = returned.lines
      .filter(line => returned.contractNumber && linePromotionId(world, returned, line))
      .map(({ sku, lineId }) => ({ sku, qty: quantities.get(lineId) ?? 0 }))
      .filter(({ qty }) => qty)
    // Without contract goods this is undefined, not an empty list, because the detail page shows a
    // separate bill as soon as a list exists. The price must be calculated before `addReturn`, or
    // the new return would already lower the units taken.
    const contractLines = fromContract.length
      ? contractLinesAfterReturn(world, returned, fromContract)
      : undefined
    addReturn(world, returned, { quantities, delivery, reason: asked.reasonInfo, contractLines })
  })
}
