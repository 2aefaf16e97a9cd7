/** Keeps the screen on until the work has ended: an iPhone that falls asleep breaks off what it sends. Older ones can't. */
export async function keepAwake<T>(work: Promise<T>) {
  const lock = navigator.wakeLock?.request?.('screen').catch(() => undefined)
  try {
    return await work
  } finally {
    void lock?.then(held => held?.release?.())
  }
}
