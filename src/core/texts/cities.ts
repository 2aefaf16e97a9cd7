import { store } from '@/platform/store'
import { unique } from './format'

/** Cities that the company serves, by their ids at the back-end, each with its middle on the map. */
const cities: Record<string, City> = {
  1: { province: '四川省', city: '成都市', longitude: 104.066, latitude: 30.573 },
  2: { province: '河南省', city: '郑州市', longitude: 113.625, latitude: 34.747 },
  3: { province: '重庆市', city: '重庆市', longitude: 106.551, latitude: 29.563 },
  4: { province: '四川省', city: '泸州市', longitude: 105.442, latitude: 28.872 },
  5: { province: '四川省', city: '南充市', longitude: 106.111, latitude: 30.838 },
  6: { province: '四川省', city: '绵阳市', longitude: 104.679, latitude: 31.467 },
  7: { province: '四川省', city: '德阳市', longitude: 104.398, latitude: 31.127 },
  8: { province: '四川省', city: '宜宾市', longitude: 104.643, latitude: 28.752 },
}

export interface City {
  province: string
  city: string
  longitude: number
  latitude: number
}

/** The city that the user belongs to; nothing where the app doesn't know it by name. */
export const homeCity = () => cities[store.get('userCity') ?? '']

/** The same as the region that an address there begins with. */
export function homeRegion() {
  const { province = '', city = '' } = homeCity() ?? {}
  return { province, city, county: '' }
}

export interface Region {
  province: string
  city: string
  /** District or county. */
  county: string
}

/**
 * A region as addresses need it: map services leave out a name that they would repeat. Beijing, Tianjin, Shanghai and
 * Chongqing are province and city in one, and a county outside the cities stands for its own.
 */
export function wholeRegion({ province, city, county }: Region): Region {
  const isMunicipality = /^(北京|天津|上海|重庆)市/.test(province || city)
  if (isMunicipality) return { province: province || city, city: city || province, county }
  return { province, city: city || (province && county), county }
}

/** What an address there begins with: from the province down, each name once. */
export const regionNames = ({ province, city, county }: Region) => unique([province, city, county])

/** Where the company has its seat. */
export const firstCity = cities[1]!
