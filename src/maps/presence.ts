import { computed, shallowRef, type Ref } from 'vue'
import { Refusal } from '@/core/server/request'
import { PhoneFailure } from '@/platform/phone-failure'
import { findFirstAmapAddressMatch } from './amap'
import { usePhoneLocator, type PhoneLocation, type UserLocation, type PhoneLocator } from './here'
import { locateUser, locateUserOnAmap } from './location'
import { findPointOfAddress } from './national-map'
import { isRoughPosition, isWithinGeofence, type Point } from './points'
import {
  askWhetherInGeofence,
  removeGeofence,
  findOrCreateGeofence,
  type Geofence,
  type GeofencePlace,
} from './track-service'

/** The user's position, and whether it is close enough to a place to clock in there. */
export interface Presence extends PhoneLocator {
  /** The position of the store or building site. Missing until it has been found. */
  place: Readonly<Ref<Point | undefined>>
  /** Whether the user is close enough to the place. Missing while the app can't tell. */
  isThere: Readonly<Ref<boolean | undefined>>
}

export const roughPositionText =
  '手机只给出了大致位置，无法确认您是否在打卡范围内！请允许使用精确位置，或到信号较好的地方刷新定位。'

/** Returns whether `isThere` is unknown only because the phone's position is too rough. */
export const isPositionTooRough = ({ here, place, isThere }: Presence) =>
  Boolean(here.value && isRoughPosition(here.value) && place.value && isThere.value === undefined)

/**
 * Returns whether the user is at a place. For a precise position the track service decides (`isInside`), for a rough
 * one the distance.
 */
export const isAtTrackedPlace = (
  here: PhoneLocation | undefined,
  place: Point | undefined,
  isInside: boolean | undefined,
) => (here && isRoughPosition(here) ? place && isWithinGeofence(here, place) : isInside)

/** Returns the colour of the clock-in button: blue at the place, red elsewhere. */
export const clockInColour = (isThere: boolean | undefined) => (isThere ? 'var(--van-blue)' : '#b62d29')

/**
 * Tells by the distance on the national map whether the user is at an address. Android users read `reason` before the
 * phone is located.
 */
export function usePresenceAtAddress(address: string, reason?: string): Presence {
  const { place, find } = usePlaceSearch(address, findPointOfAddress)
  const position = usePhoneLocator(locateUser, { reason, beside: find })
  const { here } = position
  const isThere = computed(() => here.value && place.value && isWithinGeofence(here.value, place.value))
  return { ...position, place, isThere }
}

/** Tells whether the user is at a store. AMap's track service keeps a geofence around each store. */
export function useTrackedPresenceAtStore(
  store: { province: string; address: string },
  reason?: string,
): Presence {
  const { place, find } = usePlaceSearch(
    store.address,
    async address => (await findFirstAmapAddressMatch(address))?.point,
  )
  const position = usePhoneLocator(locateUserOnAmap, { reason, beside: find, after: () => geofence.check() })
  const geofence = useGeofence(position.here, () => ({ ...store, point: place.value }))
  const isThere = computed(() => isAtTrackedPlace(position.here.value, place.value, geofence.isInside.value))
  return { ...position, place, isThere }
}

/** Finds the position of an address. `find` runs with each search for the phone's position, until it has succeeded. */
function usePlaceSearch(address: string, search: (address: string) => Promise<Point | undefined>) {
  const place = shallowRef<Point>()
  async function find() {
    if (!address || place.value) return
    let problem = `【${address}】信息异常，请联系客服检查！`
    try {
      place.value = await search(address)
    } catch (failure) {
      if (!(failure instanceof Refusal)) problem = '信息编码失败，请重试！'
    }
    if (!place.value) throw new PhoneFailure('failed', problem)
  }
  return { place, find }
}

/** Asks AMap's track service whether the user is inside the geofence around a place. */
export function useGeofence(here: Readonly<Ref<UserLocation | undefined>>, placeOf: () => GeofencePlace) {
  const isInside = shallowRef<boolean>()
  let geofence: Geofence | undefined
  let newest = 0

  async function ask() {
    const found = geofence ?? (await findOrCreateGeofence(placeOf()))
    if (found === 'hidden') return { isIn: true }
    const isIn = found && here.value && (await askWhetherInGeofence(found, here.value))
    // Forgets a geofence that the service doesn't know, because another user may have deleted it. The next check finds
    // or creates one.
    return { isIn, geofence: isIn === undefined ? undefined : found }
  }

  return {
    isInside,
    async check() {
      const question = ++newest
      const answer = await ask()
      if (question !== newest) return
      geofence = answer.geofence
      isInside.value = answer.isIn
    },
    /** Deletes the geofence. The next check creates it again. */
    async remove() {
      newest++
      const old = geofence
      geofence = undefined
      if (old) await removeGeofence(old)
    },
  }
}
