import { deepCopy } from '@/platform/copy'
import { ActionEnded } from '@/platform/ended'
import { sentChangeCount } from '@/platform/transfer'
import { isSameEntry } from '../entry/unsaved'
import { Refusal } from './request'
import { makeActionsWaitFor } from './steps'
import type { Load } from './work'

// Several people change the same record, and a form always sends all of its fields. So before a form is sent, the app
// loads the record again and merges the user's changes into it. If others have changed the same field, the user's
// change counts: it is the later one.

/** Three versions of the same data: as the user found it, as the user has changed it, and as the server has it now. */
export interface Versions<T> {
  before: T
  mine: T
  now: T
}

/**
 * Merges the changes of the user and of others, field by field. Each group names fields that only make sense together,
 * such as height and width: a change of one counts as a change of all.
 */
export function mergeChangedFields<Form extends object>(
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
 * Merges the changes of the user and of others in a list of lines. `isSame` finds the same line in another version.
 * Lines that others have added come last; lines that others have deleted are gone. `merge` merges a line that both
 * have, by default field by field.
 */
export function mergeChangedLines<Line extends object>(
  { before, mine, now }: Versions<Line[]>,
  isSame: (one: Line) => (other: Line) => boolean,
  merge: (line: Versions<Line>) => Line = mergeChangedFields,
) {
  const find = (lines: Line[], one: Line) => lines.find(isSame(one))
  const kept = mine.flatMap(line => {
    const former = find(before, line)
    const present = find(now, line)
    if (!former) return line
    return present ? merge({ before: former, mine: line, now: present }) : []
  })
  return [...kept, ...now.filter(line => !find(before, line) && !find(mine, line))]
}

/**
 * Merges the changes of the user and of others in a list of tags or pictures. The result can be longer than allowed:
 * the caller checks this.
 */
export const mergeChangedItems = <Item extends string | number>({ before, mine, now }: Versions<Item[]>) => [
  ...mine.filter(item => !before.includes(item) || now.includes(item)),
  ...now.filter(item => !before.includes(item) && !mine.includes(item)),
]

/**
 * Remembers how a form was filled from a record. Returns a function that gets the fields as the record has them now,
 * and adds other people's changes to the form.
 */
export function createFormMerger<Form extends object>(form: Form, groups?: (keyof Form)[][]) {
  let before = deepCopy(form)
  /**
   * The form as the user sent it last. If no answer came, the record may hold this already: then it is no change by
   * others.
   */
  let sent: Form | undefined
  return (now: Form) => {
    for (const name in now) if (sent && isSameEntry(sent[name], now[name])) before[name] = now[name]
    Object.assign(form, mergeChangedFields({ before, mine: form, now: deepCopy(now) }, groups))
    before = deepCopy(now)
    sent = deepCopy(form)
  }
}

/**
 * Returns a function to call before a decision or a payment. It loads the record again, and ends the action if this
 * fails or if the record has changed since the user's tap. `seen` returns the data on which the decision depends;
 * `text` tells the user that others have changed it.
 */
export function useRecordChangeCheck(
  { load }: Pick<Load<unknown>, 'load'>,
  { seen, text }: { seen: () => unknown; text: string },
) {
  let before: string
  /**
   * When the record was last checked, and how many requests had been sent by then. The check counts for at most 3
   * seconds, and only until another request is sent.
   */
  let known = { time: -Infinity, sent: 0 }
  makeActionsWaitFor({
    follow() {
      before = JSON.stringify(seen())
      known.time = -Infinity
      return arg => arg
    },
  })
  return async () => {
    if (performance.now() - known.time < 3000 && sentChangeCount() === known.sent) return
    if (!(await load())) throw new ActionEnded()
    if (JSON.stringify(seen()) !== before) throw new Refusal({ code: 0, message: text })
    known = { time: performance.now(), sent: sentChangeCount() }
  }
}
