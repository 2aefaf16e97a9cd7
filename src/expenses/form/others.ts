import { isSameEntry } from '@/core/entry/unsaved'
import { isSameId } from '@/core/server/answers'
import { joinFields, joinItems, type Versions } from '@/core/server/shared-record'
import { copy } from '@/platform/copy'
import type { Entry } from './entry'

// A draft that was changed on another phone while its form was open.

export interface DraftRules<Form> {
  /** These fields make sense only together. */
  place: (keyof Form)[]
  /** What is chosen for one place can't stand in a form for another. */
  placeOf: (entry: Form) => unknown
  /** What is chosen for the place, joined from versions for the same one. */
  joinChosen: (versions: Versions<Form>) => Partial<Form>
  /** What consists of several things wherever it is. */
  joinParts?: (versions: Versions<Form>) => Partial<Form>
}

/** One account's line in both. */
export const isSameLine =
  <Line extends { account?: { secSubId: number } }>(one: Line) =>
  (other: Line) =>
    isSameId(one.account?.secSubId, other.account?.secSubId)

/**
 * Each save sends all pictures, and gives them other addresses: they are known by their places. `sent` are those that the
 * user has saved last; without an answer they may have come all the same.
 */
export function joinPictures({ before, mine, now }: Versions<string[]>, sent: string[] = []) {
  if (before.some(picture => now.includes(picture))) return joinItems({ before, mine, now })
  const known = sent.length === now.length ? sent : before
  const named = (picture: string) => now[known.indexOf(picture)] ?? picture
  return joinItems({ before: known.map(named), mine: mine.map(named), now })
}

/** Called once the form is filled; what it gives takes over the draft as it is now. */
export function followDraft<Form extends Entry>(
  entry: Form,
  { place, placeOf, joinChosen, joinParts }: DraftRules<Form>,
) {
  let before = copy(entry)
  let sent: string[] = []

  return (now: Form) => {
    const mine = { ...entry }
    const joined = joinFields({ before, mine, now }, [place])
    const pictures = { before: before.pictures, mine: mine.pictures, now: now.pictures }
    joined.pictures = joinPictures(pictures, sent)
    const isFor = (other: Form) => isSameEntry(placeOf(joined), placeOf(other))
    const whole = isFor(now) ? now : mine
    const chosen =
      isFor(now) && isFor(mine) ? { before, mine, now } : { before: whole, mine: whole, now: whole }
    Object.assign(entry, joined, joinParts?.({ before, mine, now }), joinChosen(chosen))
    before = copy(now)
    sent = joined.pictures
  }
}
