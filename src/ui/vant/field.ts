import './field.css'
import type { FieldProps } from 'vant'
import type { VNode } from 'vue'
import { Field as VantField } from 'vant/es/field/index.mjs'
import { toast } from '@/platform/dialogs'
import { redrawn } from './redrawn'

/** The row of a field: what the user types into is the first part of its value. */
interface Row {
  props: { clickable?: boolean; isLink?: boolean }
  children: { value: () => [{ children: [VNode] }] }
}

interface TypedInto extends HTMLInputElement {
  /** Vant's mark while an input method puts a text together. */
  composing?: boolean
}

/** Vant cuts what is typed or pasted beyond the length: the end of a text doesn't vanish without a word. */
const telling = (cut: (event: Event) => void, maxlength?: number | string) => (event: Event) => {
  const { composing, value } = event.target as TypedInto
  if (!composing && maxlength && [...value].length > Number(maxlength))
    toast(`最多${maxlength}个字，多出的没有填入！`)
  cut(event)
}

/**
 * Vant makes a button of the row when a tap there opens something, and two things that can be reached are one too many:
 * the field alone is read, with its name, and that it opens something.
 */
export const Field = redrawn(VantField, (drawn, { attrs, slots }, { maxlength }: Partial<FieldProps>) => {
  if (slots.input) return attrs
  const { props, children } = drawn as unknown as Row
  const { value } = children
  children.value = () => {
    const parts = value()
    const opens = props.clickable ?? props.isLink
    const control = parts[0].children[0].props!
    Object.assign(control, {
      onInput: telling(control.onInput, maxlength),
      'aria-label': attrs['aria-label'],
      'aria-haspopup': opens ? 'dialog' : undefined,
    })
    return parts
  }
  return { ...attrs, 'aria-label': undefined, role: undefined, tabindex: undefined }
})
