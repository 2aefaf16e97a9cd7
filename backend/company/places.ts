import { refuse } from '../world'
import { stores } from './company'

// The places that the map services know: the stores, and some houses in the same districts.

export interface Place {
  name: string
  kind: string
  province: string
  city: string
  county: string
  town: string
  road: string
  /** Street and number; a bus stop has none. */
  address: string
  longitude: number
  latitude: number
}

const districts = [
  district('四川省', '成都市', '武侯区', '桂溪街道', '天府大道', 104.06, 30.57),
  district('四川省', '成都市', '锦江区', '春熙路街道', '东大街', 104.085, 30.655),
  district('四川省', '成都市', '青羊区', '光华街道', '光华大道', 103.985, 30.665),
  district('四川省', '成都市', '成华区', '双桥子街道', '二环路', 104.105, 30.665),
  district('四川省', '成都市', '高新区', '中和街道', '益州大道', 104.07, 30.535),
  district('四川省', '成都市', '双流区', '东升街道', '迎春路', 103.925, 30.575),
  district('四川省', '成都市', '龙泉驿区', '龙泉街道', '北泉路', 104.27, 30.56),
  district('四川省', '成都市', '新都区', '新都街道', '马超东路', 104.16, 30.83),
  district('四川省', '成都市', '金牛区', '西安路街道', '交大路', 104.052, 30.698),
  district('河南省', '郑州市', '金水区', '商务街道', '商务外环路', 113.72, 34.775),
  district('河南省', '郑州市', '管城区', '航海街道', '航海东路', 113.69, 34.725),
  district('河南省', '郑州市', '二七区', '大学路街道', '大学路', 113.645, 34.735),
  district('重庆市', '重庆市', '渝北区', '龙溪街道', '红锦大道', 106.52, 29.585),
  district('重庆市', '重庆市', '江北区', '观音桥街道', '建新北路', 106.535, 29.575),
  district('贵州省', '贵阳市', '观山湖区', '金阳街道', '林城东路', 106.63, 26.645),
  district('贵州省', '遵义市', '汇川区', '上海路街道', '上海路', 106.935, 27.72),
  district('陕西省', '西安市', '雁塔区', '电子城街道', '科技路', 108.905, 34.235),
]

function district(
  province: string,
  city: string,
  county: string,
  town: string,
  road: string,
  longitude: number,
  latitude: number,
) {
  return { province, city, county, town, road, longitude, latitude }
}

const exampleHouses = [
  ['花园', '小区'],
  ['家园', '小区'],
  ['雅苑', '小区'],
  ['名邸', '小区'],
  ['小学', '学校'],
  ['中学', '学校'],
  ['大厦', '写字楼'],
  ['广场', '写字楼'],
  ['公交站', '公交站'],
] as const

export const places: Place[] = districts.flatMap(area => {
  const start = area.city + area.county
  const own = stores
    .filter(({ address }) => address.startsWith(start))
    .map(({ name, address }) => ({ name, kind: '门店', address: address.slice(start.length) }))
  const others = exampleHouses.map(([end, kind], index) => ({
    name: area.road.slice(0, 2) + end,
    kind,
    address: kind === '公交站' ? '' : `${area.road}${200 + index * 12}号`,
  }))
  // Spreads the places of a district in a spiral around its centre.
  return [...own, ...others].map((place, index) => ({
    ...area,
    ...place,
    longitude: area.longitude + Math.cos(index * 2.4) * Math.sqrt(index) * 0.003,
    latitude: area.latitude + Math.sin(index * 2.4) * Math.sqrt(index) * 0.0026,
  }))
})

export const fullAddress = ({ province, city, county, address }: Place) =>
  (province === city ? '' : province) + city + county + address

/** Searches kinds, names and addresses. */
export const findPlaces = (words: string) =>
  places.filter(
    place =>
      place.kind === words || words.includes(place.name) || (fullAddress(place) + place.name).includes(words),
  )

/** Returns the place whose address a text contains, or else any place in the district that the text names. */
export function findPlaceInText(text: string) {
  const inDistrict = places.filter(({ address, county }) => address && text.includes(county))
  return inDistrict.find(({ address }) => text.includes(address)) ?? inDistrict[0]
}

/** Returns the nearest first. `point` has a longitude and a latitude, such as "104.06,30.57". */
export function placesByDistance(point: string) {
  const [longitude = 0, latitude = 0] = point.split(',').map(Number)
  // Refuses a request that mixes up longitude and latitude: its point is outside China.
  if (!(longitude > 73 && longitude < 136 && latitude > 3 && latitude < 54)) refuse('坐标错误')
  const metres = (place: Place) =>
    Math.hypot((place.longitude - longitude) * 96_000, (place.latitude - latitude) * 111_000)
  return places.map(place => ({ place, metres: metres(place) })).sort((a, b) => a.metres - b.metres)
}
