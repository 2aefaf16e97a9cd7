export interface Group<T> {
  /** "A" to "Z", or "#". */
  initial: string
  items: T[]
}

/** Items under the initials of their names as Chinese is read, "#" last; within a group they keep their order. */
export async function groupByInitial<T>(
  items: readonly T[],
  nameOf: (item: T) => string | undefined,
): Promise<Group<T>[]> {
  const { goPinyin } = await import('@/core/texts/pinyin')
  const groups = new Map<string, T[]>()
  for (const item of items) {
    const letter = goPinyin(nameOf(item))
    const initial = /^[a-z]$/.test(letter) ? letter.toUpperCase() : '#'
    if (!groups.has(initial)) groups.set(initial, [])
    groups.get(initial)!.push(item)
  }
  const isLast = (initial: string) => Number(initial === '#')
  return Array.from(groups, ([initial, items]) => ({ initial, items })).sort(
    (a, b) => isLast(a.initial) - isLast(b.initial) || (a.initial < b.initial ? -1 : 1),
  )
}
