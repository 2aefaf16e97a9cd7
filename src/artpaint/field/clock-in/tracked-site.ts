import { computed, onScopeDispose, shallowRef, type Ref } from 'vue'
import type { OrderPlace } from '@/address/address'
import { ignoreFailure, Refusal } from '@/core/server/request'
import { placeSearchText } from '@/core/texts/text'
import { useAction } from '@/core/server/work'
import { findFirstAmapAddressMatch, searchAmapPlaces, type AmapPlace } from '@/maps/amap'
import { usePhoneLocator } from '@/maps/here'
import { locateUserOnAmap } from '@/maps/location'
import { isRoughPosition, readPoint, writePoint, type Point } from '@/maps/points'
import { useGeofence, isAtTrackedPlace, type Presence } from '@/maps/presence'
import { PhoneFailure } from '@/platform/phone-failure'
import { useView } from '@/platform/use-view'
import { pickEntry } from '@/popups/lists'
import { siteSearchText } from './site'

export interface TrackedSitePresence extends Presence {
  /** Lets the worker choose the site. Undefined unless several places have the site's name. */
  choosePlace: Ref<(() => unknown) | undefined>
}

/**
 * Tells whether the worker is at the site. AMap's track service decides, and until it has answered, the worker counts
 * as there. If the phone's position is rough, its distance from the site decides.
 */
export function useTrackedPresenceAtSite(order: OrderPlace): TrackedSitePresence {
  const view = useView()
  const address = siteSearchText(order)
  const { deliveryProvince: province = '', residenceName = '', detailedAddress = '' } = order
  const compound = detailedAddress.includes(residenceName) ? detailedAddress : residenceName

  // AMap may know several places with the site's name. The worker then chooses one of them.

  const site = shallowRef<Point>()
  const places = shallowRef<AmapPlace[]>([])
  let isSearched = false

  async function findSite() {
    if (!address || isSearched) return
    const found = await findFirstAmapAddressMatch(address)
    isSearched = true
    if (!found) throw new PhoneFailure('failed', `【${address}】信息异常，请联系客服检查！`)
    if (!compound || found.address.includes(compound)) return void (site.value = found.point)
    places.value = await searchAmapPlaces(compound).catch(failure => {
      if (failure instanceof Refusal) return []
      throw failure
    })
    if (places.value.length > 1) return void choosePlace()
    site.value = places.value[0]?.point ?? found.point
  }

  const { run: choosePlace } = useAction(
    async () => {
      const list = places.value.map(({ name, address: detailName, point }) => ({
        id: writePoint(point),
        name,
        detailName,
      }))
      const isSite = ({ id }: { id: string }) => site.value && id === writePoint(site.value)
      const place = await pickEntry(view, {
        itemType: 'address',
        titleName: '选择工地地址',
        list,
        selectItemName: list.find(isSite)?.name,
      })
      if (!place) return
      site.value = readPoint(place.id)
      // The old geofence surrounds the place that was chosen before.
      await removeSiteGeofence()
      await geofence.check()
    },
    { waiting: false },
  )

  const position = usePhoneLocator(locateUserOnAmap, { beside: findSite, after: () => geofence.check() })
  const { here } = position
  const names = [detailedAddress, residenceName].map(placeSearchText)
  const geofence = useGeofence(here, () => ({ province, address, names, point: site.value }))
  const removeSiteGeofence = () => geofence.remove().catch(ignoreFailure)
  onScopeDispose(removeSiteGeofence)

  return {
    ...position,
    place: site,
    isThere: computed(() => {
      if (!here.value) return undefined
      const told = isAtTrackedPlace(here.value, site.value, geofence.isInside.value)
      return site.value && isRoughPosition(here.value) ? told : told !== false
    }),
    choosePlace: computed(() => (places.value.length > 1 ? choosePlace : undefined)),
  }
}
