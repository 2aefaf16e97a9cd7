import { sum } from '@/core/texts/format'
import { hasBranchSurchargeRules, branchSurchargePriceOverrides } from '@/core/rules'
import { settings } from '@/core/app/settings'
import { currentUser } from '@/core/user'
import { isSameKindOfSurcharge } from '../surcharges'
import type { ArtSurcharge, SurchargeKind } from '../order'

// The kinds of surcharges. An order can name the kinds of its branch; otherwise the default kinds apply.

const defaultKinds: [name: string, code: string, price: number, unit: string][] = [
  ['住宿费', 'ADD_HOTEL_EXPENSE', 150, '元/天'],
  ['远程费', 'LONG_RANGE', 0.8, '元/公里'],
  ['打板费', 'SAMPLE_PROOFING', 50, '元/张'],
  ['遮蔽费', 'SHELTER', 5, '元/㎡'],
  ['分色费', 'COLOR_SEPARATION', 150, '元/色'],
  ['基层检查费', 'BASIC_INSPECTION', 300, '元/工时'],
  ['定制费', 'DESIGN_FEE', 600, '元/次'],
  ['修补整改费', 'REPAIR_FEE', 240, '元/工时'],
  ['深色费', 'DARK_FEE', 5, '元/㎡'],
]

export function surchargeKinds(configured: SurchargeKind[] = []): SurchargeKind[] {
  if (configured.length) return configured
  const own = branchSurchargePriceOverrides()
  return defaultKinds.map(([surchargeName, surchargeType, price, unit]) => ({
    surchargeName,
    surchargeType,
    unitPrice: own[surchargeType] ?? price,
    unit,
  }))
}

/** Returns the address of the picture. Undefined if the user's branch has no surcharge rules of its own. */
export function branchSurchargeRulesPicture() {
  const { number = '' } = currentUser() ?? {}
  return hasBranchSurchargeRules() ? rulesPicture(number) : undefined
}
export const generalSurchargeRulesPictures = () => ['1', '2', '3'].map(rulesPicture)
const rulesPicture = (name: string) => `${settings.surchargePolicies}/${name}.jpg`

/**
 * Returns the unit of a quantity, such as "天" for a price in "元/天". For the default kind with a price in "元/色", the
 * unit is "个".
 */
export const quantityUnitFromPriceUnit = (priceUnit = '', isDefaultKind: boolean) =>
  isDefaultKind && priceUnit === '元/色' ? '个' : (priceUnit.split('/')[1] ?? '')

const divisible = ['远程费', '遮蔽费', '修补整改费', '基层检查费', '深色费']

/** Returns whether the quantity of a surcharge can have decimals. It always can if it already has some. */
export const canHaveDecimals = ({ surchargeType = '', qty }: ArtSurcharge) =>
  divisible.includes(surchargeType) || sum([qty]) % 1 !== 0

// Entered surcharges

/** Leaves out surcharges without a price or a quantity: they cost nothing. */
export const chargedSurcharges = (rows: ArtSurcharge[]) =>
  rows.filter(({ unitPrice, qty }) => sum([unitPrice]) && sum([qty]))

/**
 * Returns the problem of the last wrong surcharge, or an empty text. Each surcharge needs a product line, and a product
 * line can have the same surcharge only once.
 */
export function surchargeProblem(rows: ArtSurcharge[]) {
  const problems = chargedSurcharges(rows).flatMap(row => {
    const name = row.surchargeType || '附加费'
    if (rows.filter(isSameKindOfSurcharge(row)).length > 1) return `${name}存在相同附加费，请重新编辑!`
    return row.companyFlag ? [] : `${name}信息不全，请填写产品线!`
  })
  return problems.at(-1) ?? ''
}
