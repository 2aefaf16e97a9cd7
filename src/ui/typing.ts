import { computed, ref, type Ref } from 'vue'
import type { Around } from '@/core/entry/typed-numbers'

// What comes into a field can only be understood with what stood there before: "元" within 1250 is a slip, and a pasted
// number takes the place of the one that was selected.

/** The field that something is about to come into, its text, and the part of it that is replaced. */
let former: { field: EventTarget | null; text: string; start: number; end: number } | undefined

function remember({ target, isComposing }: Event & { isComposing?: boolean }) {
  if (isComposing) return
  const { value: text, selectionStart, selectionEnd } = target as HTMLInputElement
  former = { field: target, text, start: selectionStart ?? text.length, end: selectionEnd ?? text.length }
}

/** Goes to each such field, or to what is around it. */
export const typingEvents = { onBeforeinput: remember, onCompositionstart: remember }

interface Reading {
  /** What the field holds with what has come in; nothing if that can't be understood. */
  enter: (around: Around, entered: string) => Around | undefined
  /** What is left once something was deleted, or taken back. */
  keep: (text: string) => string
}

/**
 * Leaves in a field whose text has changed only what is understood of it, and gives that, with what was refused: nothing
 * while an input method is still at work.
 */
export function read(event: Event, { enter, keep }: Reading) {
  if ((event as InputEvent).isComposing) return undefined
  const field = event.target as HTMLInputElement
  const { value } = field
  // What the phone fills in by itself is taken as a whole.
  const { text, start, end } = former?.field === field ? former : { text: '', start: 0, end: 0 }
  former = undefined

  const [before, after] = [text.slice(0, start), text.slice(end)]
  const entered = value.slice(before.length, value.length - after.length)
  const isEntered = entered && value === before + entered + after
  const held = isEntered ? enter({ before, after }, entered) : { before: keep(value), after: '' }

  const left = held ? held.before + held.after : text
  if (left !== value) {
    field.value = left
    const caret = held ? held.before.length : end
    field.setSelectionRange(caret, caret)
  }
  return { text: left, refused: held ? '' : entered }
}

/**
 * For a Vant field of digits: its events, and what it says when a text was refused. Some of these fields stand on web pages,
 * which have no toasts.
 */
export function useDigits(text: Ref<string>, reading: Reading) {
  /** What the field held at that moment: another number, also from the screen, ends it. */
  const heldThen = ref<string>()
  const problem = computed(() => (heldThen.value === text.value ? '没有识别出是哪个号码，请手动输入！' : ''))
  function onInputCapture(event: Event) {
    const left = read(event, reading)
    if (left) heldThen.value = left.refused.length > 1 ? left.text : undefined
  }
  return { problem, events: { ...typingEvents, onInputCapture } }
}
