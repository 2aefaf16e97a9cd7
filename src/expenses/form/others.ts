import { isSameEntry } from '@/core/entry/unsaved'
import { firstId } from '@/core/server/answers'
import { mergeChangedFields, mergeChangedItems, type Versions } from '@/core/server/shared-record'
import { deepCopy } from '@/platform/copy'
import type { ExpenseEntry } from './entry'

// Merges a form with its draft, if the draft was changed on another phone while the form was open.

export interface DraftMergeRules<Form> {
  /** Fields that only make sense together, such as the branch and its region. */
  linkedFields: (keyof Form)[]
  /**
   * Returns the values that decide which lines are possible. Lines for another region, for example, can't stay in the
   * form.
   */
  choiceKey: (entry: Form) => unknown
  /** Merges the lines and other choices of versions that have the same `choiceKey`. */
  mergeChoices: (versions: Versions<Form>) => Partial<Form>
  /** Returns what the user has entered for each account or store, by its key. */
  entriesByKey: (entry: Form) => Record<string, unknown>
  /** Merges the fields that consist of several values, such as the payee. */
  mergeGroups?: (versions: Versions<Form>) => Partial<Form>
}

interface AnyLine {
  budget?: { firSubId: number; firSubjectName?: string }
  account?: { secSubId: number; secSubjectName?: string }
}

/** A draft contains each account only once. If the server sends no id, the key consists of names. */
export const lineAccountKey = ({ budget, account }: AnyLine) =>
  String(
    firstId(account?.secSubId) ?? [
      firstId(budget?.firSubId, budget?.firSubjectName),
      account?.secSubjectName,
    ],
  )

export const hasSameAccount = (one: AnyLine) => (other: AnyLine) =>
  lineAccountKey(one) === lineAccountKey(other)

/**
 * Merges the pictures of a form with those of its draft. Each save gives the pictures new addresses, so the app
 * recognizes them by their positions. This is impossible if their number has changed: then all pictures of the draft
 * stay, even those that the user has removed.
 * `sent` are the pictures of the user's last save, which may have succeeded without an answer.
 */
export function mergePictures({ before, mine, now }: Versions<string[]>, sent: string[] = []) {
  if (before.some(picture => now.includes(picture))) return mergeChangedItems({ before, mine, now })
  const known = sent.length === now.length ? sent : before
  if (known.length !== now.length) return [...now, ...mine.filter(picture => !known.includes(picture))]
  const named = (picture: string) => now[known.indexOf(picture)] ?? picture
  return mergeChangedItems({ before: known.map(named), mine: mine.map(named), now })
}

// Returns whether each entry that the user has changed is still in the merged form.
const areEntriesKept = ({ before, mine, now }: Versions<Record<string, unknown>>) =>
  Object.keys({ ...before, ...mine }).every(
    name => isSameEntry(mine[name], before[name]) || isSameEntry(mine[name], now[name]),
  )

/**
 * Call this after the form is filled. Returns a function that merges the newest version of the draft into the form. The
 * merge returns false if an entry of the user is lost, because its account was removed or the region was changed on
 * another phone.
 */
export function prepareDraftMerge<Form extends ExpenseEntry>(
  entry: Form,
  { linkedFields, choiceKey, mergeChoices, entriesByKey, mergeGroups }: DraftMergeRules<Form>,
) {
  let before = deepCopy(entry)
  let sent: string[] = []

  return (now: Form) => {
    const mine = { ...entry }
    const joined = mergeChangedFields({ before, mine, now }, [linkedFields])
    const pictures = { before: before.pictures, mine: mine.pictures, now: now.pictures }
    joined.pictures = mergePictures(pictures, sent)
    const isFor = (other: Form) => isSameEntry(choiceKey(joined), choiceKey(other))
    const whole = isFor(now) ? now : mine
    const chosen =
      isFor(now) && isFor(mine) ? { before, mine, now } : { before: whole, mine: whole, now: whole }
    Object.assign(entry, joined, mergeGroups?.({ before, mine, now }), mergeChoices(chosen))
    const versions = { before: entriesByKey(before), mine: entriesByKey(mine), now: entriesByKey(entry) }
    before = deepCopy(now)
    sent = joined.pictures
    return areEntriesKept(versions)
  }
}
