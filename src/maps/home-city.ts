import { currentUser } from '@/core/user'
import type { Point } from './points'

/** The middle of the cities that the company serves, by their ids. */
const cities: Record<number, Point> = {
  // 成都、郑州、重庆
  1: { longitude: 104.066, latitude: 30.573 },
  2: { longitude: 113.625, latitude: 34.747 },
  3: { longitude: 106.551, latitude: 29.563 },
  // 泸州、南充、绵阳、德阳、宜宾
  4: { longitude: 105.442, latitude: 28.872 },
  5: { longitude: 106.111, latitude: 30.838 },
  6: { longitude: 104.679, latitude: 31.467 },
  7: { longitude: 104.398, latitude: 31.127 },
  8: { longitude: 104.643, latitude: 28.752 },
}

/** The user's city, where a map opens until it knows better. */
export const homeCity = () => cities[currentUser()?.cityId ?? 1] ?? cities[1]!
