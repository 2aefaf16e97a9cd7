export interface Point {
  /** In degrees. */
  longitude: number
  latitude: number
}

/** A place on a map. Its name and address are shown above the pin. */
export interface NamedPoint extends Point {
  name?: string
  address?: string
}

/** In metres. A user who is this close to a store or building site can clock in there. */
export const geofenceRadius = 1000

export function distanceInMetres(one: Point, other: Point) {
  const earthRadius = 6_371_000
  const radians = (degrees: number) => (degrees * Math.PI) / 180
  const [from, to] = [radians(one.latitude), radians(other.latitude)]
  const north = Math.sin((to - from) / 2) ** 2
  const east = Math.sin(radians(other.longitude - one.longitude) / 2) ** 2
  return 2 * earthRadius * Math.asin(Math.sqrt(north + Math.cos(from) * Math.cos(to) * east))
}

/**
 * Returns whether the position may be wrong by more than `geofenceRadius`. This is usual if the user allows only a
 * rough position.
 */
export const isRoughPosition = ({ accuracy }: { accuracy: number }) => accuracy > geofenceRadius

/**
 * Returns whether a position is inside the geofence around `middle`. Returns nothing if the position is too rough to
 * tell.
 */
export function isWithinGeofence(position: Point & { accuracy: number }, middle: Point) {
  const metres = distanceInMetres(position, middle)
  if (!isRoughPosition(position)) return metres <= geofenceRadius
  return metres > geofenceRadius + position.accuracy ? false : undefined
}

/** Reads a point as map services write it: "104.06,30.57" or "104.06 30.57". */
export function readPoint(text: unknown): Point | undefined {
  const [longitude, latitude] = String(text)
    .split(/[\s,]+/)
    .map(Number)
  return longitude && latitude ? { longitude, latitude } : undefined
}

/** Writes a point as "104.060000,30.570000": map services accept six decimals at most. */
export const writePoint = ({ longitude, latitude }: Point) => `${longitude.toFixed(6)},${latitude.toFixed(6)}`
