import { vi } from 'vitest'

/** The position of a store in Chengdu that the stand-in knows. */
export const storePosition = { longitude: 104.06, latitude: 30.57, accuracy: 20 }

/**
 * Sets the position of the phone, or the code with which the phone refuses to tell it. Code 1 means that the user
 * doesn't allow it.
 */
export function setPosition(answer: Partial<typeof storePosition> | { code: number | string }) {
  const getCurrentPosition = (found: (position: object) => void, failed: (error: object) => void) =>
    'code' in answer ? failed(answer) : found({ coords: { ...storePosition, ...answer } })
  const get = (real: Navigator, name: keyof Navigator) =>
    name === 'geolocation' ? { getCurrentPosition } : real[name]
  vi.stubGlobal('navigator', new Proxy(navigator, { get }))
}
