import { parseList } from '@/core/server/answers'
import { artLines, artLineTraits, type ArtLine } from '@/core/trade/art-lines'
import { artGoodsUnit } from '@/core/trade/constants'
import { post, Refusal, type ListPage } from '@/core/server/request'
import { showsGoodsLevels } from '@/core/rules'
import { withPriceListStore, withIdsOfServedFirm } from '@/core/user/staff'
import { me } from '@/core/user'
import { alert } from '@/platform/dialogs'
import { effectIdOf, goodsIdOf, type EffectLine, type Effect } from './cart'
import type { ArtPaintOrder } from './order'

// The effects that the company sells, at the prices of a certain customer.

/** The customer for whom the server finds prices. */
export interface BuyerIdentity {
  userId?: number | string
  identityType?: number | string
}

/** What a budget is made for. Without any of these fields, it is for a new order. */
export interface BudgetContext {
  /** The customer who pays. Missing until this is known. */
  buyer?: BuyerIdentity
  orderInfo?: BudgetOrder
  /** The customer's request for sample boards, if the budget is made from it. */
  proofingOrderInfo?: ProofingOrder
}

export type BudgetOrder = Partial<ArtPaintOrder>

export interface ProofingOrder {
  baseInfo?: {
    customerType?: string
    customerId?: number | string
    customerStoreId?: number | string
    customerStoreName?: string
    customerName?: string
  }
  goodsList?: { samplePlate?: string; colorNumber?: string }[]
}

export const isDecorationFirm = (kind: string | undefined) => kind === 'XZ' || kind === 'DZ'

const settledKinds: Partial<Record<string, string>> = {
  HY: 'MEMBER',
  LS: 'MEMBER',
  XZ: 'COMPANY',
  DZ: 'COMPANY-DZ',
}
/** Returns the customer type that settlements use. An unknown type stays as it is: it must not count as a member. */
export const settlementCustomerType = (kind?: string) => settledKinds[kind || 'HY'] ?? kind

/**
 * Returns the customer whose prices count: the one for whom the budget is made, or else the one whom the user
 * serves.
 */
export function budgetBuyer({ buyer, orderInfo: order, proofingOrderInfo }: BudgetContext): BuyerIdentity {
  if (buyer) return buyer
  const { customerType, customerId } = proofingOrderInfo?.baseInfo ?? {}
  if (isDecorationFirm(customerType)) return { userId: customerId, identityType: '2' }
  if (!order) return withIdsOfServedFirm(me())
  return isDecorationFirm(order.cusType)
    ? { userId: order.customerId, identityType: '2' }
    : { userId: order.creatorId, identityType: order.creatorIdentityType }
}

interface EffectSearch extends BudgetContext {
  /**
   * `GQ` finds the deposit that an intent order contains in place of effects. If the field is missing, the search
   * covers all product lines.
   */
  companyFlag?: ArtLine | 'GQ'
  goodsInfo?: string
  /** The effects in the cart. Those of an order are found even if they are no longer sold. */
  cart?: EffectLine[]
}

/** Asks the server for all effects of a product line, or for those that match a search. */
export async function loadEffects({ companyFlag, goodsInfo, cart = [], ...budget }: EffectSearch) {
  const ordered = budget.orderInfo ? cart.filter(line => line.companyFlag === companyFlag) : []
  const ids = [...new Set(ordered.map(({ id }) => goodsIdOf(id)))]
  const styles = ordered.flatMap(({ id }) => /_(\d+)/.exec(id)?.[1] ?? [])
  const { customerType, customerStoreId } = budget.proofingOrderInfo?.baseInfo ?? {}
  const fields = {
    ...budgetBuyer(budget),
    ...(isDecorationFirm(customerType) && { storeId: customerStoreId }),
    page: 1,
    size: 999999,
    ...(companyFlag && { companyFlag }),
    ...(goodsInfo && { goodsInfo }),
    ...(ids.length && { gids: JSON.stringify(ids) }),
    ...(styles.length && { styleIds: JSON.stringify([...new Set(styles)]) }),
  }
  const sold = await post<ListPage<SentEffect> | undefined>(
    '/app/artLacquer/goods',
    withPriceListStore(fields),
  )
  const hasLevels = showsGoodsLevels()
  return parseList(sold?.list ?? []).map((goods): Effect => {
    const flag = goods.companyFlag ?? (companyFlag as ArtLine)
    return {
      ...goods,
      id: artLineTraits(flag).isMural ? `${goods.id}_${goods.styleId ?? 0}` : String(goods.id),
      companyFlag: flag,
      goodsLevelType: hasLevels ? goods.goodsLevelType : '',
      goodsUnit: normalizeAreaUnit(goods.goodsUnit),
      goodsSpecification: normalizeAreaUnit(goods.goodsSpecification),
    }
  })
}

export type SentEffect = Partial<Omit<Effect, 'id'>> & { id: number }

/**
 * Returns a line of the cart with the present data of its effect. With `keepsPrices` the line keeps the
 * prices at which it was ordered.
 */
export function withCurrentData(line: EffectLine, effect: Effect, keepsPrices: boolean): EffectLine {
  const { markPrice, retailPrice, vipPrice, goodsSpecification, goodsStatus } = effect
  return {
    ...line,
    markPrice,
    ...(!keepsPrices && { retailPrice, vipPrice }),
    goodsSpecification,
    goodsStatus,
    // An order's lines may lack the pictures, the style and the level.
    imgPicture: line.imgPicture || effect.imgPicture,
    threeDimensionPicture: line.threeDimensionPicture || effect.threeDimensionPicture,
    styleName: line.styleName || effect.styleName,
    goodsLevelType: line.goodsLevelType || effect.goodsLevelType,
  }
}

export function effectsNotFoundText(names: (string | undefined)[]) {
  const missing = new Set(names.map(name => `【${name || '--'}】`))
  return missing.size ? `没有找到${[...missing].join('')}，可能已下架！` : ''
}

type PricingContext = BudgetContext & { depositOrderNo?: string }

async function findPrices(lines: EffectLine[], budget: PricingContext) {
  const flags = [...new Set(lines.map(({ companyFlag }) => companyFlag))]
  const answers = await Promise.all(
    flags.map(companyFlag => loadEffects({ ...budget, companyFlag, cart: lines })),
  )
  const known = new Map(answers.flat().map(effect => [effect.id, effect]))
  const all = lines.map(line => {
    const effect = known.get(effectIdOf(line.id))
    return { line: effect ? withCurrentData(line, effect, Boolean(budget.depositOrderNo)) : line, effect }
  })
  // A line of an existing order stays, even if its effect is no longer sold.
  const isMissing = ({ line, effect }: (typeof all)[number]) => !effect && !line.lineId
  return {
    sold: all.filter(one => !isMissing(one)).map(({ line }) => line),
    problem: effectsNotFoundText(all.filter(isMissing).map(({ line }) => line.goodsName)),
  }
}

/**
 * Returns the lines at their present prices for this customer, who may have changed since the effects were
 * chosen. Throws if an effect is no longer sold.
 */
export async function priceEffects(lines: EffectLine[], budget: PricingContext) {
  const { sold, problem } = await findPrices(lines, budget)
  if (problem) throw new Refusal({ code: 0, message: problem })
  return sold
}

/**
 * Returns the lines at their present prices. Leaves out effects that are no longer sold, and tells the user which: a
 * list that contains them gets no prices at all.
 */
export async function priceAvailableEffects(lines: EffectLine[], budget: PricingContext) {
  const { sold, problem } = await findPrices(lines, budget)
  if (problem) await alert(problem, { title: '提示' })
  return sold
}

/** Returns the unit as 平米. The server writes it in several ways. */
export const normalizeAreaUnit = (unit?: string) => unit?.replace(/^(M²|m²|㎡|平方)$/, artGoodsUnit)

// Some effects can be designed for a customer. Each designed line costs a fee, which the cart holds as separate goods.

/** Counts the lines that are designed for the customer, in all product lines or only in `flags`. */
export const countCustomDesigns = (lines: { sku?: string }[], flags = artLines) =>
  lines.filter(({ sku }) => sku && flags.some(flag => artLineTraits(flag).design?.sku === sku)).length

/** The design fee of each product line. Undefined where the store charges none. */
export type DesignFees = Partial<Record<ArtLine, Effect | EffectLine | undefined>>

/** Doesn't ask again for the fees in `known`. */
export async function loadDesignFees(lines: EffectLine[], budget: BudgetContext, known: DesignFees = {}) {
  const asked = artLines.filter(flag => !(flag in known) && countCustomDesigns(lines, [flag]))
  const answers = asked.map(async companyFlag => {
    const goodsInfo = artLineTraits(companyFlag).design?.fee
    const found = await loadEffects({ ...budget, companyFlag, goodsInfo })
    return [companyFlag, found.findLast(({ sku }) => sku === goodsInfo)]
  })
  return { ...known, ...Object.fromEntries(await Promise.all(answers)) } as DesignFees
}

/** Empty if no effect is designed for the customer. */
export const designFeeLines = (fees: DesignFees, lines: EffectLine[]): EffectLine[] =>
  artLines.flatMap(flag => {
    const count = countCustomDesigns(lines, [flag])
    const fee = fees[flag]
    return fee && count ? { ...fee, area: '无', materialQty: count } : []
  })
