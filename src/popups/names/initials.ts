export interface InitialGroup<T> {
  /** "A" to "Z", or "#" for names without a letter. */
  initial: string
  items: T[]
}

/**
 * Groups items by the first letter of their names. Chinese names count by their pronunciation. "#" comes last, and the
 * items of a group keep their order.
 */
export async function groupByInitial<T>(
  items: readonly T[],
  nameOf: (item: T) => string | undefined,
): Promise<InitialGroup<T>[]> {
  const { indexLetter } = await import('@/core/texts/pinyin')
  const groups = new Map<string, T[]>()
  for (const item of items) {
    const letter = indexLetter(nameOf(item))
    const initial = /^[a-z]$/.test(letter) ? letter.toUpperCase() : '#'
    if (!groups.has(initial)) groups.set(initial, [])
    groups.get(initial)!.push(item)
  }
  const isLast = (initial: string) => Number(initial === '#')
  return Array.from(groups, ([initial, items]) => ({ initial, items })).sort(
    (a, b) => isLast(a.initial) - isLast(b.initial) || (a.initial < b.initial ? -1 : 1),
  )
}
