import { computed, shallowRef, type Ref } from 'vue'
import { Refusal } from '@/core/server/request'
import { PhoneFailure } from '@/platform/phone-failure'
import { findAddress } from './amap'
import { useHere, type FoundHere, type Here, type Position } from './here'
import { locateUser, locateUserOnAmap } from './location'
import { pointOf } from './national-map'
import { isRough, isWithinRing, type Point } from './points'
import { isInRing, removeRing, ringAround, type Ring, type RingPlace } from './track-service'

/** Whether the user is where he clocks in. */
export interface Presence extends Position {
  /** Where the place lies, once that is known. */
  place: Readonly<Ref<Point | undefined>>
  /** Nothing while that can't be told. */
  isThere: Readonly<Ref<boolean | undefined>>
}

export const roughPosition =
  '手机只给出了大致位置，无法确认您是否在打卡范围内！请允许使用精确位置，或到信号较好的地方刷新定位。'

/** Whether nothing but a rough position leaves open if the user is there. */
export const isTooRough = ({ here, place, isThere }: Presence) =>
  Boolean(here.value && isRough(here.value) && place.value && isThere.value === undefined)

/** What the track service has said of a position; of a rough one the distance tells what can be told. */
export const verdict = (
  here: FoundHere | undefined,
  place: Point | undefined,
  isInside: boolean | undefined,
) => (here && isRough(here) ? place && isWithinRing(here, place) : isInside)

/** A button shows at a glance what a clock-in will say. */
export const clockInColour = (isThere: boolean | undefined) => (isThere ? 'var(--van-blue)' : '#b62d29')

/** By the distance on the national map. Android users read the reason before their phone is looked for. */
export function usePresence(address: string, reason?: string): Presence {
  const { place, find } = usePlace(address, pointOf)
  const position = useHere(locateUser, { reason, beside: find })
  const { here } = position
  const isThere = computed(() => here.value && place.value && isWithinRing(here.value, place.value))
  return { ...position, place, isThere }
}

/** By AMap's track service, which keeps a ring around each store. */
export function useTrackedPresence(store: { province: string; address: string }, reason?: string): Presence {
  const { place, find } = usePlace(store.address, async address => (await findAddress(address))?.point)
  const position = useHere(locateUserOnAmap, { reason, beside: find, after: () => ring.check() })
  const ring = useRing(position.here, () => ({ ...store, point: place.value }))
  const isThere = computed(() => verdict(position.here.value, place.value, ring.isInside.value))
  return { ...position, place, isThere }
}

/** The place of an address. Each look that doesn't know it yet searches for it. */
function usePlace(address: string, search: (address: string) => Promise<Point | undefined>) {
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

/** Asks AMap's track service whether the user is within the ring around a place. */
export function useRing(here: Readonly<Ref<Here | undefined>>, placeOf: () => RingPlace) {
  const isInside = shallowRef<boolean>()
  let ring: Ring | undefined
  let newest = 0

  async function ask() {
    const found = ring ?? (await ringAround(placeOf()))
    if (found === 'hidden') return { isIn: true }
    const isIn = found && here.value && (await isInRing(found, here.value))
    // Somebody else at the place may have taken it away when he left.
    return { isIn, ring: isIn === undefined ? undefined : found }
  }

  return {
    isInside,
    async check() {
      const question = ++newest
      const answer = await ask()
      if (question !== newest) return
      ring = answer.ring
      isInside.value = answer.isIn
    },
    /** It is made anew where it is needed again. */
    async remove() {
      newest++
      const old = ring
      ring = undefined
      if (old) await removeRing(old)
    },
  }
}
