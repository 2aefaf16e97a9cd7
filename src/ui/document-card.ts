import type { Fact } from './facts'

/** What DocumentCard.vue tells of a record in a list. */
export interface Card<Link extends string = never> {
  title?: string
  /** What kind of record it is. */
  badges?: (string | Badge)[]
  /** How far it is. */
  status?: string | (Badge & { /** Only the word is coloured. */ isPlain?: boolean })
  pictures?: (string | undefined)[]
  facts: Fact<Link>[]
  total?: { label: string; text: string }
}

/** A word on a ground of its own colour. */
export interface Badge {
  text: string
  colour: string
}
