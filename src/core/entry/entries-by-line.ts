import { reactive, watch } from 'vue'
import { isSameData } from '@/platform/copy'

/**
 * Keeps what the user ticks, chooses or types for the lines of a list, apart from the server's data. An entry
 * stays as long as its line is in the list. `firstEntry` returns the entry of a new line.
 */
export function useEntryPerLine<Line, Entry>(
  lines: () => readonly Line[] | undefined,
  keyOf: (line: Line) => string | number,
  firstEntry: (line: Line) => Entry,
) {
  const entered = reactive(new Map<string, Entry>()) as Map<string, Entry>

  watch(
    lines,
    listed => {
      if (!listed) return
      const keys = new Map(listed.map(line => [String(keyOf(line)), line]))
      for (const key of entered.keys()) if (!keys.has(key)) entered.delete(key)
      for (const [key, line] of keys) if (!entered.has(key)) entered.set(key, firstEntry(line))
    },
    { immediate: true, flush: 'sync' },
  )

  return {
    of: (line: Line) => entered.get(String(keyOf(line)))!,
    set: (line: Line, entry: Entry) => void entered.set(String(keyOf(line)), entry),
    isChanged: () =>
      (lines() ?? []).some(line => !isSameData(entered.get(String(keyOf(line))), firstEntry(line))),
  }
}
