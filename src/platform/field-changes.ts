// An iPhone doesn't tell that a field was changed when the app has tidied what came in last, as "3.5㎡" to "3.5". Whoever
// waits until the user has left the field would lose it.

type TextField = HTMLInputElement | HTMLTextAreaElement

export function tellAllChanges() {
  /** What the user has typed into, without a word from the browser since. */
  let typedInto: EventTarget | null = null
  let text = ''

  const remember = ({ target }: Event) => {
    typedInto = null
    text = (target as TextField).value
  }
  addEventListener('focusin', remember)
  addEventListener('change', remember, true)
  addEventListener('input', ({ target }) => void (typedInto = target), true)
  addEventListener('focusout', ({ target }) => {
    if (target === typedInto && (target as TextField).value !== text)
      target!.dispatchEvent(new Event('change', { bubbles: true }))
  })
}
