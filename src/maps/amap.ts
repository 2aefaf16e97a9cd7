import { wholeRegion, type Region } from '@/core/texts/cities'
import { askOutside, outsideRefusal } from '@/core/server/outside-service'
import type { Page } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { readPoint, writePoint, type NamedPoint, type Point } from './points'
import { checkKey } from './services'

// AMap, the commercial map service: its positions are shifted against the phone's by some hundred metres.

interface Reply {
  /** 1 is success. */
  status: string
  info?: string
}

async function ask<T>(path: string, fields: Record<string, string>, version = 'v3'): Promise<T> {
  const { server, key } = settings.amap
  checkKey(key)
  const reply = await askOutside<T & Reply>(`${server}/${version}/${path}`, { key, ...fields })
  if (Number(reply.status) !== 1) throw outsideRefusal(reply.info)
  return reply
}

/** It writes an empty list in place of an empty text. */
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

interface Around {
  /** Only places that suit these words. */
  keywords: string
  city: string
  page: number
  /** Metres; the service's own limit unless told. */
  radius?: number
}

export async function placesAround(point: Point, around: Around): Promise<Page<AmapPlace>> {
  const { keywords, city, page, radius } = around
  const within = radius && { radius: String(radius) }
  const fields = { location: writePoint(point), keywords, page: String(page), ...within, city }
  const { pois, count } = await ask<{ pois?: Entry[]; count?: string }>('place/around', fields)
  return { list: toPlaces(pois), total: Number(count ?? 0) }
}

/** Places by their name, in one city. */
export async function placesInCity(keywords: string, city: string, page: number) {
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

/** Places by their name, wherever they are; the address names their region, too. */
export async function placesNamed(keywords: string): Promise<AmapPlace[]> {
  type Place = Entry & Record<'pname' | 'cityname' | 'adname', unknown>
  const { pois = [] } = await ask<{ pois?: Place[] }>('place/text', { keywords }, 'v5')
  const whole = ({ pname, cityname, adname, address }: Place) =>
    [pname, cityname, adname, address].map(text).join('')
  return toPlaces(pois.map(place => ({ ...place, address: whole(place) })))
}

/** Where an address can lie, and how the service writes each of these places. */
export async function placesAtAddress(address: string) {
  const { geocodes = [] } = await ask<{ geocodes?: { location: unknown; formatted_address: unknown }[] }>(
    'geocode/geo',
    { address },
  )
  return geocodes.flatMap(({ location, formatted_address }) => {
    const point = readPoint(location)
    return point ? [{ point, address: text(formatted_address) }] : []
  })
}

/** The first of them; nothing for an address that the service doesn't know. */
export const findAddress = async (address: string) => (await placesAtAddress(address)).at(0)

/** Places that a typed text may mean. */
export async function inputTips(keywords: string, city: string) {
  const { tips } = await ask<{ tips?: Entry[] }>('assistant/inputtips', { keywords, city })
  return toPlaces(tips)
}

/** A point in words; what the service does not know is empty. */
export interface AmapAddress extends Region {
  township: string
  street: string
  number: string
  /** The building. */
  poi: string
  /** All of it in one text. */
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

/** What stands at a point; nothing for one outside the country. */
export async function addressAt(point: Point): Promise<AmapAddress | undefined> {
  const location = writePoint(point)
  const { regeocode } = await ask<{
    regeocode?: { addressComponent?: Component; formatted_address?: unknown }
  }>('geocode/regeo', { location })
  const found = regeocode?.addressComponent
  if (!found) return undefined
  const [province, city, county] = [text(found.province), text(found.city), text(found.district)]
  return {
    ...wholeRegion({ province, city, county }),
    township: text(found.township),
    street: text(found.streetNumber?.street),
    number: text(found.streetNumber?.number),
    poi: text(found.building?.name),
    addresses: text(regeocode.formatted_address),
  }
}

export interface AmapRegion {
  /** Closed lines: a region can lie in several pieces. */
  outline: Point[][]
  /** What lies right beneath it, as the cities of a province. */
  parts: NamedPoint[]
}

/** A province, city or county; nothing for a name that the service doesn't know. */
export async function regionNamed(keywords: string): Promise<AmapRegion | undefined> {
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

/** A position of the phone as AMap counts it. */
export async function fromPhone(position: Point): Promise<Point> {
  const fields = { locations: writePoint(position), coordsys: 'gps' }
  const { locations } = await ask<{ locations: string }>('assistant/coordinate/convert', fields)
  return readPoint(locations) ?? position
}
