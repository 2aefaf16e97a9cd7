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
  /** Of the word, if not white. */
  textColour?: string
  /** It has a frame of this colour instead. */
  isFramed?: boolean
}
