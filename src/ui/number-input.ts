import { asNumber, enterNumber, type NumberForm } from '@/core/entry/typed-numbers'
import { toast } from '@/platform/dialogs'
import { read } from './typing'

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
  const left = read(event, {
    enter: (around, entered) => enterNumber(around, entered, form),
    keep: text => asNumber(text, form),
  })
  if (!left) return undefined
  const { text, refused } = left
  // That a sign is not taken is seen at once, but a text would pass for understood, and "12,5" for 125.
  if (/^[,，]$/.test(refused)) toast('逗号没有填入，请核对数字！')
  else if (refused.length > 1) toast('没有识别出是哪个数字，请手动输入！')
  return text
}
