import { isSameEntry } from '@/core/entry/unsaved'
import { parseNumber } from '@/core/server/answers'
import { mergeChangedFields, mergeChangedLines, type Versions } from '@/core/server/shared-record'
import {
  artLines,
  brandInfo,
  isDesignFee,
  isArtLineUnknownToApp,
  artLineTraits,
} from '@/core/trade/art-lines'
import { intentDepositSku } from '@/core/trade/constants'
import { showsGoodsLevels } from '@/core/rules'
import { effectIdOf, isDuplicateOf, type EffectLine } from './cart'
import { normalizeAreaUnit } from './goods'
import type { ArtPaintOrder, ArtOrderLine } from './order'

/**
 * Finds the product line of an old order line, which names only its brand or nothing. Levelling and art paint
 * for public places share a brand.
 */
function lineOfBrand(brandId?: number | string) {
  const brand = parseNumber(brandId) ?? 0
  return artLines.findLast(line => brandInfo[line].id === brand || brandInfo[line].secondId === brand) ?? 'MV'
}

type Order = Pick<ArtPaintOrder, 'status' | 'structureCode' | 'cityName'>

/** An order can contain the same effect several times. */
export function withUniqueIds<Line extends EffectLine>(lines: Line[]): Line[] {
  const counts = new Map<string, number>()
  return lines.map(line => {
    const effect = effectIdOf(line.id)
    const count = counts.get(effect) ?? 0
    counts.set(effect, count + 1)
    return { ...line, id: count ? `${effect}-${count}` : effect }
  })
}

/** Returns the lines of an order in the form that the cart uses. */
export function effectLinesOf(
  lines: (ArtOrderLine & { brandId?: number | string })[],
  order: Order,
): EffectLine[] {
  const hasLevels = showsGoodsLevels(order.structureCode, order.cityName)
  const effects = lines.map((line): EffectLine => {
    const companyFlag = line.companyFlag || lineOfBrand(line.brandId)
    const { id: brandId = parseNumber(line.brandId), isMural } = artLineTraits(companyFlag)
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
      goodsUnit: normalizeAreaUnit(line.goodsUnit),
      goodsSpecification: normalizeAreaUnit(line.goodsSpecification),
      goodsLevelType: hasLevels ? line.goodsLevelType : '',
      retailPrice: line.price || undefined,
      // If the app doesn't know the product line, the values stay as the server sent them, even a 0.
      ...(isArtLineUnknownToApp(companyFlag)
        ? { materialQty: materialQty ?? line.baseInspectAcreage }
        : { materialQty: materialQty || '', height: sizeText(line.height), width: sizeText(line.width) }),
    }
  })
  return withUniqueIds(effects)
}

/** Returns the effects of an order, without the deposit of an intent order and the fee for designs. */
export const orderEffectsWithoutFees = (order: ArtPaintOrder) =>
  effectLinesOf(order.fwConstructInfoList ?? [], order).filter(
    line => line.sku !== intentDepositSku && !isDesignFee(line),
  )

const withPlannedArea = (line: EffectLine): EffectLine =>
  line.materialQty ? line : { ...line, materialQty: line.constructAcreage, isPlanned: true }

/** Where nothing is measured yet, the planned area counts. */
export const effectsWithPlannedAreas = (order: ArtPaintOrder) =>
  orderEffectsWithoutFees(order).map(withPlannedArea)

/** Whether two versions of an order hold the same line. A new line has no id, and never equals a line that has one. */
export const isSameOrderLine = (line: EffectLine) => (other: EffectLine) =>
  line.lineId || other.lineId ? line.lineId === other.lineId : isDuplicateOf(line)(other)

/** Gives new lines their ids if the order already contains them: they were saved, but no answer came. */
function withLineIds(lines: EffectLine[], ordered: EffectLine[], sent: EffectLine[]) {
  const left = ordered.filter(({ lineId }) => !lines.some(line => line.lineId === lineId))
  return lines.map(line => {
    if (line.lineId || !sent.some(isDuplicateOf(line))) return line
    return { ...line, lineId: left.find(isDuplicateOf(line))?.lineId ?? '' }
  })
}

/**
 * Joins the changes that two people made to one effect. A planned area doesn't count as the user's entry, so
 * a measured area replaces it.
 */
function joinEffect({ before, mine, now }: Versions<EffectLine>) {
  const isPlanned = mine.isPlanned && isSameEntry(mine.materialQty, mine.constructAcreage)
  const line = isPlanned
    ? { before: withPlannedArea(before), mine, now: withPlannedArea(now) }
    : { before, mine, now }
  return mergeChangedFields(line, [['height', 'width', 'materialQty']])
}

/**
 * Joins the user's changes to the effects of an order with those that other people have made meanwhile.
 * `sent` holds effects that may be saved already, because no answer came.
 */
export function mergeEffectChanges({ before, mine, now }: Versions<EffectLine[]>, sent: EffectLine[] = []) {
  const known = withLineIds(mine, now, sent)
  return withUniqueIds(mergeChangedLines({ before, mine: known, now }, isSameOrderLine, joinEffect))
}

const sizeText = (size?: number | string) => (size ? String(size) : '')
