import { firstPromotionGifts, type GiftRow } from '@/popups/notices/gifts'

/** A row of the promotions that the server sends with goods. A promotion with several gifts has several rows. */
export interface PromotionRow extends GiftRow {
  promotionType?: string
  conditionType?: string
  fullNumber?: number
  fullAmount?: number
  giftChooseNumber?: number
  subAmount?: number
  discount?: number
}

const conditions: Record<string, (promotion: PromotionRow) => string> = {
  数量: ({ fullNumber }) => `买${fullNumber || '--'}`,
  金额: ({ fullAmount }) => `满${fullAmount || '--'}元`,
}

const benefits: Record<string, (promotion: PromotionRow) => string> = {
  送商品: ({ giftChooseNumber }) => `送${giftChooseNumber || '--'}`,
  立减金额: ({ subAmount }) => `立减${subAmount || '--'}元`,
  打折: ({ discount }) => `打${discount || '--'}折`,
}

const describePromotion = (promotion: PromotionRow) =>
  (conditions[promotion.conditionType ?? '']?.(promotion) ?? '') +
  (benefits[promotion.promotionType ?? '']?.(promotion) ?? '')

/** Cuts a time with fractions of a second down to the day. */
const shortenTime = (time?: string) => (time && time.length > 19 ? time.slice(0, 11) : time)

/** Goods only advertise their first promotion. Each of its gifts has a row. */
export const firstPromotionRows = (promotions: PromotionRow[] = []) =>
  firstPromotionGifts(promotions).map((promotion: PromotionRow) => ({
    ...promotion,
    beginTime: shortenTime(promotion.beginTime),
    endTime: shortenTime(promotion.endTime),
    desc: describePromotion(promotion),
  }))

function groupByPromotion(rows: PromotionRow[]): PromotionRow[][] {
  const first = firstPromotionGifts(rows)
  return rows.length ? [first, ...groupByPromotion(rows.filter(row => !first.includes(row)))] : []
}

/** Returns all promotions of the goods, each with its rows. The advertised one comes first. */
export const groupRowsByPromotion = (promotions: PromotionRow[] = []) => [
  firstPromotionRows(promotions),
  ...groupByPromotion(promotions).slice(1),
]
