import type { BudgetExtras } from '@/artpaint/budget/budget'
import { isMadeOf } from '@/artpaint/budget/sample-boards'
import { effectIdOf, splitCarts, type CartLine, type Decoration } from '@/artpaint/cart'
import { depositNumber } from '@/artpaint/detail/draft'
import { artOrderStatusText } from '@/artpaint/lines'
import { loadOrderByNumber } from '@/artpaint/order'
import { numbered, plannedEffects } from '@/artpaint/order-lines'
import { Refusal } from '@/core/server/request'
import { alert } from '@/platform/dialogs'
import type { useView } from '@/platform/use-view'
import { effectsOf, shownOn } from './boards'
import type { Board, SampleRequest } from './request'
import { takesBoards } from './rights'

// Once the customer has seen the boards, his walls are ordered in their colours: in a new order, or in the one that the
// request belongs to. Both begin with a budget, which the user completes.

type View = ReturnType<typeof useView>

/** What the budget knows of the request. */
const proofed = ({ baseInfo, goodsInfoList }: SampleRequest) => ({ baseInfo, goodsList: goodsInfoList })

const openBudget = (view: View, extrasobj: BudgetExtras) =>
  view.open({ view: 'page/artPaint/artPaintPreBuyList', extrasobj, reOpen: true })

/** Gives the budget, unless nothing of the request is sold any more. */
export async function makeOrder(view: View, request: SampleRequest) {
  const budget: BudgetExtras = { orderType: 'DEPOSIT_ORDER', proofingOrderInfo: proofed(request) }
  const lines = await view.still(effectsOf(request.goodsInfoList ?? [], budget))
  return lines.length ? openBudget(view, { ...budget, ...splitCarts(lines) }) : undefined
}

/** Gives the budget, unless the order takes no other effects any more. What is not proofed stays in it as it is. */
export async function updateOrder(view: View, request: SampleRequest) {
  const { baseInfo, goodsInfoList: boards = [] } = request
  const order = await view.still(loadOrderByNumber(baseInfo.fwOrderNo ?? ''))
  if (!order) throw new Refusal({ code: 0 })
  // It may have gone on since the request was loaded.
  if (!takesBoards(order.status)) {
    const state = artOrderStatusText(order.status)
    await alert(`效果单已是【${state}】状态，不能再更新效果哦！`, { title: '提示' })
    return undefined
  }
  const budget: BudgetExtras = {
    decoration: order.decoration as Decoration | undefined,
    orderInfo: order,
    depositOrderNo: depositNumber({ order, opener: {} }),
    proofingOrderInfo: proofed(request),
  }
  const lines = inBoardColours(plannedEffects(order), boards)
  const others = boards.filter(board => !lines.some(line => isMadeOf(board, line) && isInColour(board)(line)))
  const added = await view.still(effectsOf(others, budget))
  return openBudget(view, { ...budget, ...splitCarts(numbered([...lines, ...added])) })
}

/** The effects of an order in the colours of the boards that show them. */
export const inBoardColours = (lines: CartLine[], boards: Board[]) =>
  lines.map(line => {
    const board = boardFor(line, lines, boards)
    return board ? { ...line, ...shownOn(board) } : line
  })

/** The board in the line's colour. A colour without one gives way to a new one. */
function boardFor(line: CartLine, lines: CartLine[], boards: Board[]) {
  const own = boards.filter(board => isMadeOf(board, line))
  const shown = coloursOf(own)
  const ordered = coloursOf(lines.filter(({ id }) => effectIdOf(id) === effectIdOf(line.id)))
  const former = ordered.filter(colour => !shown.includes(colour))
  const chosen = shown.filter(colour => !ordered.includes(colour))
  const colorNumber = chosen[former.indexOf(line.colorNumber)] ?? line.colorNumber
  return own.find(isInColour({ colorNumber }))
}

type Coloured = Pick<CartLine, 'colorNumber'>
const coloursOf = (ones: Coloured[]) => [...new Set(ones.map(({ colorNumber }) => colorNumber))]
const isInColour = (one: Coloured) => (other: Coloured) => one.colorNumber === other.colorNumber
