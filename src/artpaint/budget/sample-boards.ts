import type { EffectLine, Effect } from '../cart'
import type { ProofingOrder } from '../goods'
import { artLineTraits } from '@/core/trade/art-lines'

// A board that shows an effect to the customer before the order. The customer can also do without a board.

export interface SampleBoard {
  /** The goods code of the effect on the board. */
  sku?: string
  styleNumber?: string
  samplePlate?: string
  colorNumber?: string
  proofingNo?: string
  constructorIds?: string
  constructorNames?: string
  constructorPhones?: string
}

/**
 * Whether the board shows this effect. For murals and raw paste the style must match, too, because several
 * styles share a goods code.
 */
export const isBoardOfEffect = (board: SampleBoard, { companyFlag, sku, styleNumber }: Effect) =>
  sku === board.sku && (!artLineTraits(companyFlag).hasStyles || styleNumber === board.styleNumber)

/**
 * Returns what an effect stores about its sample board. The board's colour is stored as `colorNumber0`, because the
 * effect can have another colour.
 */
export function effectFieldsFromBoard({ samplePlate, colorNumber, proofingNo, ...makers }: SampleBoard) {
  const { constructorIds, constructorNames, constructorPhones } = makers
  return {
    samplePlate,
    proofingNo,
    constructorIds,
    constructorNames,
    constructorPhones,
    colorNumber0: colorNumber,
  }
}

/** Returns why the sample boards keep these effects from being ordered, or an empty text. */
export function sampleBoardProblem(lines: EffectLine[], proofed?: ProofingOrder) {
  const nameOf = ({ goodsName, sku }: EffectLine) => `【${goodsName || sku || '--'}】`
  const open = lines.filter(line => !line.isCheckStatement)
  const bare = open.find(line => !line.samplePlate)
  if (bare) return `${nameOf(bare)},没有样版编号，请勾选《无样板说明》或选择选择样板编号哦！`
  for (const line of open) {
    const { samplePlate, colorNumber, colorNumber0 } = line
    const board = proofed?.goodsList?.find(one => one.samplePlate === samplePlate)
    const colour = board ? board.colorNumber : colorNumber0
    if (colour && colour !== colorNumber)
      return `${nameOf(line)}，样板编号：${samplePlate}，${board ? '原' : '样板'}色号为：${colour},当前色号：${colorNumber ?? '--'},色号与样版编号不匹配，请勾选《无样板说明》哦！`
  }
  return ''
}
