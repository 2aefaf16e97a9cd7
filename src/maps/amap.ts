import { completeRegion, type Region } from '@/core/texts/cities'
import { getFromOutsideService, outsideServiceRefusal } from '@/core/server/outside-service'
import type { ListPage } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { readPoint, writePoint, type NamedPoint, type Point } from './points'
import { mustHaveMapKey } from './services'

// AMap, the commercial map service. Its positions differ from the phone's by some hundred metres.

interface Reply {
  /** 1 is success. */
  status: string
  info?: string
}

async function ask<T>(path: string, fields: Record<string, string>, version = 'v3'): Promise<T> {
  const { server, key } = settings.amap
  mustHaveMapKey(key)
  const reply = await getFromOutsideService<T & Reply>(`${server}/${version}/${path}`, { key, ...fields })
  if (Number(reply.status) !== 1) throw outsideServiceRefusal(reply.info)
  return reply
}

/** Reads a text that AMap has sent. In place of an empty text, AMap sends an empty list. */
const text = (value: unknown) => (typeof value === 'string' ? value : '')

export interface AmapPlace {
  name: string
  address: string
  point: Point
}

interface Entry {
  name: string
  address?: unknown
  location: unknown
}

const toPlaces = (entries: Entry[] = []): AmapPlace[] =>
  entries.flatMap(({ name, address, location }) => {
    const point = readPoint(location)
    return point ? [{ name, address: text(address), point }] : []
  })

interface AmapSearch {
  keywords: string
  city: string
  page: number
  /** In metres. Without a radius, AMap uses its own. */
  radius?: number
}

export async function searchAmapPlacesNear(point: Point, around: AmapSearch): Promise<ListPage<AmapPlace>> {
  const { keywords, city, page, radius } = around
  const within = radius && { radius: String(radius) }
  const fields = { location: writePoint(point), keywords, page: String(page), ...within, city }
  const { pois, count } = await ask<{ pois?: Entry[]; count?: string }>('place/around', fields)
  return { list: toPlaces(pois), total: Number(count ?? 0) }
}

export async function searchAmapPlacesInCity(keywords: string, city: string, page: number) {
  const fields = { keywords, city, citylimit: 'true', offset: '20', extensions: 'all', page: String(page) }
  type Place = Record<'name' | 'address' | 'pname' | 'cityname' | 'adname', unknown>
  const { pois = [], count } = await ask<{ pois?: Place[]; count?: string }>('place/text', fields)
  const list = pois.map(({ name, address, pname, cityname, adname }) => ({
    name: text(name),
    address: text(address),
    province: text(pname),
    city: text(cityname),
    county: text(adname),
  }))
  return { list, total: Number(count ?? 0) }
}

/** Searches the whole country. The address of each place includes the region. */
export async function searchAmapPlaces(keywords: string): Promise<AmapPlace[]> {
  type Place = Entry & Record<'pname' | 'cityname' | 'adname', unknown>
  const { pois = [] } = await ask<{ pois?: Place[] }>('place/text', { keywords }, 'v5')
  const whole = ({ pname, cityname, adname, address }: Place) =>
    [pname, cityname, adname, address].map(text).join('')
  return toPlaces(pois.map(place => ({ ...place, address: whole(place) })))
}

/** Finds the points that an address can mean. Each has the address as AMap writes it. */
export async function findAmapAddressMatches(address: string) {
  const { geocodes = [] } = await ask<{ geocodes?: { location: unknown; formatted_address: unknown }[] }>(
    'geocode/geo',
    { address },
  )
  return geocodes.flatMap(({ location, formatted_address }) => {
    const point = readPoint(location)
    return point ? [{ point, address: text(formatted_address) }] : []
  })
}

/** Returns nothing if AMap doesn't know the address. */
export const findFirstAmapAddressMatch = async (address: string) =>
  (await findAmapAddressMatches(address)).at(0)

export async function suggestAmapPlaces(keywords: string, city: string) {
  const { tips } = await ask<{ tips?: Entry[] }>('assistant/inputtips', { keywords, city })
  return toPlaces(tips)
}

/** The address of a point. Parts that AMap doesn't know are empty. */
export interface AmapAddress extends Region {
  township: string
  street: string
  number: string
  /** The name of the building. */
  poi: string
  /** The full address in one text. */
  addresses: string
}

interface Component {
  province: unknown
  city: unknown
  district: unknown
  township: unknown
  streetNumber?: { street?: unknown; number?: unknown }
  building?: { name?: unknown }
}

/** Returns nothing for a point outside the country. */
export async function findAmapAddressAt(point: Point): Promise<AmapAddress | undefined> {
  const location = writePoint(point)
  const { regeocode } = await ask<{
    regeocode?: { addressComponent?: Component; formatted_address?: unknown }
  }>('geocode/regeo', { location })
  const found = regeocode?.addressComponent
  if (!found) return undefined
  const [province, city, county] = [text(found.province), text(found.city), text(found.district)]
  return {
    ...completeRegion({ province, city, county }),
    township: text(found.township),
    street: text(found.streetNumber?.street),
    number: text(found.streetNumber?.number),
    poi: text(found.building?.name),
    addresses: text(regeocode.formatted_address),
  }
}

export interface AmapRegion {
  /** Closed lines. A region of several pieces has several lines. */
  outline: Point[][]
  /** The regions one level below, such as the cities of a province. */
  parts: NamedPoint[]
}

/** Finds a province, city or county by its name. Returns nothing if AMap doesn't know the name. */
export async function findAmapRegion(keywords: string): Promise<AmapRegion | undefined> {
  type Part = { name: string; center: unknown }
  const { districts = [] } = await ask<{ districts?: (Part & { polyline: unknown; districts?: Part[] })[] }>(
    'config/district',
    { keywords, subdistrict: '1', extensions: 'all' },
  )
  const [found] = districts
  if (!found) return undefined
  const lines = text(found.polyline).split('|')
  return {
    outline: lines.map(line => line.split(';').flatMap(point => readPoint(point) ?? [])),
    parts: (found.districts ?? []).flatMap(({ name, center }) => {
      const point = readPoint(center)
      return point ? [{ ...point, name }] : []
    }),
  }
}

/** Converts a position of the phone to AMap's coordinates. */
export async function convertToAmapPoint(position: Point): Promise<Point> {
  const fields = { locations: writePoint(position), coordsys: 'gps' }
  const { locations } = await ask<{ locations: string }>('assistant/coordinate/convert', fields)
  return readPoint(locations) ?? position
}
