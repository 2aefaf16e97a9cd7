import { confirm } from '@/platform/dialogs'
import { store } from '@/platform/store'
import type { Kind } from './changes'
import { me } from './user'

// What was created without an answer may exist. Until the user has seen what is true he is asked before he creates the
// next one, wherever he does so, even after the app has ended.

const stored = 'unanswered'
const unanswered = () => store.json<string[]>(stored) ?? []

/** Whose it is: the user's own, and that of the customer, contract or order for which he creates it. */
const markOf = (kind: Kind, owner: string | number = '') => [kind, me().userId, owner].join()

/** A list has shown the user which of these records exist. */
export function hasSeen(kind: Kind) {
  const known = unanswered()
  const left = known.filter(mark => !mark.startsWith(markOf(kind)))
  if (left.length < known.length) store.setJson(stored, left)
}

interface SecondTry {
  /** To whom or what it belongs: nothing stands in the way of creating one for somebody else. */
  owner?: () => string | number | undefined
  /** Asked before the next one. */
  question: string
  yes?: string
  /** Without it, "no" leaves him where he is; else it leads to what there is. */
  no?: string
  /** Shows the user what there is, after a try without an answer. */
  show: () => unknown
}

/**
 * For a screen that creates something which must not exist twice:
 * `if (!(await secondTry.isWanted())) return` before it is sent, and `useAction(create, { reload: secondTry.leaveOpen })`.
 */
export function useSecondTry(kind: Kind, { owner, question, yes, no, show }: SecondTry) {
  /** The same form, sent again, asks in any case. */
  let isSecond = false
  const mark = () => markOf(kind, owner?.())

  /** No answer came: from now on he is asked. */
  function mayExist() {
    isSecond = true
    store.setJson(stored, [...new Set([...unanswered(), mark()])])
  }

  return {
    mayExist,
    leaveOpen() {
      mayExist()
      return show()
    },

    async isWanted() {
      if (!isSecond && !unanswered().includes(mark())) return true
      const answer = await confirm(question, { yes, no })
      if (answer === 'no' && no) show()
      if (answer !== 'yes') return false
      isSecond = false
      store.setJson(
        stored,
        unanswered().filter(other => other !== mark()),
      )
      return true
    },
  }
}
