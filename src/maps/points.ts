export interface Point {
  /** Degrees. */
  longitude: number
  latitude: number
}

/** A place on a map, with what stands above it there. */
export interface NamedPoint extends Point {
  name?: string
  address?: string
}

/** Metres around a store or a building site; who clocks in within them is there. */
export const geofenceRadius = 1000

/** Metres between two points. */
export function distance(one: Point, other: Point) {
  const earthRadius = 6_371_000
  const radians = (degrees: number) => (degrees * Math.PI) / 180
  const [from, to] = [radians(one.latitude), radians(other.latitude)]
  const north = Math.sin((to - from) / 2) ** 2
  const east = Math.sin(radians(other.longitude - one.longitude) / 2) ** 2
  return 2 * earthRadius * Math.asin(Math.sqrt(north + Math.cos(from) * Math.cos(to) * east))
}

/** Whether a position can be wrong by more than the ring is wide, as it is where the user allows no precise one. */
export const isRough = ({ accuracy }: { accuracy: number }) => accuracy > geofenceRadius

/** Whether a clock-in at a position counts for the place in the middle of the ring; nothing where a rough one leaves it open. */
export function isWithinRing(position: Point & { accuracy: number }, middle: Point) {
  const metres = distance(position, middle)
  if (!isRough(position)) return metres <= geofenceRadius
  return metres > geofenceRadius + position.accuracy ? false : undefined
}

/** Reads a point as map services write it: "104.06,30.57" or "104.06 30.57". */
export function readPoint(text: unknown): Point | undefined {
  const [longitude, latitude] = String(text)
    .split(/[\s,]+/)
    .map(Number)
  return longitude && latitude ? { longitude, latitude } : undefined
}

/** Map services take no more than six decimals. */
export const writePoint = ({ longitude, latitude }: Point) => `${longitude.toFixed(6)},${latitude.toFixed(6)}`
