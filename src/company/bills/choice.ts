import { computed } from 'vue'
import { useEntered } from '@/core/entry/entries-by-line'
import { sum } from '@/core/texts/format'
import { costOf, keyOf, type BillLine } from './bills'

/**
 * The lines of a bill that are to be repaid. Returns can't be chosen by themselves: they are exactly while all orders are,
 * so that the same choice always costs the same.
 */
export function useChosenLines(listed: () => BillLine[] | undefined) {
  const marks = useEntered(listed, keyOf, () => false)
  const lines = computed(() => listed() ?? [])
  const orders = computed(() => lines.value.filter(({ returnNo }) => !returnNo))
  const areAll = computed(() => {
    // Where nothing else is left, the returns go by themselves.
    const deciding = orders.value.length ? orders.value : lines.value
    return deciding.length > 0 && deciding.every(marks.of)
  })
  const chosen = computed(() => (areAll.value ? lines.value : orders.value.filter(marks.of)))

  return {
    areAll,
    chosen,
    total: computed(() => sum(chosen.value.map(costOf))),
    isChosen: (line: BillLine) => areAll.value || (!line.returnNo && marks.of(line)),
    choose: (line: BillLine) => marks.set(line, !marks.of(line)),
    chooseAll(areChosen = !areAll.value) {
      for (const line of lines.value) marks.set(line, areChosen)
    },
  }
}
