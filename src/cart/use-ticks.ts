import { ref } from 'vue'
import type { MaterialListLine } from '@/buying/server-list'
import { useEntryPerLine } from '@/core/entry/entries-by-line'

/** Keeps which lines are ticked: those to order or, while the user edits the list, those to delete. */
export function useLineTicks(listed: () => MaterialListLine[] | undefined) {
  const isEditing = ref(false)
  /** At the start, all lines are ticked for the order, and none for deletion. */
  const boxes = useEntryPerLine(
    listed,
    ({ id }) => id,
    () => ({ isOrdered: true, isDoomed: false }),
  )

  /** Returns whether the checkbox can't be changed: only goods that the user has added can be left out of an order. */
  const isFixed = (line: MaterialListLine) =>
    !isEditing.value && (line.isDelisted || line.section !== 'goods')
  const boxOf = () => (isEditing.value ? 'isDoomed' : 'isOrdered')
  const isTicked = (line: MaterialListLine) => isFixed(line) || boxes.of(line)[boxOf()]

  /** Ticks all of these lines. If all are ticked already, clears them. */
  function tick(lines: MaterialListLine[]) {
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
