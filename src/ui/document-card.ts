import type { Fact } from './facts'
import type { State } from './status-text'

/** What DocumentCard.vue tells of a record in a list. */
export interface Card<Link extends string = never> {
  title?: string
  /** What kind of record it is; where kinds have colours, in these. */
  badges?: (string | Badge)[]
  /** How far it is; where states have colours of their own, in these. */
  status?: string | { text: string; state: State } | Badge
  pictures?: (string | undefined)[]
  facts: Fact<Link>[]
  total?: { label: string; text: string; /** Nothing is to be paid. */ isSettled?: boolean }
}

/** A word on a ground of its own colour. */
export interface Badge {
  text: string
  colour: string
  /** Of the word, if it isn't to follow from the ground. */
  textColour?: string
  /** It has a frame of this colour instead. */
  isFramed?: boolean
}

/** The colour of words on a ground like `#ffa500`, where white ones could hardly be read. */
export function wordsOn(ground = '') {
  const parts = /^#(..)(..)(..)$/.exec(ground)?.slice(1)
  const [red = 0, green = 0, blue = 0] = parts?.map(part => parseInt(part, 16)) ?? []
  return 0.3 * red + 0.59 * green + 0.11 * blue > 140 ? '#333' : undefined
}
