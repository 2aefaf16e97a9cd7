import { listIn, namedIn, withFlags, withNumbers } from '@/core/server/answers'
import type { Amount } from '@/core/texts/format'
import { postForEnvelope, Refusal } from '@/core/server/request'
import { holdsInAnyCase } from '@/core/entry/search'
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

/** Goods that belong together, as far as something of them can still be returned. */
interface Group<Line> {
  title?: string
  /** Sold in a promotion, or under a contract. */
  isPromotion: boolean
  lines: Line[]
}
export interface ReturnableGroup extends Group<SentLine> {
  /** The promotion whose goods come back together. */
  whole?: { promotionId: number | string; max?: number }
}

/** A line, with how many of it the customer gives back. */
export interface ReturnLine extends SentLine {
  quantity: number
}
export interface GoodsGroup extends Group<ReturnLine> {
  whole?: ReturnableGroup['whole'] & { count: number }
}

export async function findGoods(
  { orderNo, returnNo, isEngineeringOrder }: ApplicationExtras,
  byGroup: boolean,
): Promise<ReturnableGroup[]> {
  const [path, fields] = returnNo
    ? ['/app/returnOrder/second/goods/returnableAgain', { retuenOrderNo: returnNo }]
    : [
        byGroup ? '/app/returnOrder/second/goods/returnable' : '/app/returnOrder/goods/returnable',
        { orderNumber: orderNo },
      ]
  const envelope = await postForEnvelope<SentGroup[] | SentLine[]>(path, { ...me(), ...fields })
  const quantities = ['groupNumberAble', 'groupQty', 'returnableQuantity']
  const content = withFlags(withNumbers(envelope.content ?? [], quantities), ['isPromotion'])
  const sent = listIn<SentGroup | SentLine>(content)
  if (!sent.length) throw new Refusal(envelope)
  const groups = byGroup
    ? (sent as SentGroup[]).map(toGroup)
    : splitLines(namedIn(sent as SentLine[], 'id'), isEngineeringOrder ? '合同商品' : '促销商品')
  return groups.filter(({ lines }) => lines.length)
}

function toGroup(sent: SentGroup): ReturnableGroup {
  const { promotionId, actName: title, isPromotion = false, groupNumberAble: max } = sent
  const whole = isPromotion ? { promotionId, max } : undefined
  const lines = namedIn(sent.returnOrderGoodsList, 'id')
  // What comes back together does so whole.
  const isBroken = whole && lines.length < listIn(sent.returnOrderGoodsList ?? []).length
  return { title, isPromotion, whole, lines: isBroken ? [] : lines }
}

function splitLines(lines: SentLine[], title: string): ReturnableGroup[] {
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

/** How many an earlier return had of a line: these are proposed when it is repeated. */
export const proposedQuantity = ({ selectedReturnableQuantity }: SentLine) =>
  Number(selectedReturnableQuantity) || 0

/** The goods with what the customer wants to give back, as far as it is still possible. */
export function withChoice(group: ReturnableGroup, wanted: (line: SentLine) => number): GoodsGroup {
  const lines = group.lines.map(line => ({
    ...line,
    quantity: Math.min(wanted(line), line.returnableQuantity ?? Infinity),
  }))
  if (!group.whole) return { ...group, whole: undefined, lines }
  const counts = lines.map(({ quantity, groupQty = 1 }) => Math.floor(quantity / groupQty))
  const count = Math.min(...counts, group.whole.max ?? Infinity)
  // The goods of a group come back together.
  return {
    ...group,
    whole: { ...group.whole, count },
    lines: lines.map(line => ({ ...line, quantity: quantityIn(line, count) })),
  }
}

/** How many of a line so many groups have. */
export const quantityIn = ({ groupQty = 1 }: SentLine, groups: number) => groups * groupQty

/** The lines of each group whose name or code holds a text. What comes back together stays together. */
export function searchGoods(groups: GoodsGroup[], text: string) {
  return groups
    .map(group => {
      const named = group.lines.filter(({ skuName }) => holdsInAnyCase([skuName], text))
      const coded = group.lines.filter(line => holdsInAnyCase([line.sku], text) && !named.includes(line))
      const found = [...named, ...coded]
      return { group, lines: group.whole && found.length ? group.lines : found }
    })
    .filter(({ lines }) => lines.length)
}

export const chosenLines = (groups: GoodsGroup[]) =>
  groups.flatMap(({ lines }) => lines.filter(({ quantity }) => quantity > 0))
