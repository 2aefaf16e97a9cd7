import { homeCity, wholeRegion } from '@/core/texts/cities'
import { tidyAddress } from '@/core/texts/format'
import { askOutside, outsideRefusal } from '@/core/server/outside-service'
import type { Page } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { readPoint, writePoint, type Point } from './points'
import { checkKey } from './services'

// The national map service: its positions are those of the phone.

/** A point in words; what the service does not know is empty. */
export interface Place {
  province: string
  city: string
  county: string
  /** Street and number. */
  address: string
  /** The nearest building or company. */
  poi: string
  road: string
  /** All of it in one text. */
  addresses: string
}

export interface FoundPlace {
  id: string
  name: string
  address: string
  province: string
  city: string
  county: string
  point: Point
}

/** The address with its city and district, which the service itself names now and then. */
export const addressInCity = ({ city, county, address }: FoundPlace) =>
  county && address.includes(county) ? address : city + county + address

async function ask<T>(path: string, fields: Record<string, string>): Promise<T> {
  const { server, key: tk } = settings.nationalMap
  checkKey(tk)
  return askOutside(`${server}/${path}`, { ...fields, tk })
}

interface GeocoderReply {
  /** "0" is success. */
  status: string
  msg?: string
  result?: { formatted_address?: string; addressComponent?: Partial<Place> }
  location?: { lon: string | number; lat: string | number }
}

/** What stands at a point. */
export async function placeAt({ longitude, latitude }: Point): Promise<Place> {
  const postStr = JSON.stringify({ lon: longitude, lat: latitude, ver: 1 })
  const { status, msg = '', result } = await ask<GeocoderReply>('geocoder', { postStr, type: 'geocode' })
  if (status !== '0') throw outsideRefusal(msg)
  const { addressComponent = {}, formatted_address: text = '' } = result ?? {}
  const { province = '', city = '', county = '', address = '', poi = '', road = '' } = addressComponent
  const region = wholeRegion({ province, city, county })
  const addresses = text.includes(region.province) ? text : region.province + text
  return { ...region, address, poi, road, addresses }
}

/** Where an address lies. */
export async function pointOf(address: string): Promise<Point> {
  const ds = JSON.stringify({ keyWord: tidyAddress(address) })
  const { status, msg, location } = await ask<GeocoderReply>('geocoder', { ds })
  const point = status === '0' && location && readPoint(`${location.lon},${location.lat}`)
  if (!point) throw outsideRefusal(msg && status !== '0' ? msg : '地址解析失败，请截图联系客服人员！')
  return point
}

interface SearchReply {
  /** 1000 is success. */
  status?: { infocode: number; cndesc?: string }
  count?: string | number
  pois?: (Partial<FoundPlace> & { hotPointID: string; name: string; lonlat: string })[]
}

const pageSize = 20

async function search(page: number, question: object): Promise<Page<FoundPlace>> {
  const paging = { start: (page - 1) * pageSize, count: pageSize, show: 2 }
  const postStr = JSON.stringify({ ...paging, ...question })
  const { status, count, pois = [] } = await ask<SearchReply>('v2/search', { postStr, type: 'query' })
  if (status && Number(status.infocode) !== 1000) throw outsideRefusal(status.cndesc)
  const list = pois.flatMap(({ hotPointID: id, name, lonlat, ...rest }) => {
    const { address = '', province = '', city = '', county = '' } = rest
    const point = readPoint(lonlat)
    return point ? [{ id, name, address, ...wholeRegion({ province, city, county }), point }] : []
  })
  return { list, total: Number(count ?? 0) }
}

/** Places by their name, first those around a point, or in the user's city. */
export function searchPlaces(keyWord: string, page: number, middle: Point | undefined = homeCity()) {
  const { longitude, latitude } = middle ?? { longitude: 104, latitude: 35 }
  const [width, height] = middle ? [0.5, 0.5] : [31, 18]
  const mapBound = [longitude - width, latitude - height, longitude + width, latitude + height].join()
  return search(page, { keyWord, queryType: 7, level: 12, mapBound })
}

/** Metres around a point in which `placesNear` looks. */
export const searchMapRadius = 1000

export const placesNear = (point: Point, keyWord: string, page: number) =>
  search(page, { keyWord, queryType: 3, queryRadius: searchMapRadius, pointLonlat: writePoint(point) })
