import type { AmapAddress, AmapPlace } from './amap'
import type { FoundPlace, PointAddress } from './national-map'
import type { Point } from './points'

/** The place that the user has picked on a map. */
export interface PickedPlace extends Point {
  province: string
  city: string
  district: string
  road: string
  /** Street and number. */
  address: string
  /** The name of the building, compound or company. */
  poi: string
  /** The full address in one text. */
  addresses: string
}

/**
 * Joins `found`, a search result that the user has picked, with `place`, the address of the same point. `place` can
 * name another building near by: the name and address of `found` replace those of this building.
 */
export function pickedNationalPlace(found: FoundPlace, place: PointAddress): PickedPlace {
  const { county: district, ...nearest } = place
  if (nearest.poi === found.name) return { ...nearest, district, ...found.point }
  const withAddress = replace(nearest.addresses, nearest.address, found.address)
  const addresses = replace(withAddress, nearest.poi, found.name)
  return { ...nearest, district, address: found.address, poi: found.name, addresses, ...found.point }
}

/** Replaces a part of a text. An empty part must change nothing: `text.replace('', by)` would put `by` in front. */
const replace = (text: string, part: string, by: string) => (part ? text.replace(part, () => by) : text)

export function pickedAmapPlace(place: AmapPlace, found: AmapAddress): PickedPlace {
  const { province, city, county: district, township, street, number, addresses } = found
  const address = place.address || street + number
  return { province, city, district, road: township, address, poi: place.name, addresses, ...place.point }
}
