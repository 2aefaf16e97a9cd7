import { onBeforeUnmount, onMounted, type Ref } from 'vue'

/**
 * Returns the element in which `element` scrolls. The `IntersectionObserver` needs it as its root: otherwise the
 * browser ignores `rootMargin`.
 */
function scrollingParent(element: Element) {
  let parent = element.parentElement
  while (parent && !canScrollVertically(parent)) parent = parent.parentElement
  return parent
}

/**
 * Tells whether an element scrolls up and down. A difference of one pixel doesn't count: a table that scrolls only
 * sideways can be one pixel lower than its content.
 */
export const canScrollVertically = (element: Element) =>
  element.scrollHeight > element.clientHeight + 1 && /auto|scroll/.test(getComputedStyle(element).overflowY)

/**
 * Calls `onNear` when an element, like the end of a list, comes near the visible part of the page.
 * `rootMargin` is the distance: "400px 0px" means 400 pixels above and below. Returns a function to call
 * after a list has grown: if the end is still near, `onNear` is called again, until the list fills the
 * screen.
 */
export function useWhenScrolledNear(
  element: Readonly<Ref<Element | null>>,
  onNear: () => void,
  rootMargin: string,
) {
  let observer: IntersectionObserver | undefined

  function watchAgain() {
    observer?.disconnect()
    if (!element.value) return
    observer = new IntersectionObserver(
      entries => {
        if (entries.some(entry => entry.isIntersecting)) onNear()
      },
      { root: scrollingParent(element.value), rootMargin },
    )
    observer.observe(element.value)
  }

  onMounted(watchAgain)
  onBeforeUnmount(() => observer?.disconnect())

  return watchAgain
}
