import { computed, shallowRef, watch, type Ref } from 'vue'
import type { UserLocation, PhoneLocator } from '@/maps/here'
import type { Point } from '@/maps/points'
import { useView } from '@/platform/use-view'
import type { ClockInPhoto } from './photo'

/** The place that is selected when the user opens the map to pick another one. */
export interface PlacePickerExtras extends Point {
  poiName?: string
  addresses?: string
  city?: string
}

/**
 * The place that the user has picked. `addressInfo` is missing if the map service has no address for this place; the
 * app then locates the phone again.
 */
export interface PlacePickerAnswer {
  addressInfo?: UserLocation
}

/**
 * Returns the place of a visit: where the photo was taken, or where the phone is. The user can pick another place near
 * by. A picked place stays until the visit is sent or the user updates the phone's position.
 */
export function useVisitPlace(
  { here, look, refresh, renew }: PhoneLocator,
  photo: Ref<ClockInPhoto | undefined>,
  isTracked = false,
) {
  const view = useView()
  const next = shallowRef<UserLocation>()
  let isPicked = false
  watch(here, found => isPicked || (next.value = found), { immediate: true })
  const place = computed(() => photo.value?.place ?? next.value)

  function usePicked(picked: UserLocation) {
    next.value = picked
    isPicked = true
    if (photo.value) photo.value = { ...photo.value, place: picked }
  }

  async function pick() {
    if (!place.value) return look()
    const { longitude, latitude, poi: poiName, addresses, city } = place.value
    const answer = await view.ask({
      view: `page/guide/visitChooseAddress${isTracked ? '-amap' : ''}`,
      id: 'visitChooseAddress',
      extrasobj: { longitude, latitude, poiName, addresses, city },
    })
    if (answer?.addressInfo) usePicked(answer.addressInfo)
    else if (answer) await look()
  }

  return {
    place,
    pick,
    /** Uses the phone's position for the next visit, in place of a picked one. */
    followPhone() {
      isPicked = false
      next.value = here.value
    },
    refresh() {
      isPicked = false
      return refresh()
    },
    /** Returns the place to write on the next photo. Returns nothing while the place is unknown. */
    async renew() {
      if (!isPicked) await renew()
      return next.value
    },
  }
}
