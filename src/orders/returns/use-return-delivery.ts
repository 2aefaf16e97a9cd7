import { computed, ref, shallowRef } from 'vue'
import type { Address } from '@/address/address'
import { maskedPhone } from '@/core/texts/format'
import { identities } from '@/core/user'
import { useLoad } from '@/core/server/work'
import { useView } from '@/platform/use-view'
import { isOfOtherSeller } from '../facts'
import { deliveryInfo, findReturnAddress, offeredWays, usualAddress, type ReturnWay } from './delivery'
import type { ApplicationExtras } from './returnable'

export type Delivery = ReturnType<typeof useReturnDelivery>

/** How the goods come back: the user chooses the way, and where they are fetched. */
export function useReturnDelivery(extras: ApplicationExtras) {
  const view = useView()
  const offered = offeredWays(extras.deliveryType)
  const way = ref<ReturnWay>(offered[0]!)
  const known = useLoad(() => findReturnAddress(extras), { showsFailure: true })
  const picked = shallowRef<Address>()

  const address = computed(() => picked.value ?? (known.data.value && usualAddress(known.data.value)))
  const isPhoneHidden = computed(() => !picked.value && isOfOtherSeller(known.data.value ?? {}))

  async function pick() {
    const { cusId } = extras
    const owner = cusId ? { ConeId: cusId, CidentityT: identities.member } : {}
    const extrasobj = { ...owner, chosen: picked.value?.id }
    picked.value = (await view.ask({ view: 'page/personal/address', extrasobj })) ?? picked.value
  }

  return {
    offered,
    way,
    known,
    picked,
    address,
    phone: computed(() => maskedPhone(address.value?.phone, isPhoneHidden.value)),
    pick,
    isAddressMissing: () => way.value === 'HOUSE_PICK' && !address.value?.province && !address.value?.city,
    info: () => deliveryInfo(way.value, known.data.value, picked.value),
  }
}
