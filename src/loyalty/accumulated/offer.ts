import type { Gift, GiftPromotion } from '@/checkout/gifts'
import { withNumbers } from '@/core/server/answers'
import { post, postForEnvelope } from '@/core/server/request'
import { currentUser, is } from '@/core/user'
import { fieldsOf, type Accumulation } from './accumulations'

// What a customer can exchange his accumulation for, and what he chooses of it.

export interface Offer {
  accumulateStatistics?: Accumulation
  promotionsListResponse?: {
    promotionGiftList?: GiftGroup[]
    promotionDiscountList?: Reduction[]
  }
}

interface GiftGroup {
  giftList?: Gift[]
  /** The customer chooses freely among the gifts, up to this number in all. Otherwise each has a quantity of its own. */
  isGiftOptionalQty?: boolean
  maxChooseNumber?: number
}

interface Reduction {
  /** How often it can be taken. */
  enjoyTimes?: number
  discountPrice?: number
}

export const loadOffer = async (accumulation: Accumulation) =>
  withNumbers(await post<Offer | undefined>('/app/act/accumulateExchange', fieldsOf(accumulation)), [
    'qty',
    'maxChooseNumber',
    'enjoyTimes',
  ])

/** A line that can be taken, with what the exchange says of it. */
type Choice = Gift & { sent: { gid: Gift['id']; sku?: string; skuName?: string } | { amount: number } }

type ChoiceGroup = Omit<GiftPromotion, 'giftList'> & { giftList: Choice[] }

/** Gifts, or where there are none reductions. */
export function choicesIn({ promotionsListResponse = {} }: Offer): ChoiceGroup[] {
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

function giftChoices({ giftList = [], isGiftOptionalQty, maxChooseNumber }: GiftGroup, place: number) {
  const most = Math.max(...giftList.map(({ qty }) => qty))
  return {
    promotionId: place,
    // Of the fixed gifts in the first group no more are given in all than of the largest one.
    maxQty: isGiftOptionalQty || place ? maxChooseNumber : most,
    giftList: giftList.map(gift => ({
      ...gift,
      most: isGiftOptionalQty ? undefined : gift.qty,
      qty: 0,
      sent: { gid: gift.id, sku: gift.sku, skuName: gift.skuName },
    })),
  }
}

/** Whether there is anything to take; the first group decides. */
export const isOpen = ([first]: ChoiceGroup[]) =>
  Boolean(first && first.maxQty !== 0 && first.giftList.some(({ most }) => most !== 0))

/** Exchanges what was chosen. The server's words come back. */
export async function exchange(accumulation: Accumulation, chosen: Choice[]) {
  const { name, userName } = currentUser() ?? {}
  const createName = is('projectManager') ? userName : name
  const { cusId, type, actId, storeId } = fieldsOf(accumulation)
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
    ...fieldsOf(accumulation),
    userName: createName,
    details: JSON.stringify(details),
  })
  return message
}
