import { areaList } from '@vant/area-data'
import type { Place } from '@/maps/location'
import { post, Refusal } from '@/core/server/request'
import { settings } from '@/core/app/settings'

export interface City {
  cityId: number
  name: string
}

export async function servedCities() {
  const options = { as: 'query', token: false } as const
  const sent = await post<City[] | undefined>('/app/customer/rest/findCityList', {}, options)
  // By its name a city is found and chosen.
  const cities = sent?.filter(({ name }) => name)
  if (!cities?.length) throw new Refusal({ code: 0, content: cities })
  return cities
}

/** A place is served when its city or its district is. */
export const isServed = (cities: City[] = [], { city, county }: Place) =>
  [city, county].some(name => name && cities.some(served => served.name.includes(name)))

export const hasVisitorAccount = ({ province }: Place) =>
  settings.visitors.some(visitor => province && visitor.province.includes(province))

/** The province in which a city or a district of this name lies. */
export function provinceOf(name: string) {
  const { province_list, city_list, county_list } = areaList
  const areas = [...Object.entries(city_list), ...Object.entries(county_list)]
  const code = areas.find(([, known]) => known.includes(name))?.[0]
  return code && province_list[`${code.slice(0, 2)}0000`]
}
