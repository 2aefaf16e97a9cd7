import { ref } from 'vue'
import type { CartLine } from '@/buying/server-list'
import { useEntered } from '@/core/entry/entries-by-line'

/** The boxes of the lines: what is ordered or, while the list is edited, what is deleted. */
export function useTicks(listed: () => CartLine[] | undefined) {
  const isEditing = ref(false)
  /** At first all lines are ordered, and none is deleted. */
  const boxes = useEntered(
    listed,
    ({ id }) => id,
    () => ({ isOrdered: true, isDoomed: false }),
  )

  /** Only goods that the user added himself can be left out of the order. */
  const isFixed = (line: CartLine) => !isEditing.value && (line.isDelisted || line.section !== 'goods')
  const boxOf = () => (isEditing.value ? 'isDoomed' : 'isOrdered')
  const isTicked = (line: CartLine) => isFixed(line) || boxes.of(line)[boxOf()]

  /** Ticks all of these lines or, when they are ticked already, none. */
  function tick(lines: CartLine[]) {
    const free = lines.filter(line => !isFixed(line))
    const ticked = !free.every(isTicked)
    for (const line of free) boxes.of(line)[boxOf()] = ticked
  }

  function edit(on: boolean) {
    isEditing.value = on
    for (const line of listed() ?? []) boxes.of(line).isDoomed = false
  }

  return { isEditing, isFixed, isTicked, tick, edit }
}
