/*
 * Answers requests in the form of AMap's web service from the local list of places, and draws map
 * tiles as SVG. The table `answers` joins each path with its fields and the function that makes
 * the answer; one loop registers them all and adds the status that marks success.
 */
import { drawMap, drawNames } from './map-tiles'
import { around, find, fullAddress, type Place } from './places'
import type { Area, Fields } from './world'

// AMap, the commercial map service.

const pageSize = 20

/**
 * Takes `longitude,latitude`; a missing part counts as 0.
 */
const nearest = (location = '') => {
  const [longitude = 0, latitude = 0] = location.split(',').map(Number)
  return around(longitude, latitude).map(({ place }) => place)
}

const entry = (place: Place) => ({
  name: place.name,
  address: place.address,
  location: `${place.longitude.toFixed(6)},${place.latitude.toFixed(6)}`,
  pname: place.province,
  cityname: place.city,
  adname: place.county,
})

function placesInCity({ keywords, city, page }: Fields) {
  const found = find(keywords!).filter(place => place.city === city)
  // Pages start at 1, so page 2 begins at index 20. `count` is the total over all pages, sent as
  // text.
  const start = (Number(page) - 1) * pageSize
  return { count: String(found.length), pois: found.slice(start, start + pageSize).map(entry) }
}

function placesAround({ location, keywords, page }: Fields) {
  const known = keywords ? find(keywords) : undefined
  // Filters the list sorted by distance, not the search result, so the nearest stay in front.
  // `includes` compares objects, so both lists must hold the same ones.
  const found = nearest(location).filter(place => !known || known.includes(place))
  const start = (Number(page) - 1) * pageSize
  return { count: String(found.length), pois: found.slice(start, start + pageSize).map(entry) }
}

function addressAt({ location }: Fields) {
  const place = nearest(location)[0]!
  const { province, city, county: district, town: township, road, name } = place
  // An address with `12号附3号` gives `12号`; without a number the text is empty.
  const [number = ''] = /\d+号/.exec(place.address) ?? []
  // A missing value is sent as `[]`, for instance the city when it has the same name as the
  // province.
  const addressComponent = {
    province,
    city: city === province ? [] : city,
    district,
    township,
    streetNumber: { street: road, number, location },
    building: { name: place.kind === '写字楼' ? name : [] },
  }
  return { regeocode: { addressComponent, formatted_address: fullAddress(place) + name } }
}

const answers: [path: string, fields: string[], answer: (fields: Fields) => object][] = [
  ['place/text', ['keywords', 'city', 'citylimit', 'offset', 'extensions', 'page'], placesInCity],
  ['place/around', ['location', 'keywords', 'page', 'city'], placesAround],
  ['assistant/inputtips', ['keywords', 'city'], ({ keywords }) => ({ tips: find(keywords!).map(entry) })],
  ['geocode/regeo', ['location'], addressAt],
  ['assistant/coordinate/convert', ['locations', 'coordsys'], ({ locations }) => ({ locations })],
]

export const services: Area = server => {
  for (const [path, fields, answer] of answers)
    server.route(
      `/amap/v3/${path}`,
      { takes: 'query', open: true, plain: true, fields: ['key', ...fields] },
      call => ({ status: '1', info: 'OK', ...answer(call.fields) }),
    )
  server.app.get('/amap/appmaptile', context => {
    const { x, y, z } = context.req.query()
    const square = [Number(x), Number(y), Number(z)] as const
    // The names go in just before the closing tag, so they lie on top of the map.
    const picture = drawMap(...square).replace('</svg>', `${drawNames(...square)}</svg>`)
    return context.body(picture, 200, { 'Content-Type': 'image/svg+xml' })
  })
}
