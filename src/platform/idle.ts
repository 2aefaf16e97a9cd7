/**
 * Waits until the app has nothing else to do, or for `timeout` milliseconds at most. Safari can't tell when the app is
 * idle: there it hardly waits.
 */
export const waitUntilAppIdle = (timeout?: number) =>
  new Promise<unknown>(resolve =>
    'requestIdleCallback' in window ? requestIdleCallback(resolve, { timeout }) : setTimeout(resolve),
  )
