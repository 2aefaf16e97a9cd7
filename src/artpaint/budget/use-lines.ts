import { computed, ref } from 'vue'
import type { CartLine } from '../cart'

/** Effects to choose from. One that the user takes out no longer counts, but keeps what he has entered for it. */
export function useLines(start: CartLine[]) {
  const lines = ref(start)
  const left = ref(new Set<string>())
  const chosen = computed(() => lines.value.filter(({ id }) => !left.value.has(id)))
  const isChosen = (card: CartLine) => chosen.value.some(({ id }) => id === card.id)

  /** Whatever the user enters for an effect takes it in. */
  function change(card: CartLine, entries: Partial<CartLine> = {}) {
    const line = lines.value.find(({ id }) => id === card.id)
    if (line) Object.assign(line, entries)
    else lines.value.push({ ...card, ...entries })
    left.value.delete(card.id)
  }

  function choose(card: CartLine, isWanted: boolean) {
    if (isWanted) change(card)
    else left.value.add(card.id)
  }

  function replace(others: CartLine[]) {
    lines.value = others
    left.value.clear()
  }

  return { lines, chosen, isChosen, change, choose, replace }
}
