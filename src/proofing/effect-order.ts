import type { BudgetExtras } from '@/artpaint/budget/budget'
import { isBoardOfEffect } from '@/artpaint/budget/sample-boards'
import { effectIdOf, cartsByProductLine, type EffectLine, type Decoration } from '@/artpaint/cart'
import { depositOrderNumber } from '@/artpaint/detail/draft'
import { artOrderStatusText } from '@/artpaint/lines'
import { loadOrderByNumber } from '@/artpaint/order'
import { withUniqueIds, effectsWithPlannedAreas } from '@/artpaint/order-lines'
import { Refusal } from '@/core/server/request'
import { alert } from '@/platform/dialogs'
import type { useView } from '@/platform/use-view'
import { loadEffectsForBoards, effectFieldsWithBoardColour } from './boards'
import type { Board, SampleRequest } from './request'
import { canChangeEffects } from './rights'

// Orders walls as the customer has seen them on the sample boards. This makes a new order, or changes the order for
// which the boards were made. Both open a budget, which the user completes.

type View = ReturnType<typeof useView>

/** Returns what the budget needs to know about the request for sample boards. */
const proofingInfo = ({ baseInfo, goodsInfoList }: SampleRequest) => ({ baseInfo, goodsList: goodsInfoList })

const openBudget = (view: View, extrasobj: BudgetExtras) =>
  view.open({ view: 'page/artPaint/artPaintPreBuyList', extrasobj, reOpen: true })

/**
 * Opens the budget for a new order with the effects of the boards. Returns nothing if none of these effects is sold any
 * more.
 */
export async function openBudgetForNewOrder(view: View, request: SampleRequest) {
  const budget: BudgetExtras = { orderType: 'DEPOSIT_ORDER', proofingOrderInfo: proofingInfo(request) }
  const lines = await view.still(loadEffectsForBoards(request.goodsInfoList ?? [], budget))
  return lines.length ? openBudget(view, { ...budget, ...cartsByProductLine(lines) }) : undefined
}

/**
 * Opens the budget to change the linked order to the effects of the boards. Effects without a board stay as they are.
 * Returns nothing if the order can't be changed any more.
 */
export async function openBudgetForLinkedOrder(view: View, request: SampleRequest) {
  const { baseInfo, goodsInfoList: boards = [] } = request
  const order = await view.still(loadOrderByNumber(baseInfo.fwOrderNo ?? ''))
  if (!order) throw new Refusal({ code: 0 })
  // The order may have changed since the request was loaded.
  if (!canChangeEffects(order.status)) {
    const state = artOrderStatusText(order.status)
    await alert(`效果单已是【${state}】状态，不能再更新效果哦！`, { title: '提示' })
    return undefined
  }
  const budget: BudgetExtras = {
    decoration: order.decoration as Decoration | undefined,
    orderInfo: order,
    depositOrderNo: depositOrderNumber({ order, opener: {} }),
    proofingOrderInfo: proofingInfo(request),
  }
  const lines = applyBoardColours(effectsWithPlannedAreas(order), boards)
  const others = boards.filter(
    board => !lines.some(line => isBoardOfEffect(board, line) && isInColour(board)(line)),
  )
  const added = await view.still(loadEffectsForBoards(others, budget))
  return openBudget(view, { ...budget, ...cartsByProductLine(withUniqueIds([...lines, ...added])) })
}

export const applyBoardColours = (lines: EffectLine[], boards: Board[]) =>
  lines.map(line => {
    const board = findBoardFor(line, lines, boards)
    return board ? { ...line, ...effectFieldsWithBoardColour(board) } : line
  })

/**
 * Returns the sample board for this effect of the order. If no board has the colour of the effect, returns a board in a
 * colour that the order doesn't contain yet, if there is one.
 */
function findBoardFor(line: EffectLine, lines: EffectLine[], boards: Board[]) {
  const own = boards.filter(board => isBoardOfEffect(board, line))
  const shown = coloursOf(own)
  const ordered = coloursOf(lines.filter(({ id }) => effectIdOf(id) === effectIdOf(line.id)))
  const former = ordered.filter(colour => !shown.includes(colour))
  const chosen = shown.filter(colour => !ordered.includes(colour))
  const colorNumber = chosen[former.indexOf(line.colorNumber)] ?? line.colorNumber
  return own.find(isInColour({ colorNumber }))
}

type Coloured = Pick<EffectLine, 'colorNumber'>
const coloursOf = (ones: Coloured[]) => [...new Set(ones.map(({ colorNumber }) => colorNumber))]
const isInColour = (one: Coloured) => (other: Coloured) => one.colorNumber === other.colorNumber
