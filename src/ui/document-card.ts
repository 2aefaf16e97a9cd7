import type { Fact } from './facts'
import type { RecordState } from './status-text'

/** A record as `DocumentCard.vue` shows it in a list. */
export interface Card<Link extends string = never> {
  title?: string
  /** Labels for the kind of the record. A kind with a colour of its own is a `Badge`. */
  badges?: (string | Badge)[]
  /** The state of the record. A state with a colour of its own is a `Badge`. */
  status?: string | { text: string; state: RecordState } | Badge
  pictures?: (string | undefined)[]
  facts: Fact<Link>[]
  total?: { label: string; text: string; /** The customer has nothing to pay. */ isSettled?: boolean }
}

/** A word on a coloured background. */
export interface Badge {
  text: string
  colour: string
  /** Without it, `textColourOn` chooses a colour that fits the background. */
  textColour?: string
  /** Draws a frame in `colour` instead of a background. */
  isFramed?: boolean
}

/**
 * Returns dark grey for words on a light background like `#ffa500`, where white ones are hard to read.
 * Otherwise undefined: the words stay white.
 */
export function textColourOn(background = '') {
  const parts = /^#(..)(..)(..)$/.exec(background)?.slice(1)
  const [red = 0, green = 0, blue = 0] = parts?.map(part => parseInt(part, 16)) ?? []
  return 0.3 * red + 0.59 * green + 0.11 * blue > 140 ? '#333' : undefined
}
