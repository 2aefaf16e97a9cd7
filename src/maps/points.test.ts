import { expect, test } from 'vitest'
import { distance, readPoint } from './points'

test('the distance is that on the globe', () => {
  const store = { longitude: 104.06, latitude: 30.57 }
  const near = (longitude: number, latitude: number) => Math.round(distance(store, { longitude, latitude }))
  expect(near(104.06, 30.57)).toBe(0)
  expect(near(104.06, 30.579)).toBe(1001)
  expect(near(104.07, 30.57)).toBe(957)
})

test.each([
  ['104.06 30.57', { longitude: 104.06, latitude: 30.57 }],
  ['104.06,30.57', { longitude: 104.06, latitude: 30.57 }],
  ['104.06', undefined],
  [[], undefined],
])('the point %j is read', (text, point) => expect(readPoint(text)).toEqual(point))
