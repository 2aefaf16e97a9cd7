import type { StoredCheckout } from '@/buying/hand-off'
import { parseList, recordsWithId, withNumbers } from '@/core/server/answers'
import { dateOnly } from '@/core/texts/dates'
import { moneyText, sum } from '@/core/texts/format'
import type { ServedCustomer } from '@/core/user/staff'
import type { Hotline } from '@/core/user'
import { store } from '@/platform/store'

// The gifts and discounts that an order gets from the company's promotions, and the customer's choice of them.

export interface GiftExtras {
  cusId?: number | string
  customerType?: ServedCustomer['customerType']
  buyType?: 'COUPON'
  /** Customer managers buy the product coupons for themselves, not for a customer. */
  isSellerBuyCoupon?: 'SELLER_PRODUCT_COUPON'
}

export interface GiftOffer {
  promotionsGiftList?: GiftPromotion<OfferedGift>[]
  discountListResponseList?: Discount[]
  cusPreDepositPromotionList?: DepositPromotion[]
  /** Money that the customer has paid in for promotions can pay this order. */
  useUnCashBalance?: boolean | string
  /** "SELF_TAKE": the goods can't be delivered. `information` gives the reason. */
  sysDeliveryType?: 'HOUSE_DELIVERY' | 'SELF_TAKE'
  information?: string
  /** Phone numbers for help. Sent with a refusal if the user's store takes no orders. */
  supportHotlineResponses?: Hotline[]
}

export interface Discount {
  promotionTitle?: string
  discountPrice?: number | string
}

export interface GiftPromotion<Line = PromotionGift> {
  promotionId: number | string
  promotionTitle?: string
  promotionType?: string
  overlyingActId?: number | string
  addAmount?: number | string
  /** How many gifts the customer may take from this promotion. Any number if missing. */
  maxQty?: number
  giftList?: Line[]
}

export interface OfferedGift {
  /** The id of the goods. */
  id: number | string
  sku?: string
  skuName?: string
  coverImageUri?: string
  goodsSpecification?: string
  /** How many pieces of this gift the customer may take. Any number if missing. */
  most?: number
}

export interface PromotionGift extends OfferedGift {
  qty: number
}

/**
 * Money that the customer has paid in for a promotion, with an amount added by the company. The app shows and
 * stores the dates and amounts as texts.
 */
export interface DepositPromotion {
  promotionId: number | string
  startTime: number | string
  endTime: number | string
  unCashBalance: number | string
  donationBalance: number | string
  totalBalance?: string
}

/**
 * Returns the gifts, the discounts and the pre-deposit promotions that the customer can choose. Discounts are only
 * offered if there are no gifts and at least two discounts. Throws if a list can't be read, because the customer would
 * miss a gift.
 */
export function parseGiftOffer(offer: GiftOffer) {
  const promotions = withNumbers(parseList(offer.promotionsGiftList ?? []), ['maxQty', 'most'])
    .map(promotion => ({
      ...promotion,
      giftList: recordsWithId(promotion.giftList, 'id').map(gift => ({ ...gift, qty: 0 })),
    }))
    .filter(({ giftList }) => giftList.length)
  const discounts = parseList(offer.discountListResponseList ?? [])
  const deposits = parseList(offer.cusPreDepositPromotionList ?? [])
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

export const giftCount = (gifts: PromotionGift[] = []) => gifts.reduce((count, { qty }) => count + qty, 0)

/** Returns how many pieces of a gift the customer may take, given the other gifts taken from the promotion. */
export const highestGiftQuantity = (
  { most = Infinity, qty }: PromotionGift,
  { maxQty = Infinity, giftList }: GiftPromotion,
) => Math.min(most, maxQty - giftCount(giftList) + qty)

interface TakenGift {
  id: number | string
  qty: string
}

/** What the screen for gifts stores for the order confirmation. Each field has the name of its store key. */
export interface GiftHandOff {
  orderGoodsList: (StoredCheckout['materialList'][number] | (TakenGift & { goodsLineType: 'PRESENT' }))[]
  giftList: (Omit<GiftPromotion, 'promotionTitle' | 'maxQty' | 'giftList'> & {
    discount: ''
    enjoyTimes: number
    presentInfo: TakenGift[]
  })[]
  /** The pre-deposit promotion that pays the order, if any. */
  cusPreDepositPromotionList?: Pick<DepositPromotion, 'promotionId'>[]
}

declare module '@/platform/store' {
  interface Stored extends Required<GiftHandOff> {}
}

export function storeChosenGifts(promotions: GiftPromotion[], deposit?: DepositPromotion) {
  const giftList: GiftHandOff['giftList'] = promotions
    .filter(promotion => giftCount(promotion.giftList))
    .map(({ promotionId, overlyingActId, addAmount, promotionType, giftList = [] }) => ({
      promotionId,
      discount: '',
      enjoyTimes: giftCount(giftList),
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
