/*
 * Decides through AMap's track service whether a worker is at the site. `locate` runs the steps in
 * order: it finds the site once, loads the worker's position, then starts the verdict, which
 * creates a ring around the site if there is none and asks whether the position lies inside. The
 * ring is shared state: it is kept between verdicts, and removed when another place is chosen or
 * the scope ends.
 */
import { computed, onScopeDispose, shallowRef, type Ref } from 'vue'
import type { OrderPlace } from '@/address/address'
import { ignoreFailure, Refusal } from '@/core/request'
import { checkString } from '@/core/text'
import { useAction, useLoad } from '@/core/work'
import { findAddress, placesNamed, type AmapPlace } from '@/maps/amap'
import { locateUserOnAmap } from '@/maps/location'
import { readPoint, writePoint, type Point } from '@/maps/points'
import { useHere, type Presence } from '@/maps/presence'
import { isInRing, removeRing, ringAround, type Ring } from '@/maps/track-service'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { pickEntry } from '@/popups/lists'
import { siteAddress } from './site'

export interface TrackedPresence extends Presence {
  /** Where several places have the site's name, the worker can choose another. */
  choosePlace: Ref<(() => unknown) | undefined>
}

/** By AMap's track service. A worker counts as at the site until the service says no. */
export function useTrackedPresence(order: OrderPlace): TrackedPresence {
  const view = useView()
  const address = siteAddress(order)
  const { deliveryProvince: province = '', residenceName = '', detailedAddress = '' } = order
  // With 天府花园 and 天府花园6栋 this is the detailed address; with 花园 and 6栋 it is 花园. An empty residence
  // name counts as contained, so the detailed address is used.
  const compound = detailedAddress.includes(residenceName) ? detailedAddress : residenceName

  // The site. AMap may know several places of its name: then the worker chooses.

  const site = shallowRef<Point>()
  const places = shallowRef<AmapPlace[]>([])
  // Set once AMap has answered, even if it found nothing. A failed request leaves it false, so the
  // next `locate` tries again.
  let isSought = false

  const { run: findSite } = useAction(
    async () => {
      const found = await findAddress(address)
      isSought = true
      if (!found) return toast(`【${address}】信息异常，请联系客服检查！`)
      if (!compound || found.address.includes(compound)) return void (site.value = found.point)
      // A refusal counts as no places, and the point of the address serves instead. Other failures
      // go on to `useAction`.
      places.value = await placesNamed(compound).catch(failure => {
        if (failure instanceof Refusal) return []
        throw failure
      })
      // Not awaited, so `locate` goes on while the worker is still choosing and `site` is still
      // empty.
      if (places.value.length > 1) return void choosePlace()
      site.value = places.value[0]?.point ?? found.point
    },
    { waiting: false },
  )

  const { run: choosePlace } = useAction(
    async () => {
      // The point itself, written as text, is the id, so the picked entry can be turned back into
      // the site.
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
      // Closing the picker without a choice keeps the site and its ring.
      if (!place) return
      site.value = readPoint(place.id)
      // It lies around the place chosen before.
      await takeRingAway()
      await locate()
    },
    { waiting: false },
  )

  // The worker

  const here = useHere(locateUserOnAmap)
  let ring: Ring | undefined
  const verdict = useLoad(
    async () => {
      const names = [detailedAddress, residenceName].map(checkString)
      // An existing ring is reused. That is why a new site needs `takeRingAway` first.
      ring ??= await ringAround({ province, address, names, point: site.value })
      const isInside = ring && here.data.value && (await isInRing(ring, here.data.value))
      // Somebody else at the site may have taken it away when he left.
      if (isInside === undefined) ring = undefined
      return isInside
    },
    { later: true },
  )
  async function takeRingAway() {
    // `ring` is cleared before the request, so a second call in the meantime does not remove the
    // same ring again.
    const old = ring
    ring = undefined
    if (old) await removeRing(old).catch(ignoreFailure)
  }
  onScopeDispose(takeRingAway)

  async function locate() {
    // The site comes first because the ring is laid around its point.
    if (address && !isSought) await findSite()
    await here.load()
    if (here.failure.value) return false
    // Not awaited: the caller learns that the position is known, and `isThere` stays true until
    // the service answers false.
    void verdict.load()
    return true
  }

  return {
    here,
    place: site,
    isThere: computed(() => here.data.value !== undefined && verdict.data.value !== false),
    locate,
    choosePlace: computed(() => (places.value.length > 1 ? choosePlace : undefined)),
  }
}
