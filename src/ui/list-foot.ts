import { onBeforeUnmount, onMounted, type Ref } from 'vue'

/**
 * Tells when the foot of a list comes near. The function that comes back looks again after the list has grown: a foot
 * that is still in sight is reported at once, and so the list grows until the pane is full.
 */
export function useListFoot(foot: Readonly<Ref<Element | null>>, comesNear: () => void, distance: string) {
  let observer: IntersectionObserver | undefined

  function watchFoot() {
    observer?.disconnect()
    if (foot.value) observer?.observe(foot.value)
  }

  onMounted(() => {
    observer = new IntersectionObserver(
      entries => {
        if (entries.some(entry => entry.isIntersecting)) comesNear()
      },
      { rootMargin: distance },
    )
    watchFoot()
  })
  onBeforeUnmount(() => observer?.disconnect())

  return watchFoot
}
