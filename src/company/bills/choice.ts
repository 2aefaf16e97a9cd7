import { computed } from 'vue'
import { useEntryPerLine } from '@/core/entry/entries-by-line'
import { sum } from '@/core/texts/format'
import { billLineTotal, billLineKey, type BillLine } from './bills'

/**
 * Lets the user choose which lines of a bill to repay. Returns can't be chosen alone: they are included only if all
 * orders are chosen. So the same choice always costs the same.
 */
export function useChosenBillLines(listed: () => BillLine[] | undefined) {
  const marks = useEntryPerLine(listed, billLineKey, () => false)
  const lines = computed(() => listed() ?? [])
  const orders = computed(() => lines.value.filter(({ returnNo }) => !returnNo))
  const areAll = computed(() => {
    // If the bill has no orders left, the returns can be chosen alone.
    const deciding = orders.value.length ? orders.value : lines.value
    return deciding.length > 0 && deciding.every(marks.of)
  })
  const chosen = computed(() => (areAll.value ? lines.value : orders.value.filter(marks.of)))

  return {
    areAll,
    chosen,
    total: computed(() => sum(chosen.value.map(billLineTotal))),
    isChosen: (line: BillLine) => areAll.value || (!line.returnNo && marks.of(line)),
    choose: (line: BillLine) => marks.set(line, !marks.of(line)),
    chooseAll(areChosen = !areAll.value) {
      for (const line of lines.value) marks.set(line, areChosen)
    },
  }
}
