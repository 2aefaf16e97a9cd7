import { linesToDelete } from '@/buying/hand-off'
import { areLinesStillInCart } from '@/buying/material-list'
import { useCreationWithoutDuplicates } from '@/core/server/create'
import { store } from '@/platform/store'
import { runOptionalCheck } from '../precaution'

/**
 * Creates orders, and asks the user before the next one if an order got no answer: that order may exist. A
 * user who comes back from the list of orders could think that the order button pays the existing order.
 */
export const useOrderCreationWithoutDuplicates = (owner: () => string, showOrders: () => void) =>
  useCreationWithoutDuplicates('order', {
    owner,
    question: '上次提交的订单可能已经生成，请先到【我的订单】核对，以免重复下单！',
    yes: '再次提交',
    no: '查看订单',
    show: showOrders,
  })

// Remembers the lines of orders that got no answer. The app removes ordered lines from the list of a decoration company
// only after an answer. Otherwise the lines stay there, and even a user who has seen the order could easily order them
// again.

declare module '@/platform/store' {
  interface Stored {
    unansweredLines: Stored['doneOrderDeleteGoodsList']
  }
}

const unanswered = () => store.list('unansweredLines')

export const storeLinesOfUnansweredOrder = () =>
  store.set('unansweredLines', [...unanswered(), ...linesToDelete()])

/**
 * Returns a warning if the chosen lines have left the material list: somebody may have ordered them on
 * another phone.
 */
export async function findRepeatedOrderWarning(buysCoupons: boolean) {
  const { account, ids } = store.record('listedLines') ?? {}
  const isOpen =
    !account || !ids || (await runOptionalCheck(() => areLinesStillInCart(ids, account, buysCoupons)))
  // If the server doesn't answer, the order may be placed.
  return isOpen === false
    ? '这些商品已不在下料清单中，可能已经下单，请先到【我的订单】核对，以免重复下单！'
    : undefined
}

/** Returns whether the chosen lines belong to an earlier order that got no answer. */
export const hasLinesOfUnansweredOrder = () => linesToDelete().some(line => unanswered().includes(line))
