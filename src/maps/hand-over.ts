import { identityType } from '@/core/user'
import { store } from '@/platform/store'
import type { useView } from '@/platform/use-view'
import type { pickedPlace } from './picked-place'

export interface PickerExtras {
  /** The view that the answer goes to. */
  pageid: string
  fromView: string
  goType: string
  /** The customer whose address it becomes. */
  ConeId: string | number
  CidentityT: string | number
  /** The user has just said that he does not want to be located. */
  withoutPosition: boolean
}

/** For the screen that asked: the place that the user has picked, once. */
export function takePickedPlace() {
  const place = store.json<ReturnType<typeof pickedPlace>[]>('$mapStorage')?.[0]
  store.remove('$mapStorage')
  return place
}

/** Gives the place to the screen that asked for one. The order confirmation gets it by way of a new address. */
export function handOver(
  view: ReturnType<typeof useView<PickerExtras>>,
  asker: string | undefined,
  place: Record<string, unknown>,
) {
  const { pageid, fromView, goType, ConeId, CidentityT = identityType() } = view.extras
  store.setJson('$mapStorage', [place])
  if (asker === 'order')
    view.open({
      view: 'page/personal/addressAdd',
      id: 'add-address',
      extrasobj: { fromView, page: 'orderm', goType, ConeId, CidentityT },
    })
  else if (asker === 'quotations')
    view.answer('quotations', { itemType: 'address', addressInfo: { poiName: place.poi, ...place } }, asker)
  else if (fromView === 'qdrSelectAddress') view.answer('updateAddressInfo', undefined, fromView)
  else view.answer('refreshmapstorage', undefined, pageid)
}
