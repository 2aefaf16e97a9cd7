import { recordsWithId } from '@/core/server/answers'
import { mobilePattern, sum, tidyAddress, tidyName, times, withoutSpaces } from '@/core/texts/format'
import { withDefaultReason } from '@/core/server/refusals'
import { post, Refusal } from '@/core/server/request'
import { matchesSearchInAnyCase } from '@/core/entry/search'
import { currentUser, is, me } from '@/core/user'
import { writeJson } from '@/platform/json'
import { couponsWorth, type ExchangeDeliveryType, type ExchangePickupStore } from '../exchange-records'
import { spendablePoints, type PointsAccount } from './accounts'

/** Goods that a store gives for points. */
export interface PointsOffer {
  id: number
  gid: number
  sku?: string
  skuName?: string
  /** The points that one piece costs. */
  exchangeIntegralQty?: number
  retailPrice?: number
  coverImageUri?: string
  /** The value of one coupon, in yuan. */
  denomination?: number
  useType?: string
}

/** Goods that the customer has chosen, with the number of pieces. */
export type Wish = PointsOffer & { exchangeQty: number }

/** Shown if the server refuses without a reason. */
const noPointsExchange = '您的账户不存在积分兑换功能！'

export interface PointsOffersAnswer {
  exchangeGoodsListVO?: PointsOffer[]
}

export async function loadPointsOffers({ storeId }: PointsAccount) {
  const path = '/app/integral/exchange/list/pending/evaluation'
  const fields = { ...me(), cusId: '', keywords: '', storeId }
  const answer = await withDefaultReason(post<PointsOffersAnswer | undefined>(path, fields), noPointsExchange)
  if (!answer) throw new Refusal({ code: 0, message: noPointsExchange })
  return recordsWithId(answer.exchangeGoodsListVO, 'id')
}

/**
 * Returns the points that the chosen goods cost (`used`), the points that are left, the number of pieces, and the
 * coupons' value in yuan (`worth`).
 */
export function wishTotals(account: Pick<PointsAccount, 'balance' | 'freezeBalance'>, wishes: Wish[]) {
  const cost = (wish: Wish) => times(wish.exchangeIntegralQty, wish.exchangeQty)
  const used = Math.trunc(sum(wishes.map(cost)))
  return {
    used,
    left: Math.trunc(spendablePoints(account)) - used,
    quantity: sum(wishes.map(({ exchangeQty }) => exchangeQty)),
    worth: sum(wishes.map(couponsWorth)),
  }
}

/** Returns how many pieces of an offer the customer can pay for with the points that the other chosen goods leave. */
export function highestWishQuantity(
  { id, exchangeIntegralQty = 0 }: PointsOffer,
  account: PointsAccount,
  wishes: Wish[],
) {
  const { left } = wishTotals(
    account,
    wishes.filter(wish => wish.id !== id),
  )
  return exchangeIntegralQty ? Math.max(0, Math.floor(left / exchangeIntegralQty)) : Infinity
}

/** Searches names and codes. Capitals make no difference. */
export const searchOffers = (offers: PointsOffer[], keywords: string) =>
  offers.filter(({ skuName, sku }) => matchesSearchInAnyCase([skuName, sku], keywords))

// Handover by the store

/** How the customer wants to get the goods: at the store, or by delivery. */
export interface HandoverEntry {
  way: ExchangeDeliveryType
  recipient: { name: string; phone: string; address: string }
}

export const isHandedOverByStore = ({ useType }: PointsOffer) => useType === '线下商品'

/** Returns the customer's own store, even if the points are from another one. */
export function ownPickupStore(): ExchangePickupStore {
  const { storeName, salesConsultStoreName, storeAddress, salesConsultName, salesConsultPhone } =
    currentUser() ?? {}
  return {
    storeName: is('projectManager') ? salesConsultStoreName : storeName,
    storeAddress,
    salesConsultName,
    salesConsultPhone,
  }
}

/** Returns which detail of a delivery is missing, or an empty text. */
export function handoverProblem({ way, recipient }: HandoverEntry) {
  if (way === '门店领取') return ''
  const { name, phone, address } = recipient
  if (!name.trim()) return '请补充【快递到家】联系人姓名！'
  if (!mobilePattern.test(withoutSpaces(phone))) return '请补充【快递到家】联系人电话！'
  return address.trim() ? '' : '请补充【快递到家】收货地址！'
}

function handoverFields({ way, recipient: { name, phone, address } }: HandoverEntry) {
  if (way === '门店领取') return { deliveryType: way }
  return {
    deliveryType: way,
    addressee: tidyName(name),
    addresseePhone: withoutSpaces(phone),
    deliveryAddress: tidyAddress(address),
  }
}

function exchangeLine(wish: Wish, pickup: HandoverEntry) {
  const { id, gid, sku, skuName, exchangeIntegralQty, retailPrice, coverImageUri } = wish
  const { exchangeQty, denomination, useType } = wish
  const goods = { id, gid, sku, skuName, exchangeIntegralQty, retailPrice, coverImageUri }
  return {
    ...goods,
    exchangeQty,
    denomination,
    useType,
    ...(isHandedOverByStore(wish) && handoverFields(pickup)),
  }
}

export const exchangePoints = (
  { id: lineId, storeId }: PointsAccount,
  wishes: Wish[],
  pickup: HandoverEntry,
) => {
  const exchangeGoodsJson = writeJson(wishes.map(wish => exchangeLine(wish, pickup)))
  return post('/app/integral/exchange/exchange/goods', { ...me(), storeId, lineId, exchangeGoodsJson })
}
