import { artLines, isArtLine, isNewLine, traitsOf, type ArtLine } from '@/core/trade/art-lines'
import { intentDepositSku } from '@/core/trade/constants'
import { sum, times, type Amount } from '@/core/texts/format'
import { store } from '@/platform/store'
import { lineName } from './lines'

// The effects that a user has chosen, with what he entered for each. They travel from screen to screen in six lists, one
// a product line; a screen holds them in one.

/** An effect as the store offers it. */
export interface Effect {
  /** The line id: that of the goods; a mural adds "_" and its style, a further line of the same effect "-" and a number. */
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
  /** For murals the colour scheme, for custom effects the code that the delivery centre hands out. */
  colorNumber?: string
  /** The picture of a mural's colour scheme, and the address of its model. */
  imgPicture?: string
  threeDimensionPicture?: string
  styleNumber?: string
  /** 原浆 also stands under the number that its style had before. */
  oldStyleNumber?: string
  styleName?: string
  /** Prices of a square metre. */
  markPrice?: Amount
  retailPrice?: Amount
  vipPrice?: Amount
  /** 原浆: the lowest price, as a part of the retail price. */
  minRetailPrice?: Amount
}

/** An effect in the cart. What else the server sent with it goes back to the server. */
export interface CartLine extends Effect {
  /** The line of an order that it came from; a new one has none. */
  lineId?: number | string
  /** The place on the walls. */
  area?: string
  /** Square metres. */
  materialQty?: Amount
  /** What an order planned, until it is measured. */
  constructAcreage?: Amount
  /** That stands in its area, which nobody has measured or typed. */
  isPlanned?: boolean
  /** Of a mural's wall, in centimetres. */
  height?: Amount
  width?: Amount
  /** What the user charges in place of the listed price. */
  actualPrice?: Amount
  addProcedure?: Amount
  subtractProcedure?: Amount
  /** The sample board that the customer has seen, and who made it. */
  samplePlate?: string
  proofingNo?: string
  constructorIds?: string
  constructorNames?: string
  constructorPhones?: string
  /** The board's colour. */
  colorNumber0?: string
  /** The customer does without a board. */
  isCheckStatement?: boolean
}

// From screen to screen

const cartKeys = {
  MV: 'mvCartList',
  QDR: 'qdrCartList',
  SN: 'snCartList',
  WV: 'wvCartList',
  YJ: 'yjCartList',
  ZP: 'zpCartList',
} as const satisfies Record<ArtLine, string>

export type EffectCarts = {
  [Flag in ArtLine as (typeof cartKeys)[Flag]]?: CartLine[]
}

/** The lines of all carts, product line by product line. */
export const joinCarts = (carts: EffectCarts) =>
  artLines.flatMap(flag => (carts[cartKeys[flag]] ?? []).filter(({ id }) => id))

/** Effects of a line that the app doesn't know yet travel with the first: an order must not lose them on the way. */
const listOf = ({ companyFlag }: CartLine) => (isArtLine(companyFlag) ? companyFlag : artLines[0])

/** A list for each product line, under a name of its own. */
const sorted = <Key extends string>(lines: CartLine[], keyOf: (flag: ArtLine) => Key) =>
  Object.fromEntries(
    artLines.map(flag => [keyOf(flag), lines.filter(line => listOf(line) === flag)]),
  ) as Record<Key, CartLine[]>

/** What is no effect is left out, such as the deposit of an order that had none yet. */
export const splitCarts = (lines: CartLine[]) =>
  sorted(
    lines.filter(({ sku }) => sku !== intentDepositSku),
    flag => cartKeys[flag],
  )

export const inOrder = (lines: CartLine[]) => joinCarts(splitCarts(lines))

/** How a mural's wall is decorated: at home, or in public. */
export type Decoration = '家装' | '公装'

/** What the user has chosen, as one screen leaves it to another. */
export interface ChosenEffects {
  lines: CartLine[]
  decoration?: Decoration
}

interface StoredCart extends Partial<Record<Lowercase<ArtLine>, CartLine[]>> {
  decoration?: Decoration
  /** They were ordered without an answer. */
  mayBeOrdered?: boolean
}

declare module '@/platform/store' {
  interface Stored {
    artPaintGoodsInfo: StoredCart
  }
}

const storedKey = (flag: ArtLine) => flag.toLowerCase() as Lowercase<ArtLine>

/** The effects that the user has chosen for a new budget, also before a restart. */
export function storedEffects(): ChosenEffects & Pick<StoredCart, 'mayBeOrdered'> {
  const { decoration, mayBeOrdered, ...carts } = store.record('artPaintGoodsInfo') ?? {}
  const lines = artLines.flatMap(flag => carts[storedKey(flag)] ?? []).filter(({ id }) => id)
  return { lines, decoration, mayBeOrdered }
}

export const storeEffects = ({ lines, decoration }: ChosenEffects) =>
  store.set('artPaintGoodsInfo', { ...sorted(lines, storedKey), decoration })

export const forgetEffects = () => store.remove('artPaintGoodsInfo')

/** An order of them got no answer: the store offers to begin with an empty cart. */
export const doubtEffects = () =>
  store.set('artPaintGoodsInfo', { ...store.record('artPaintGoodsInfo'), mayBeOrdered: true })

// Line ids

/** Common to all lines of an effect. */
export const effectIdOf = (lineId: string) => lineId.split('-', 1)[0]!
export const goodsIdOf = (lineId: string) => effectIdOf(lineId).split('_', 1)[0]!

/** A further line of the same effect, for another place or colour. */
export function copyOf(line: CartLine, all: CartLine[]): CartLine {
  const effect = effectIdOf(line.id)
  const numbers = all
    .filter(({ id }) => effectIdOf(id) === effect)
    .map(({ id }) => Number(id.split('-')[1]) || 0)
  return { ...line, id: `${effect}-${Math.max(0, ...numbers) + 1}`, lineId: '' }
}

// What a line holds

/** Made to the customer's wish; the delivery centre gives each a code. */
export const isCustomEffect = ({ sku = '' }: Pick<Effect, 'sku'>) =>
  ['WVDZ', 'MVDZ', 'YSQDZ', 'ZPDZ', 'YJDZ'].includes(sku)

/** The area of a wall given in centimetres, in square metres. */
export const areaOfWall = (height: Amount, width: Amount) => (times(height, width) / 10_000).toFixed(2)

/** The number of lines by product line, "Morvane艺术漆（2）主题墙绘（1）". */
export function countText(lines: CartLine[]) {
  const counts = artLines.map(flag => {
    const count = lines.filter(({ companyFlag }) => companyFlag === flag).length
    return count ? `${lineName(flag)}（${count}）` : ''
  })
  return `合计：${counts.join('') || '-'}`
}

/** Whether lines hold the same effect in the same colour for the same place: each stands in an order once. */
export const isAlike = (line: CartLine) => (other: CartLine) =>
  effectIdOf(other.id) === effectIdOf(line.id) &&
  (other.colorNumber ?? '') === (line.colorNumber ?? '') &&
  (other.area ?? '') === (line.area ?? '')

/** Effects of a line that the app doesn't know yet may have none. */
export const needsColour = ({ companyFlag }: CartLine) => !isNewLine(companyFlag)

/** One of them, as the server has put it into an order: only the server knows what it needs. */
export const isAsOrdered = ({ companyFlag, lineId }: CartLine) => isNewLine(companyFlag) && Boolean(lineId)

/** What is missing in these lines or stands there twice, and the line where the user can mend it. */
export function faultIn(lines: CartLine[]) {
  for (const line of lines) {
    const text = problemOf(line, lines)
    if (text) return { line, text }
  }
  return undefined
}

function problemOf(line: CartLine, lines: CartLine[]) {
  const { goodsName = '', colorNumber = '', area = '' } = line
  if (isAsOrdered(line)) return ''
  const [colour, choose] = traitsOf(line.companyFlag).isMural ? ['配色方案', '选择'] : ['色号', '输入']
  if (!colorNumber && needsColour(line)) return `请${choose}【${goodsName}】${colour}！`
  if (sum([line.materialQty]) <= 0) return `请输入【${goodsName}】面积！`
  if (lines.filter(isAlike(line)).length < 2) return ''
  return `已选【${goodsName}】存在重复的【${colorNumber}】${colour}、【${area}】施工区域，请重新编辑！`
}
