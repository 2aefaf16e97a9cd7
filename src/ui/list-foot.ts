import { onBeforeUnmount, onMounted, type Ref } from 'vue'

/** What scrolls the list. Unless it is named, the browser looks no further than its edge, whatever the distance. */
function paneOf(foot: Element) {
  let pane = foot.parentElement
  while (pane && !isScrolled(pane)) pane = pane.parentElement
  return pane
}

/** What scrolls sideways alone is as high as its content. */
const isScrolled = (element: Element) =>
  element.scrollHeight > element.clientHeight && /auto|scroll/.test(getComputedStyle(element).overflowY)

/**
 * Tells when the foot of a list comes near. The function that comes back looks again after the list has grown: a foot
 * that is still in sight is reported at once, and so the list grows until the pane is full.
 */
export function useListFoot(foot: Readonly<Ref<Element | null>>, comesNear: () => void, distance: string) {
  let observer: IntersectionObserver | undefined

  function watchFoot() {
    observer?.disconnect()
    if (!foot.value) return
    observer = new IntersectionObserver(
      entries => {
        if (entries.some(entry => entry.isIntersecting)) comesNear()
      },
      { root: paneOf(foot.value), rootMargin: `${distance} 0px` },
    )
    observer.observe(foot.value)
  }

  onMounted(watchFoot)
  onBeforeUnmount(() => observer?.disconnect())

  return watchFoot
}
