import { is } from '@/core/user'
import { choices, questions, turns } from '@/platform/dialogs'
import { findView, stack, topView } from '@/platform/views'

/** Whether a restart takes nothing from the user: he is at the tabs, or where drivers and the art centre begin. */
function isFree() {
  const start = is('deliveryMan') ? 'dispatching' : is('artCentre') ? 'center' : undefined
  const isAtStart = stack.every(({ id }) => id === start)
  return isAtStart && !topView.value?.hasSheet && !questions.length && !choices.length && !turns.size
}

/** Waits until the user has nothing under way, for longer than between two screens. False: the app has begun anew. */
export async function untilFree() {
  const home = findView('index')
  for (let times = 0; times < 2; times = isFree() ? times + 1 : 0) {
    if (!home || home.ended) return false
    await new Promise(resolve => setTimeout(resolve, 500))
  }
  return true
}
