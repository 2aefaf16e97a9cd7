import { listIn } from '@/core/server/answers'
import type { Amount } from '@/core/texts/format'
import { orNothing, post, Refusal, type Page } from '@/core/server/request'
import { me } from '@/core/user'
import type { Sales } from '@/popups/customer/sales'
import { codeOfKind, type Customer, type Kind, type Owner } from './customer'
import type { Span } from './periods'

// What a customer bought in a period: he himself, and the customers whom he brought to the store.

/** Whose figures they are. */
export interface Buyer {
  cusId: Customer['cusId']
  kind: Kind
  /** His seller, when he isn't the user's own. */
  owner?: Owner
}

export interface Figures extends Sales {
  /** When he bought last. */
  justTime?: string
}

export interface Both<T> {
  own: T
  brought: T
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
  /** A customer whom he brought has ordered it. */
  isBrought?: boolean
}

export interface GoodsPage extends Page<BoughtGoods> {
  /** What the customers bought whom he brought could not be loaded. */
  lacksBrought?: boolean
}

/** Paint with levelling compound, and everything else. */
export type GoodsGroup = 'GQ' | 'QT'

function ask<T>({ cusId, kind, owner }: Buyer, { startTime, endTime }: Span, more: object) {
  const seller = owner && { userId: owner.empId }
  const fields = { ...me(), ...seller, cusId, startTime, endTime, cusType: codeOfKind(kind), ...more }
  return post<T | undefined>('/app/user/customer/sales', fields)
}

async function askFigures(buyer: Buyer, span: Span, designerId: Customer['cusId']) {
  const figures = await ask<Figures>(buyer, span, { designerId })
  if (!figures) throw new Refusal({ code: 0 })
  return figures
}

export async function figuresOf(buyer: Buyer, span: Span): Promise<Both<Figures>> {
  const [own, brought] = await Promise.all([
    askFigures(buyer, span, ''),
    askFigures(buyer, span, buyer.cusId),
  ])
  return { own, brought }
}

/**
 * When he bought last by himself, to the second. Figures of a period without purchases don't tell, and leave what was
 * known.
 */
export function lastPurchase(figures: Both<Figures> | undefined, known: string) {
  const time = figures?.own.justTime?.slice(0, 19) ?? ''
  return time > known ? time : known
}

async function askGoods(buyer: Buyer, span: Span, pageType: GoodsGroup, more: object): Promise<GoodsPage> {
  const fields = { queryType: 'home', pageType, ...more }
  const answer = await ask<{ appCusGdsSalesList?: BoughtGoods[]; pages?: number }>(buyer, span, fields)
  return { list: listIn(answer?.appCusGdsSalesList ?? []), pages: answer?.pages }
}

/** A page of the goods that he bought himself. */
export const goodsOf = (buyer: Buyer, span: Span, group: GoodsGroup, page: number, more: object = {}) =>
  askGoods(buyer, span, group, { ...more, page: page > 1 ? page : undefined })

/** The same; with the first page come all goods that the customers bought whom he brought. */
export async function allGoodsOf(buyer: Buyer, span: Span, group: GoodsGroup, page: number) {
  const own = goodsOf(buyer, span, group, page, { designerId: '' })
  if (page > 1) return own
  const [{ list = [], pages }, brought] = await Promise.all([
    own,
    orNothing(() => askGoods(buyer, span, group, { designerId: buyer.cusId })),
  ])
  const others = brought?.list?.map(goods => ({ ...goods, isBrought: true })) ?? []
  return { list: [...list, ...others], pages, lacksBrought: !brought }
}
