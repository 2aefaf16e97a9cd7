/*
 * Checks the distance between points, the ring around a store and the reading of points from text.
 */
import { expect, test } from 'vitest'
import { distanceInMetres, isWithinGeofence, readPoint } from './points'

test('the distance is that on the globe', () => {
  const store = { longitude: 104.06, latitude: 30.57 }
  const near = (longitude: number, latitude: number) =>
    Math.round(distanceInMetres(store, { longitude, latitude }))
  expect(near(104.06, 30.57)).toBe(0)
  expect(near(104.06, 30.579)).toBe(1001)
  // A hundredth of a degree to the east is shorter than one to the north, about 1112 m, because
  // meridians draw together away from the equator.
  expect(near(104.07, 30.57)).toBe(957)
})

// `undefined` means that the position is too rough to decide. At 0.03 degrees, about 3.3 km, even
// 2000 metres of doubt can't reach the ring.
test.each([
  [0.0089, 20, true],
  [0.0091, 20, false],
  [0, 2000, undefined],
  [0.02, 2000, undefined],
  [0.03, 2000, false],
])(
  '%d degrees to the north, known to %d metres, counts as within the ring: %j',
  (north, accuracy, isWithin) => {
    const store = { longitude: 104.06, latitude: 30.57 }
    expect(isWithinGeofence({ ...store, latitude: store.latitude + north, accuracy }, store)).toBe(isWithin)
  },
)

test.each([
  ['104.06 30.57', { longitude: 104.06, latitude: 30.57 }],
  ['104.06,30.57', { longitude: 104.06, latitude: 30.57 }],
  ['104.06', undefined],
  [[], undefined],
])('the point %j is read', (text, point) => expect(readPoint(text)).toEqual(point))
