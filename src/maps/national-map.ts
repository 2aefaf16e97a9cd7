import { cityOfUser, completeRegion } from '@/core/texts/cities'
import { tidyAddress } from '@/core/texts/format'
import { getFromOutsideService, outsideServiceRefusal } from '@/core/server/outside-service'
import type { ListPage } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { readPoint, writePoint, type Point } from './points'
import { mustHaveMapKey } from './services'

// The national map service. Its positions match those of the phone.

/** The address of a point. Parts that the service doesn't know are empty. */
export interface PointAddress {
  province: string
  city: string
  county: string
  /** Street and number. */
  address: string
  /** The nearest building or company. */
  poi: string
  road: string
  /** The full address in one text. */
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

/** Returns a place's address with its city and county. Some addresses from the service already include them. */
export const addressWithCity = ({ city, county, address }: FoundPlace) =>
  county && address.includes(county) ? address : city + county + address

async function ask<T>(path: string, fields: Record<string, string>): Promise<T> {
  const { server, key: tk } = settings.nationalMap
  mustHaveMapKey(tk)
  return getFromOutsideService(`${server}/${path}`, { ...fields, tk })
}

interface GeocoderReply {
  /** "0" is success. */
  status: string
  msg?: string
  result?: { formatted_address?: string; addressComponent?: Partial<PointAddress> }
  location?: { lon: string | number; lat: string | number }
}

export async function findAddressAt({ longitude, latitude }: Point): Promise<PointAddress> {
  const postStr = JSON.stringify({ lon: longitude, lat: latitude, ver: 1 })
  const { status, msg = '', result } = await ask<GeocoderReply>('geocoder', { postStr, type: 'geocode' })
  if (status !== '0') throw outsideServiceRefusal(msg)
  const { addressComponent = {}, formatted_address: text = '' } = result ?? {}
  const { province = '', city = '', county = '', address = '', poi = '', road = '' } = addressComponent
  const region = completeRegion({ province, city, county })
  const addresses = text.includes(region.province) ? text : region.province + text
  return { ...region, address, poi, road, addresses }
}

/** Throws if the service doesn't know the address. */
export async function findPointOfAddress(address: string): Promise<Point> {
  const ds = JSON.stringify({ keyWord: tidyAddress(address) })
  const { status, msg, location } = await ask<GeocoderReply>('geocoder', { ds })
  const point = status === '0' && location && readPoint(`${location.lon},${location.lat}`)
  if (!point) throw outsideServiceRefusal(msg && status !== '0' ? msg : '地址解析失败，请截图联系客服人员！')
  return point
}

interface SearchReply {
  /** 1000 is success. */
  status?: { infocode: number; cndesc?: string }
  count?: string | number
  pois?: (Partial<FoundPlace> & { hotPointID: string; name: string; lonlat: string })[]
}

const pageSize = 20

async function search(page: number, question: object): Promise<ListPage<FoundPlace>> {
  const paging = { start: (page - 1) * pageSize, count: pageSize, show: 2 }
  const postStr = JSON.stringify({ ...paging, ...question })
  const { status, count, pois = [] } = await ask<SearchReply>('v2/search', { postStr, type: 'query' })
  if (status && Number(status.infocode) !== 1000) throw outsideServiceRefusal(status.cndesc)
  const list = pois.flatMap(({ hotPointID: id, name, lonlat, ...rest }) => {
    const { address = '', province = '', city = '', county = '' } = rest
    const point = readPoint(lonlat)
    return point ? [{ id, name, address, ...completeRegion({ province, city, county }), point }] : []
  })
  return { list, total: Number(count ?? 0) }
}

/** Finds places by their name, first those around `middle`. Without `middle`, the search begins in the user's city. */
export function searchPlaces(keyWord: string, page: number, middle: Point | undefined = cityOfUser()) {
  const { longitude, latitude } = middle ?? { longitude: 104, latitude: 35 }
  const [width, height] = middle ? [0.5, 0.5] : [31, 18]
  const mapBound = [longitude - width, latitude - height, longitude + width, latitude + height].join()
  return search(page, { keyWord, queryType: 7, level: 12, mapBound })
}

/** In metres. `searchPlacesNear` finds only places within this distance of the point. */
export const nationalSearchRadius = 1000

export const searchPlacesNear = (point: Point, keyWord: string, page: number) =>
  search(page, { keyWord, queryType: 3, queryRadius: nationalSearchRadius, pointLonlat: writePoint(point) })
