import type { CollectionId } from './records'

/**
 * What a friend gets: a card with the text `titleName`, and the page of the mini program that the card opens. The text
 * also selects the card's picture.
 */
export interface SharedPage {
  titleName: string
  shareUrl: string
}

/**
 * Returns the path of a page in the collection's mini program. The mini program reads only this form: the values in
 * this order and not encoded. If the first value is missing, the path continues with `?&`.
 */
export function miniProgramPath(name: string, values: Record<string, CollectionId | undefined> = {}) {
  const fields = Object.entries(values).map(([key, value = ''], index) =>
    value === '' ? '' : `${index ? '&' : ''}${key}=${value}`,
  )
  return `pages/${name}/${name}${fields.length ? '?' : ''}${fields.join('')}`
}
