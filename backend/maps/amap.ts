import { around, find, fullAddress, placeOf, places, type Place } from '../company/places'
import { sendDrawing } from '../drawings'
import { refuse, type Area, type Fields } from '../world'
import { drawMap, drawNames } from './map-tiles'
import { regions } from './regions'

// AMap, the commercial map service.

const pageSize = 20

/** A point; the service takes no more than six decimals. */
const pointIn = (text = '') =>
  /^\d+(\.\d{1,6})?,\d+(\.\d{1,6})?$/.test(text) ? text : refuse('INVALID_PARAMS')

/** Where a text is missing stands an empty list. */
const text = (value: string) => value || []

const entry = (place: Place) => ({
  name: place.name,
  address: text(place.address),
  location: `${place.longitude.toFixed(6)},${place.latitude.toFixed(6)}`,
  pname: place.province,
  cityname: place.city,
  adname: place.county,
})

function pageOfEntries(found: Place[], { page }: Fields) {
  const start = (Number(page) - 1) * pageSize
  return { count: String(found.length), pois: found.slice(start, start + pageSize).map(entry) }
}

function placesInCity(fields: Fields) {
  const found = find(fields.keywords!).filter(({ city }) => city === fields.city)
  return pageOfEntries(found, fields)
}

function placesAround(fields: Fields) {
  const { location, keywords, radius = 5000 } = fields
  const known = keywords ? find(keywords) : places
  const near = around(pointIn(location)).filter(({ metres }) => metres < Number(radius))
  const found = near.map(({ place }) => place).filter(place => known.includes(place))
  return pageOfEntries(found, fields)
}

/** Only the names of places count here. */
const placesNamed = ({ keywords }: Fields) => ({
  pois: places.filter(({ name }) => name.includes(keywords || refuse('MISSING_REQUIRED_PARAMS'))).map(entry),
})

function findAddress({ address }: Fields) {
  const place = placeOf(address!)
  return {
    geocodes: place ? [{ formatted_address: fullAddress(place), location: entry(place).location }] : [],
  }
}

/** The typed words themselves come first, without a place. */
const inputTips = ({ keywords }: Fields) => ({
  tips: [{ name: keywords, address: [], location: [] }, ...find(keywords!).map(entry)],
})

function addressAt({ location }: Fields) {
  const { place } = around(pointIn(location))[0]!
  const { province, city, county: district, town: township, road, name } = place
  const [number = ''] = /\d+号/.exec(place.address) ?? []
  const addressComponent = {
    province,
    city: text(city === province ? '' : city),
    district,
    township,
    streetNumber: { street: road, number: text(number), location },
    building: { name: text(place.kind === '写字楼' ? name : '') },
  }
  return { regeocode: { addressComponent, formatted_address: fullAddress(place) + name } }
}

/** The answer has more decimals than the service takes itself. */
const convert = ({ locations }: Fields) => ({
  locations: pointIn(locations)
    .split(',')
    .map(degrees => (Number(degrees) + 1e-8).toFixed(12))
    .join(),
})

/** With their outlines and what lies right beneath them. */
const regionsNamed = ({ keywords }: Fields) => ({
  districts: regions.filter(({ name }) => name === keywords),
})

const answers: [path: string, fields: string[], answer: (fields: Fields) => object][] = [
  ['v5/place/text', ['keywords'], placesNamed],
  ['v3/geocode/geo', ['address'], findAddress],
  ['v3/place/text', ['keywords', 'city', 'citylimit', 'offset', 'extensions', 'page'], placesInCity],
  ['v3/place/around', ['location', 'keywords', 'page', 'radius?', 'city'], placesAround],
  ['v3/assistant/inputtips', ['keywords', 'city'], inputTips],
  ['v3/geocode/regeo', ['location'], addressAt],
  ['v3/config/district', ['keywords', 'subdistrict', 'extensions'], regionsNamed],
  ['v3/assistant/coordinate/convert', ['locations', 'coordsys'], convert],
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
    const picture = drawMap(...square).replace('</svg>', `${drawNames(...square)}</svg>`)
    return sendDrawing(context, picture)
  })
}
