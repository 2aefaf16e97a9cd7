import type { PromotionGift, GiftPromotion } from '@/checkout/gifts'
import { withNumbers } from '@/core/server/answers'
import { post, postForEnvelope } from '@/core/server/request'
import { currentUser, is } from '@/core/user'
import { accumulationFields, type AccumulatedPurchases } from './accumulations'

// The gifts and price reductions that a customer can get for the total of a promotion activity.

export interface AccumulationOffer {
  accumulateStatistics?: AccumulatedPurchases
  promotionsListResponse?: {
    promotionGiftList?: OfferedGiftGroup[]
    promotionDiscountList?: Reduction[]
  }
}

interface OfferedGiftGroup {
  giftList?: PromotionGift[]
  /**
   * True if the customer can combine the gifts freely, up to `maxChooseNumber` pieces. Otherwise each gift has a limit
   * of its own.
   */
  isGiftOptionalQty?: boolean
  maxChooseNumber?: number
}

interface Reduction {
  /** How many times the customer can take this reduction. */
  enjoyTimes?: number
  discountPrice?: number
}

export const loadAccumulationOffer = async (accumulation: AccumulatedPurchases) =>
  withNumbers(
    await post<AccumulationOffer | undefined>(
      '/app/act/accumulateExchange',
      accumulationFields(accumulation),
    ),
    ['qty', 'maxChooseNumber', 'enjoyTimes'],
  )

/** A gift or price reduction that the customer can choose. `sent` has the fields by which the request names it. */
type ExchangeChoice = PromotionGift & {
  sent: { gid: PromotionGift['id']; sku?: string; skuName?: string } | { amount: number }
}

type ExchangeChoiceGroup = Omit<GiftPromotion, 'giftList'> & { giftList: ExchangeChoice[] }

/** Returns the gifts of an offer or, if there are none, its price reductions. */
export function exchangeChoices({ promotionsListResponse = {} }: AccumulationOffer): ExchangeChoiceGroup[] {
  const { promotionGiftList = [], promotionDiscountList = [] } = promotionsListResponse
  if (promotionGiftList[0]?.giftList?.length) return promotionGiftList.map(giftChoices)
  const reductions = promotionDiscountList.map(({ enjoyTimes = 0, discountPrice = 0 }, id) => ({
    id,
    skuName: `立减¥${discountPrice}`,
    most: enjoyTimes,
    qty: 0,
    sent: { amount: discountPrice },
  }))
  return reductions.length ? [{ promotionId: 0, promotionTitle: '立减', giftList: reductions }] : []
}

function giftChoices({ giftList = [], isGiftOptionalQty, maxChooseNumber }: OfferedGiftGroup, place: number) {
  const most = Math.max(...giftList.map(({ qty }) => qty))
  return {
    promotionId: place,
    // If the gifts of the first group have limits of their own, `maxChooseNumber` doesn't apply to this group. The
    // largest of the gifts' limits applies instead.
    maxQty: isGiftOptionalQty || place ? maxChooseNumber : most,
    giftList: giftList.map(gift => ({
      ...gift,
      most: isGiftOptionalQty ? undefined : gift.qty,
      qty: 0,
      sent: { gid: gift.id, sku: gift.sku, skuName: gift.skuName },
    })),
  }
}

/**
 * Returns whether the first group contains anything to choose. If not, the app allows no exchange, even if other groups
 * contain gifts.
 */
export const hasExchangeChoice = ([first]: ExchangeChoiceGroup[]) =>
  Boolean(first && first.maxQty !== 0 && first.giftList.some(({ most }) => most !== 0))

/** Returns the server's message. */
export async function exchangeAccumulation(accumulation: AccumulatedPurchases, chosen: ExchangeChoice[]) {
  const { name, userName } = currentUser() ?? {}
  const createName = is('projectManager') ? userName : name
  const { cusId, type, actId, storeId } = accumulationFields(accumulation)
  const details = chosen.map(({ qty, sent }) => ({
    createName,
    cusId,
    type,
    actId,
    storeId,
    quantity: String(qty),
    ...sent,
  }))
  const { message } = await postForEnvelope('/app/act/addActExchange1', {
    ...accumulationFields(accumulation),
    userName: createName,
    details: JSON.stringify(details),
  })
  return message
}
