import { areaList } from '@vant/area-data'
import type { PointAddress } from '@/maps/location'
import { post, Refusal } from '@/core/server/request'
import { settings } from '@/core/app/settings'

export interface ServedCity {
  cityId: number
  name: string
}

export async function loadServedCities() {
  const options = { as: 'query', token: false } as const
  const sent = await post<ServedCity[] | undefined>('/app/customer/rest/findCityList', {}, options)
  // Users search and choose cities by name, so a city without a name is left out.
  const cities = sent?.filter(({ name }) => name)
  if (!cities?.length) throw new Refusal({ code: 0, content: cities })
  return cities
}

export const isServedPlace = (cities: ServedCity[] = [], { city, county }: PointAddress) =>
  [city, county].some(name => name && cities.some(served => served.name.includes(name)))

export const canBrowseAsVisitor = ({ province }: PointAddress) =>
  settings.visitors.some(visitor => province && visitor.province.includes(province))

/** Returns the province that contains the city or district with this name. */
export function provinceOfCity(name: string) {
  const { province_list, city_list, county_list } = areaList
  const areas = [...Object.entries(city_list), ...Object.entries(county_list)]
  const code = areas.find(([, known]) => known.includes(name))?.[0]
  return code && province_list[`${code.slice(0, 2)}0000`]
}
