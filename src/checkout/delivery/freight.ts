import { amountIn, listIn, numberIn } from '@/core/server/answers'
import { minus, sum, times, type Amount } from '@/core/texts/format'
import { orNothing, post, send, type Envelope } from '@/core/server/request'
import { servedCustomer, forServedCustomer } from '@/core/user/staff'
import { identities, me } from '@/core/user'
import { writeJson } from '@/platform/json'
import { store } from '@/platform/store'
import type { EnteredOrder, FreightLine, OrderDraft } from '../order-draft'
import { totalsOf } from '../totals'

/** Where the freight is counted to: the address, or the warehouse from which a forwarder takes over. */
export function freightPlace({ delivery }: OrderDraft) {
  if (delivery.way !== 'STOREHOUSE_LOGISTICS')
    return { city: delivery.address?.city ?? '', county: delivery.address?.country ?? '' }
  const [, city = '', county = '', street] = delivery.warehouse?.warehouseAddress?.split('-') ?? []
  return street === undefined ? { city: '', county: '' } : { city, county }
}

/** The lines of the freight; none where nothing is sent, or not known where to. */
export async function askFreight(draft: OrderDraft): Promise<Envelope<FreightLine[]>> {
  const { kind, contract, delivery } = draft
  const { way, warehouse, replenished } = delivery
  const { city, county } = freightPlace(draft)
  if (way === 'SELF_TAKE' || way === 'STOREHOUSE_SELF' || !county) return { code: 0, content: [] }
  const buyer = isForServed(draft) ? forServedCustomer(me()) : me()
  const { envelope } = await send<FreightLine[]>('/app/order/deliveryFee', {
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
  return envelope.code === 0 ? { ...envelope, content: linesIn(envelope.content) } : envelope
}

/** Without a list, or an amount in it, the delivery costs nothing. The lines go back with the order as they came. */
function linesIn(content: FreightLine[] = []) {
  const lines = listIn<FreightLine>(content)
  for (const { changeAmount } of lines) amountIn(changeAmount || 0)
  return lines
}

/** Whether the order is for whom staff serve in the shop. */
const isForServed = ({ kind, extras }: OrderDraft) =>
  !kind.hasOwnCustomer ||
  (extras.customerType === 'COMPANY' && String(servedCustomer()?.cusId) === String(extras.customerId))

export const noFreight = '获取运费失败，请重新选择地址或切换配送方式！'

/** Why nothing is sent there; the server only says "this area". */
export function freightRefusal(message: string | undefined, draft: OrderDraft) {
  const { wareHouseName } = draft.delivery.warehouse ?? {}
  const area = wareHouseName ? `${freightPlace(draft).county}的${wareHouseName}` : '此地区'
  return message?.replace('此地区', area) || noFreight
}

/**
 * What is taken off for collecting levelling goods at this warehouse. The server takes it off by itself, too: the order
 * doesn't wait for one that can't tell.
 */
export async function askDiscount({ order, delivery, kind }: OrderDraft) {
  if (!delivery.warehouse || !kind.hasPickupDiscount) return 0
  const fields = {
    goodsList: countedGoods(order),
    deliveryType: delivery.way,
    wareHouseNo: delivery.warehouse.wareHouseNo,
  }
  const discount = await orNothing(() =>
    post<Amount>('/app/order/calculationGdsPreferentialConfiguration', { ...me(), ...fields }),
  )
  return numberIn(discount) ?? 0
}

function countedGoods({ totalGoodsInfo = [], promotionInfo = [] }: EnteredOrder) {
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

/** Goods paid for by coupons count, too, unless the coupons were a present. */
function countedAmount(draft: OrderDraft) {
  const { totalOrderAmount, customerType, totalGoodsInfo = [], proCouponGiftDiscount } = draft.order
  // The subtotal of a shipment is counted as it is.
  const paidBefore = draft.contract
    ? []
    : totalGoodsInfo.filter(({ goodsLineType }) => goodsLineType === 'PRODUCT_COUPON')
  const memberPrices = paidBefore.map(({ retailPrice, vipPrice, goodsQty }) =>
    times(minus(retailPrice, vipPrice), goodsQty),
  )
  return minus(
    sum([totalOrderAmount, totalsOf(draft).productCouponDiscount]),
    sum([proCouponGiftDiscount, ...(customerType === 'RETAIL' ? [] : memberPrices)]),
  )
}
