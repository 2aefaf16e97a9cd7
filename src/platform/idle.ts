/** Resolves when the app has nothing else to do, or after so many milliseconds. Safari can't tell when it is idle. */
export const whenIdle = (timeout?: number) =>
  new Promise<unknown>(resolve =>
    'requestIdleCallback' in window ? requestIdleCallback(resolve, { timeout }) : setTimeout(resolve),
  )
