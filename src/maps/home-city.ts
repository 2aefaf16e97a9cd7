import { currentUser } from '@/core/user'
import type { Point } from './points'

/** The middle of the cities that the company serves, by their ids. */
const cities: Record<number, Point> = {
  1: { longitude: 104.066, latitude: 30.573 },
  2: { longitude: 113.625, latitude: 34.747 },
  3: { longitude: 106.551, latitude: 29.563 },
  4: { longitude: 106.63, latitude: 26.647 },
  5: { longitude: 108.94, latitude: 34.341 },
}

/** The user's city, where a map opens until it knows better. */
export const homeCity = () => cities[currentUser()?.cityId ?? 1] ?? cities[1]!
