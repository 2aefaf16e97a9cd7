import { areaList } from '@vant/area-data'
import type { Region } from '../core/texts/cities'

const codeOf = (list: Record<string, string>, name: string, within = '') =>
  Object.keys(list).find(code => code.startsWith(within) && list[code] === name)

/** The code of a district, as `<van-area>` and the back-end know it; of its city or province where it is not known. */
export function regionCode({ province, city, county }: Region) {
  const { province_list, city_list, county_list } = areaList
  const provinceCode = codeOf(province_list, province)
  if (!provinceCode) return ''
  const inProvince = provinceCode.slice(0, 2)
  const cityCode = codeOf(city_list, city, inProvince)
  // Counties outside the cities stand in a group of their own.
  return (
    codeOf(county_list, county, cityCode?.slice(0, 4) ?? inProvince) ??
    codeOf(county_list, county, inProvince) ??
    cityCode ??
    provinceCode
  )
}

/** The names that belong to the code of a district. */
export function regionOf(code: string): Region {
  const { province_list, city_list, county_list } = areaList
  const province = province_list[`${code.slice(0, 2)}0000`] ?? ''
  const city = city_list[`${code.slice(0, 4)}00`] ?? ''
  const county = county_list[code] ?? ''
  // What belongs to no city stands in groups, whose names are in no address.
  if (city === '县') return { province, city: province, county }
  return { province, city: city.includes('直辖县') ? county : city, county }
}
