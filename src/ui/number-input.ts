import { asNumber, enterNumber, type NumberForm } from '@/core/entry/typed-numbers'
import { toast } from '@/platform/dialogs'

// What comes into a field for numbers can only be understood with what stood there before: "元" within 1250 is a slip.

/** The field that something is about to come into, its text, and the part of it that is replaced. */
let former: { field: EventTarget | null; text: string; start: number; end: number } | undefined

function remember({ target, isComposing }: Event & { isComposing?: boolean }) {
  if (isComposing) return
  const { value: text, selectionStart, selectionEnd } = target as HTMLInputElement
  former = { field: target, text, start: selectionStart ?? text.length, end: selectionEnd ?? text.length }
}

/** Goes to each such field, or to what is around it. */
export const numberEvents = { onBeforeinput: remember, onCompositionstart: remember }

/** The same tap. */
const moment = 500

/**
 * For a field that gets the focus: what is typed then takes the place of all that stands there. On an iPhone the end of the
 * tap would put the caret there again, and make 13.5 of 1 and 3.5.
 */
export function selectAll({ target }: Event) {
  const field = target as HTMLInputElement
  const start = Date.now()
  field.select()
  const keep = (event: Event) => Date.now() - start < moment && event.preventDefault()
  field.addEventListener('mouseup', keep, { once: true })
}

/** Leaves only a number in a field whose text has changed, and gives it: none while an input method is still at work. */
export function understand(event: Event, form?: NumberForm) {
  if ((event as InputEvent).isComposing) return undefined
  const field = event.target as HTMLInputElement
  const { value } = field
  // What the phone fills in by itself is taken as a whole.
  const { text, start, end } = former?.field === field ? former : { text: '', start: 0, end: 0 }
  former = undefined

  const [before, after] = [text.slice(0, start), text.slice(end)]
  const entered = value.slice(before.length, value.length - after.length)
  // Or something was deleted, or taken back.
  const isEntered = entered && value === before + entered + after
  const held = isEntered
    ? enterNumber({ before, after }, entered, form)
    : { before: asNumber(value, form), after: '' }
  // That a sign is not taken is seen at once, but a text would pass for understood.
  if (!held && entered.length > 1) toast('没有识别出是哪个数字，请手动输入！')

  const number = held ? held.before + held.after : text
  if (number !== value) {
    field.value = number
    const caret = held ? held.before.length : end
    field.setSelectionRange(caret, caret)
  }
  return number
}
