import { store } from '@/platform/store'
import { unique } from './format'

/** The cities that the company serves, by their ids on the server, with the position of each centre. */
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

/** Returns the user's city, or `undefined` if the app doesn't know its name. */
export const cityOfUser = () => cities[store.get('userCity') ?? '']

/** Returns the region with which an address in the user's city begins. */
export function regionOfUserCity() {
  const { province = '', city = '' } = cityOfUser() ?? {}
  return { province, city, county: '' }
}

export interface Region {
  province: string
  city: string
  /** District or county. */
  county: string
}

/**
 * Adds the names that map services leave out of a region, because they would repeat others. Beijing, Tianjin, Shanghai
 * and Chongqing are both province and city. A county that belongs to no city is a city of its own.
 */
export function completeRegion({ province, city, county }: Region): Region {
  const isMunicipality = /^(北京|天津|上海|重庆)市/.test(province || city)
  if (isMunicipality) return { province: province || city, city: city || province, county }
  return { province, city: city || (province && county), county }
}

/** Returns the names with which an address begins: from the province down, each name once. */
export const regionNames = ({ province, city, county }: Region) => unique([province, city, county])

export const headquartersCity = cities[1]!
