import { computed, ref, shallowRef } from 'vue'
import type { Address } from '@/address/address'
import { maskedPhone } from '@/core/texts/format'
import { Refusal } from '@/core/server/request'
import { mustLookAgain } from '@/core/server/steps'
import { identities } from '@/core/user'
import { useLoad } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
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
  /** The server names no store: then none is missing. */
  let isRefused = false
  async function ask() {
    isRefused = false
    try {
      return await findReturnAddress(extras)
    } catch (failure) {
      isRefused = failure instanceof Refusal
      throw failure
    }
  }
  const known = useLoad(ask, { showsFailure: true })
  const picked = shallowRef<Address>()

  const address = computed(() => picked.value ?? (known.data.value && usualAddress(known.data.value)))
  const isPhoneHidden = computed(() => !picked.value && isOfOtherSeller(known.data.value ?? {}))

  /** Tells whether the server has answered. If not, it is asked again, and the user looks at the answer first. */
  async function isAnswered() {
    await known.settled()
    if (!known.failure.value || isRefused) return true
    if (await known.load()) mustLookAgain()
    toast(known.failure.value)
    return false
  }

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
    isAnswered,
    isAddressMissing: () => way.value === 'HOUSE_PICK' && !address.value?.province && !address.value?.city,
    info: () => deliveryInfo(way.value, known.data.value, picked.value),
  }
}
