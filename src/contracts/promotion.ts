/*
 * Turns a promotion of a contract into a table with a range and a benefit in each row. Two lookups
 * drive it: `promotionType` picks the title, value and text of the benefit, and `conditionType`
 * picks how the range is written. Unknown types still give a row for each tier, with empty texts.
 */
import { numberWithCommas, type Amount } from '@/core/texts/format'
import { goodsUnitText } from '@/goods/unit'
import type { Contract, ContractPromotion, PromotionTier } from './contract'

/**
 * `now` reads the value that the promotion has at present and `of` that of a tier. Both must give
 * the same kind of value, as they are compared to find the current tier.
 */
interface Benefit {
  title: (unit: string) => string
  now?: (promotion: ContractPromotion) => Amount
  of: (tier: PromotionTier) => Amount
  text?: (value: Amount) => string
}

const reduction = (unit: string) => `立减（元/${unit}）`
const plain = (value: Amount) => String(value || 0)

/** How each type of promotion is shown: an amount off, a discount, or a fixed total. */
const benefits: Record<string, Benefit> = {
  SUB: { title: reduction, now: ({ subPrice }) => subPrice, of: ({ subAmount }) => subAmount },
  DIS: { title: () => '打折', now: ({ discount }) => discount, of: ({ discount }) => discount, text: plain },
  FIX: {
    title: () => '固定总价（元）',
    now: ({ fixedPrice }) => fixedPrice,
    of: ({ fixedAmount }) => fixedAmount,
  },
}
/**
 * Without `now` there is no present value, so no tier is marked.
 */
const noBenefit: Benefit = { title: reduction, of: () => undefined, text: () => '' }

/**
 * The lower limit is excluded and the upper one included: in 10 < n ≤ 20, 20 still belongs to this
 * tier.
 */
const range = (above: Amount, upTo: Amount) => `${numberWithCommas(above)} < n ≤ ${numberWithCommas(upTo)}`

const ranges: Record<string, (tier: PromotionTier) => string> = {
  LADDERQTY: ({ minQty, maxQty }) => range(minQty, maxQty),
  LADDERAMO: ({ minAmount, maxAmount }) => range(minAmount, maxAmount),
}

/** Returns the tiers of a promotion as a table, and marks the tier that applies at present. */
export function promotionTable(promotion: ContractPromotion, goods: Contract['contractGoodsResponseList']) {
  const { sku, conditionType = '', promotionType = '', ladderDOList: tiers = [] } = promotion
  const unit = goodsUnitText(goods.find(one => one.sku === sku) ?? {}) || '-'
  const { title, now, of, text = numberWithCommas } = benefits[promotionType] ?? noBenefit
  const value = now?.(promotion)
  // Number makes 5 and '5.00' equal. If several tiers match, the first one is marked; the -1 for
  // no match equals no place.
  const current = tiers.findIndex(tier => value !== undefined && Number(of(tier)) === Number(value))
  return {
    columns: [`促销阶梯（${conditionType === 'LADDERAMO' ? '金额-元' : unit}）`, title(unit)],
    rows: tiers.map((tier, place) => ({
      range: ranges[conditionType]?.(tier) ?? '',
      benefit: text(of(tier)),
      isCurrent: place === current,
    })),
  }
}
