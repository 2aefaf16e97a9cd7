import { computed, onScopeDispose, shallowRef, type Ref } from 'vue'
import type { OrderPlace } from '@/address/address'
import { ignoreFailure, Refusal } from '@/core/server/request'
import { checkString } from '@/core/texts/text'
import { useAction } from '@/core/server/work'
import { findAddress, placesNamed, type AmapPlace } from '@/maps/amap'
import { useHere } from '@/maps/here'
import { locateUserOnAmap } from '@/maps/location'
import { isRough, readPoint, writePoint, type Point } from '@/maps/points'
import { useRing, verdict, type Presence } from '@/maps/presence'
import { PhoneFailure } from '@/platform/phone-failure'
import { useView } from '@/platform/use-view'
import { pickEntry } from '@/popups/lists'
import { siteAddress } from './site'

export interface TrackedSite extends Presence {
  /** Where several places have the site's name, the worker can choose another. */
  choosePlace: Ref<(() => unknown) | undefined>
}

/** By AMap's track service. A worker counts as at the site until it says no, unless his position is too rough to tell. */
export function useTrackedSite(order: OrderPlace): TrackedSite {
  const view = useView()
  const address = siteAddress(order)
  const { deliveryProvince: province = '', residenceName = '', detailedAddress = '' } = order
  const compound = detailedAddress.includes(residenceName) ? detailedAddress : residenceName

  // The site. AMap may know several places of its name: then the worker chooses.

  const site = shallowRef<Point>()
  const places = shallowRef<AmapPlace[]>([])
  let isSought = false

  async function findSite() {
    if (!address || isSought) return
    const found = await findAddress(address)
    isSought = true
    if (!found) throw new PhoneFailure('failed', `【${address}】信息异常，请联系客服检查！`)
    if (!compound || found.address.includes(compound)) return void (site.value = found.point)
    places.value = await placesNamed(compound).catch(failure => {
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
      // It lies around the place chosen before.
      await removeRing()
      await ring.check()
    },
    { waiting: false },
  )

  const position = useHere(locateUserOnAmap, { beside: findSite, after: () => ring.check() })
  const { here } = position
  const names = [detailedAddress, residenceName].map(checkString)
  const ring = useRing(here, () => ({ province, address, names, point: site.value }))
  const removeRing = () => ring.remove().catch(ignoreFailure)
  onScopeDispose(removeRing)

  return {
    ...position,
    place: site,
    isThere: computed(() => {
      if (!here.value) return undefined
      const told = verdict(here.value, site.value, ring.isInside.value)
      return site.value && isRough(here.value) ? told : told !== false
    }),
    choosePlace: computed(() => (places.value.length > 1 ? choosePlace : undefined)),
  }
}
