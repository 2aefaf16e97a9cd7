/** The number of a line, where it has one of its own. */
export type LineKey<T> = (item: T) => string | number | undefined

/** Tells the rows of a list apart; those whose lines have no number, or the same, go by their order. */
export function rowKeys<T>(items: T[], key: LineKey<T>) {
  const counts = new Map<string | number, number>()
  return items.map(item => {
    const number = key(item) ?? ''
    const count = counts.get(number) ?? 0
    counts.set(number, count + 1)
    return count ? `${number}+${count}` : number
  })
}
