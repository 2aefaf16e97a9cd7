import { parseList } from '@/core/server/answers'
import type { Amount } from '@/core/texts/format'
import { orNothing, post, Refusal, type ListPage } from '@/core/server/request'
import { me } from '@/core/user'
import type { SalesTotals } from '@/popups/customer/sales'
import { customerTypeCode, type Customer, type CustomerKind, type OtherSeller } from './customer'
import type { DaySpan } from './periods'

/** A customer whose purchases are loaded. */
export interface Purchaser {
  cusId: Customer['cusId']
  kind: CustomerKind
  /** The customer's seller, if this is not the user. */
  owner?: OtherSeller
}

export interface PurchaseFigures extends SalesTotals {
  /** The time of the last purchase. */
  justTime?: string
}

/**
 * The purchases of a customer (`own`), and those of the people whom this customer brought to the store (`referred`).
 */
export interface OwnAndReferred<T> {
  own: T
  referred: T
}

export interface BoughtGoods {
  gid: number | string
  coverImageUri?: string
  skuName?: string
  sku?: string
  goodsUnit?: string
  specificationType?: string
  orderQty?: Amount
  financialSales?: Amount
  /** Whether a referred person has bought the goods. */
  isReferred?: boolean
}

export interface BoughtGoodsPage extends ListPage<BoughtGoods> {
  /** The goods that referred people bought could not be loaded. */
  lacksReferred?: boolean
}

/** `GQ`: paint and levelling compound. `QT`: all other goods. */
export type BoughtGoodsGroup = 'GQ' | 'QT'

function askForSales<T>({ cusId, kind, owner }: Purchaser, { startTime, endTime }: DaySpan, more: object) {
  const seller = owner && { userId: owner.empId }
  const fields = { ...me(), ...seller, cusId, startTime, endTime, cusType: customerTypeCode(kind), ...more }
  return post<T | undefined>('/app/user/customer/sales', fields)
}

async function askFigures(buyer: Purchaser, span: DaySpan, designerId: Customer['cusId']) {
  const figures = await askForSales<PurchaseFigures>(buyer, span, { designerId })
  if (!figures) throw new Refusal({ code: 0 })
  return figures
}

export async function findPurchaseFigures(
  buyer: Purchaser,
  span: DaySpan,
): Promise<OwnAndReferred<PurchaseFigures>> {
  const [own, referred] = await Promise.all([
    askFigures(buyer, span, ''),
    askFigures(buyer, span, buyer.cusId),
  ])
  return { own, referred }
}

/**
 * Returns the time of the customer's own last purchase: the time in `figures`, or `known` if that is later. The server
 * sends no time for a period without purchases.
 */
export function lastPurchaseTime(figures: OwnAndReferred<PurchaseFigures> | undefined, known: string) {
  const time = figures?.own.justTime?.slice(0, 19) ?? ''
  return time > known ? time : known
}

async function askGoods(
  buyer: Purchaser,
  span: DaySpan,
  pageType: BoughtGoodsGroup,
  more: object,
): Promise<BoughtGoodsPage> {
  const fields = { queryType: 'home', pageType, ...more }
  const answer = await askForSales<{ appCusGdsSalesList?: BoughtGoods[]; pages?: number }>(
    buyer,
    span,
    fields,
  )
  return { list: parseList(answer?.appCusGdsSalesList ?? []), pages: answer?.pages }
}

/** Leaves out what referred people bought. */
export const findBoughtGoods = (
  buyer: Purchaser,
  span: DaySpan,
  group: BoughtGoodsGroup,
  page: number,
  more: object = {},
) => askGoods(buyer, span, group, { ...more, page: page > 1 ? page : undefined })

/** The first page also contains all goods that referred people bought. */
export async function findOwnAndReferredPurchases(
  buyer: Purchaser,
  span: DaySpan,
  group: BoughtGoodsGroup,
  page: number,
) {
  const own = findBoughtGoods(buyer, span, group, page, { designerId: '' })
  if (page > 1) return own
  const [{ list = [], pages }, referred] = await Promise.all([
    own,
    orNothing(() => askGoods(buyer, span, group, { designerId: buyer.cusId })),
  ])
  const others = referred?.list?.map(goods => ({ ...goods, isReferred: true })) ?? []
  return { list: [...list, ...others], pages, lacksReferred: !referred }
}
