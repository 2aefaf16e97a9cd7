/*
 * Prices a shipment under a contract for the settlement screen and then creates its order. Both
 * requests go through priceShipment, which checks access, customer and goods before it calculates,
 * so the order never relies on prices from the screen. Creation adds freight and coupons, compares
 * its amounts with those the customer confirmed, and uses the advance payment before other
 * balances. The stored order carries the contract number and a CONTRACT payment, from which
 * detail.ts later works out the remaining shipments and balance.
 */
import type { FreightLine } from '../../src/checkout/order-draft'
import type { DeliveryInfo } from '../../src/checkout/submission/delivery-info'
import type { BillingInfo } from '../../src/checkout/submission/request'
import type { ShipmentLine } from '../../src/contracts/contract'
import type { ShipmentSettlement, ShippedGoods } from '../../src/contracts/shipment/draft'
import type { CreatedOrder } from '../../src/payment/payable'
import { isEarmarked } from '../company/activities'
import type { StoredPayment } from '../wallet/balances'
import { findGoods, sum, yuan } from '../company/catalogue'
import { checkCoupons, unusedCoupons, setCouponsUsed } from '../loyalty/coupons'
import { isStoreStaff } from '../cart/material-list'
import { createdOrderReply, prepareBalancePayments } from '../checkout/creation'
import {
  balancesFor,
  goodsCost,
  deliveryTypesFor,
  pricedLines,
  orderPriceStoreId,
  usableCoins,
} from '../checkout/entry'
import type { PricedOrderLine, Costs } from '../orders/order'
import { freightTotal, placeOrder } from '../orders/orders'
import { unitsTakenOfContract } from '../orders/returns'
import { refuse, type Area, type Call } from '../world'
import { checkShipmentsLeft, contractBalance, findVisibleContract, contractGoods } from './detail'
import { withAgreedPrice, contractGoodsPrice, type Contract } from './contracts'

// Shipments under a contract. Their prices depend on the total quantity so far, and the advance payment is used first.

interface ShipmentRequest {
  contractId: number | string
  customerId: number | string
  /** The goods of the contract. `commonGoodsList` has other goods that are shipped with them. */
  goodsList: ShipmentLine[]
  commonGoodsList: ShipmentLine[]
}

/**
 * Returns the goods in the order of the request, since settle matches them with the priced lines
 * by place.
 */
function checkGoods(call: Call, contract: Contract, goodsList: ShipmentLine[]) {
  // A missing last pick-up day counts as today and passes. A contract in status 生效 can still be
  // refused here, as with a pickUpTo of -3.
  if (contract.status !== '生效' || (contract.pickUpTo ?? 0) < 0) refuse('该合同现在不能出货！')
  if (!goodsList.length) refuse('请您选择合同商品！')
  const goods = goodsList.map(({ id, qty }) => {
    const agreed = contract.goods.find(one => String(one.id) === String(id))
    const line = contractGoods(call.world, contract, agreed ?? refuse('合同中没有该商品！'))
    if (!line.isDelist) refuse(`${line.skuName}已失效！`)
    // Accepts whole numbers from 1 up to the remaining quantity. Texts such as 0, 012 and 1.5 fail
    // the pattern.
    if (!/^[1-9]\d*$/.test(qty) || Number(qty) > Number(line.remainQty))
      refuse(`${line.skuName}的出货数量错误！`)
    return line
  })
  // A shipment is either all presale goods or has none of them, because presale shipments don't
  // use up the allowed number and a mixed one couldn't be counted clearly.
  const isPresale = goods.some(one => one.isSellingForMining)
  if (isPresale && !goods.every(one => one.isSellingForMining)) refuse('预售商品不能和其他商品混合出货！')
  return { goods, isPresale }
}

function priceShipment(call: Call, { contractId, customerId, goodsList, commonGoodsList }: ShipmentRequest) {
  const { world, session } = call
  const contract = findVisibleContract(call, contractId)
  if (contract.customer.userId !== Number(customerId)) refuse('客户与合同不符！')
  const { goods, isPresale } = checkGoods(call, contract, goodsList)
  const price = (list: ShipmentLine[]) =>
    pricedLines(
      world,
      { goodsList: list, productCouponList: null },
      orderPriceStoreId(world, session, customerId),
    )
  const own = price(goodsList).map(line => withAgreedPrice(contract, line))
  // These goods keep the store's price, even if the contract has them too, and don't get the
  // isAgreed mark.
  const others = price(commonGoodsList)
  const contractLines = own.map(({ id, goodsQty }) =>
    contractGoodsPrice(
      world,
      contract,
      id,
      unitsTakenOfContract(world, contract.contractNumber, id),
      goodsQty,
    ),
  )
  // Can be negative. At 100 yuan a piece, with 10 less above 200 and 200 pieces already taken, 10
  // more cost 210 × 90 − 200 × 100 = −1100. The goods themselves cost 1000, so the discount
  // becomes 2100.
  const due = sum(contractLines.map(({ totalTransactionPrice }) => totalTransactionPrice))
  const lines = [...own, ...others]
  return {
    contract,
    goods,
    isPresale,
    own,
    others,
    lines,
    contractLines,
    cost: goodsCost(lines),
    /** The price reduction for a larger total quantity. It can be higher than the price of this shipment. */
    discount: yuan(goodsCost(own) - due),
  }
}

const hasEarmarked = (call: Call, lines: PricedOrderLine[]) =>
  lines.some(({ id }) => isEarmarked(findGoods(call.world, id)))

function settle(call: Call): ShipmentSettlement {
  const { world, session } = call
  const asked = call.json as ShipmentRequest & { type?: string }
  const shipment = priceShipment(call, asked)
  const { contract, goods, own, others, lines, cost, discount } = shipment
  const isFirms = contract.customer.identityType === 2
  // With identityType 0 the type follows the contract's customer. A session whose identityType has
  // no entry here, such as 2, must send no type at all.
  const types: Record<number, string> = { 0: isFirms ? 'COMPANY' : 'MEMBER', 6: 'MEMBER' }
  if (asked.type !== types[session.identityType]) refuse('客户类型错误！')
  // The freight isn't known yet, so the order amount leaves it out. contractPrice is the whole
  // balance here, while create expects the part that the order uses.
  return {
    totalGoodsInfo: own.map((line, place): ShippedGoods => ({
      ...line,
      remainingQty: goods[place]!.remainQty,
      replenishmentQty: goods[place]!.replacementQty,
    })),
    commonGoodsInfo: others,
    totalQty: sum(lines.map(({ goodsQty }) => goodsQty)),
    totalPrice: cost,
    orderDiscount: discount,
    totalOrderAmount: yuan(cost - discount),
    contractPrice: contractBalance(world, contract),
    contractOrderDetailList: shipment.contractLines,
    deliveryTypeList: deliveryTypesFor(call),
    cashCouponList: unusedCoupons(world, contract.customer, lines).filter(({ enable }) => enable),
    quenCoin: usableCoins(world, session, cost),
    isZKZY: hasEarmarked(call, lines),
    ...balancesFor(call, asked.customerId, cost),
  }
}

function create(call: Call): CreatedOrder {
  const { world, session, fields } = call
  const read = <T>(name: string) => JSON.parse(fields[name]!) as T
  const { contractId = '', customerId = '' } = fields
  const shipment = priceShipment(call, {
    contractId,
    customerId,
    goodsList: read('goodsInfo'),
    commonGoodsList: read('commonGoodsInfo'),
  })
  const { contract, lines, cost, discount } = shipment
  // Unlike in settle, the type depends on the contract's customer alone, whoever places the order.
  if (fields.type !== (contract.customer.identityType === 2 ? 'COMPANY' : 'MEMBER')) refuse('客户类型错误！')
  const delivery = read<DeliveryInfo>('deliveryInfo')
  if (!shipment.isPresale) checkShipmentsLeft(world, contractId, delivery.deliveryType)

  const billing = read<BillingInfo & { contractPrice: number | string }>('billingInfo')
  const freight = read<FreightLine[]>('freightChangeList')
  const couponIds = read<number[]>('cashCouponIds')
  const coupons = checkCoupons(world, contract.customer, couponIds, yuan(cost - discount))
  // A freight coupon can't take off more than the freight: 50 against freight of 30 counts as 30.
  const costs: Costs = {
    freight,
    promotionDiscount: discount,
    couponDiscount: yuan(coupons.goods + Math.min(coupons.freight, freightTotal({ freight }))),
    collectionAmount: Number(billing.collectionAmount) || 0,
  }
  const total = sum([cost, freightTotal(costs), -discount, -(costs.couponDiscount ?? 0)])
  // With a balance of 4500, a total of 6000 takes 4500 and leaves 1500 to pay. A negative total
  // takes nothing.
  const fromContract = Math.min(contractBalance(world, contract), Math.max(0, total))
  const told = [billing.orderDiscount, billing.freight, billing.contractPrice].map(amount =>
    yuan(Number(amount)),
  )
  // The prices depend on the quantity taken so far, so another shipment since the settlement can
  // change them. The customer then has to confirm again.
  if (told.join() !== [discount, freightTotal(costs), fromContract].join())
    refuse('订单金额有变化，请重新确认订单！')
  const rest = yuan(Math.max(0, total) - fromContract)
  if (sum([billing.cusPreDeposit, billing.stPreDeposit, billing.storeSubvention]) > rest)
    refuse('付款金额有错，请检查后重新输入！')
  const { left, take } = prepareBalancePayments(call, billing, rest)

  const time = world.now().getTime()
  // The payType matters: the contract's balance falls only by CONTRACT payments. The amount of a
  // REFUND is negative, like the total.
  const payments: StoredPayment[] = [
    ...(fromContract ? [{ payType: 'CONTRACT', amount: fromContract, time }] : []),
    ...(total < 0 ? [{ payType: 'REFUND', amount: total, time }] : []),
  ]
  const order = placeOrder(world, {
    status: left ? 'UNPAID' : 'PENDING_SHIPMENT',
    creator: session,
    customer: isStoreStaff(session) ? contract.customer : undefined,
    contractNumber: contract.contractNumber,
    lines,
    delivery,
    remark: fields.remark,
    salesNumber: fields.salesNumber,
    costs,
    total,
    amountPayable: left,
    payments,
    couponIds,
  })
  setCouponsUsed(world, couponIds)
  // These payments need the order number, so they can only be taken once the order exists.
  order.payments.push(...take(order.orderNumber))
  return { ...createdOrderReply(call, order), isZKZY: hasEarmarked(call, lines) }
}

export const main: Area = server => {
  server.route('/app/engineering/order/settlement', { takes: 'json' }, settle)

  // Each part but the last ends with a space; without it, two field names would run together in
  // the split.
  const fields = (
    'cityId userId identityType customerId contractId remark goodsInfo commonGoodsInfo productCouponInfo ' +
    'promotionInfo deliveryInfo cashCouponIds auditNo billingInfo salesNumber cusIdentityType type empId? ' +
    'freightChangeList taxRate? taxAmount?'
  ).split(' ')
  server.route('/app/engineering/order/create', { fields }, create)
}
