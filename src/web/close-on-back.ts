import { nextTick, watch, type Ref } from 'vue'
import { acceptNextTap } from '@/platform/taps'

/**
 * The open dialogs, in the order in which they have opened. Each has an entry in the browser's history, whose state is
 * the dialog's number.
 */
const openDialogs: Ref<boolean>[] = []
const historyPlace = () => Number(history.state) || 0

let isReturning = false
function updateHistory() {
  if (isReturning) return
  while (historyPlace() < openDialogs.length) history.pushState(historyPlace() + 1, '')
  isReturning = historyPlace() > openDialogs.length
  if (isReturning) history.go(openDialogs.length - historyPlace())
}

addEventListener('popstate', () => {
  if (isReturning) {
    isReturning = false
    // If another dialog has opened meanwhile, it gets its entry in the history here.
    updateHistory()
  } else {
    acceptNextTap()
    for (const isOpen of openDialogs.slice(historyPlace())) isOpen.value = false
  }
})

/**
 * Lets the phone's back key close a dialog. Without this, the key would leave the page, and all entries would be lost.
 */
export function closeOnBack(isOpen: Ref<boolean>) {
  watch(isOpen, () => {
    if (isOpen.value) openDialogs.push(isOpen)
    else openDialogs.splice(openDialogs.indexOf(isOpen), 1)
    // A dialog that opens in place of another one takes over its entry in the history.
    void nextTick(updateHistory)
  })
}
