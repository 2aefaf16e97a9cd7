import { computed } from 'vue'
import type { Region } from '@/core/texts/cities'
import { mayAskForLocation } from '@/core/user/privacy'
import { locateUser } from '@/maps/location'
import { isRoughPosition } from '@/maps/points'
import { toast } from '@/platform/dialogs'
import { askToAllowPhoneService } from '@/platform/permissions'
import { useView } from '@/platform/use-view'
import { unknownStreet } from './address'
import { mapPlaceWithHouseNumber, type AddressForm } from './address-form'

/**
 * Manages the region of an address form. The user chooses the region in a list or on a map; a new form starts with the
 * phone's position.
 */
export function useAddressRegion(
  form: AddressForm,
  {
    isNew,
    startsOnMap = false,
    propose,
  }: {
    isNew: boolean
    startsOnMap?: boolean
    /** Runs a change of the form that must not count as the user's entry. */
    propose: (change: () => unknown) => unknown
  },
) {
  const view = useView()

  function fill({ province, city, county }: Region, street?: string) {
    form.deliveryProvince = province
    form.deliveryCity = city
    form.deliveryCounty = county
    form.deliveryStreet = street || unknownStreet
  }

  const region = computed<Region>({
    get: () => ({
      province: form.deliveryProvince,
      city: form.deliveryCity,
      county: form.deliveryCounty,
    }),
    set: chosen => fill(chosen),
  })

  const askWhetherToLocate = () =>
    askToAllowPhoneService(
      'permissionLocation',
      `用于${isNew ? '添加' : '编辑'}收货地址，是否允许获取位置信息？`,
    )

  async function startWhereUserIs() {
    if (!(await askWhetherToLocate()) || !mayAskForLocation()) return
    const place = await locateUser()
    if (view.ended) return
    if (!place) toast('定位失败，请重新获取定位信息！')
    // The user may have chosen a region while the phone was located. A rough position may lie in another street, so its
    // street is left out.
    else if (!form.deliveryProvince) propose(() => fill(place, isRoughPosition(place) ? '' : place.road))
  }

  async function pickOnMap() {
    const withoutPosition = !(await askWhetherToLocate())
    const place = await view.ask({ view: 'page/personal/addressMap', extrasobj: { withoutPosition } })
    if (!place) return
    fill({ ...place, county: place.district }, place.road)
    // If the form names the compound in a field of its own, the detailed address only holds what is inside the
    // compound.
    if (!form.villageName) form.detailedAddress = mapPlaceWithHouseNumber(form.detailedAddress, place.poi)
    else if (form.villageName !== place.poi)
      Object.assign(form, { villageName: place.poi, detailedAddress: '', estateInfo: '' })
  }

  if (startsOnMap) void pickOnMap()
  else if (isNew) void startWhereUserIs()

  return { region, pickOnMap }
}
