/*
 * Answers geocoding in both directions, place search and requests for tiles. The routes at the end
 * pass on JSON texts from the query, which the functions above parse and match against the shared
 * list of places. Tile requests go straight to the drawing functions, and the layer decides
 * between the map and its names.
 */
import { around, find, fullAddress, places, type Place } from './places'
import { drawMap, drawNames } from './map-tiles'
import type { Area, Fields } from './world'

// The national map service.

interface Question {
  keyWord: string
  start: number
  count: number
  queryType: number
  queryRadius: number
  pointLonlat: string
}

const nothing = { status: '404', msg: '无数据' }

/**
 * Describes the first place that `around` lists for the point. The `location` in the answer is the
 * point from the question, not the position of that place.
 */
function placeAt(question: string) {
  const { lon, lat } = JSON.parse(question)
  const { place } = around(lon, lat)[0]!
  const { province, city, county, road, address, name: poi } = place
  const addressComponent = { province, city, county, road, address, poi }
  const result = { formatted_address: fullAddress(place) + poi, addressComponent, location: { lon, lat } }
  return { status: '0', msg: 'ok', result }
}

/** The place whose address it is, or any in the district that it names. */
function pointOf(question: string) {
  const { keyWord } = JSON.parse(question)
  // An address alone could also match in another district, so the text must contain the district
  // too.
  const isHere = (place: Place) => keyWord.includes(place.address) && keyWord.includes(place.county)
  const place = places.find(isHere) ?? places.find(({ county }) => keyWord.includes(county))
  return place
    ? { status: '0', msg: 'ok', location: { lon: place.longitude, lat: place.latitude, level: '门址' } }
    : nothing
}

function search({ postStr }: Fields) {
  const { keyWord, start, count, queryType, queryRadius, pointLonlat }: Question = JSON.parse(postStr!)
  let found = find(keyWord)
  if (queryType === 3) {
    const [longitude = 0, latitude = 0] = pointLonlat.split(',').map(Number)
    const near = around(longitude, latitude).filter(({ metres }) => metres <= queryRadius)
    // Filtering `near` by `found`, and not the reverse, keeps the order that `around` gives.
    // `includes` compares the objects themselves, so both lists must hold the same place objects.
    found = near.map(({ place }) => place).filter(place => found.includes(place))
  }
  // `start` counts from 0. With 23 places found, a start of 20 and a count of 10 give the last
  // three, while the answer's `count` stays 23.
  const pois = found.slice(start, start + count).map(place => ({
    hotPointID: String(places.indexOf(place)),
    name: place.name,
    address: place.address,
    province: place.province,
    city: place.city,
    county: place.county,
    lonlat: `${place.longitude},${place.latitude}`,
  }))
  return { status: { infocode: 1000, cndesc: '服务正常' }, resultType: 1, count: found.length, pois }
}

export const services: Area = server => {
  const options = { takes: 'query', open: true, plain: true } as const

  server.route('/map/geocoder', { ...options, fields: ['postStr?', 'ds?', 'type?', 'tk'] }, ({ fields }) =>
    fields.ds ? pointOf(fields.ds) : placeAt(fields.postStr!),
  )
  server.route('/map/v2/search', { ...options, fields: ['postStr', 'type', 'tk'] }, ({ fields }) =>
    search(fields),
  )
  server.app.get('/map/:layer{(vec|cva)_w}/wmts', context => {
    const { TILECOL: x, TILEROW: y, TILEMATRIX: z } = context.req.query()
    const draw = context.req.param('layer') === 'vec_w' ? drawMap : drawNames
    return context.body(draw(Number(x), Number(y), Number(z)), 200, { 'Content-Type': 'image/svg+xml' })
  })
}
