import type { AmapAddress, AmapPlace } from './amap'
import type { FoundPlace, Place } from './national-map'

// What the screens that asked for a place get; each map service has fields of its own.

/** The name and address that the user has chosen take the place of the nearest building's. */
export function pickedPlace(found: FoundPlace, place: Place) {
  const { province, city, county: district, road } = place
  const { longitude, latitude } = found.point
  const position = { longitude, latitude, lng: longitude, lat: latitude }
  const rest = { province, city, district, township: '', road, ...position }
  if (place.poi === found.name)
    return { ...rest, address: place.address, poi: place.poi, addresses: place.addresses }
  const addresses = replace(replace(place.addresses, place.address, found.address), place.poi, found.name)
  return { ...rest, address: found.address, poi: found.name, addresses }
}

/** An empty text stands nowhere. */
const replace = (text: string, part: string, by: string) => (part ? text.replace(part, () => by) : text)

export function amapRecord(place: AmapPlace, found: AmapAddress, asker?: string) {
  const { province, city, district, township, street, number: streetNumber } = found
  const area = { province, city, district, township, poi: place.name, ...place.point }
  if (asker === 'quotations') {
    const parts = [province, city, district, township]
    const poiName = parts.reduce((text, part) => text.replace(part, ''), found.addresses)
    return { ...area, street: township, streetNum: street + streetNumber, poiName }
  }
  const adraddress = province + city + district + township
  if (asker === 'visitMyCustomer' && place.address)
    return { ...area, adraddress, address: place.address, neighborhood: place.name }
  const neighborhood = (asker !== 'visitMyCustomer' && found.building) || place.name
  return { ...area, adraddress, street, streetNumber, neighborhood }
}
