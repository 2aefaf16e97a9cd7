import type { ButtonType } from 'vant'
import type { Question } from '@/platform/dialogs'

/** An action that the user can take on a record, shown as a button. */
export interface Action<Id extends string = string> {
  id: Id
  text: string
  /** `info` makes the button blue: the action hands the work on to other people. */
  type?: ButtonType | 'info'
  /** Makes this button stand out among small ones: the record waits for the action. */
  isNext?: boolean
  /** The action runs only if the user answers "yes". */
  question?: Pick<Question, 'text'> & Partial<Pick<Question, 'title' | 'yes' | 'no'>>
}
