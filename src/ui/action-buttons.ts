import type { ButtonType } from 'vant'
import type { Question } from '@/platform/dialogs'

/** What somebody can do with a record. */
export interface Action<Id extends string = string> {
  id: Id
  text: string
  /** `info` hands the work on to others. */
  type?: ButtonType | 'info'
  /** What the record waits for: it stands out among the small buttons. */
  isNext?: boolean
  /** He is asked first, and has to say yes. */
  question?: Pick<Question, 'text'> & Partial<Pick<Question, 'title' | 'yes' | 'no'>>
}
