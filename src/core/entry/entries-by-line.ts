import { reactive, watch } from 'vue'
import { sameData } from '@/platform/copy'

/**
 * What the user ticks, chooses or types for the lines of a list. It stands beside what the server sends, by the line's
 * key, and stays as long as its line does. `begin` makes what a new line starts with.
 */
export function useEntered<Line, Entry>(
  lines: () => readonly Line[] | undefined,
  keyOf: (line: Line) => string | number,
  begin: (line: Line) => Entry,
) {
  const entered = reactive(new Map<string, Entry>()) as Map<string, Entry>

  watch(
    lines,
    listed => {
      if (!listed) return
      const keys = new Map(listed.map(line => [String(keyOf(line)), line]))
      for (const key of entered.keys()) if (!keys.has(key)) entered.delete(key)
      for (const [key, line] of keys) if (!entered.has(key)) entered.set(key, begin(line))
    },
    { immediate: true, flush: 'sync' },
  )

  return {
    of: (line: Line) => entered.get(String(keyOf(line)))!,
    set: (line: Line, entry: Entry) => void entered.set(String(keyOf(line)), entry),
    /** Whether a line has another entry than it began with. */
    isChanged: () => (lines() ?? []).some(line => !sameData(entered.get(String(keyOf(line))), begin(line))),
  }
}
