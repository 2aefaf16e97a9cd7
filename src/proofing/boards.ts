import { boardFields, isMadeOf } from '@/artpaint/budget/sample-boards'
import type { CartLine } from '@/artpaint/cart'
import { effects, missingText, type BudgetFor } from '@/artpaint/goods'
import type { ArtPaintOrder } from '@/artpaint/order'
import { effectsIn, numbered } from '@/artpaint/order-lines'
import { proofingSpecList } from '@/core/trade/constants'
import { alert } from '@/platform/dialogs'
import type { Board, SampleRequest } from './request'

// Sample boards are made of effects, and become effects of an order.

/** An effect of which a new request asks for a board. The store takes such lines for its cart, and hands them back. */
export interface BoardLine extends CartLine {
  /** The text of one of the sizes on offer. */
  specification: string
}

/** Effects as the store answers them: those of which there was no board yet get the usual size. */
export const boardLinesOf = (lines: (CartLine & Partial<BoardLine>)[]) =>
  lines.map((line): BoardLine => ({
    ...line,
    coverImageUri: line.imgPicture || line.coverImageUri,
    specification: line.specification || proofingSpecList[0]!.desc,
  }))

/** None for an intent order, whose effects are still to be chosen. */
export const linesOfOrder = (order: ArtPaintOrder) =>
  order.status === 'TO_BE_CONFIRMED' ? [] : boardLinesOf(effectsIn(order))

/** The boards of a former request, to be made again: at present prices, without what is no longer sold. */
export async function linesOfRequest({ goodsInfoList = [] }: SampleRequest) {
  const sold = await soldEffects(goodsInfoList)
  const lines = sold.map(({ board, effect }) => ({
    ...effect,
    colorNumber: board.colorNumber,
    specification: board.specification,
  }))
  return numbered(boardLinesOf(lines))
}

/** The effects for an order that is made of boards, at the prices of its customer. The user enters how much of each. */
export async function effectsOf(boards: Board[], budget: BudgetFor) {
  const sold = await soldEffects(boards, budget)
  return numbered(sold.map(({ board, effect }) => ({ ...effect, ...shownOn(board), materialQty: 1 })))
}

/** What an effect takes over from the board that the customer has seen. */
export const shownOn = (board: Board) => ({ ...boardFields(board), colorNumber: board.colorNumber })

const searchText = ({ styleNumber, sku }: Board) => styleNumber || sku

/** Each board with its effect, in their order. The user reads which effects are no longer sold. */
async function soldEffects(boards: Board[], budget?: BudgetFor) {
  // Of one effect there are often boards in several colours.
  const texts = [...new Set(boards.map(searchText))]
  const answers = await Promise.all(texts.map(goodsInfo => effects({ ...budget, goodsInfo })))
  const found = boards.map(board => {
    // The server searches for the text: it also finds longer codes.
    const answer = answers[texts.indexOf(searchText(board))]!
    return { board, effect: answer.find(one => isMadeOf(board, one)) }
  })
  const missing = missingText(found.flatMap(({ board, effect }) => (effect ? [] : [board.skuName])))
  if (missing) await alert(missing, { title: '提示' })
  return found.flatMap(({ board, effect }) => (effect ? { board, effect } : []))
}
