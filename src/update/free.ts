import { workScreenId } from '@/core/user'
import { choices, questions, waits } from '@/platform/dialogs'
import { isSendingRequest } from '@/platform/transfer'
import { findView, viewStack, topView } from '@/platform/views'

/** How many checks in a row must find the user idle. There are two checks each second. */
const idleChecks = 4

/**
 * Tells whether a restart would interrupt nothing: only the tabs or the first screen of the user's role are
 * open, and the user has nothing under way.
 */
function isUserIdle() {
  const start = workScreenId()
  const isAtStart = viewStack.every(({ id }) => id === start)
  // In the material list, the user ticks the goods for the next order.
  const isOrdering = topView.value?.id === 'cart.html'
  const isTyping = document.activeElement?.matches('input, textarea')
  const isAsked = questions.length || choices.length || waits.size
  const hasSheet = topView.value?.backHandler?.isOn
  const isBusy = isOrdering || hasSheet || isTyping || isAsked || isSendingRequest()
  return isAtStart && !isBusy
}

/**
 * Waits until the user has nothing under way for two seconds. Returns false if the tabs were loaded again
 * meanwhile, as after a sign-out.
 */
export async function waitUntilUserIdle() {
  const home = findView('index')
  let times = 0
  const countAgain = () => void (times = 0)
  addEventListener('pointerdown', countAgain, true)
  try {
    while (times < idleChecks) {
      if (!home || home.ended) return false
      await new Promise(resolve => setTimeout(resolve, 500))
      times = isUserIdle() ? times + 1 : 0
    }
    return true
  } finally {
    removeEventListener('pointerdown', countAgain, true)
  }
}
