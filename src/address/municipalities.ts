import { areaList } from '@vant/area-data'

// Beijing, Tianjin, Shanghai and Chongqing are province and city in one: addresses put together from both name them
// twice.

const provinces = Object.entries(areaList.province_list).filter(([, name]) => name.endsWith('市'))
const districts = Object.entries(areaList.county_list)
  .filter(([code]) => provinces.some(([province]) => code.startsWith(province.slice(0, 2))))
  .map(([, name]) => name)

// Without its 市 the second name is one only before a district: 重庆大学城 is a place in Chongqing.
const names = provinces.map(([, name]) => name.slice(0, -1)).join('|')
const doubled = new RegExp(`(${names})市?\\1(?:市|(?=${districts.join('|')}|$))`)

/** An address for display: a municipality stands in it once. */
export const handleAddressInfo = (address: string) => address.replace(doubled, '$1市')
