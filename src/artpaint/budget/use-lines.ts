import { computed, ref } from 'vue'
import type { EffectLine } from '../cart'

/** Holds effects that the user can tick. An unticked effect doesn't count, but keeps the user's entries. */
export function useEffectLines(start: EffectLine[]) {
  const lines = ref(start)
  const unticked = ref(new Set<string>())
  const chosen = computed(() => lines.value.filter(({ id }) => !unticked.value.has(id)))
  const isChosen = (card: EffectLine) => chosen.value.some(({ id }) => id === card.id)

  /** Saves the user's entries for an effect, and ticks it. */
  function change(card: EffectLine, entries: Partial<EffectLine> = {}) {
    const line = lines.value.find(({ id }) => id === card.id)
    if (line) Object.assign(line, entries)
    else lines.value.push({ ...card, ...entries })
    unticked.value.delete(card.id)
  }

  function choose(card: EffectLine, isWanted: boolean) {
    if (isWanted) change(card)
    else unticked.value.add(card.id)
  }

  function replace(others: EffectLine[]) {
    lines.value = others
    unticked.value.clear()
  }

  return { lines, chosen, isChosen, change, choose, replace }
}
