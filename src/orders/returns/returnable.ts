import type { Amount } from '@/core/format'
import { postForEnvelope, Refusal } from '@/core/request'
import { me } from '@/core/user'

// The goods of an order that can be returned, and what of them the customer gives back.

export interface ApplicationExtras {
  orderNo: string
  /** The customer, where the order names one. */
  cusId?: number | string
  /** How the goods came, as a code or in words. */
  deliveryType?: string
  /** They were shipped under the contract of a building project. */
  isEngineeringOrder?: boolean
  /** An earlier return that is repeated. */
  returnNo?: string
}

/** A line of the order of which something can still be returned. */
export interface SentLine {
  /** Of the line, not of its goods. */
  id: number | string
  sku?: string
  skuName?: string
  goodsUnit?: string
  goodsSpecification?: string
  coverImageUri?: string
  /** "GOODS" or another kind of line. */
  goodsLine?: string
  returnableQuantity?: number
  /** What an earlier return had of it. */
  selectedReturnableQuantity?: number
  /** How many of these a group of its promotion has. */
  groupQty?: number
  /** The promotion, or the contract, under which it was sold; "0" for none. */
  promotionId?: number | string
  /** What the customer gets back for one. */
  returnPrice?: Amount
}

/** The goods of a promotion that counts for the whole order, or those that were sold without one. */
export interface SentGroup {
  promotionId: number | string
  actName?: string
  isPromotion?: boolean
  /** How many groups can still be returned. */
  groupNumberAble?: number
  returnOrderGoodsList?: SentLine[]
}

export interface ReturnLine extends SentLine {
  /** How many the customer gives back. */
  quantity: number
}

export interface GoodsGroup {
  title?: string
  /** Sold in a promotion, or under a contract. */
  isPromotion: boolean
  /** The promotion whose goods come back together, and how many groups of them do. */
  whole?: { promotionId: number | string; count: number; max?: number }
  lines: ReturnLine[]
}

/** How many of each line have been chosen before. */
type Choice = Map<SentLine['id'], number>

export const choiceOf = (groups: GoodsGroup[] = []): Choice =>
  new Map(groups.flatMap(({ lines }) => lines.map(({ id, quantity }) => [id, quantity])))

/**
 * What can be returned. At first that is chosen which an earlier return had; later what the user has chosen since, as
 * far as it is still there.
 */
export async function findGoods(
  { orderNo, returnNo, isEngineeringOrder }: ApplicationExtras,
  byGroup: boolean,
  chosen: Choice,
) {
  const [path, fields] = returnNo
    ? ['/app/returnOrder/second/goods/returnableAgain', { retuenOrderNo: returnNo }]
    : [
        byGroup ? '/app/returnOrder/second/goods/returnable' : '/app/returnOrder/goods/returnable',
        { orderNumber: orderNo },
      ]
  const envelope = await postForEnvelope<SentGroup[] | SentLine[]>(path, { ...me(), ...fields })
  if (!envelope.content?.length) throw new Refusal(envelope)
  const groups = byGroup
    ? (envelope.content as SentGroup[]).map(group => toGroup(group, chosen))
    : splitLines(
        (envelope.content as SentLine[]).map(line => toLine(line, chosen)),
        isEngineeringOrder ? '合同商品' : '促销商品',
      )
  return groups.filter(({ lines }) => lines.length)
}

function toLine(line: SentLine, chosen: Choice): ReturnLine {
  const wanted = chosen.get(line.id) ?? (Number(line.selectedReturnableQuantity) || 0)
  return { ...line, quantity: Math.min(wanted, line.returnableQuantity ?? wanted) }
}

function toGroup(sent: SentGroup, chosen: Choice): GoodsGroup {
  const { promotionId, actName: title, isPromotion = false, groupNumberAble: max } = sent
  const lines = (sent.returnOrderGoodsList ?? []).map(line => toLine(line, chosen))
  if (!isPromotion) return { title, isPromotion, lines }
  const group = { title, isPromotion, whole: { promotionId, count: 0, max }, lines }
  const counts = lines.map(({ quantity, groupQty = 1 }) => Math.floor(quantity / groupQty))
  chooseGroups(group, Math.min(...counts, max ?? Infinity))
  return group
}

/** The goods of a group come back together. */
export function chooseGroups({ whole, lines }: GoodsGroup, count: number) {
  whole!.count = count
  for (const line of lines) line.quantity = count * (line.groupQty ?? 1)
}

function splitLines(lines: ReturnLine[], title: string): GoodsGroup[] {
  const isPromotion = ({ promotionId }: SentLine) => Boolean(promotionId) && String(promotionId) !== '0'
  const promoted = lines.filter(isPromotion)
  return [
    { title, isPromotion: true, lines: promoted },
    {
      title: promoted.length ? `非${title}` : undefined,
      isPromotion: false,
      lines: lines.filter(line => !isPromotion(line)),
    },
  ]
}

/** The lines of each group whose name or code holds a text. What comes back together stays together. */
export function searchGoods(groups: GoodsGroup[], text: string) {
  const holds = (value = '') => value.toLowerCase().includes(text.toLowerCase())
  return groups
    .map(group => {
      const named = group.lines.filter(({ skuName }) => holds(skuName))
      const coded = group.lines.filter(({ sku, skuName }) => holds(sku) && !holds(skuName))
      const found = [...named, ...coded]
      return { group, lines: group.whole && found.length ? group.lines : found }
    })
    .filter(({ lines }) => lines.length)
}

export const chosenLines = (groups: GoodsGroup[]) =>
  groups.flatMap(({ lines }) => lines.filter(({ quantity }) => quantity > 0))
