import type { HandOff } from '@/buying/hand-off'
import { listIn, namedIn, withNumbers } from '@/core/server/answers'
import { dateOnly } from '@/core/texts/dates'
import { moneyText, sum } from '@/core/texts/format'
import type { ServedCustomer } from '@/core/user/staff'
import type { Hotline } from '@/core/user'
import { store } from '@/platform/store'

// What an order earns by the company's promotions, and what its buyer takes of it.

/** For whom the order is, and what it buys. */
export interface GiftExtras {
  cusId?: number | string
  customerType?: ServedCustomer['customerType']
  buyType?: 'COUPON'
  /** A customer manager buys product coupons for himself. */
  isSellerBuyCoupon?: 'SELLER_PRODUCT_COUPON'
}

export interface Offer {
  promotionsGiftList?: GiftPromotion<OfferedGift>[]
  discountListResponseList?: Discount[]
  cusPreDepositPromotionList?: DepositPromotion[]
  /** The order can be paid from the balance of such promotions. */
  useUnCashBalance?: boolean | string
  /** "SELF_TAKE": the goods can't be delivered, for the reason given. */
  sysDeliveryType?: 'HOUSE_DELIVERY' | 'SELF_TAKE'
  information?: string
  /** With a refusal, when the user's store takes no orders any more. */
  supportHotlineResponses?: Hotline[]
}

export interface Discount {
  promotionTitle?: string
  discountPrice?: number | string
}

export interface GiftPromotion<Line = Gift> {
  promotionId: number | string
  promotionTitle?: string
  promotionType?: string
  overlyingActId?: number | string
  addAmount?: number | string
  /** How many gifts may be taken in all; any number without it. */
  maxQty?: number
  giftList?: Line[]
}

export interface OfferedGift {
  /** The goods. */
  id: number | string
  sku?: string
  skuName?: string
  coverImageUri?: string
  goodsSpecification?: string
  /** How many may be taken of it; any number without it. */
  most?: number
}

export interface Gift extends OfferedGift {
  /** How many are taken. */
  qty: number
}

/** Paid in before, with an amount on top. The app shows and stores dates and amounts as texts. */
export interface DepositPromotion {
  promotionId: number | string
  startTime: number | string
  endTime: number | string
  unCashBalance: number | string
  donationBalance: number | string
  totalBalance?: string
}

/**
 * What there is to choose. Discounts are offered where there are no gifts, and a single one is no choice. A list that can't
 * be read is a failure: nobody goes without a gift because of it.
 */
export function choicesIn(offer: Offer) {
  const promotions = withNumbers(listIn(offer.promotionsGiftList ?? []), ['maxQty', 'most'])
    .map(promotion => ({
      ...promotion,
      giftList: namedIn(promotion.giftList, 'id').map(gift => ({ ...gift, qty: 0 })),
    }))
    .filter(({ giftList }) => giftList.length)
  const discounts = listIn(offer.discountListResponseList ?? [])
  const deposits = listIn(offer.cusPreDepositPromotionList ?? [])
  const usesBalance = String(offer.useUnCashBalance) === 'true'
  return {
    promotions,
    discounts: promotions.length || discounts.length < 2 ? [] : discounts,
    deposits: usesBalance ? deposits.map(withTexts) : [],
    usesBalance,
  }
}

function withTexts(promotion: DepositPromotion): DepositPromotion {
  const { startTime, endTime, unCashBalance, donationBalance } = promotion
  return {
    ...promotion,
    startTime: dateOnly(startTime) || '-',
    endTime: dateOnly(endTime) || '-',
    unCashBalance: moneyText(unCashBalance),
    donationBalance: moneyText(donationBalance),
    totalBalance: moneyText(sum([unCashBalance, donationBalance])),
  }
}

export const countOf = (gifts: Gift[] = []) => gifts.reduce((count, { qty }) => count + qty, 0)

/** How many of one gift its promotion allows beside the others taken. */
export const mostOf = ({ most = Infinity, qty }: Gift, { maxQty = Infinity, giftList }: GiftPromotion) =>
  Math.min(most, maxQty - countOf(giftList) + qty)

interface TakenGift {
  id: number | string
  qty: string
}

/** What the gift chooser leaves in the store for the order confirmation, each under its name. */
export interface GiftHandOff {
  /** All lines of the order. */
  orderGoodsList: (HandOff['materialList'][number] | (TakenGift & { goodsLineType: 'PRESENT' }))[]
  giftList: (Omit<GiftPromotion, 'promotionTitle' | 'maxQty' | 'giftList'> & {
    discount: ''
    enjoyTimes: number
    presentInfo: TakenGift[]
  })[]
  /** The one that pays, if any. */
  cusPreDepositPromotionList?: Pick<DepositPromotion, 'promotionId'>[]
}

declare module '@/platform/store' {
  interface Stored extends Required<GiftHandOff> {}
}

export function handOn(promotions: GiftPromotion[], deposit?: DepositPromotion) {
  const giftList: GiftHandOff['giftList'] = promotions
    .filter(promotion => countOf(promotion.giftList))
    .map(({ promotionId, overlyingActId, addAmount, promotionType, giftList = [] }) => ({
      promotionId,
      discount: '',
      enjoyTimes: countOf(giftList),
      overlyingActId,
      addAmount,
      promotionType,
      presentInfo: giftList.filter(({ qty }) => qty).map(({ id, qty }) => ({ id, qty: String(qty) })),
    }))
  const presents = giftList.flatMap(({ presentInfo }) => presentInfo)
  const orderGoodsList: GiftHandOff['orderGoodsList'] = [
    ...store.list('materialList'),
    ...presents.map(present => ({ ...present, goodsLineType: 'PRESENT' as const })),
  ]
  store.set('orderGoodsList', orderGoodsList)
  store.set('giftList', giftList)
  store.set('cusPreDepositPromotionList', deposit && [deposit])
}
