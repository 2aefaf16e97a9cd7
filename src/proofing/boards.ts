import { effectFieldsFromBoard, isBoardOfEffect } from '@/artpaint/budget/sample-boards'
import type { EffectLine } from '@/artpaint/cart'
import { loadEffects, effectsNotFoundText, type BudgetContext } from '@/artpaint/goods'
import type { ArtPaintOrder } from '@/artpaint/order'
import { orderEffectsWithoutFees, withUniqueIds } from '@/artpaint/order-lines'
import { sampleBoards } from '@/core/trade/constants'
import { alert } from '@/platform/dialogs'
import type { Board, SampleRequest } from './request'

// Converts effects into sample boards that the user asks for, and boards into effects of an order.

/** An effect for which the user asks for a sample board. The shop takes these lines as the cart, and returns them. */
export interface BoardLine extends EffectLine {
  /** The size of the board: the `desc` of one of the `sampleBoards`. */
  specification: string
}

/** New effects get the usual size of a board. */
export const toBoardLines = (lines: (EffectLine & Partial<BoardLine>)[]) =>
  lines.map((line): BoardLine => ({
    ...line,
    coverImageUri: line.imgPicture || line.coverImageUri,
    specification: line.specification || sampleBoards[0]!.desc,
  }))

/** Returns none for an intent order: its effects are still to be chosen. */
export const boardLinesFromOrder = (order: ArtPaintOrder) =>
  order.status === 'TO_BE_CONFIRMED' ? [] : toBoardLines(orderEffectsWithoutFees(order))

/**
 * Loads what is needed to make the boards of a former request again. Takes the present prices, and leaves out effects
 * that are no longer sold.
 */
export async function loadBoardLines({ goodsInfoList = [] }: SampleRequest) {
  const sold = await loadSoldEffects(goodsInfoList)
  const lines = sold.map(({ board, effect }) => ({
    ...effect,
    colorNumber: board.colorNumber,
    specification: board.specification,
  }))
  return withUniqueIds(toBoardLines(lines))
}

/**
 * Loads the effects for an order that is made from sample boards, at the prices of the order's customer. The user
 * enters the quantities later.
 */
export async function loadEffectsForBoards(boards: Board[], budget: BudgetContext) {
  const sold = await loadSoldEffects(boards, budget)
  return withUniqueIds(
    sold.map(({ board, effect }) => ({ ...effect, ...effectFieldsWithBoardColour(board), materialQty: 1 })),
  )
}

/** Returns what an effect takes over from its sample board, such as the colour. */
export const effectFieldsWithBoardColour = (board: Board) => ({
  ...effectFieldsFromBoard(board),
  colorNumber: board.colorNumber,
})

const searchText = ({ styleNumber, sku }: Board) => styleNumber || sku

/**
 * Loads the effect of each sample board, in the same order. Leaves out effects that are no longer sold, and tells the
 * user which these are.
 */
async function loadSoldEffects(boards: Board[], budget?: BudgetContext) {
  // Several boards can show the same effect in different colours. The server is asked only once for each effect.
  const texts = [...new Set(boards.map(searchText))]
  const answers = await Promise.all(texts.map(goodsInfo => loadEffects({ ...budget, goodsInfo })))
  const found = boards.map(board => {
    // The server also finds effects whose code only contains this text, so look for the exact one.
    const answer = answers[texts.indexOf(searchText(board))]!
    return { board, effect: answer.find(one => isBoardOfEffect(board, one)) }
  })
  const missing = effectsNotFoundText(found.flatMap(({ board, effect }) => (effect ? [] : [board.skuName])))
  if (missing) await alert(missing, { title: '提示' })
  return found.flatMap(({ board, effect }) => (effect ? { board, effect } : []))
}
