/*
 * Sends made-up touch events to the window and counts how often the listeners of `onBackKey` call
 * `goBack`.
 */
import { Capacitor } from '@capacitor/core'
import { expect, test, vi } from 'vitest'
import { onBackKey } from './back-key'

test('on an iPhone a swipe from the left edge goes back, and no other movement', () => {
  vi.spyOn(Capacitor, 'getPlatform').mockReturnValue('ios')
  const goBack = vi.fn(() => true)
  onBackKey(goBack)
  const touch = (type: string, fingers: [x: number, y: number][]) => {
    const touches = fingers.map(([clientX, clientY]) => ({ clientX, clientY }))
    dispatchEvent(Object.assign(new Event(type), { touches, changedTouches: touches }))
  }
  const swipe = (from: [number, number], to: [number, number]) => {
    touch('touchstart', [from])
    touch('touchend', [to])
    // `splice(0)` also empties the list, so each count covers one swipe.
    return goBack.mock.calls.splice(0).length
  }
  // 195 pixels right and 20 down passes. The others start beyond 24 pixels, go 75 right but 300
  // down, or move just 3.
  expect(swipe([5, 300], [200, 320])).toBe(1)
  expect(swipe([100, 300], [300, 300])).toBe(0)
  expect(swipe([5, 300], [80, 600])).toBe(0)
  expect(swipe([5, 300], [8, 300])).toBe(0)
})
