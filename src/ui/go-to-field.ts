/**
 * Brings the user to what he has to fill in: the field of this name or, where he taps and chooses, what is marked with it
 * as `data-field`.
 */
export function goToField(form: HTMLFormElement | null, name: string) {
  const field = form?.elements.namedItem(name) ?? form?.querySelector(`[data-field=${name}]`)
  if (!(field instanceof HTMLElement)) return
  field.scrollIntoView({ block: 'start' })
  field.focus({ preventScroll: true })
}
