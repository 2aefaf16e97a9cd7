import { vi } from 'vitest'

/** In the middle of the stand-in's Chengdu, at a store. */
export const coords = { longitude: 104.06, latitude: 30.57, accuracy: 20 }

/** From now on the phone is there, or fails with this code: 1 when the user does not allow it. */
export function setPosition(answer: Partial<typeof coords> | { code: number | string }) {
  const getCurrentPosition = (found: (position: object) => void, failed: (error: object) => void) =>
    'code' in answer ? failed(answer) : found({ coords: { ...coords, ...answer } })
  const get = (real: Navigator, name: keyof Navigator) =>
    name === 'geolocation' ? { getCurrentPosition } : real[name]
  vi.stubGlobal('navigator', new Proxy(navigator, { get }))
}
