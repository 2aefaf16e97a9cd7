import { getProcedureAuth } from '@/core/trade/art-paint'
import { minus, sum, type Amount } from '@/core/texts/format'
import { saidIfRefused } from '@/core/server/refusals'
import { postForEnvelope, Refusal } from '@/core/server/request'
import { writeJson } from '@/platform/json'
import { goodsIdOf, type CartLine } from './cart'
import { buyerOf, type BudgetFor, type Buyer } from './goods'

// The server prices a budget as a trial. Small areas are topped up to the least that a line charges for: `trial…` in its
// names is what that adds.

export interface Trial {
  /** Whose prices it has. */
  buyer?: Buyer
  goodsList?: TrialGoods[]
  /** By product line, for all lines together, or by goods code for effects with a minimum charge of their own. */
  trialTotalInfoMap?: Record<string, TrialEntry>
  totalQty?: Amount
  totalPrice?: Amount
  totalMarkPrice?: Amount
}

export interface TrialGoods extends TopUp {
  id: number | string
  sku?: string
  vipPrice?: Amount
  styleId?: number
  area?: string
  colorNumber?: string
}

interface TopUp {
  trialQty?: Amount
  trialTotalMoney?: Amount
  trialTotalMarkMoney?: Amount
}

export interface TrialEntry extends TopUp {
  materialQty?: Amount
  totalMoney?: Amount
  totalMarkMoney?: Amount
  /** The least area of an effect, and of the order. */
  eachLeastPfm?: Amount
  totalLeastPfm?: Amount
  minCharge?: Amount
  /** The highest prices of a square metre: they count for the area that was added. */
  retailPrice?: Amount
  markPrice?: Amount
}

// Asking

/** Of the lines of an order the server takes only these. */
const orderFields =
  'area styleId id materialQty brandId colorNumber categoryId coverImageUri goodsName goodsSpecification goodsUnit imgPicture priceType retailPrice actualPrice sku styleName styleNumber threeDimensionPicture typeId typeName vipPrice workArea workCost companyFlag markPrice'.split(
    ' ',
  )
/** What only the app knows of a line. */
const ownFields =
  'lineId goodsStatus goodsLevelType proofingNo samplePlate constructorIds constructorNames constructorPhones isCheckStatement colorNumber0 isPlanned'.split(
    ' ',
  )

export interface TrialQuestion extends BudgetFor {
  /** With the line that the design of murals costs. */
  lines: CartLine[]
  /** The number of the order that exists. */
  depositOrderNo?: string
}

export async function askTrial({ lines, depositOrderNo, ...budget }: TrialQuestion) {
  const isOrder = Boolean(budget.orderInfo && !budget.proofingOrderInfo)
  const isIntent = budget.orderInfo?.status === 'TO_BE_CONFIRMED'
  const isSent = (name: string) => (isOrder ? orderFields.includes(name) : !ownFields.includes(name))
  const sent = lines.map(line => ({
    ...Object.fromEntries(Object.entries(line).filter(([name]) => isSent(name))),
    id: goodsIdOf(line.id),
    materialQty: line.materialQty || (isIntent && !isOrder ? 1 : 0),
    ...(isOrder && { actualPrice: line.actualPrice || 0 }),
    ...(getProcedureAuth(line.companyFlag) && {
      addProcedure: line.addProcedure || '0',
      subtractProcedure: line.subtractProcedure || '0',
    }),
  }))
  const buyer = buyerOf(budget)
  const fields = {
    ...buyer,
    goodsInfo: writeJson(sent),
    ...(depositOrderNo && { orderNo: depositOrderNo }),
  }
  const refused = '获取预算效果单失败，请重试!'
  const asked = postForEnvelope<Trial | undefined>('/app/artLacquer/trialArtOrderInfo', fields)
  const { content, ...envelope } = await saidIfRefused(asked, refused)
  // Nobody orders what was not priced.
  if (!content) throw new Refusal({ ...envelope, message: envelope.message || refused })
  return { ...content, buyer }
}

/** Whether it has the prices of whoever buys. */
export function isTrialFor(trial: Trial | undefined, budget: BudgetFor) {
  const { userId, identityType } = buyerOf(budget)
  const { buyer } = trial ?? {}
  return String(buyer?.userId) === String(userId) && String(buyer?.identityType) === String(identityType)
}

// Showing

/** Whether a record that the server made of the lines is about this one. */
export const isAbout = (
  { id, styleId = 0, area = '', colorNumber = '' }: TrialGoods,
  line: Pick<CartLine, 'id' | 'area' | 'colorNumber'>,
) => {
  const [, style = String(styleId)] = /_(\d+)/.exec(line.id) ?? []
  return (
    goodsIdOf(line.id) === String(id) &&
    style === String(styleId) &&
    (line.area ?? '') === area &&
    (line.colorNumber ?? '') === colorNumber
  )
}

const isToppedUp = ({ trialQty, trialTotalMoney, trialTotalMarkMoney }: TopUp) =>
  sum([trialQty]) !== 0 && (sum([trialTotalMoney]) !== 0 || sum([trialTotalMarkMoney]) !== 0)

/** Whether the trial has added to a line. */
export const hasTopUp = (trial: Trial | undefined, line: CartLine) =>
  trial?.goodsList?.some(goods => isToppedUp(goods) && isAbout(goods, line)) ?? false

/** Whether the store shows another price than the retail price. */
export const hasDiscount = ({ markPrice, retailPrice }: Pick<CartLine, 'markPrice' | 'retailPrice'>) =>
  sum([markPrice]) !== 0 && sum([retailPrice]) !== 0 && minus(markPrice, retailPrice) !== 0
