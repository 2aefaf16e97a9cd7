import { computed, ref, type Ref } from 'vue'
import type { FieldText } from '@/core/entry/typed-numbers'

// What the user enters can only be understood together with the text in the field: a "元" typed into 1250 is a mistake,
// and a pasted number replaces the selected one.

/** The field that is about to change, its text, and the start and end of the part that the entry replaces. */
let fieldBefore: { field: EventTarget | null; text: string; start: number; end: number } | undefined

function rememberField({ target, isComposing }: Event & { isComposing?: boolean }) {
  if (isComposing) return
  const { value: text, selectionStart, selectionEnd } = target as HTMLInputElement
  fieldBefore = {
    field: target,
    text,
    start: selectionStart ?? text.length,
    end: selectionEnd ?? text.length,
  }
}

/** Listeners that remember a field's text before each entry. Bind them to the field or to an element around it. */
export const typingEvents = { onBeforeinput: rememberField, onCompositionstart: rememberField }

interface EntryRules {
  /** Returns the field's text with the entry, or undefined if the entry is refused. */
  enter: (around: FieldText, entered: string) => FieldText | undefined
  /** Returns the text that stays in the field after the user has deleted or undone something. */
  keep: (text: string) => string
}

/**
 * Keeps only the accepted part of an entry in the field. Returns the field's text and the refused entry, or undefined
 * while an input method is still composing.
 */
export function removeRefusedInput(event: Event, { enter, keep }: EntryRules) {
  if ((event as InputEvent).isComposing) return undefined
  const field = event.target as HTMLInputElement
  const { value } = field
  // The phone can fill in a text by itself: then the whole text counts as the entry.
  const { text, start, end } = fieldBefore?.field === field ? fieldBefore : { text: '', start: 0, end: 0 }
  fieldBefore = undefined

  const [before, after] = [text.slice(0, start), text.slice(end)]
  const entered = value.slice(before.length, value.length - after.length)
  const isEntered = entered && value === before + entered + after
  const accepted = isEntered ? enter({ before, after }, entered) : { before: keep(value), after: '' }

  const kept = accepted ? accepted.before + accepted.after : text
  if (kept !== value) {
    field.value = kept
    const caret = accepted ? accepted.before.length : end
    field.setSelectionRange(caret, caret)
  }
  return { text: kept, refused: accepted ? '' : entered }
}

/**
 * Checks what the user enters into a Vant field for digits. Bind `events` to the field, and show `problem` as its error
 * message: some of these fields are on web pages, which have no toasts.
 */
export function useDigitsFieldCheck(text: Ref<string>, rules: EntryRules) {
  /** The field's text at the last refused entry. The error message disappears when the text changes. */
  const textWhenRefused = ref<string>()
  const problem = computed(() =>
    textWhenRefused.value === text.value ? '没有识别出是哪个号码，请手动输入！' : '',
  )
  function onInputCapture(event: Event) {
    const left = removeRefusedInput(event, rules)
    if (left) textWhenRefused.value = left.refused.length > 1 ? left.text : undefined
  }
  return { problem, events: { ...typingEvents, onInputCapture } }
}
