import { nextTick, watch, type Ref } from 'vue'
import { forgetTap } from '@/platform/taps'

/** What is open, from the bottom up. Each has a place in the browser's history, which tells its number. */
const opened: Ref<boolean>[] = []
const place = () => Number(history.state) || 0

let isReturning = false
function follow() {
  if (isReturning) return
  while (place() < opened.length) history.pushState(place() + 1, '')
  isReturning = place() > opened.length
  if (isReturning) history.go(opened.length - place())
}

addEventListener('popstate', () => {
  if (isReturning) {
    isReturning = false
    // Something may have opened meanwhile.
    follow()
  } else {
    forgetTap()
    for (const isOpen of opened.slice(place())) isOpen.value = false
  }
})

/** The phone's back key closes it, before it leaves the page and all that was entered there. */
export function closeOnBack(isOpen: Ref<boolean>) {
  watch(isOpen, () => {
    if (isOpen.value) opened.push(isOpen)
    else opened.splice(opened.indexOf(isOpen), 1)
    // What opens in place of something else takes over its place.
    void nextTick(follow)
  })
}
