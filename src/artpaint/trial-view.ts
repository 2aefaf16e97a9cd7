import {
  artLines,
  brandInfo,
  isArtLine,
  isDesignFee,
  artLineOfDesignFee,
  artLineTraits,
  type ArtLine,
} from '@/core/trade/art-lines'
import { sum, times, type Amount } from '@/core/texts/format'
import { isTarnwickUser, isWestvaleUser } from '@/core/rules'
import type { EffectLine } from './cart'
import { isProductLineLevelKey, productLineName } from './lines'
import { hasDiscount, type Trial, type TrialEntry } from './trial'

// Turns the server's price calculation for a budget into the texts and numbers of the screen.

/** One part of a budget: what the user has entered, what the server has added to reach a minimum, and the total. */
export interface TrialBlock {
  /** The heading of several blocks that belong together. Only the first block has it. */
  heading?: string
  title: string
  formula: [heading: string, text: string][]
  note?: string
  /** The minimum area or charge. Missing if the user must look it up in the budget at retail prices (折扣预算). */
  rule?: string
  area: number
  money: number
  addedArea: number
  addedMoney: number
  /** How the added amount was calculated. */
  explanation?: string
  designs?: { count: number; money: number }
  totalArea: number
  totalMoney: number
}

export interface TrialView {
  area: Amount
  money: Amount
  blocks: TrialBlock[]
}

/** Returns the texts and numbers of a budget, at retail prices or at the shop's prices. */
export function trialView(trial: Trial, lines: EffectLine[], isRetail: boolean): TrialView {
  const map = trial.trialTotalInfoMap ?? {}
  const price = isRetail ? 'retailPrice' : 'markPrice'

  function designsOf(flag: ArtLine | 'ALL') {
    const fees = lines.filter(line =>
      flag === 'ALL' ? isDesignFee(line) : artLineOfDesignFee(line) === flag,
    )
    const count = sum(fees.map(({ materialQty }) => materialQty))
    return count ? { count, money: sum(fees.map(fee => times(fee.materialQty, fee[price]))) } : undefined
  }

  function block(
    entry: TrialEntry,
    text: Pick<TrialBlock, 'title' | 'formula'>,
    designs?: TrialBlock['designs'],
  ): TrialBlock {
    const money = sum([isRetail ? entry.totalMoney : entry.totalMarkMoney])
    const addedMoney = sum([isRetail ? entry.trialTotalMoney : entry.trialTotalMarkMoney])
    return {
      ...text,
      area: sum([entry.materialQty]),
      money,
      addedArea: sum([entry.trialQty]),
      addedMoney,
      designs,
      totalArea: sum([entry.materialQty, entry.trialQty]),
      totalMoney: sum([money, addedMoney, designs?.money]),
    }
  }

  /** Describes effects whose area is raised to a minimum. */
  function areaBlock(flag: ArtLine | 'ALL', entry: TrialEntry) {
    const title = flag === 'ALL' ? '全屋信息' : `${productLineName(flag)}信息`
    const shown = block(entry, { title, formula: areaFormula }, designsOf(flag))
    const highest = isWestvaleUser() ? '订单最高单价' : '该产品线最高单价'
    const isAdded = sum([entry.trialTotalMoney]) !== 0 || sum([entry.trialTotalMarkMoney]) !== 0
    return {
      ...shown,
      note: artLineTraits(flag).hasTarnwicksLeast && isTarnwickUser() ? twkNote : undefined,
      rule: minimumAreaText(entry),
      explanation: isAdded
        ? `补单金额(${shown.addedMoney}) = 补单面积(${shown.addedArea}) x ${highest}(${sum([entry[price]])})`
        : undefined,
    }
  }

  /**
   * Describes effects whose price is raised to a minimum charge. The minimum applies to retail prices. If the shop
   * shows other prices, a note sends the user to the budget at retail prices (折扣预算).
   */
  function chargeBlock(title: string, entry: TrialEntry, isCharged: (line: EffectLine) => boolean) {
    const shown = block(entry, { title, formula: chargeFormula })
    const { money, addedMoney } = shown
    const isDiscounted = !isRetail && lines.some(line => isCharged(line) && hasDiscount(line))
    const charge = isRetail ? sum([entry.minCharge]) : sum([money, addedMoney])
    const reference = isDiscounted ? '\n\n\n请参考【折扣预算】' : ''
    return {
      ...shown,
      rule: isDiscounted && addedMoney ? undefined : `最低收费金额：${sum([entry.minCharge])}元`,
      explanation: addedMoney
        ? `补单金额(${addedMoney}) = 最低收费金额(${charge}) - 商品计算金额(${money})${reference}`
        : undefined,
    }
  }

  function effectBlock(sku: string, entry: TrialEntry) {
    const name = lines.find(line => line.sku === sku)?.goodsName
    const isCharged = (line: EffectLine) =>
      line.sku === sku &&
      artLineTraits(line.companyFlag).leastCharge === 'byLevel' &&
      line.goodsLevelType === '单效果'
    return chargeBlock(sku + (name ? `（${name}）` : ''), entry, isCharged)
  }

  function blocks() {
    if (map.ALL) return isWestvaleUser() ? [areaBlock('ALL', map.ALL)] : []
    const effects = Object.keys(map).filter(
      key => !isArtLine(key) && !/^(GQ|TOTAL1)$/.test(key) && !isProductLineLevelKey(key),
    )
    return [
      ...artLines.flatMap(flag => (map[flag] ? [areaBlock(flag, map[flag])] : [])),
      ...(map.TOTAL1 ? [chargeBlock(chargedTogether, map.TOTAL1, isChargedTogether)] : []),
      ...effects.map((sku, index) => ({
        ...effectBlock(sku, map[sku]!),
        heading: index ? undefined : '单效果信息',
      })),
    ]
  }

  return { area: trial.totalQty, money: isRetail ? trial.totalPrice : trial.totalMarkPrice, blocks: blocks() }
}

const twkNote = '【Corvale生活效果门店】不满1200元，以1200元结算。'

const areaFormula: TrialBlock['formula'] = [
  ['①产品线不足起做面积：', '各商品单价分别*各自面积+补差面积*订单最高商品单价；'],
  ['②产品线超过起做面积：', '各商品单价分别*各自面积。'],
]
const chargeFormula: TrialBlock['formula'] = [
  [
    '①产品线不足最低收费金额：',
    '单效果系列时，商品总额 = 最低收费金额；混合系列时，商品总额 = 最低收费金额较大者；',
  ],
  ['②产品线超过最低收费金额：', '各商品单价分别*各自面积。'],
]

function minimumAreaText({ eachLeastPfm, totalLeastPfm }: TrialEntry) {
  const each = sum([eachLeastPfm])
  const total = sum([totalLeastPfm])
  return [each > 0 && `每个（一个效果）最低平方米数：${each}`, total > 0 && `每单最低平方米数：${total}`]
    .filter(Boolean)
    .join('；')
}

/** Effects of the levels 尊享 and 畅享 share one minimum charge, together with the product lines in `sharingLines`. */
const sharingLevels = ['尊享', '畅享']
const sharingLines = artLines.filter(line => brandInfo[line].leastCharge === 'whole').map(productLineName)
const chargedTogether = `${[...sharingLevels, ...sharingLines].join('/')}信息`

function isChargedTogether({ companyFlag, goodsLevelType = '' }: EffectLine) {
  const { leastCharge } = artLineTraits(companyFlag)
  return leastCharge === 'whole' || (leastCharge === 'byLevel' && sharingLevels.includes(goodsLevelType))
}
