import { reactive, ref } from 'vue'
import type { CartLine } from '@/buying/server-list'

/** The boxes of the lines: what is ordered or, while the list is edited, what is deleted. */
export function useTicks() {
  const isEditing = ref(false)
  /** Boxes that the user has changed: at first all lines are ordered, and none is deleted. */
  const changed = reactive(new Set<number>())

  /** Only goods that the user added himself can be left out of the order. */
  const isFixed = (line: CartLine) => !isEditing.value && (line.isDelisted || line.section !== 'goods')
  const isTicked = (line: CartLine) => isFixed(line) || changed.has(line.id) === isEditing.value

  /** Ticks all of these lines or, when they are ticked already, none. */
  function tick(lines: CartLine[]) {
    const free = lines.filter(line => !isFixed(line))
    const ticked = !free.every(isTicked)
    for (const { id } of free)
      if (ticked === isEditing.value) changed.add(id)
      else changed.delete(id)
  }

  function edit(on: boolean) {
    isEditing.value = on
    changed.clear()
  }

  return { isEditing, isFixed, isTicked, tick, edit }
}
