import './field.css'
import type { FieldProps } from 'vant'
import type { VNode } from 'vue'
import { Field as VantField } from 'vant/es/field/index.mjs'
import { toast } from '@/platform/dialogs'
import { extendVant } from './redrawn'

/** The row that Vant draws for a field. The first part of its value holds the input. */
interface Row {
  props: { clickable?: boolean; isLink?: boolean }
  children: { value: () => [{ children: [VNode] }] }
}

interface TypedInto extends HTMLInputElement {
  /** Vant sets it while an input method is composing. */
  composing?: boolean
}

/** Shows a toast when a text is too long. Vant cuts such a text, and the user would not notice the missing end. */
const warnWhenCut = (cut: (event: Event) => void, maxlength?: number | string) => (event: Event) => {
  const { composing, value } = event.target as TypedInto
  if (!composing && maxlength && [...value].length > Number(maxlength))
    toast(`最多${maxlength}个字，多出的没有填入！`)
  cut(event)
}

/**
 * Vant's field, as one control for screen readers. If a tap on a field opens something, Vant makes buttons of both the
 * row and the input. Here only the input remains, with its label and a hint that it opens a dialog.
 */
export const Field = extendVant(VantField, (drawn, { attrs, slots }, { maxlength }: Partial<FieldProps>) => {
  if (slots.input) return attrs
  const { props, children } = drawn as unknown as Row
  const { value } = children
  children.value = () => {
    const parts = value()
    const opens = props.clickable ?? props.isLink
    const control = parts[0].children[0].props!
    Object.assign(control, {
      onInput: warnWhenCut(control.onInput, maxlength),
      'aria-label': attrs['aria-label'],
      'aria-haspopup': opens ? 'dialog' : undefined,
    })
    return parts
  }
  return { ...attrs, 'aria-label': undefined, role: undefined, tabindex: undefined }
})
