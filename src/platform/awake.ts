/**
 * Keeps the screen on until the work has ended: an iPhone that falls asleep interrupts its uploads. Older
 * iPhones can't do this.
 */
export async function keepScreenOn<T>(work: Promise<T>) {
  const lock = navigator.wakeLock?.request?.('screen').catch(() => undefined)
  try {
    return await work
  } finally {
    void lock?.then(held => held?.release?.())
  }
}
