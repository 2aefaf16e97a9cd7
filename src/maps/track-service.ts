import { askOutside, outsideRefusal, tellOutside } from '@/core/server/outside-service'
import { settings } from '@/core/app/settings'
import { geofenceRadius, writePoint, type Point } from './points'
import { checkKey } from './services'

// AMap's track service tells whether a position lies within the ring around a place. It keeps the rings itself, in a
// service for each province: a key has room for a few services only.

interface Reply<T> {
  errcode: number | string
  errmsg?: string
  errdetail?: string
  data?: T
}

const success = 10000
/** Something of this name exists already; the key has asked too much today. Nobody can help it: there is no answer. */
const dead = [20009, 10044]

async function content<T>(answer: Promise<Reply<T>>) {
  const { errcode, errmsg, errdetail, data } = await answer
  if (Number(errcode) === success) return data ?? ({} as T)
  if (dead.includes(Number(errcode))) return undefined
  throw outsideRefusal(errdetail || errmsg)
}

function request(path: string, fields: Record<string, string>) {
  const { tracks, key } = settings.amap
  checkKey(key)
  return [`${tracks}/v1/track/${path}`, { key, ...fields }] as const
}
const ask = <T>(path: string, fields = {}) => content(askOutside<Reply<T>>(...request(path, fields)))
const tell = <T>(path: string, fields = {}) => content(tellOutside<Reply<T>>(...request(path, fields)))

type Id = number | string

export interface Ring {
  /** Of the service, and of the ring in it. */
  sid: Id
  gfid: Id
}

export interface RingPlace {
  province: string
  /** A new ring is named by it. */
  address: string
  /** A ring that names one of these is that of the place, too. */
  names?: (string | undefined)[]
  /** Without it there is no new ring. */
  point?: Point
}

async function serviceOf(province: string) {
  const all = await ask<{ results?: { name: string; sid: Id }[] }>('service/list')
  const known = all?.results?.find(({ name }) => name === province)
  return (known ?? (await tell<{ sid?: Id }>('service/add', { name: province })))?.sid
}

/**
 * The ring around a place. It is made where there is none. "hidden": it may be there, but the service doesn't show it.
 */
export async function ringAround(place: RingPlace): Promise<Ring | 'hidden' | undefined> {
  const { province, address, names = [], point } = place
  const sid = province && address && (await serviceOf(province))
  if (!sid) return undefined
  const isOfPlace = (ring: string) =>
    address.includes(ring) || [address, ...names].some(name => name && ring.includes(name))
  const all = await ask<{ results?: { name?: string; gfid: Id }[] }>('geofence/list', { sid })
  if (!all) return 'hidden'
  const known = all.results?.find(({ name }) => name && isOfPlace(name))
  if (known) return { sid, gfid: known.gfid }
  if (!point) return undefined
  const circle = { name: address, sid, center: writePoint(point), radius: geofenceRadius }
  const made = await tell<{ gfid?: Id }>('geofence/add/circle', circle)
  if (!made) return 'hidden'
  return made.gfid ? { sid, gfid: made.gfid } : undefined
}

/** Whether a position lies within a ring; nothing when the service does not know the ring. */
export async function isInRing({ sid, gfid }: Ring, position: Point) {
  const fields = { sid, location: writePoint(position) }
  const all = await ask<{ results?: { gfid: Id; in: boolean }[] }>('geofence/status/location', fields)
  return all?.results?.find(ring => String(ring.gfid) === String(gfid))?.in
}

export const removeRing = ({ sid, gfid }: Ring) => tell('geofence/delete', { sid, gfids: gfid })

/** Makes room for other provinces; the rings go with their services. */
export const removeServices = (sids: Id[]) => Promise.all(sids.map(sid => tell('service/delete', { sid })))
