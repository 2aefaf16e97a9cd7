import { requiredAmount, parseList, parseNumber } from '@/core/server/answers'
import { minus, sum, times, type Amount } from '@/core/texts/format'
import { orNothing, post, postAllowingRefusal, type Envelope } from '@/core/server/request'
import { servedCustomer, withIdsOfServedFirm } from '@/core/user/staff'
import { identities, me } from '@/core/user'
import { writeJson } from '@/platform/json'
import { store } from '@/platform/store'
import type { CheckoutOrder, FreightLine, CheckoutDraft } from '../order-draft'
import { checkoutTotals } from '../totals'

/**
 * Returns the place that determines the freight: the delivery address, or the warehouse where a forwarder collects the
 * goods.
 */
export function freightDestination({ delivery }: CheckoutDraft) {
  if (delivery.way !== 'STOREHOUSE_LOGISTICS')
    return { city: delivery.address?.city ?? '', county: delivery.address?.country ?? '' }
  const [, city = '', county = '', street] = delivery.warehouse?.warehouseAddress?.split('-') ?? []
  return street === undefined ? { city: '', county: '' } : { city, county }
}

/**
 * Asks the server for the freight. Returns no freight lines if the customer collects the goods, or if the destination
 * is unknown.
 */
export async function loadFreight(draft: CheckoutDraft): Promise<Envelope<FreightLine[]>> {
  const { kind, contract, delivery } = draft
  const { way, warehouse, replenished } = delivery
  const { city, county } = freightDestination(draft)
  if (way === 'SELF_TAKE' || way === 'STOREHOUSE_SELF' || !county) return { code: 0, content: [] }
  const buyer = isForServedCustomer(draft) ? withIdsOfServedFirm(me()) : me()
  const { envelope } = await postAllowingRefusal<FreightLine[]>('/app/order/deliveryFee', {
    ...buyer,
    cityId: store.get('userCity') ?? '',
    cityName: city,
    countyName: county,
    goodsList: countedGoods(draft.order),
    totalOrderAmount: countedAmount(draft),
    type: way === 'DELIVERY_STORE' ? 0 : way === 'MARKET_DELIVERY' ? 2 : 1,
    cusId: Number(buyer.identityType) === identities.seller ? (draft.extras.customerId ?? '') : undefined,
    wareHouseNo: kind.takesCityAsOne ? undefined : (warehouse?.wareHouseNo ?? -1),
    contractId: contract?.id ?? '',
    priRepmentOrdNo: replenished?.ordNo,
  })
  return envelope.code === 0 ? { ...envelope, content: readFreightLines(envelope.content) } : envelope
}

/**
 * Checks that the freight can be read. It is 0 if the server sends no lines, or a line without an amount. The lines
 * stay unchanged, because the order sends them back to the server.
 */
function readFreightLines(content: FreightLine[] = []) {
  const lines = parseList<FreightLine>(content)
  for (const { changeAmount } of lines) requiredAmount(changeAmount || 0)
  return lines
}

/** Returns whether the freight is calculated for the customer whom staff serve in the shop. */
const isForServedCustomer = ({ kind, extras }: CheckoutDraft) =>
  !kind.hasOwnCustomer ||
  (extras.customerType === 'COMPANY' && String(servedCustomer()?.cusId) === String(extras.customerId))

export const noFreightText = '获取运费失败，请重新选择地址或切换配送方式！'

/** Returns why the server refuses the delivery. Names the area, because the server only writes "此地区". */
export function freightRefusalText(message: string | undefined, draft: CheckoutDraft) {
  const { wareHouseName } = draft.delivery.warehouse ?? {}
  const area = wareHouseName ? `${freightDestination(draft).county}的${wareHouseName}` : '此地区'
  return message?.replace('此地区', area) || noFreightText
}

/**
 * Returns the discount for collecting levelling goods at the chosen warehouse, or 0 if the server can't tell. The order
 * doesn't wait for the answer, because the server subtracts the discount by itself, too.
 */
export async function loadPickupDiscount({ order, delivery, kind }: CheckoutDraft) {
  if (!delivery.warehouse || !kind.hasPickupDiscount) return 0
  const fields = {
    goodsList: countedGoods(order),
    deliveryType: delivery.way,
    wareHouseNo: delivery.warehouse.wareHouseNo,
  }
  const discount = await orNothing(() =>
    post<Amount>('/app/order/calculationGdsPreferentialConfiguration', { ...me(), ...fields }),
  )
  return parseNumber(discount) ?? 0
}

function countedGoods({ totalGoodsInfo = [], promotionInfo = [] }: CheckoutOrder) {
  const gifts = promotionInfo
    .flatMap(({ presentInfo = [] }) => presentInfo)
    .map(({ id, qty, sku }) => ({ id, goodsQty: qty, goodsLineType: 'PRESENT', sku }))
  const goods = [...totalGoodsInfo, ...gifts]
    .filter(({ id, sku }) => id && sku)
    .map(({ id, goodsQty, goodsLineType, sku }) => ({
      id: String(id),
      goodsQty: goodsQty || '0',
      goodsLineType,
      sku,
    }))
  return writeJson(goods)
}

/**
 * Returns the amount on which the freight depends. Goods paid by product coupons count, too, unless the
 * coupons were a present.
 */
function countedAmount(draft: CheckoutDraft) {
  const { totalOrderAmount, customerType, totalGoodsInfo = [], proCouponGiftDiscount } = draft.order
  // For a shipment under a contract, the difference between retail and member prices isn't subtracted.
  const paidBefore = draft.contract
    ? []
    : totalGoodsInfo.filter(({ goodsLineType }) => goodsLineType === 'PRODUCT_COUPON')
  const memberPrices = paidBefore.map(({ retailPrice, vipPrice, goodsQty }) =>
    times(minus(retailPrice, vipPrice), goodsQty),
  )
  return minus(
    sum([totalOrderAmount, checkoutTotals(draft).productCouponDiscount]),
    sum([proCouponGiftDiscount, ...(customerType === 'RETAIL' ? [] : memberPrices)]),
  )
}
