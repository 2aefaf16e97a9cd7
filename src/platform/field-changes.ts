// An iPhone sends no `change` event if the app has corrected the last typed text, such as "3.5㎡" to "3.5". Code that
// waits for this event would miss the text.

type TextField = HTMLInputElement | HTMLTextAreaElement

/** Sends a `change` event when the user leaves a field whose change the browser hasn't reported. */
export function sendMissingChangeEvents() {
  /** The field that the user has typed into since the browser's last `change` event. */
  let typedField: EventTarget | null = null
  let textBefore = ''

  const rememberText = ({ target }: Event) => {
    typedField = null
    textBefore = (target as TextField).value
  }
  addEventListener('focusin', rememberText)
  addEventListener('change', rememberText, true)
  addEventListener('input', ({ target }) => void (typedField = target), true)
  addEventListener('focusout', ({ target }) => {
    if (target === typedField && (target as TextField).value !== textBefore)
      target!.dispatchEvent(new Event('change', { bubbles: true }))
  })
}
