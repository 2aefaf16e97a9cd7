import { listIn } from '@/core/server/answers'
import { artLines, traitsOf, type ArtLine } from '@/core/trade/art-lines'
import { artGoodsUnit } from '@/core/trade/constants'
import { post, Refusal, type Page } from '@/core/server/request'
import { showsGoodsLevels } from '@/core/rules'
import { atChosenStore, forServedCustomer } from '@/core/user/staff'
import { me } from '@/core/user'
import { alert } from '@/platform/dialogs'
import { effectIdOf, goodsIdOf, type CartLine, type Effect } from './cart'
import type { ArtPaintOrder } from './order'

// The effects that the company sells, at the prices of whoever buys them.

/** By this the server finds prices. */
export interface Buyer {
  userId?: number | string
  identityType?: number | string
}

/** What a budget is made for, beside a new order. */
export interface BudgetFor {
  /** Once it is known who pays. */
  buyer?: Buyer
  /** An order that exists. */
  orderInfo?: PricedOrder
  /** A request for sample boards that becomes an order. */
  proofingOrderInfo?: ProofingOrder
}

export type PricedOrder = Partial<ArtPaintOrder>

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

export const isFirm = (kind: string | undefined) => kind === 'XZ' || kind === 'DZ'

const settledKinds: Partial<Record<string, string>> = {
  HY: 'MEMBER',
  LS: 'MEMBER',
  XZ: 'COMPANY',
  DZ: 'COMPANY-DZ',
}
/** How settlements call the kind of an order's customer. A new one goes back as it came: he is no member. */
export const settledKind = (kind?: string) => settledKinds[kind || 'HY'] ?? kind

/** Whose prices count: those of the customer it is for, else of whom the user serves. */
export function buyerOf({ buyer, orderInfo: order, proofingOrderInfo }: BudgetFor): Buyer {
  if (buyer) return buyer
  const { customerType, customerId } = proofingOrderInfo?.baseInfo ?? {}
  if (isFirm(customerType)) return { userId: customerId, identityType: '2' }
  if (!order) return forServedCustomer(me())
  return isFirm(order.cusType)
    ? { userId: order.customerId, identityType: '2' }
    : { userId: order.creatorId, identityType: order.creatorIdentityType }
}

interface Question extends BudgetFor {
  /** "GQ" holds what stands for an intent order. Without it the search goes through all product lines. */
  companyFlag?: ArtLine | 'GQ'
  goodsInfo?: string
  /** What is in the cart. Effects of an order are listed even when they are no longer sold. */
  cart?: CartLine[]
}

/** A whole product line, or what a search finds in it. */
export async function effects({ companyFlag, goodsInfo, cart = [], ...budget }: Question) {
  const ordered = budget.orderInfo ? cart.filter(line => line.companyFlag === companyFlag) : []
  const ids = [...new Set(ordered.map(({ id }) => goodsIdOf(id)))]
  const styles = ordered.flatMap(({ id }) => /_(\d+)/.exec(id)?.[1] ?? [])
  const { customerType, customerStoreId } = budget.proofingOrderInfo?.baseInfo ?? {}
  const fields = {
    ...buyerOf(budget),
    ...(isFirm(customerType) && { storeId: customerStoreId }),
    page: 1,
    size: 999999,
    ...(companyFlag && { companyFlag }),
    ...(goodsInfo && { goodsInfo }),
    ...(ids.length && { gids: JSON.stringify(ids) }),
    ...(styles.length && { styleIds: JSON.stringify([...new Set(styles)]) }),
  }
  const sold = await post<Page<SentEffect> | undefined>('/app/artLacquer/goods', atChosenStore(fields))
  const hasLevels = showsGoodsLevels()
  return listIn(sold?.list ?? []).map((goods): Effect => {
    const flag = goods.companyFlag ?? (companyFlag as ArtLine)
    return {
      ...goods,
      id: traitsOf(flag).isMural ? `${goods.id}_${goods.styleId ?? 0}` : String(goods.id),
      companyFlag: flag,
      goodsLevelType: hasLevels ? goods.goodsLevelType : '',
      goodsUnit: squareMetres(goods.goodsUnit),
      goodsSpecification: squareMetres(goods.goodsSpecification),
    }
  })
}

export type SentEffect = Partial<Omit<Effect, 'id'>> & { id: number }

/** A line of the cart with what its effect costs now. Effects of an order keep the prices they were ordered at. */
export function renewed(line: CartLine, effect: Effect, keepsPrices: boolean): CartLine {
  const { markPrice, retailPrice, vipPrice, goodsSpecification, goodsStatus } = effect
  return {
    ...line,
    markPrice,
    ...(!keepsPrices && { retailPrice, vipPrice }),
    goodsSpecification,
    goodsStatus,
    // An order may lack these.
    imgPicture: line.imgPicture || effect.imgPicture,
    threeDimensionPicture: line.threeDimensionPicture || effect.threeDimensionPicture,
    styleName: line.styleName || effect.styleName,
    goodsLevelType: line.goodsLevelType || effect.goodsLevelType,
  }
}

/** Nothing when all that was looked for is still sold. */
export function missingText(names: (string | undefined)[]) {
  const missing = new Set(names.map(name => `【${name || '--'}】`))
  return missing.size ? `没有找到${[...missing].join('')}，可能已下架！` : ''
}

type PricedFor = BudgetFor & { depositOrderNo?: string }

async function priced(lines: CartLine[], budget: PricedFor) {
  const flags = [...new Set(lines.map(({ companyFlag }) => companyFlag))]
  const answers = await Promise.all(
    flags.map(companyFlag => effects({ ...budget, companyFlag, cart: lines })),
  )
  const known = new Map(answers.flat().map(effect => [effect.id, effect]))
  const all = lines.map(line => {
    const effect = known.get(effectIdOf(line.id))
    return { line: effect ? renewed(line, effect, Boolean(budget.depositOrderNo)) : line, effect }
  })
  // What an order holds is sold.
  const isMissing = ({ line, effect }: (typeof all)[number]) => !effect && !line.lineId
  return {
    sold: all.filter(one => !isMissing(one)).map(({ line }) => line),
    problem: missingText(all.filter(isMissing).map(({ line }) => line.goodsName)),
  }
}

/** Lines at what they cost this customer now: he may be another one than when they were chosen. */
export async function withPrices(lines: CartLine[], budget: PricedFor) {
  const { sold, problem } = await priced(lines, budget)
  if (problem) throw new Refusal({ code: 0, message: problem })
  return sold
}

/** The same without what is no longer sold: nothing else would get a price with it. The user reads what that is. */
export async function stillSold(lines: CartLine[], budget: PricedFor) {
  const { sold, problem } = await priced(lines, budget)
  if (problem) await alert(problem, { title: '提示' })
  return sold
}

/** The server writes the unit in several ways. */
export const squareMetres = (unit?: string) => unit?.replace(/^(M²|m²|㎡|平方)$/, artGoodsUnit)

// Some effects can be designed for a customer. Each such line costs a fee, which is goods of its own.

/** How many lines are designed for the customer, of all product lines or of one. */
export const designCount = (lines: { sku?: string }[], flags = artLines) =>
  lines.filter(({ sku }) => sku && flags.some(flag => traitsOf(flag).design?.sku === sku)).length

/** What a design costs, by product line; nothing where the store takes no fee. */
export type DesignFees = Partial<Record<ArtLine, Effect | CartLine | undefined>>

/** What the designs among these lines cost this customer; what is known already is not asked for again. */
export async function designFees(lines: CartLine[], budget: BudgetFor, known: DesignFees = {}) {
  const asked = artLines.filter(flag => !(flag in known) && designCount(lines, [flag]))
  const answers = asked.map(async companyFlag => {
    const goodsInfo = traitsOf(companyFlag).design?.fee
    const found = await effects({ ...budget, companyFlag, goodsInfo })
    return [companyFlag, found.findLast(({ sku }) => sku === goodsInfo)]
  })
  return { ...known, ...Object.fromEntries(await Promise.all(answers)) } as DesignFees
}

/** The lines of the fees, as far as there is something to pay for. */
export const feeLines = (fees: DesignFees, lines: CartLine[]): CartLine[] =>
  artLines.flatMap(flag => {
    const count = designCount(lines, [flag])
    const fee = fees[flag]
    return fee && count ? { ...fee, area: '无', materialQty: count } : []
  })
