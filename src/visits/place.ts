import { shallowRef, watch } from 'vue'
import type { Here, Position } from '@/maps/here'
import type { Point } from '@/maps/points'
import { useView } from '@/platform/use-view'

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

/** Where a visit takes place: where the phone is, until the user picks another place near by. */
export function useVisitPlace({ here, look }: Position, isTracked = false) {
  const view = useView()
  const place = shallowRef<Here>()
  watch(here, found => (place.value = found), { immediate: true })

  async function pick() {
    if (!place.value) return look()
    const { longitude, latitude, poi: poiName, addresses, city } = place.value
    const answer = await view.ask({
      view: `page/guide/visitChooseAddress${isTracked ? '-amap' : ''}`,
      id: 'visitChooseAddress',
      extrasobj: { longitude, latitude, poiName, addresses, city },
    })
    if (answer?.addressInfo) place.value = answer.addressInfo
    else if (answer) await look()
  }
  return { place, pick }
}
