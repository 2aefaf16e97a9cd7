/** Adds the JavaScript functions that the browsers of older phones lack. */
export async function loadPolyfills() {
  // @ts-expect-error The package has no types.
  if (!('toSorted' in Array.prototype)) await import('core-js/stable')
}
