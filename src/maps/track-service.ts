import {
  getFromOutsideService,
  outsideServiceRefusal,
  postToOutsideService,
} from '@/core/server/outside-service'
import { settings } from '@/core/app/settings'
import { geofenceRadius, writePoint, type Point } from './points'
import { mustHaveMapKey } from './services'

// AMap's track service tells whether a position is inside a geofence. It keeps the geofences of each province in a
// "service" of their own. A key allows only a few services.

interface Reply<T> {
  errcode: number | string
  errmsg?: string
  errdetail?: string
  data?: T
}

const successCode = 10000
/**
 * 20009: the name exists already. 10044: the key has no requests left today. The user can't change this, so these codes
 * show no failure.
 */
const codesWithoutAnswer = [20009, 10044]

async function answerContent<T>(answer: Promise<Reply<T>>) {
  const { errcode, errmsg, errdetail, data } = await answer
  if (Number(errcode) === successCode) return data ?? ({} as T)
  if (codesWithoutAnswer.includes(Number(errcode))) return undefined
  throw outsideServiceRefusal(errdetail || errmsg)
}

function request(path: string, fields: Record<string, string>) {
  const { tracks, key } = settings.amap
  mustHaveMapKey(key)
  return [`${tracks}/v1/track/${path}`, { key, ...fields }] as const
}
const ask = <T>(path: string, fields = {}) =>
  answerContent(getFromOutsideService<Reply<T>>(...request(path, fields)))
const send = <T>(path: string, fields = {}) =>
  answerContent(postToOutsideService<Reply<T>>(...request(path, fields)))

type Id = number | string

export interface Geofence {
  /** `sid` is the id of the track service that keeps the geofences of a province. `gfid` is the id of the geofence. */
  sid: Id
  gfid: Id
}

export interface GeofencePlace {
  province: string
  /** The name of a new geofence. */
  address: string
  /** Other names of the place. A geofence with one of these names belongs to the place, too. */
  names?: (string | undefined)[]
  /** The centre of a new geofence. Without a centre, none is created. */
  point?: Point
}

async function findOrCreateTrackService(province: string) {
  const all = await ask<{ results?: { name: string; sid: Id }[] }>('service/list')
  const known = all?.results?.find(({ name }) => name === province)
  return (known ?? (await send<{ sid?: Id }>('service/add', { name: province })))?.sid
}

/**
 * Finds the geofence around a place, or creates one. Returns "hidden" if the geofence may exist, but the service
 * doesn't show it.
 */
export async function findOrCreateGeofence(place: GeofencePlace): Promise<Geofence | 'hidden' | undefined> {
  const { province, address, names = [], point } = place
  const sid = province && address && (await findOrCreateTrackService(province))
  if (!sid) return undefined
  const isOfPlace = (ring: string) =>
    address.includes(ring) || [address, ...names].some(name => name && ring.includes(name))
  const all = await ask<{ results?: { name?: string; gfid: Id }[] }>('geofence/list', { sid })
  if (!all) return 'hidden'
  const known = all.results?.find(({ name }) => name && isOfPlace(name))
  if (known) return { sid, gfid: known.gfid }
  if (!point) return undefined
  const circle = { name: address, sid, center: writePoint(point), radius: geofenceRadius }
  const made = await send<{ gfid?: Id }>('geofence/add/circle', circle)
  if (!made) return 'hidden'
  return made.gfid ? { sid, gfid: made.gfid } : undefined
}

/** Returns nothing if the service doesn't know the geofence. */
export async function askWhetherInGeofence({ sid, gfid }: Geofence, position: Point) {
  const fields = { sid, location: writePoint(position) }
  const all = await ask<{ results?: { gfid: Id; in: boolean }[] }>('geofence/status/location', fields)
  return all?.results?.find(ring => String(ring.gfid) === String(gfid))?.in
}

export const removeGeofence = ({ sid, gfid }: Geofence) => send('geofence/delete', { sid, gfids: gfid })

/** Deletes all geofences of some provinces: each province is a service, and AMap allows only a few services. */
export const removeGeofencesOfProvinces = (sids: Id[]) =>
  Promise.all(sids.map(sid => send('service/delete', { sid })))
