/** Adds what the browsers of older phones lack of the language. */
export async function helpOlderPhones() {
  // @ts-expect-error The package has no types.
  if (!('toSorted' in Array.prototype)) await import('core-js/stable')
}
