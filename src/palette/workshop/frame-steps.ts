import { computed, ref } from 'vue'

/**
 * Back and forward among the pages that the user has opened in a frame. They stand in the app's own history, and before
 * the first of them the app itself would go back. So they are counted by the frame's `load` events.
 */
export function useFrameSteps() {
  const place = ref(-1)
  const last = ref(0)
  /** Until its page is there; a page that takes its place meanwhile ends it, too. */
  let isStep = false

  function go(step: 1 | -1) {
    isStep = true
    place.value += step
    history.go(step)
  }

  return {
    loaded() {
      if (!isStep) last.value = ++place.value
      isStep = false
    },
    canGoBack: computed(() => place.value > 0),
    canGoForward: computed(() => place.value >= 0 && place.value < last.value),
    go,
  }
}
