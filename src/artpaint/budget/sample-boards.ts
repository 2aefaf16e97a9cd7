import type { CartLine, Effect } from '../cart'
import type { ProofingOrder } from '../goods'
import { traitsOf } from '@/core/trade/art-lines'

// The customer sees the effect on a sample board first, or says that he does without.

export interface SampleBoard {
  /** The effect that it shows. */
  sku?: string
  styleNumber?: string
  samplePlate?: string
  colorNumber?: string
  proofingNo?: string
  constructorIds?: string
  constructorNames?: string
  constructorPhones?: string
}

/** Murals and raw paste have styles under one code. */
export const isMadeOf = (board: SampleBoard, { companyFlag, sku, styleNumber }: Effect) =>
  sku === board.sku && (!traitsOf(companyFlag).hasStyles || styleNumber === board.styleNumber)

/** What a line takes over from the board, beside its colour. */
export function boardFields({ samplePlate, colorNumber, proofingNo, ...makers }: SampleBoard) {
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

/** What still stands between these lines and the order. */
export function boardProblem(lines: CartLine[], proofed?: ProofingOrder) {
  const nameOf = ({ goodsName, sku }: CartLine) => `【${goodsName || sku || '--'}】`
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
