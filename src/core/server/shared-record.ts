import { copy } from '@/platform/copy'
import { Ended } from '@/platform/ended'
import { countTransfers } from '@/platform/transfer'
import { isSameEntry } from '../entry/unsaved'
import { Refusal } from './request'
import { waitFor } from './steps'
import type { Load } from './work'

// Several people write in one record, and what they send is all of it. Before a form goes out, the record is read as it
// stands by now, and what the user has changed since the form was filled is laid over it. Where others have changed the
// same, the user's change counts: it is the later one.

/** The same at three moments: as the user found it, as he has left it, and as the record says by now. */
export interface Versions<T> {
  before: T
  mine: T
  now: T
}

/** Joins field by field. Each group names fields that make sense only together: with one of them all are changed. */
export function joinFields<Form extends object>(
  { before, mine, now }: Versions<Form>,
  groups: (keyof Form)[][] = [],
): Form {
  const differs = (name: keyof Form, other: Form) =>
    (groups.find(group => group.includes(name)) ?? [name]).some(one => !isSameEntry(before[one], other[one]))
  const isTheirs = (name: keyof Form) => differs(name, now) && !differs(name, mine)
  const names = Object.keys({ ...now, ...mine }) as (keyof Form)[]
  return Object.fromEntries(names.map(name => [name, (isTheirs(name) ? now : mine)[name]])) as Form
}

/**
 * Joins line by line, told apart by `isSame`: lines that others have added come last, and those that others have taken out
 * are gone. A line that both have is joined by its fields, or by `join`.
 */
export function joinLines<Line extends object>(
  { before, mine, now }: Versions<Line[]>,
  isSame: (one: Line) => (other: Line) => boolean,
  join: (line: Versions<Line>) => Line = joinFields,
) {
  const find = (lines: Line[], one: Line) => lines.find(isSame(one))
  const kept = mine.flatMap(line => {
    const former = find(before, line)
    const present = find(now, line)
    if (!former) return line
    return present ? join({ before: former, mine: line, now: present }) : []
  })
  return [...kept, ...now.filter(line => !find(before, line) && !find(mine, line))]
}

/** Joins tags, pictures and the like. The result can be longer than is allowed: the caller checks that afterwards. */
export const joinItems = <Item extends string | number>({ before, mine, now }: Versions<Item[]>) => [
  ...mine.filter(item => !before.includes(item) || now.includes(item)),
  ...now.filter(item => !before.includes(item) && !mine.includes(item)),
]

/**
 * Notes how a form is filled whose fields are the record's own. Gives a function that takes over the record as it is now,
 * filled into a form alike.
 */
export function followOthers<Form extends object>(form: Form, groups?: (keyof Form)[][]) {
  let before = copy(form)
  /** As the user has sent it last. It may have arrived without an answer, and is no change of others. */
  let sent: Form | undefined
  return (now: Form) => {
    for (const name in now) if (sent && isSameEntry(sent[name], now[name])) before[name] = now[name]
    Object.assign(form, joinFields({ before, mine: form, now: copy(now) }, groups))
    before = copy(now)
    sent = copy(form)
  }
}

/**
 * Gives a function for a decision or a payment: it loads the record anew, and ends the action when the record is no longer
 * what the user saw as he tapped, or can't be loaded. `seen` gives what of the record the decision stands on; `text` tells the
 * user that others have changed it.
 */
export function useAsSeen(
  { load }: Pick<Load<unknown>, 'load'>,
  { seen, text }: { seen: () => unknown; text: string },
) {
  let before: string
  /** When the step got its last answer, and how much had been sent by then. It counts for 3 s, until something is sent. */
  let known = { time: -Infinity, sent: 0 }
  waitFor({
    follow() {
      before = JSON.stringify(seen())
      known.time = -Infinity
      return arg => arg
    },
  })
  return async () => {
    if (performance.now() - known.time < 3000 && countTransfers() === known.sent) return
    if (!(await load())) throw new Ended()
    if (JSON.stringify(seen()) !== before) throw new Refusal({ code: 0, message: text })
    known = { time: performance.now(), sent: countTransfers() }
  }
}
