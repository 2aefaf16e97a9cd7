import { workStepChangeRight } from '@/core/trade/art-paint'
import { minus, sum, type Amount } from '@/core/texts/format'
import { withDefaultReason } from '@/core/server/refusals'
import { postForEnvelope, Refusal } from '@/core/server/request'
import { writeJson } from '@/platform/json'
import { goodsIdOf, type EffectLine } from './cart'
import { budgetBuyer, type BudgetContext, type BuyerIdentity } from './goods'

// The server calculates the price of a budget, which it calls a trial. It raises small areas to the minimum
// of the product line: `trialQty`, `trialTotalMoney` and `trialTotalMarkMoney` are what it adds.

export interface Trial {
  /** The customer whose prices the trial uses. */
  buyer?: BuyerIdentity
  goodsList?: TrialGoods[]
  /**
   * The keys are product lines, `ALL`, `TOTAL1` for the effects that share a minimum charge, or the goods code of an
   * effect that has its own.
   */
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
  /** The minimum area of each effect, in square metres. */
  eachLeastPfm?: Amount
  /** The minimum area of the whole order, in square metres. */
  totalLeastPfm?: Amount
  minCharge?: Amount
  /** The highest price per square metre. The added area is charged at this price. */
  retailPrice?: Amount
  markPrice?: Amount
}

// Request

/** The only fields that the server accepts for a line of an order. */
const orderLineFields =
  'area styleId id materialQty brandId colorNumber categoryId coverImageUri goodsName goodsSpecification goodsUnit imgPicture priceType retailPrice actualPrice sku styleName styleNumber threeDimensionPicture typeId typeName vipPrice workArea workCost companyFlag markPrice'.split(
    ' ',
  )
const appOnlyFields =
  'lineId goodsStatus goodsLevelType proofingNo samplePlate constructorIds constructorNames constructorPhones isCheckStatement colorNumber0 isPlanned'.split(
    ' ',
  )

export interface TrialRequest extends BudgetContext {
  /** The effects, and the lines that charge the design fees. */
  lines: EffectLine[]
  /** The number of the existing order. */
  depositOrderNo?: string
}

export async function loadTrial({ lines, depositOrderNo, ...budget }: TrialRequest) {
  const isOrder = Boolean(budget.orderInfo && !budget.proofingOrderInfo)
  const isIntent = budget.orderInfo?.status === 'TO_BE_CONFIRMED'
  const isSent = (name: string) => (isOrder ? orderLineFields.includes(name) : !appOnlyFields.includes(name))
  const sent = lines.map(line => ({
    ...Object.fromEntries(Object.entries(line).filter(([name]) => isSent(name))),
    id: goodsIdOf(line.id),
    materialQty: line.materialQty || (isIntent && !isOrder ? 1 : 0),
    ...(isOrder && { actualPrice: line.actualPrice || 0 }),
    ...(workStepChangeRight(line.companyFlag) && {
      addProcedure: line.addProcedure || '0',
      subtractProcedure: line.subtractProcedure || '0',
    }),
  }))
  const buyer = budgetBuyer(budget)
  const fields = {
    ...buyer,
    goodsInfo: writeJson(sent),
    ...(depositOrderNo && { orderNo: depositOrderNo }),
  }
  const refused = '获取预算效果单失败，请重试!'
  const asked = postForEnvelope<Trial | undefined>('/app/artLacquer/trialArtOrderInfo', fields)
  const { content, ...envelope } = await withDefaultReason(asked, refused)
  // Without content in the answer there are no prices, and the effects can't be ordered.
  if (!content) throw new Refusal({ ...envelope, message: envelope.message || refused })
  return { ...content, buyer }
}

/** Whether the trial uses the prices of the customer who buys. */
export function isTrialForBuyer(trial: Trial | undefined, budget: BudgetContext) {
  const { userId, identityType } = budgetBuyer(budget)
  const { buyer } = trial ?? {}
  return String(buyer?.userId) === String(userId) && String(buyer?.identityType) === String(identityType)
}

// Display

/** Whether these goods in the server's answer belong to this line of the cart. */
export const isTrialGoodsOf = (
  { id, styleId = 0, area = '', colorNumber = '' }: TrialGoods,
  line: Pick<EffectLine, 'id' | 'area' | 'colorNumber'>,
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

export const hasTopUp = (trial: Trial | undefined, line: EffectLine) =>
  trial?.goodsList?.some(goods => isToppedUp(goods) && isTrialGoodsOf(goods, line)) ?? false

/** Whether the shop shows another price than the retail price. */
export const hasDiscount = ({ markPrice, retailPrice }: Pick<EffectLine, 'markPrice' | 'retailPrice'>) =>
  sum([markPrice]) !== 0 && sum([retailPrice]) !== 0 && minus(markPrice, retailPrice) !== 0
