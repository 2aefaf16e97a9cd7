import { isSameEntry } from '@/core/entry/unsaved'
import { numberIn } from '@/core/server/answers'
import { joinFields, joinLines, type Versions } from '@/core/server/shared-record'
import { artLines, brandInfo, isDesignFee, isNewLine, traitsOf } from '@/core/trade/art-lines'
import { intentDepositSku } from '@/core/trade/constants'
import { showsGoodsLevels } from '@/core/rules'
import { effectIdOf, isAlike, type CartLine } from './cart'
import { squareMetres } from './goods'
import type { ArtPaintOrder, OrderLine } from './order'

/** Old lines name only the brand, if any. Levelling shares its with art paint for public places. */
function lineOfBrand(brandId?: number | string) {
  const brand = numberIn(brandId) ?? 0
  return artLines.findLast(line => brandInfo[line].id === brand || brandInfo[line].secondId === brand) ?? 'MV'
}

type Order = Pick<ArtPaintOrder, 'status' | 'structureCode' | 'cityName'>

/** The same effect may stand in an order several times: each line has an id of its own. */
export function numbered<Line extends CartLine>(lines: Line[]): Line[] {
  const counts = new Map<string, number>()
  return lines.map(line => {
    const effect = effectIdOf(line.id)
    const count = counts.get(effect) ?? 0
    counts.set(effect, count + 1)
    return { ...line, id: count ? `${effect}-${count}` : effect }
  })
}

/** The effects of an order as a cart holds them. */
export function cartLinesOf(lines: (OrderLine & { brandId?: number | string })[], order: Order): CartLine[] {
  const hasLevels = showsGoodsLevels(order.structureCode, order.cityName)
  const effects = lines.map((line): CartLine => {
    const companyFlag = line.companyFlag || lineOfBrand(line.brandId)
    const { id: brandId = numberIn(line.brandId), isMural } = traitsOf(companyFlag)
    // Before the inspection only the planned area is known.
    const planned = order.status === 'DISTRIBUTION' ? line.constructAcreage : undefined
    const materialQty = line.baseInspectAcreage || planned
    return {
      ...line,
      id: `${line.gid ?? ''}${isMural ? `_${line.styleId || 0}` : ''}`,
      lineId: line.id,
      companyFlag,
      brandId,
      goodsName: line.skuName,
      coverImageUri: line.goodsPircture,
      imgPicture: isMural ? line.goodsPircture : line.imgPicture,
      threeDimensionPicture: isMural ? '' : line.threeDimensionPicture,
      goodsUnit: squareMetres(line.goodsUnit),
      goodsSpecification: squareMetres(line.goodsSpecification),
      goodsLevelType: hasLevels ? line.goodsLevelType : '',
      retailPrice: line.price || undefined,
      // Of a new line even a 0 stays as it came.
      ...(isNewLine(companyFlag)
        ? { materialQty: materialQty ?? line.baseInspectAcreage }
        : { materialQty: materialQty || '', height: textOf(line.height), width: textOf(line.width) }),
    }
  })
  return numbered(effects)
}

/** The effects of an order without what is none: the deposit of an intent order, the fee for designs. */
export const effectsIn = (order: ArtPaintOrder) =>
  cartLinesOf(order.fwConstructInfoList ?? [], order).filter(
    line => line.sku !== intentDepositSku && !isDesignFee(line),
  )

const asPlanned = (line: CartLine): CartLine =>
  line.materialQty ? line : { ...line, materialQty: line.constructAcreage, isPlanned: true }

/** The same for whoever goes on with them: where nothing is measured yet, the planned areas count. */
export const plannedEffects = (order: ArtPaintOrder) => effectsIn(order).map(asPlanned)

/** Whether two lists mean the same line of an order. A new line, which has no id, is none of the order's lines. */
export const isSameLine = (line: CartLine) => (other: CartLine) =>
  line.lineId || other.lineId ? line.lineId === other.lineId : isAlike(line)(other)

/** Finds new lines that were saved without an answer in the order, and gives them their ids. */
function withLineIds(lines: CartLine[], ordered: CartLine[], sent: CartLine[]) {
  const left = ordered.filter(({ lineId }) => !lines.some(line => line.lineId === lineId))
  return lines.map(line => {
    if (line.lineId || !sent.some(isAlike(line))) return line
    return { ...line, lineId: left.find(isAlike(line))?.lineId ?? '' }
  })
}

/** A planned area that came along is no entry of the user: what was measured meanwhile takes its place. */
function joinEffect({ before, mine, now }: Versions<CartLine>) {
  const isPlanned = mine.isPlanned && isSameEntry(mine.materialQty, mine.constructAcreage)
  const line = isPlanned ? { before: asPlanned(before), mine, now: asPlanned(now) } : { before, mine, now }
  return joinFields(line, [['height', 'width', 'materialQty']])
}

/**
 * The effects of an order that the user has changed, with what others have changed of them meanwhile. `sent` are
 * those that the order may have got without an answer.
 */
export function joinEffects({ before, mine, now }: Versions<CartLine[]>, sent: CartLine[] = []) {
  const known = withLineIds(mine, now, sent)
  return numbered(joinLines({ before, mine: known, now }, isSameLine, joinEffect))
}

const textOf = (size?: number | string) => (size ? String(size) : '')
