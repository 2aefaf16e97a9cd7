import { numberFromText, numberFieldAfterInput, type NumberForm } from '@/core/entry/typed-numbers'
import { toast } from '@/platform/dialogs'
import { removeRefusedInput } from './typing'

/** The time in milliseconds in which events belong to the same tap. */
const tapDuration = 500

/**
 * Selects the whole text of a field that gets the focus, so that typing replaces it. On an iPhone, the end of
 * the tap would remove the selection: typing 3.5 into a field with 1 would make 13.5.
 */
export function selectAllOnFocus({ target }: Event) {
  const field = target as HTMLInputElement
  const start = Date.now()
  field.select()
  const keep = (event: Event) => Date.now() - start < tapDuration && event.preventDefault()
  field.addEventListener('mouseup', keep, { once: true })
}

/**
 * Keeps only a number in a field whose text has changed, and returns the number as text. Returns undefined
 * while an input method is still composing.
 */
export function filterTypedNumber(event: Event, form?: NumberForm) {
  const result = removeRefusedInput(event, {
    enter: (around, entered) => numberFieldAfterInput(around, entered, form),
    keep: text => numberFromText(text, form),
  })
  if (!result) return undefined
  const { text, refused } = result
  // The user notices that a single refused character is missing. A longer refused text needs a message. So does a
  // comma: without it, "12,5" would become 125.
  if (/^[,，]$/.test(refused)) toast('逗号没有填入，请核对数字！')
  else if (refused.length > 1) toast('没有识别出是哪个数字，请手动输入！')
  return text
}
