import { onBeforeUnmount, onMounted, type Ref } from 'vue'

/** What scrolls the element. Unless it is named, the browser looks no further than its edge, whatever the distance. */
function paneOf(element: Element) {
  let pane = element.parentElement
  while (pane && !isScrolled(pane)) pane = pane.parentElement
  return pane
}

/** Up and down: a wide table, which scrolls sideways alone, is as high as its content, or nearly so. */
export const isScrolled = (element: Element) =>
  element.scrollHeight > element.clientHeight + 1 && /auto|scroll/.test(getComputedStyle(element).overflowY)

/**
 * Tells when an element, like the foot of a list, comes so near: "400px 0px" means from above and from below. The function
 * that comes back looks again after a list has grown: a foot that is still in sight is reported at once, and so the list
 * grows until the pane is full.
 */
export function useNearing(
  element: Readonly<Ref<Element | null>>,
  comesNear: () => void,
  rootMargin: string,
) {
  let observer: IntersectionObserver | undefined

  function look() {
    observer?.disconnect()
    if (!element.value) return
    observer = new IntersectionObserver(
      entries => {
        if (entries.some(entry => entry.isIntersecting)) comesNear()
      },
      { root: paneOf(element.value), rootMargin },
    )
    observer.observe(element.value)
  }

  onMounted(look)
  onBeforeUnmount(() => observer?.disconnect())

  return look
}
