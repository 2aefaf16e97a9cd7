/*
 * Keeps named services, each with its own list of circles, and tells for a position which circles
 * of a service contain it. The handlers take the world and the fields of a request, and `route`
 * wraps what they return in the service's usual envelope. A service must exist before circles can
 * be added to it, since its `sid` leads to its list.
 */
import { distanceInMetres, readPoint } from '../../src/maps/points'
import { records, refuse, type Area, type Fields, type World } from '../world'

// AMap's track service. It tells whether a position is within a circle around a place.

interface GeofenceCircle {
  gfid: number
  name: string
  center: string
  radius: number
}

export const trackServices = records((): { sid: number; name: string; rings: GeofenceCircle[] }[] => [])

const exists = { errcode: 20009, errmsg: 'EXISTING_NAME', errdetail: '名称已存在' }

/**
 * Returns the stored array itself, not a copy: `addRing` and `removeRings` change it in place. The
 * `sid` of a request is a text, hence the conversion before comparing.
 */
const ringsOf = (world: World, { sid }: Fields) =>
  trackServices(world).find(service => String(service.sid) === sid)?.rings ?? refuse('服务不存在')

function addService(world: World, { name = '' }: Fields) {
  const all = trackServices(world)
  if (all.some(service => service.name === name)) return exists
  const sid = world.nextId()
  all.push({ sid, name, rings: [] })
  return { data: { sid, name } }
}

function removeService(world: World, { sid }: Fields) {
  const all = trackServices(world)
  // Empties the array and refills it with the services that stay, because the records hold this
  // very array. The circles of a removed service go with it.
  all.splice(0, all.length, ...all.filter(service => String(service.sid) !== sid))
  return {}
}

function addRing(world: World, fields: Fields) {
  const { name = '', center = '', radius } = fields
  const rings = ringsOf(world, fields)
  if (rings.some(ring => ring.name === name)) return exists
  // The negated comparison also refuses a radius that is missing or no number, since NaN > 0 is
  // false.
  if (!readPoint(center) || !(Number(radius) > 0)) refuse('参数错误')
  const gfid = world.nextId()
  rings.push({ gfid, name, center, radius: Number(radius) })
  return { data: { gfid, name } }
}

function removeRings(world: World, fields: Fields) {
  const rings = ringsOf(world, fields)
  const gfids = fields.gfids!.split(',')
  // For `gfids` of "3,5", the circles 3 and 5 go. Numbers that match no circle are ignored.
  rings.splice(0, rings.length, ...rings.filter(({ gfid }) => !gfids.includes(String(gfid))))
  return {}
}

function locate(world: World, fields: Fields) {
  const position = readPoint(fields.location) ?? refuse('参数错误')
  // A position exactly on the edge counts as inside. The `!` relies on `addRing`, which stores a
  // centre only after `readPoint` has accepted it.
  const isIn = ({ center, radius }: GeofenceCircle) =>
    distanceInMetres(position, readPoint(center)!) <= radius
  const results = ringsOf(world, fields).map(ring => ({ gfid: ring.gfid, name: ring.name, in: isIn(ring) }))
  return { data: { results } }
}

export const services: Area = server => {
  const refusal = (errdetail: string) => ({ errcode: 20000, errmsg: 'INVALID_PARAMS', errdetail })
  // The answer is spread last, so its own fields win: `exists` replaces the code 10000 with 20009.
  const route = (
    takes: 'query' | 'form',
    path: string,
    fields: string[],
    answer: (world: World, fields: Fields) => object,
  ) =>
    server.route(
      `/amap/v1/track/${path}`,
      { takes, open: true, refusal, fields: ['key', ...fields] },
      call => ({ errcode: 10000, errmsg: 'OK', ...answer(call.world, call.fields) }),
    )
  route('query', 'service/list', [], world => ({
    data: { results: trackServices(world).map(({ sid, name }) => ({ sid, name })) },
  }))
  route('form', 'service/add', ['name'], addService)
  route('form', 'service/delete', ['sid'], removeService)
  route('query', 'geofence/list', ['sid'], (world, fields) => ({ data: { results: ringsOf(world, fields) } }))
  route('query', 'geofence/status/location', ['sid', 'location'], locate)
  route('form', 'geofence/add/circle', ['name', 'sid', 'center', 'radius'], addRing)
  route('form', 'geofence/delete', ['sid', 'gfids'], removeRings)
}
