/**
 * Scrolls to a field that the user has to fill in, and focuses it. `name` is the field's name or, for a part
 * of the form without a text field, its `data-field`.
 */
export function goToField(form: HTMLFormElement | null, name: string) {
  const field = form?.elements.namedItem(name) ?? form?.querySelector(`[data-field=${name}]`)
  if (!(field instanceof HTMLElement)) return
  field.scrollIntoView({ block: 'start' })
  field.focus({ preventScroll: true })
}
