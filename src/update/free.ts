import { ownScreen } from '@/core/user'
import { choices, questions, turns } from '@/platform/dialogs'
import { isTransferring } from '@/platform/transfer'
import { findView, stack, topView } from '@/platform/views'

/** So many half seconds in a row the user has nothing under way, and touches nothing. */
const resting = 4

/** Whether a restart takes nothing from the user: he is at the tabs, or at the screen of his own where he begins. */
function isFree() {
  const start = ownScreen()
  const isAtStart = stack.every(({ id }) => id === start)
  // In the material list he ticks what he will order.
  const isOrdering = topView.value?.id === 'cart.html'
  const isTyping = document.activeElement?.matches('input, textarea')
  const isAsked = questions.length || choices.length || turns.size
  const hasSheet = topView.value?.backHandler?.isOn
  const isBusy = isOrdering || hasSheet || isTyping || isAsked || isTransferring()
  return isAtStart && !isBusy
}

/** Waits until the user rests, with nothing under way. False: the app has begun anew. */
export async function untilFree() {
  const home = findView('index')
  let times = 0
  const begin = () => void (times = 0)
  addEventListener('pointerdown', begin, true)
  try {
    while (times < resting) {
      if (!home || home.ended) return false
      await new Promise(resolve => setTimeout(resolve, 500))
      times = isFree() ? times + 1 : 0
    }
    return true
  } finally {
    removeEventListener('pointerdown', begin, true)
  }
}
