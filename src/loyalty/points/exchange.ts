import { namedIn } from '@/core/server/answers'
import { mobilePattern, sum, tidyAddress, tidyName, times, withoutSpaces } from '@/core/texts/format'
import { saidIfRefused } from '@/core/server/refusals'
import { post, Refusal } from '@/core/server/request'
import { holdsInAnyCase } from '@/core/entry/search'
import { currentUser, is, me } from '@/core/user'
import { writeJson } from '@/platform/json'
import { couponWorth, type DeliveryType, type PickupStore } from '../exchange-records'
import { freePoints, type PointsAccount } from './accounts'

/** Something that a store gives for points. */
export interface Offer {
  id: number
  gid: number
  sku?: string
  skuName?: string
  /** The points for one of it. */
  exchangeIntegralQty?: number
  retailPrice?: number
  coverImageUri?: string
  /** What a single coupon is worth. */
  denomination?: number
  useType?: string
}

/** An offer with how many of it the customer wants. */
export type Wish = Offer & { exchangeQty: number }

/** Said when the store names no reason. */
const noExchange = '您的账户不存在积分兑换功能！'

export interface Offers {
  exchangeGoodsListVO?: Offer[]
}

export async function offersOf({ storeId }: PointsAccount) {
  const path = '/app/integral/exchange/list/pending/evaluation'
  const fields = { ...me(), cusId: '', keywords: '', storeId }
  const answer = await saidIfRefused(post<Offers | undefined>(path, fields), noExchange)
  if (!answer) throw new Refusal({ code: 0, message: noExchange })
  return namedIn(answer.exchangeGoodsListVO, 'id')
}

/** What the wishes come to, in whole points and yuan. */
export function totalsOf(account: Pick<PointsAccount, 'balance' | 'freezeBalance'>, wishes: Wish[]) {
  const cost = (wish: Wish) => times(wish.exchangeIntegralQty, wish.exchangeQty)
  const used = Math.trunc(sum(wishes.map(cost)))
  return {
    used,
    left: Math.trunc(freePoints(account)) - used,
    quantity: sum(wishes.map(({ exchangeQty }) => exchangeQty)),
    worth: sum(wishes.map(couponWorth)),
  }
}

/** How many of an offer the points reach for, beside the other wishes. */
export function mostOf({ id, exchangeIntegralQty = 0 }: Offer, account: PointsAccount, wishes: Wish[]) {
  const { left } = totalsOf(
    account,
    wishes.filter(wish => wish.id !== id),
  )
  return exchangeIntegralQty ? Math.max(0, Math.floor(left / exchangeIntegralQty)) : Infinity
}

/** Also the code counts, in capitals or not. */
export const findOffers = (offers: Offer[], keywords: string) =>
  offers.filter(({ skuName, sku }) => holdsInAnyCase([skuName, sku], keywords))

// What the store hands over itself

/** How the customer wants to get it. */
export interface Pickup {
  way: DeliveryType
  recipient: { name: string; phone: string; address: string }
}

export const isHandedOver = ({ useType }: Offer) => useType === '线下商品'

/** The customer fetches it at his own store, whichever store's points he spends. */
export function ownStore(): PickupStore {
  const { storeName, salesConsultStoreName, storeAddress, salesConsultName, salesConsultPhone } =
    currentUser() ?? {}
  return {
    storeName: is('projectManager') ? salesConsultStoreName : storeName,
    storeAddress,
    salesConsultName,
    salesConsultPhone,
  }
}

/** What is missing for a delivery. */
export function missingIn({ way, recipient }: Pickup) {
  if (way === '门店领取') return ''
  const { name, phone, address } = recipient
  if (!name.trim()) return '请补充【快递到家】联系人姓名！'
  if (!mobilePattern.test(withoutSpaces(phone))) return '请补充【快递到家】联系人电话！'
  return address.trim() ? '' : '请补充【快递到家】收货地址！'
}

function deliveryOf({ way, recipient: { name, phone, address } }: Pickup) {
  if (way === '门店领取') return { deliveryType: way }
  return {
    deliveryType: way,
    addressee: tidyName(name),
    addresseePhone: withoutSpaces(phone),
    deliveryAddress: tidyAddress(address),
  }
}

function lineOf(wish: Wish, pickup: Pickup) {
  const { id, gid, sku, skuName, exchangeIntegralQty, retailPrice, coverImageUri } = wish
  const { exchangeQty, denomination, useType } = wish
  const goods = { id, gid, sku, skuName, exchangeIntegralQty, retailPrice, coverImageUri }
  return { ...goods, exchangeQty, denomination, useType, ...(isHandedOver(wish) && deliveryOf(pickup)) }
}

export const exchange = ({ id: lineId, storeId }: PointsAccount, wishes: Wish[], pickup: Pickup) => {
  const exchangeGoodsJson = writeJson(wishes.map(wish => lineOf(wish, pickup)))
  return post('/app/integral/exchange/exchange/goods', { ...me(), storeId, lineId, exchangeGoodsJson })
}
