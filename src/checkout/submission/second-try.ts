import { linesToDelete } from '@/buying/hand-off'
import { areListed } from '@/buying/material-list'
import { useCreation } from '@/core/server/create'
import { store } from '@/platform/store'
import { readPrecaution } from '../precaution'

/**
 * An order that got no answer may exist. Whoever turns back from his orders meets the same button again, which looks like
 * the way to pay that order: he is asked before it places another.
 */
export const useSecondOrder = (owner: () => string, showOrders: () => void) =>
  useCreation('order', {
    owner,
    question: '上次提交的订单可能已经生成，请先到【我的订单】核对，以免重复下单！',
    yes: '再次提交',
    no: '查看订单',
    show: showOrders,
  })

// Only the app takes what was ordered out of a decoration company's list. After an order without an answer it stands there
// still, and is easily ordered again, even by somebody who has seen that order.

declare module '@/platform/store' {
  interface Stored {
    unansweredLines: Stored['doneOrderDeleteGoodsList']
  }
}

const unanswered = () => store.list('unansweredLines')

export const keepOrderedLines = () => store.set('unansweredLines', [...unanswered(), ...linesToDelete()])

/**
 * The same list lies open on other phones, too. Gives what the user is asked when its lines have gone since they were
 * chosen.
 */
export async function findSecondOrder(buysCoupons: boolean) {
  const { account, ids } = store.record('listedLines') ?? {}
  const isOpen = !account || !ids || (await readPrecaution(() => areListed(ids, account, buysCoupons)))
  // Without an answer nothing speaks against the order.
  return isOpen === false
    ? '这些商品已不在下料清单中，可能已经下单，请先到【我的订单】核对，以免重复下单！'
    : undefined
}

export const areOrderedAgain = () => linesToDelete().some(line => unanswered().includes(line))
