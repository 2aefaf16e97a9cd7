import type { VNode } from 'vue'
import { Field as VantField } from 'vant/es/field/index.mjs'
import { redrawn } from './redrawn'

/** The row of a field: what the user types into is the first part of its value. */
interface Row {
  props: { clickable?: boolean; isLink?: boolean }
  children: { value: () => [{ children: [VNode] }] }
}

/**
 * Vant makes a button of the row when a tap there opens something, and two things that can be reached are one too many:
 * the field alone is read, with its name, and that it opens something.
 */
export const Field = redrawn(VantField, (drawn, { attrs, slots }) => {
  if (slots.input) return attrs
  const { props, children } = drawn as unknown as Row
  const { value } = children
  children.value = () => {
    const parts = value()
    const opens = props.clickable ?? props.isLink
    Object.assign(parts[0].children[0].props!, {
      'aria-label': attrs['aria-label'],
      'aria-haspopup': opens ? 'dialog' : undefined,
    })
    return parts
  }
  return { ...attrs, 'aria-label': undefined, role: undefined, tabindex: undefined }
})
