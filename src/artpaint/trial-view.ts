import {
  artLines,
  brandInfo,
  isArtLine,
  isDesignFee,
  lineOfFee,
  traitsOf,
  type ArtLine,
} from '@/core/trade/art-lines'
import { sum, times, type Amount } from '@/core/texts/format'
import { isTarnwick, isOfWestvale } from '@/core/rules'
import type { CartLine } from './cart'
import { isOfLevel, lineName } from './lines'
import { hasDiscount, type Trial, type TrialEntry } from './trial'

// What the server's trial says of a budget, in the words and numbers of the screen.

/** One part of a budget: what was entered, what was added to it, and both together. */
export interface TrialBlock {
  /** Above the first of several that belong together. */
  heading?: string
  title: string
  /** How its price is counted. */
  formula: [heading: string, text: string][]
  note?: string
  /** What is charged at least; nothing where the discount budget tells it. */
  rule?: string
  area: number
  money: number
  addedArea: number
  addedMoney: number
  /** How the added money came about. */
  explanation?: string
  /** What was designed for the customer. */
  designs?: { count: number; money: number }
  totalArea: number
  totalMoney: number
}

export interface TrialView {
  area: Amount
  money: Amount
  blocks: TrialBlock[]
}

/** A budget in words and numbers, at retail prices or at those that the store shows. */
export function viewOfTrial(trial: Trial, lines: CartLine[], isRetail: boolean): TrialView {
  const map = trial.trialTotalInfoMap ?? {}
  const price = isRetail ? 'retailPrice' : 'markPrice'

  function designsOf(flag: ArtLine | 'ALL') {
    const fees = lines.filter(line => (flag === 'ALL' ? isDesignFee(line) : lineOfFee(line) === flag))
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

  /** Brought up to a least area. */
  function areaBlock(flag: ArtLine | 'ALL', entry: TrialEntry) {
    const title = flag === 'ALL' ? '全屋信息' : `${lineName(flag)}信息`
    const shown = block(entry, { title, formula: areaFormula }, designsOf(flag))
    const highest = isOfWestvale() ? '订单最高单价' : '该产品线最高单价'
    const isAdded = sum([entry.trialTotalMoney]) !== 0 || sum([entry.trialTotalMarkMoney]) !== 0
    return {
      ...shown,
      note: traitsOf(flag).hasTarnwicksLeast && isTarnwick() ? twkNote : undefined,
      rule: leastAreas(entry),
      explanation: isAdded
        ? `补单金额(${shown.addedMoney}) = 补单面积(${shown.addedArea}) x ${highest}(${sum([entry[price]])})`
        : undefined,
    }
  }

  /** Brought up to a minimum charge, which holds for retail prices: others are explained by the discount budget. */
  function chargeBlock(title: string, entry: TrialEntry, isCharged: (line: CartLine) => boolean) {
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
    const isCharged = (line: CartLine) =>
      line.sku === sku &&
      traitsOf(line.companyFlag).leastCharge === 'byLevel' &&
      line.goodsLevelType === '单效果'
    return chargeBlock(sku + (name ? `（${name}）` : ''), entry, isCharged)
  }

  function blocks() {
    if (map.ALL) return isOfWestvale() ? [areaBlock('ALL', map.ALL)] : []
    const effects = Object.keys(map).filter(
      key => !isArtLine(key) && !/^(GQ|TOTAL1)$/.test(key) && !isOfLevel(key),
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

function leastAreas({ eachLeastPfm, totalLeastPfm }: TrialEntry) {
  const each = sum([eachLeastPfm])
  const total = sum([totalLeastPfm])
  return [each > 0 && `每个（一个效果）最低平方米数：${each}`, total > 0 && `每单最低平方米数：${total}`]
    .filter(Boolean)
    .join('；')
}

/** These levels share a least sum, and with them the lines that have one as a whole. */
const sharingLevels = ['尊享', '畅享']
const sharingLines = artLines.filter(line => brandInfo[line].leastCharge === 'whole').map(lineName)
const chargedTogether = `${[...sharingLevels, ...sharingLines].join('/')}信息`

function isChargedTogether({ companyFlag, goodsLevelType = '' }: CartLine) {
  const { leastCharge } = traitsOf(companyFlag)
  return leastCharge === 'whole' || (leastCharge === 'byLevel' && sharingLevels.includes(goodsLevelType))
}
