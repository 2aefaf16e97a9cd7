import { isSameEntry } from '@/core/entry/unsaved'
import { idOf } from '@/core/server/answers'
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
  /** What the user enters for the place, each under the name of what it is entered for. */
  enteredIn: (entry: Form) => Record<string, unknown>
  /** What consists of several things wherever it is. */
  joinParts?: (versions: Versions<Form>) => Partial<Form>
}

interface AnyLine {
  budget?: { firSubId: number; firSubjectName?: string }
  account?: { secSubId: number; secSubjectName?: string }
}

/** Names a line's account: each stands in a draft once. Where the server sends no id, the account's words count. */
export const accountOf = ({ budget, account }: AnyLine) =>
  [
    idOf(account?.secSubId) ?? [idOf(budget?.firSubId, budget?.firSubjectName), account?.secSubjectName],
  ].join()

/** One account's line in both. */
export const isSameLine = (one: AnyLine) => (other: AnyLine) => accountOf(one) === accountOf(other)

/**
 * Each save sends all pictures, and gives them other addresses: they are known by their places. `sent` are those that the
 * user has saved last; without an answer they may have come all the same. Where others have changed how many there are,
 * nobody knows which is which: all that the draft has by now stay, also one that the user has taken out.
 */
export function joinPictures({ before, mine, now }: Versions<string[]>, sent: string[] = []) {
  if (before.some(picture => now.includes(picture))) return joinItems({ before, mine, now })
  const known = sent.length === now.length ? sent : before
  if (known.length !== now.length) return [...now, ...mine.filter(picture => !known.includes(picture))]
  const named = (picture: string) => now[known.indexOf(picture)] ?? picture
  return joinItems({ before: known.map(named), mine: mine.map(named), now })
}

const holdsAll = ({ before, mine, now }: Versions<Record<string, unknown>>) =>
  Object.keys({ ...before, ...mine }).every(
    name => isSameEntry(mine[name], before[name]) || isSameEntry(mine[name], now[name]),
  )

/**
 * Called once the form is filled. Returns a function that takes over the draft as it is now, and tells whether all entries
 * of the user are still in the form: others may have taken out the account or the place that an entry belongs to.
 */
export function followDraft<Form extends Entry>(
  entry: Form,
  { place, placeOf, joinChosen, enteredIn, joinParts }: DraftRules<Form>,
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
    const versions = { before: enteredIn(before), mine: enteredIn(mine), now: enteredIn(entry) }
    before = copy(now)
    sent = joined.pictures
    return holdsAll(versions)
  }
}
