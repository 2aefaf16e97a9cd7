/*
 * Answers geocoding, place search and tile requests from the list of the company's places.
 * Handlers parse the JSON text in the query and refuse unsuitable values. A search first puts
 * candidates in order, by distance or by visibility on the map, then keeps those that match the
 * keyword and cuts out one page. Geocoding and search wrap their refusals differently, so each has
 * its own options.
 */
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

// The national map service.

/** A municipality such as 重庆市 has no city. */
const areaOf = ({ province, city, county }: Place) => ({
  province,
  city: city === province ? undefined : city,
  county,
})

function placeAt({ postStr, type }: Fields) {
  const { lon, lat, ver } = JSON.parse(postStr!)
  if (type !== 'geocode' || ver !== 1) refuse('参数错误')
  // The nearest place describes the point, however far away it is. The `location` below repeats
  // the point that was asked about.
  const { place } = placesByDistance(`${lon},${lat}`)[0]!
  const { road, address, name: poi } = place
  const addressComponent = { ...areaOf(place), road, address, poi }
  const result = { formatted_address: fullAddress(place) + poi, addressComponent, location: { lon, lat } }
  return { status: '0', msg: 'ok', result }
}

function pointOf(question: string) {
  const place = findPlaceInText(JSON.parse(question).keyWord)
  return place
    ? { status: '0', msg: 'ok', location: { lon: place.longitude, lat: place.latitude, level: '门址' } }
    : { status: '404', msg: '无数据' }
}

interface Question {
  keyWord: string
  start: number
  count: number
  /** With 2, the answer also has the area of each place. */
  show?: number
  /** 3 searches around a point. 7 searches by name, and lists the places on the visible map first. */
  queryType: 3 | 7
  queryRadius: number
  pointLonlat: string
  level: number
  mapBound: string
}

function search({ postStr }: Fields) {
  const question: Question = JSON.parse(postStr!)
  const { keyWord, start, count, show, queryType } = question
  // The negated comparisons also refuse a missing `start` or `count`, because a comparison with
  // undefined is false.
  if (!keyWord || !(start >= 0) || !(count > 0)) refuse('参数错误')
  const named = findPlaces(keyWord)
  const candidates = queryType === 3 ? near(question) : shownFirst(question)
  // The candidates give the order and `named` only filters, so distance or visibility decides what
  // comes on the first page.
  const found = candidates.filter(place => named.includes(place))
  const pois = found.slice(start, start + count).map(place => ({
    hotPointID: String(places.indexOf(place)),
    name: place.name,
    address: place.address,
    lonlat: `${place.longitude},${place.latitude}`,
    ...(show === 2 && areaOf(place)),
  }))
  const status = { infocode: 1000, cndesc: '服务正常' }
  // `count` is the number of all matches, not of those on this page. A page beyond the end has no
  // `pois` at all instead of an empty list.
  return { status, resultType: 1, count: String(found.length), pois: pois.length ? pois : undefined }
}

/**
 * An empty array vanishes in `flatMap`, so this filters and unwraps in one step. A place exactly
 * at the radius still belongs to the result.
 */
const near = ({ pointLonlat, queryRadius }: Question) =>
  placesByDistance(pointLonlat).flatMap(({ place, metres }) => (metres <= queryRadius ? place : []))

function shownFirst({ level, mapBound }: Question) {
  const [west = 0, south = 0, east = 0, north = 0] = mapBound.split(',').map(Number)
  // A bound with fewer than four numbers gets zeros for the rest and fails here, as does one with
  // west and east swapped.
  if (!level || !(west < east && south < north && north <= 90)) refuse('参数错误')
  const isShown = ({ longitude, latitude }: Place) =>
    longitude > west && longitude < east && latitude > south && latitude < north
  // A shown place counts 1 and another 0, so shown ones move to the front. The sort is stable and
  // keeps the order within both groups. It works on a copy, because `hotPointID` is the index in
  // `places`.
  return places.toSorted((one, other) => Number(isShown(other)) - Number(isShown(one)))
}

export const services: Area = server => {
  const options = { takes: 'query', open: true } as const

  const geocoder = { ...options, refusal: (msg: string) => ({ status: '1', msg }) }
  // `ds` asks for the point of an address. Without it, `postStr` must hold a point, and `placeAt`
  // checks `type` as well.
  server.route('/map/geocoder', { ...geocoder, fields: ['postStr?', 'ds?', 'type?', 'tk'] }, ({ fields }) =>
    fields.ds ? pointOf(fields.ds) : placeAt(fields),
  )
  const searching = { ...options, refusal: (cndesc: string) => ({ status: { infocode: 2001, cndesc } }) }
  server.route('/map/v2/search', { ...searching, fields: ['postStr', 'type', 'tk'] }, ({ fields }) =>
    search(fields),
  )
  server.app.get('/map/:layer{(vec|cva)_w}/wmts', context => {
    const { TILECOL: x, TILEROW: y, TILEMATRIX: z } = context.req.query()
    const draw = context.req.param('layer') === 'vec_w' ? drawMap : drawPlaceNames
    return sendDrawing(context, draw(Number(x), Number(y), Number(z)))
  })
}
