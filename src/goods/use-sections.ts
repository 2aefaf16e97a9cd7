import { ref, type Ref } from 'vue'

/**
 * Finds out which section of a long page the user is reading, and scrolls to any section. The sections are the children
 * of `content`.
 */
export function useSectionScrolling(content: Readonly<Ref<HTMLElement | null>>) {
  const current = ref(0)
  let keepsPosition = false
  let isJumping = false

  const topOf = (section: Element) => section.getBoundingClientRect().top

  /** Handles the page's scroll events. */
  function updateCurrent({ target }: Event) {
    const pane = target as HTMLElement
    if (!content.value || !pane.contains(content.value) || isJumping) return
    keepsPosition = false
    const { top, height } = pane.getBoundingClientRect()
    const tops = Array.from(content.value.children, topOf)
    // A section is current once its top is in the upper half of the screen, and less than half of the section before it
    // is visible.
    const isRead = (place: number, index: number) =>
      index === 0 || place - top < Math.min((place - tops[index - 1]!) / 2, height / 2)
    const isAtEnd = pane.scrollTop > 0 && pane.scrollTop + pane.clientHeight >= pane.scrollHeight - 1
    current.value = isAtEnd ? tops.length - 1 : tops.findLastIndex(isRead)
  }

  function showSection(index: number) {
    current.value = index
    keepsPosition = true
    scrollToCurrent()
  }

  function scrollToCurrent() {
    isJumping = true
    content.value?.children[current.value]?.scrollIntoView()
    // By the next frame, the scroll event of this jump has been handled.
    requestAnimationFrame(() => (isJumping = false))
  }

  /**
   * Scrolls to the chosen section again. Call it after a picture has loaded: pictures above the section push it down.
   */
  const keepSectionInView = () => keepsPosition && scrollToCurrent()

  return { current, updateCurrent, showSection, keepSectionInView }
}
