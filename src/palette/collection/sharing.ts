import type { Id } from './records'

/** What a friend gets: the card's text, which also chooses its picture, and the page of the mini program behind it. */
export interface Shared {
  titleName: string
  shareUrl: string
}

/**
 * A page of the collection's mini program, which reads exactly this form: the values stand in this order as they are, not
 * encoded, and what is missing leaves the sign before the next.
 */
export function programPage(name: string, values: Record<string, Id | undefined> = {}) {
  const fields = Object.entries(values).map(([key, value = ''], index) =>
    value === '' ? '' : `${index ? '&' : ''}${key}=${value}`,
  )
  return `pages/${name}/${name}${fields.length ? '?' : ''}${fields.join('')}`
}
