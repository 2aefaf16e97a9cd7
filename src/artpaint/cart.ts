import {
  artLines,
  isArtLine,
  isArtLineUnknownToApp,
  artLineTraits,
  type ArtLine,
} from '@/core/trade/art-lines'
import { intentDepositSku } from '@/core/trade/constants'
import { sum, times, type Amount } from '@/core/texts/format'
import { store } from '@/platform/store'
import { productLineName } from './lines'

// The effects (finished walls) that the user has chosen. Screens pass them on in six lists, one for each
// product line. A screen itself works with a single list.

/** A finished wall that the shop offers, priced by the square metre. */
export interface Effect {
  /** The goods id. A mural adds `_` and its style id. Further lines of the same effect add `-` and a number. */
  id: string
  companyFlag: ArtLine
  styleId?: number
  brandId?: number
  sku?: string
  goodsName?: string
  goodsUnit?: string
  goodsSpecification?: string
  /** 0 invalid, 1 enabled, 2 delisted. */
  goodsStatus?: number | string
  goodsLevelType?: string
  coverImageUri?: string
  /** A mural's colour scheme, or the code that the delivery centre assigns to a custom effect. */
  colorNumber?: string
  /** The picture of a mural's colour scheme. */
  imgPicture?: string
  /** The address of a mural's 3D model. */
  threeDimensionPicture?: string
  styleNumber?: string
  /** The former number of a style (only 原浆). The shop lists the effect under both numbers. */
  oldStyleNumber?: string
  styleName?: string
  /** The price per square metre that the shop shows. */
  markPrice?: Amount
  retailPrice?: Amount
  vipPrice?: Amount
  /** The lowest allowed price of 原浆, as a fraction of the retail price. */
  minRetailPrice?: Amount
}

/** An effect in the cart. Further fields that the server has sent are kept and sent back. */
export interface EffectLine extends Effect {
  /** The id of the order's line from which this effect comes. A new effect has none. */
  lineId?: number | string
  /** The place that is painted, such as a room. */
  area?: string
  /** The area in square metres. */
  materialQty?: Amount
  /** The planned area in square metres. It counts until the wall is measured. */
  constructAcreage?: Amount
  /** Whether `materialQty` is only the planned area: nobody has measured the wall or typed an area. */
  isPlanned?: boolean
  /** The height of a mural's wall, in centimetres. */
  height?: Amount
  width?: Amount
  /** The price per square metre that the user charges in place of the listed price. */
  actualPrice?: Amount
  addProcedure?: Amount
  subtractProcedure?: Amount
  /** The sample board that the customer has seen. */
  samplePlate?: string
  proofingNo?: string
  /** The workers who made the sample board. */
  constructorIds?: string
  constructorNames?: string
  constructorPhones?: string
  /** The colour of the sample board. */
  colorNumber0?: string
  /** Whether the customer does without a sample board. */
  isCheckStatement?: boolean
}

// Passing effects on

const cartKeys = {
  MV: 'mvCartList',
  QDR: 'qdrCartList',
  SN: 'snCartList',
  WV: 'wvCartList',
  YJ: 'yjCartList',
  ZP: 'zpCartList',
} as const satisfies Record<ArtLine, string>

export type EffectCarts = {
  [Flag in ArtLine as (typeof cartKeys)[Flag]]?: EffectLine[]
}

/** Joins the carts of all product lines into one list, sorted by product line. */
export const joinCarts = (carts: EffectCarts) =>
  artLines.flatMap(flag => (carts[cartKeys[flag]] ?? []).filter(({ id }) => id))

/** Effects of a product line that the app doesn't know go into the first cart, so that the order keeps them. */
const productLineOfCart = ({ companyFlag }: EffectLine) =>
  isArtLine(companyFlag) ? companyFlag : artLines[0]

/** Returns a list of effects for each product line. `keyOf` returns the name of this list. */
const groupByProductLine = <Key extends string>(lines: EffectLine[], keyOf: (flag: ArtLine) => Key) =>
  Object.fromEntries(
    artLines.map(flag => [keyOf(flag), lines.filter(line => productLineOfCart(line) === flag)]),
  ) as Record<Key, EffectLine[]>

/** Returns a cart for each product line. Leaves out the deposit of an intent order, which is no effect. */
export const cartsByProductLine = (lines: EffectLine[]) =>
  groupByProductLine(
    lines.filter(({ sku }) => sku !== intentDepositSku),
    flag => cartKeys[flag],
  )

export const sortByProductLine = (lines: EffectLine[]) => joinCarts(cartsByProductLine(lines))

/** Whether a mural is painted in a home (家装) or in a public place (公装). */
export type Decoration = '家装' | '公装'

/** The effects that the user has chosen, as one screen passes them to another. */
export interface ChosenEffects {
  lines: EffectLine[]
  decoration?: Decoration
}

interface StoredCart extends Partial<Record<Lowercase<ArtLine>, EffectLine[]>> {
  decoration?: Decoration
  /** Whether an order with these effects may exist already: the request was sent, but no answer came. */
  mayBeOrdered?: boolean
}

declare module '@/platform/store' {
  interface Stored {
    artPaintGoodsInfo: StoredCart
  }
}

const storedKey = (flag: ArtLine) => flag.toLowerCase() as Lowercase<ArtLine>

/** Returns the effects that the user has chosen for a new budget. They are kept when the app restarts. */
export function storedEffects(): ChosenEffects & Pick<StoredCart, 'mayBeOrdered'> {
  const { decoration, mayBeOrdered, ...carts } = store.record('artPaintGoodsInfo') ?? {}
  const lines = artLines.flatMap(flag => carts[storedKey(flag)] ?? []).filter(({ id }) => id)
  return { lines, decoration, mayBeOrdered }
}

export const storeChosenEffects = ({ lines, decoration }: ChosenEffects) =>
  store.set('artPaintGoodsInfo', { ...groupByProductLine(lines, storedKey), decoration })

export const removeStoredEffects = () => store.remove('artPaintGoodsInfo')

/**
 * Notes that an order with the stored effects may exist already, because the request got no answer. The shop then
 * offers to begin with an empty cart.
 */
export const markStoredEffectsAsMaybeOrdered = () =>
  store.set('artPaintGoodsInfo', { ...store.record('artPaintGoodsInfo'), mayBeOrdered: true })

// Line ids

/** Returns the part of a line's id that all lines of the same effect share. */
export const effectIdOf = (lineId: string) => lineId.split('-', 1)[0]!
export const goodsIdOf = (lineId: string) => effectIdOf(lineId).split('_', 1)[0]!

/** Returns a further line of the same effect, for another place or colour. */
export function copyLine(line: EffectLine, all: EffectLine[]): EffectLine {
  const effect = effectIdOf(line.id)
  const numbers = all
    .filter(({ id }) => effectIdOf(id) === effect)
    .map(({ id }) => Number(id.split('-')[1]) || 0)
  return { ...line, id: `${effect}-${Math.max(0, ...numbers) + 1}`, lineId: '' }
}

// Checks

/** Whether an effect is made to the customer's wish. The delivery centre gives each of these a code. */
export const isCustomMadeEffect = ({ sku = '' }: Pick<Effect, 'sku'>) =>
  ['WVDZ', 'MVDZ', 'YSQDZ', 'ZPDZ', 'YJDZ'].includes(sku)

/** Returns the area of a wall in square metres. Height and width are in centimetres. */
export const areaOfWall = (height: Amount, width: Amount) => (times(height, width) / 10_000).toFixed(2)

/** Returns the number of effects in each product line: `合计：Morvane艺术漆（2）主题墙绘（1）`. */
export function effectsPerProductLineText(lines: EffectLine[]) {
  const counts = artLines.map(flag => {
    const count = lines.filter(({ companyFlag }) => companyFlag === flag).length
    return count ? `${productLineName(flag)}（${count}）` : ''
  })
  return `合计：${counts.join('') || '-'}`
}

/**
 * Whether two lines hold the same effect in the same colour for the same place. An order may contain such a
 * line only once.
 */
export const isDuplicateOf = (line: EffectLine) => (other: EffectLine) =>
  effectIdOf(other.id) === effectIdOf(line.id) &&
  (other.colorNumber ?? '') === (line.colorNumber ?? '') &&
  (other.area ?? '') === (line.area ?? '')

/** Whether an effect must have a colour. If the app doesn't know the product line, it can't tell, and asks for none. */
export const needsColour = ({ companyFlag }: EffectLine) => !isArtLineUnknownToApp(companyFlag)

/** Whether only the server can check this line: it comes from an order, and the app doesn't know its product line. */
export const isExemptFromChecks = ({ companyFlag, lineId }: EffectLine) =>
  isArtLineUnknownToApp(companyFlag) && Boolean(lineId)

/**
 * Finds an effect that lacks a colour or an area, or that is in the list twice. Returns it with the text for
 * the user.
 */
export function findEffectProblem(lines: EffectLine[]) {
  for (const line of lines) {
    const text = effectProblem(line, lines)
    if (text) return { line, text }
  }
  return undefined
}

function effectProblem(line: EffectLine, lines: EffectLine[]) {
  const { goodsName = '', colorNumber = '', area = '' } = line
  if (isExemptFromChecks(line)) return ''
  const [colour, choose] = artLineTraits(line.companyFlag).isMural ? ['配色方案', '选择'] : ['色号', '输入']
  if (!colorNumber && needsColour(line)) return `请${choose}【${goodsName}】${colour}！`
  if (sum([line.materialQty]) <= 0) return `请输入【${goodsName}】面积！`
  if (lines.filter(isDuplicateOf(line)).length < 2) return ''
  return `已选【${goodsName}】存在重复的【${colorNumber}】${colour}、【${area}】施工区域，请重新编辑！`
}
