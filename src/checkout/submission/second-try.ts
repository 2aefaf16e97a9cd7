import { linesToDelete } from '@/buying/hand-off'
import { areLinesStillInCart } from '@/buying/material-list'
import { useCreationWithoutDuplicates } from '@/core/server/create'
import { store } from '@/platform/store'
import { runOptionalCheck } from '../precaution'

/**
 * Creates orders. If an order gets no answer, it may exist, so the app asks the user before it creates the next one. A
 * user who comes back from the list of orders could otherwise think that the order button pays the existing order.
 */
export const useOrderCreationWithoutDuplicates = (owner: () => string, showOrders: () => void) =>
  useCreationWithoutDuplicates('order', {
    owner,
    question: '上次提交的订单可能已经生成，请先到【我的订单】核对，以免重复下单！',
    yes: '再次提交',
    no: '查看订单',
    show: showOrders,
  })

// If an order for a decoration company gets no answer, its lines stay in the company's material list. The app remembers
// these lines. Before the user orders them again, the app asks, even if the user has looked at the list of orders
// since.

declare module '@/platform/store' {
  interface Stored {
    unansweredLines: Stored['doneOrderDeleteGoodsList']
  }
}

const unanswered = () => store.list('unansweredLines')

export const rememberLinesOfUnansweredOrder = () =>
  store.set('unansweredLines', [...unanswered(), ...linesToDelete()])

/**
 * Returns a warning if the chosen lines have left the material list: somebody may have ordered them on
 * another phone.
 */
export async function findRepeatedOrderWarning(buysCoupons: boolean) {
  const { account, ids } = store.record('listedLines') ?? {}
  const isOpen =
    !account || !ids || (await runOptionalCheck(() => areLinesStillInCart(ids, account, buysCoupons)))
  // If only this check fails, the user can place the order without a warning.
  return isOpen === false
    ? '这些商品已不在下料清单中，可能已经下单，请先到【我的订单】核对，以免重复下单！'
    : undefined
}

/** Returns whether the chosen lines belong to an earlier order that got no answer. */
export const hasLinesOfUnansweredOrder = () => linesToDelete().some(line => unanswered().includes(line))
