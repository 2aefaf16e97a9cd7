import { areaList } from '@vant/area-data'
import type { Region } from '../core/texts/cities'

const findCode = (list: Record<string, string>, name: string, within = '') =>
  Object.keys(list).find(code => code.startsWith(within) && list[code] === name)

/**
 * Returns the code of a district, which `<van-area>` and the back-end use. For an unknown district, returns the code of
 * its city or province.
 */
export function regionCode({ province, city, county }: Region) {
  const { province_list, city_list, county_list } = areaList
  const provinceCode = findCode(province_list, province)
  if (!provinceCode) return ''
  const inProvince = provinceCode.slice(0, 2)
  const cityCode = findCode(city_list, city, inProvince)
  // Some districts are not listed under their city, so they are also searched in the whole province.
  return (
    findCode(county_list, county, cityCode?.slice(0, 4) ?? inProvince) ??
    findCode(county_list, county, inProvince) ??
    cityCode ??
    provinceCode
  )
}

export function regionByCode(code: string): Region {
  const { province_list, city_list, county_list } = areaList
  const province = province_list[`${code.slice(0, 2)}0000`] ?? ''
  const city = city_list[`${code.slice(0, 4)}00`] ?? ''
  const county = county_list[code] ?? ''
  // The list puts districts that belong to no city into groups such as "县". Addresses don't contain the names of these
  // groups.
  if (city === '县') return { province, city: province, county }
  return { province, city: city.includes('直辖县') ? county : city, county }
}
