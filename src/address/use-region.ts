import { computed } from 'vue'
import type { Region } from '@/core/texts/cities'
import { isAgreePrivacy } from '@/core/user/privacy'
import { locateUser } from '@/maps/location'
import { isRough } from '@/maps/points'
import { toast } from '@/platform/dialogs'
import { consent } from '@/platform/permissions'
import { useView } from '@/platform/use-view'
import { ask } from '@/platform/views'
import { noStreet } from './address'
import { withPlace, type AddressForm } from './address-form'

/** The region of an address form: chosen in a list or on a map, or at first the one where the phone is. */
export function useRegion(
  form: AddressForm,
  {
    isNew,
    startsOnMap = false,
    propose,
  }: {
    isNew: boolean
    startsOnMap?: boolean
    /** Makes a change that is no entry of the user's. */
    propose: (change: () => unknown) => unknown
  },
) {
  const view = useView()

  function fill({ province, city, county }: Region, street?: string) {
    form.deliveryProvince = province
    form.deliveryCity = city
    form.deliveryCounty = county
    form.deliveryStreet = street || noStreet
  }

  const region = computed<Region>({
    get: () => ({
      province: form.deliveryProvince,
      city: form.deliveryCity,
      county: form.deliveryCounty,
    }),
    set: chosen => fill(chosen),
  })

  const mayLocate = () =>
    consent('permissionLocation', `用于${isNew ? '添加' : '编辑'}收货地址，是否允许获取位置信息？`)

  async function startWhereUserIs() {
    if (!(await mayLocate()) || !isAgreePrivacy()) return
    const place = await locateUser()
    if (view.ended) return
    if (!place) toast('定位失败，请重新获取定位信息！')
    // Meanwhile the user may have found a region himself.
    // A rough position lies in another street.
    else if (!form.deliveryProvince) propose(() => fill(place, isRough(place) ? '' : place.road))
  }

  /** Fills in a place that the user finds on the map. Does nothing when the form has closed meanwhile. */
  async function pickOnMap() {
    const withoutPosition = !(await mayLocate())
    if (view.ended) return
    const place = await ask({ view: 'page/personal/addressMap', extrasobj: { withoutPosition } }, view.id)
    if (!place || view.ended) return
    fill({ ...place, county: place.district }, place.road)
    // Where the compound has a field of its own, the detailed address says what is in it.
    if (!form.villageName) form.detailedAddress = withPlace(form.detailedAddress, place.poi)
    else if (form.villageName !== place.poi)
      Object.assign(form, { villageName: place.poi, detailedAddress: '', estateInfo: '' })
  }

  if (startsOnMap) void pickOnMap()
  else if (isNew) void startWhereUserIs()

  return { region, pickOnMap }
}
