import { giftsOf, type Gift } from '@/popups/notices/gifts'

/** A row of a goods record's promotions. */
export interface Promotion extends Gift {
  promotionType?: string
  conditionType?: string
  fullNumber?: number
  fullAmount?: number
  giftChooseNumber?: number
  subAmount?: number
  discount?: number
}

const conditions: Record<string, (promotion: Promotion) => string> = {
  数量: ({ fullNumber }) => `买${fullNumber || '--'}`,
  金额: ({ fullAmount }) => `满${fullAmount || '--'}元`,
}

const benefits: Record<string, (promotion: Promotion) => string> = {
  送商品: ({ giftChooseNumber }) => `送${giftChooseNumber || '--'}`,
  立减金额: ({ subAmount }) => `立减${subAmount || '--'}元`,
  打折: ({ discount }) => `打${discount || '--'}折`,
}

const describe = (promotion: Promotion) =>
  (conditions[promotion.conditionType ?? '']?.(promotion) ?? '') +
  (benefits[promotion.promotionType ?? '']?.(promotion) ?? '')

/** Of a moment with fractions of a second, the day is enough. */
const shortTime = (time?: string) => (time && time.length > 19 ? time.slice(0, 11) : time)

/** The promotion that goods advertise, the first of their record: a row for each of its gifts. */
export const shownPromotion = (promotions: Promotion[] = []) =>
  giftsOf(promotions).map((promotion: Promotion) => ({
    ...promotion,
    beginTime: shortTime(promotion.beginTime),
    endTime: shortTime(promotion.endTime),
    desc: describe(promotion),
  }))

function grouped(rows: Promotion[]): Promotion[][] {
  const first = giftsOf(rows)
  return rows.length ? [first, ...grouped(rows.filter(row => !first.includes(row)))] : []
}

/** Every promotion of goods, the one that they advertise first. */
export const allPromotions = (promotions: Promotion[] = []) => [
  shownPromotion(promotions),
  ...grouped(promotions).slice(1),
]
