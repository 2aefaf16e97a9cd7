import { computed, ref } from 'vue'

/**
 * Lets the user go back and forward among the pages that were opened in a frame. The frame and the app share one
 * history, so a step back from the frame's first page would go back in the app. To prevent this, the frame's `load`
 * events are counted.
 */
export function useEmbeddedPageNavigation() {
  const place = ref(-1)
  const last = ref(0)
  /**
   * True from a step back or forward until the next `load` event, which then doesn't count as a new page. The app can't
   * tell whether this event really belongs to the step.
   */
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
