import {
  placesByDistance,
  findPlaces,
  fullAddress,
  findPlaceInText,
  places,
  type Place,
} from '../company/places'
import { sendDrawing } from '../drawings'
import { refuse, type Area, type Fields } from '../world'
import { drawMap, drawPlaceNames } from './map-tiles'
import { mapRegions } from './regions'

// AMap, the commercial map service.

const pageSize = 20

/** Returns the point that a request names. Refuses more than six decimals, as the real service does. */
const checkPoint = (text = '') =>
  /^\d+(\.\d{1,6})?,\d+(\.\d{1,6})?$/.test(text) ? text : refuse('INVALID_PARAMS')

/** AMap sends an empty list in place of a missing text. */
const textOrEmptyList = (value: string) => value || []

const placeEntry = (place: Place) => ({
  name: place.name,
  address: textOrEmptyList(place.address),
  location: `${place.longitude.toFixed(6)},${place.latitude.toFixed(6)}`,
  pname: place.province,
  cityname: place.city,
  adname: place.county,
})

function pageOfEntries(found: Place[], { page }: Fields) {
  const start = (Number(page) - 1) * pageSize
  return { count: String(found.length), pois: found.slice(start, start + pageSize).map(placeEntry) }
}

function placesInCity(fields: Fields) {
  const found = findPlaces(fields.keywords!).filter(({ city }) => city === fields.city)
  return pageOfEntries(found, fields)
}

function placesAround(fields: Fields) {
  const { location, keywords, radius = 5000 } = fields
  const known = keywords ? findPlaces(keywords) : places
  const near = placesByDistance(checkPoint(location)).filter(({ metres }) => metres < Number(radius))
  const found = near.map(({ place }) => place).filter(place => known.includes(place))
  return pageOfEntries(found, fields)
}

/** Searches only the names of places, not their addresses. */
const placesNamed = ({ keywords }: Fields) => ({
  pois: places
    .filter(({ name }) => name.includes(keywords || refuse('MISSING_REQUIRED_PARAMS')))
    .map(placeEntry),
})

function findAddress({ address }: Fields) {
  const place = findPlaceInText(address!)
  return {
    geocodes: place ? [{ formatted_address: fullAddress(place), location: placeEntry(place).location }] : [],
  }
}

/** The first tip is the text that the user has typed. It belongs to no place. */
const inputTips = ({ keywords }: Fields) => ({
  tips: [{ name: keywords, address: [], location: [] }, ...findPlaces(keywords!).map(placeEntry)],
})

function addressAt({ location }: Fields) {
  const { place } = placesByDistance(checkPoint(location))[0]!
  const { province, city, county: district, town: township, road, name } = place
  const [number = ''] = /\d+号/.exec(place.address) ?? []
  const addressComponent = {
    province,
    city: textOrEmptyList(city === province ? '' : city),
    district,
    township,
    streetNumber: { street: road, number: textOrEmptyList(number), location },
    building: { name: textOrEmptyList(place.kind === '写字楼' ? name : '') },
  }
  return { regeocode: { addressComponent, formatted_address: fullAddress(place) + name } }
}

/**
 * Converts a position of the phone for AMap. As with the real service, the result has more decimals than the other
 * paths accept.
 */
const convertPosition = ({ locations }: Fields) => ({
  locations: checkPoint(locations)
    .split(',')
    .map(degrees => (Number(degrees) + 1e-8).toFixed(12))
    .join(),
})

/** Returns the regions with this name: their outlines, and the regions directly below them. */
const regionsNamed = ({ keywords }: Fields) => ({
  districts: mapRegions.filter(({ name }) => name === keywords),
})

const answers: [path: string, fields: string[], answer: (fields: Fields) => object][] = [
  ['v5/place/text', ['keywords'], placesNamed],
  ['v3/geocode/geo', ['address'], findAddress],
  ['v3/place/text', ['keywords', 'city', 'citylimit', 'offset', 'extensions', 'page'], placesInCity],
  ['v3/place/around', ['location', 'keywords', 'page', 'radius?', 'city'], placesAround],
  ['v3/assistant/inputtips', ['keywords', 'city'], inputTips],
  ['v3/geocode/regeo', ['location'], addressAt],
  ['v3/config/district', ['keywords', 'subdistrict', 'extensions'], regionsNamed],
  ['v3/assistant/coordinate/convert', ['locations', 'coordsys'], convertPosition],
]

export const services: Area = server => {
  const refusal = (info: string) => ({ status: '0', info })
  for (const [path, fields, answer] of answers)
    server.route(
      `/amap/${path}`,
      { takes: 'query', open: true, refusal, fields: ['key', ...fields] },
      call => ({ status: '1', info: 'OK', ...answer(call.fields) }),
    )
  server.app.get('/amap/appmaptile', context => {
    const { x, y, z } = context.req.query()
    const square = [Number(x), Number(y), Number(z)] as const
    const picture = drawMap(...square).replace('</svg>', `${drawPlaceNames(...square)}</svg>`)
    return sendDrawing(context, picture)
  })
}
