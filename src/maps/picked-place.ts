import type { AmapAddress, AmapPlace } from './amap'
import type { FoundPlace, Place } from './national-map'
import type { Point } from './points'

/** What the map pickers answer. */
export interface PickedPlace extends Point {
  province: string
  city: string
  district: string
  road: string
  /** Street and number. */
  address: string
  /** The name of the building, compound or company. */
  poi: string
  /** All of it in one text. */
  addresses: string
}

/** The name and address that the user has chosen take the place of the nearest building's. */
export function pickedPlace(found: FoundPlace, place: Place): PickedPlace {
  const { county: district, ...nearest } = place
  if (nearest.poi === found.name) return { ...nearest, district, ...found.point }
  const withAddress = replace(nearest.addresses, nearest.address, found.address)
  const addresses = replace(withAddress, nearest.poi, found.name)
  return { ...nearest, district, address: found.address, poi: found.name, addresses, ...found.point }
}

/** An empty text stands nowhere. */
const replace = (text: string, part: string, by: string) => (part ? text.replace(part, () => by) : text)

export function amapPlace(place: AmapPlace, found: AmapAddress): PickedPlace {
  const { province, city, county: district, township, street, number, addresses } = found
  const address = place.address || street + number
  return { province, city, district, road: township, address, poi: place.name, addresses, ...place.point }
}
