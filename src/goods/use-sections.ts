import { ref, type Ref } from 'vue'

/** The parts of a long page, one below the other in `content`: the one being read, and a way to each. */
export function useSections(content: Readonly<Ref<HTMLElement | null>>) {
  const current = ref(0)
  let isSought = false
  let isJumping = false

  const topOf = (section: Element) => section.getBoundingClientRect().top

  /** For the scroll events of the page. */
  function follow({ target }: Event) {
    const pane = target as HTMLElement
    if (!content.value || !pane.contains(content.value) || isJumping) return
    isSought = false
    const { top, height } = pane.getBoundingClientRect()
    const tops = Array.from(content.value.children, topOf)
    // A part is read once it has come up to the middle of the pane, or of a shorter part before it.
    const isRead = (place: number, index: number) =>
      index === 0 || place - top < Math.min((place - tops[index - 1]!) / 2, height / 2)
    const isAtEnd = pane.scrollTop > 0 && pane.scrollTop + pane.clientHeight >= pane.scrollHeight - 1
    current.value = isAtEnd ? tops.length - 1 : tops.findLastIndex(isRead)
  }

  function show(index: number) {
    current.value = index
    isSought = true
    jump()
  }

  function jump() {
    isJumping = true
    content.value?.children[current.value]?.scrollIntoView()
    // By then its scroll event has come.
    requestAnimationFrame(() => (isJumping = false))
  }

  /** For the pictures that load: those above must not push the sought part out of sight. */
  const stay = () => isSought && jump()

  return { current, follow, show, stay }
}
