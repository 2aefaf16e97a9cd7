/** Returns the unique number of a line in a list, if the line has one. */
export type LineKey<T> = (item: T) => string | number | undefined

/**
 * Returns a different key for each row of a list. Rows that share a number, or have none, are told apart by their
 * order.
 */
export function rowKeys<T>(items: T[], key: LineKey<T>) {
  const counts = new Map<string | number, number>()
  return items.map(item => {
    const number = key(item) ?? ''
    const count = counts.get(number) ?? 0
    counts.set(number, count + 1)
    return count ? `${number}+${count}` : number
  })
}
