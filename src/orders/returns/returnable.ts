import { parseList, recordsWithId, withBooleans, withNumbers } from '@/core/server/answers'
import type { Amount } from '@/core/texts/format'
import { postForEnvelope, Refusal } from '@/core/server/request'
import { matchesSearchInAnyCase } from '@/core/entry/search'
import { me } from '@/core/user'

// The goods of an order that can be returned, and the quantities that the customer chooses.

export interface ReturnFormExtras {
  orderNo: string
  /** The customer of the order, if the order names one. */
  cusId?: number | string
  /** The way in which the goods were delivered, as a code or as a Chinese text. */
  deliveryType?: string
  /** The goods were shipped under a contract for a building project. */
  isEngineeringOrder?: boolean
  /** The number of an earlier return that the customer repeats. */
  returnNo?: string
}

/** A line of an order that can still be returned, at least in part. */
export interface ReturnableOrderLine {
  /** The id of the line in the order, not of its goods. */
  id: number | string
  sku?: string
  skuName?: string
  goodsUnit?: string
  goodsSpecification?: string
  coverImageUri?: string
  /** The kind of the line, such as "GOODS". */
  goodsLine?: string
  returnableQuantity?: number
  /** The quantity of this line in the earlier return that is repeated. */
  selectedReturnableQuantity?: number
  /** The quantity of this line in one group of its promotion. */
  groupQty?: number
  /** The promotion or contract under which the line was sold. "0" stands for none. */
  promotionId?: number | string
  /** The money back for one piece. */
  returnPrice?: Amount
}

/** Goods of a promotion that counts for the whole order, or goods that were sold without a promotion. */
export interface ReturnableGroupAnswer {
  promotionId: number | string
  actName?: string
  isPromotion?: boolean
  /** The number of groups that can still be returned. */
  groupNumberAble?: number
  returnOrderGoodsList?: ReturnableOrderLine[]
}

/** Goods that belong together and can still be returned. */
interface Group<Line> {
  title?: string
  /** Also true for goods that were sold under a contract. */
  isPromotion: boolean
  lines: Line[]
}
export interface ReturnableGroup extends Group<ReturnableOrderLine> {
  /**
   * Set if the goods of a promotion can only be returned in whole groups. `max` is the number of groups that can still
   * be returned.
   */
  whole?: { promotionId: number | string; max?: number }
}

/** A line with the quantity that the customer returns. */
export interface ReturnLine extends ReturnableOrderLine {
  quantity: number
}
export interface ReturnGroup extends Group<ReturnLine> {
  whole?: ReturnableGroup['whole'] & { count: number }
}

export async function findReturnableGoods(
  { orderNo, returnNo, isEngineeringOrder }: ReturnFormExtras,
  byGroup: boolean,
): Promise<ReturnableGroup[]> {
  const [path, fields] = returnNo
    ? ['/app/returnOrder/second/goods/returnableAgain', { retuenOrderNo: returnNo }]
    : [
        byGroup ? '/app/returnOrder/second/goods/returnable' : '/app/returnOrder/goods/returnable',
        { orderNumber: orderNo },
      ]
  const envelope = await postForEnvelope<ReturnableGroupAnswer[] | ReturnableOrderLine[]>(path, {
    ...me(),
    ...fields,
  })
  const quantities = ['groupNumberAble', 'groupQty', 'returnableQuantity']
  const content = withBooleans(withNumbers(envelope.content ?? [], quantities), ['isPromotion'])
  const sent = parseList<ReturnableGroupAnswer | ReturnableOrderLine>(content)
  if (!sent.length) throw new Refusal(envelope)
  const groups = byGroup
    ? (sent as ReturnableGroupAnswer[]).map(toGroup)
    : splitLines(
        recordsWithId(sent as ReturnableOrderLine[], 'id'),
        isEngineeringOrder ? '合同商品' : '促销商品',
      )
  return groups.filter(({ lines }) => lines.length)
}

function toGroup(sent: ReturnableGroupAnswer): ReturnableGroup {
  const { promotionId, actName: title, isPromotion = false, groupNumberAble: max } = sent
  const whole = isPromotion ? { promotionId, max } : undefined
  const lines = recordsWithId(sent.returnOrderGoodsList, 'id')
  // A group can only be returned whole: leave it out if one of its lines has no id.
  const isBroken = whole && lines.length < parseList(sent.returnOrderGoodsList ?? []).length
  return { title, isPromotion, whole, lines: isBroken ? [] : lines }
}

function splitLines(lines: ReturnableOrderLine[], title: string): ReturnableGroup[] {
  const isPromotion = ({ promotionId }: ReturnableOrderLine) =>
    Boolean(promotionId) && String(promotionId) !== '0'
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

/** Returns the quantity of the earlier return if the user repeats it, and otherwise 0. */
export const proposedReturnQuantity = ({ selectedReturnableQuantity }: ReturnableOrderLine) =>
  Number(selectedReturnableQuantity) || 0

/** Adds the quantities that the customer has chosen, as far as they can still be returned. */
export function withReturnQuantities(
  group: ReturnableGroup,
  wanted: (line: ReturnableOrderLine) => number,
): ReturnGroup {
  const lines = group.lines.map(line => ({
    ...line,
    quantity: Math.min(wanted(line), line.returnableQuantity ?? Infinity),
  }))
  if (!group.whole) return { ...group, whole: undefined, lines }
  const counts = lines.map(({ quantity, groupQty = 1 }) => Math.floor(quantity / groupQty))
  const count = Math.min(...counts, group.whole.max ?? Infinity)
  // Promotion goods are returned in whole groups, so all lines follow the number of groups.
  return {
    ...group,
    whole: { ...group.whole, count },
    lines: lines.map(line => ({ ...line, quantity: lineQuantityForGroups(line, count) })),
  }
}

export const lineQuantityForGroups = ({ groupQty = 1 }: ReturnableOrderLine, groups: number) =>
  groups * groupQty

/** Finds the lines whose name or code contains a text. Goods that can only be returned together are found together. */
export function searchReturnableGoods(groups: ReturnGroup[], text: string) {
  return groups
    .map(group => {
      const named = group.lines.filter(({ skuName }) => matchesSearchInAnyCase([skuName], text))
      const coded = group.lines.filter(
        line => matchesSearchInAnyCase([line.sku], text) && !named.includes(line),
      )
      const found = [...named, ...coded]
      return { group, lines: group.whole && found.length ? group.lines : found }
    })
    .filter(({ lines }) => lines.length)
}

export const linesToReturn = (groups: ReturnGroup[]) =>
  groups.flatMap(({ lines }) => lines.filter(({ quantity }) => quantity > 0))
