import { sum } from '@/core/texts/format'
import { hasSurchargeRules, surchargePrices } from '@/core/rules'
import { settings } from '@/core/app/settings'
import { currentUser } from '@/core/user'
import { sameSurcharge } from '../surcharges'
import type { Surcharge, SurchargeKind } from '../order'

// What surcharges there are. An order names those of its branch; without them the usual ones hold.

const kinds: [name: string, code: string, price: number, unit: string][] = [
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
  const own = surchargePrices()
  return kinds.map(([surchargeName, surchargeType, price, unit]) => ({
    surchargeName,
    surchargeType,
    unitPrice: own[surchargeType] ?? price,
    unit,
  }))
}

/** The rules of the user's branch, as a picture, where it has its own. */
export function branchRules() {
  const { number = '' } = currentUser() ?? {}
  return hasSurchargeRules() ? ruleNamed(number) : undefined
}
export const generalRules = () => ['1', '2', '3'].map(ruleNamed)
const ruleNamed = (name: string) => `${settings.surchargePolicies}/${name}.jpg`

/** What is counted: a price "元/天" is one of a day. Among the usual kinds colours are counted in pieces. */
export const countedUnit = (unit = '', isUsual: boolean) =>
  isUsual && unit === '元/色' ? '个' : (unit.split('/')[1] ?? '')

const divisible = ['远程费', '遮蔽费', '修补整改费', '基层检查费', '深色费']

/** Whether a part of a unit can be charged. Where that has happened already, it stays. */
export const takesParts = ({ surchargeType = '', qty }: Surcharge) =>
  divisible.includes(surchargeType) || sum([qty]) % 1 !== 0

// An order has each surcharge once a product line

/** Without a price or a quantity nothing is charged. */
export const charged = (rows: Surcharge[]) =>
  rows.filter(({ unitPrice, qty }) => sum([unitPrice]) && sum([qty]))

/** What speaks against these surcharges; of several faults the last. */
export function surchargeProblem(rows: Surcharge[]) {
  const problems = charged(rows).flatMap(row => {
    const name = row.surchargeType || '附加费'
    if (rows.filter(sameSurcharge(row)).length > 1) return `${name}存在相同附加费，请重新编辑!`
    return row.companyFlag ? [] : `${name}信息不全，请填写产品线!`
  })
  return problems.at(-1) ?? ''
}
