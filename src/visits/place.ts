import { computed, shallowRef, watch, type Ref } from 'vue'
import type { Here, Position } from '@/maps/here'
import type { Point } from '@/maps/points'
import { useView } from '@/platform/use-view'
import type { Proof } from './photo'

/** What the pickers of a place start from. */
export interface PlaceQuestion extends Point {
  poiName?: string
  addresses?: string
  city?: string
}

/** Without a place, the map service had no address for it: then the phone is looked for again. */
export interface VisitPlace {
  addressInfo?: Here
}

/**
 * Where a visit takes place: where its photo was taken, or the phone is, until the user picks another place near by. That
 * stays for the whole visit, unless he looks for his phone.
 */
export function useVisitPlace(
  { here, look, refresh, renew }: Position,
  photo: Ref<Proof | undefined>,
  isTracked = false,
) {
  const view = useView()
  const next = shallowRef<Here>()
  let isPicked = false
  watch(here, found => isPicked || (next.value = found), { immediate: true })
  const place = computed(() => photo.value?.place ?? next.value)

  function take(picked: Here) {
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
    if (answer?.addressInfo) take(answer.addressInfo)
    else if (answer) await look()
  }

  return {
    place,
    pick,
    /** The next visit takes place where the phone is. */
    followPhone() {
      isPicked = false
      next.value = here.value
    },
    refresh() {
      isPicked = false
      return refresh()
    },
    /** Where the next photo is taken; nothing while nobody knows. */
    async renew() {
      if (!isPicked) await renew()
      return next.value
    },
  }
}
