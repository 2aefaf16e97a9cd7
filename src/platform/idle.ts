/** Resolves when the app has nothing else to do. Safari can't tell when that is. */
export const whenIdle = () =>
  new Promise<unknown>(resolve => (window.requestIdleCallback ?? setTimeout)(resolve))
