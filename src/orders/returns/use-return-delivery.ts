import { computed, ref, shallowRef } from 'vue'
import type { Address } from '@/address/address'
import { maskedPhone } from '@/core/texts/format'
import { Refusal } from '@/core/server/request'
import { endBecauseChanged } from '@/core/server/steps'
import { identities } from '@/core/user'
import { useLoad } from '@/core/server/work'
import { toast } from '@/platform/dialogs'
import { useView } from '@/platform/use-view'
import { hasCustomerOfOtherSeller } from '../facts'
import {
  returnDeliveryFields,
  findReturnAddress,
  offeredReturnWays,
  deliveredAddress,
  type ReturnWay,
} from './delivery'
import type { ReturnFormExtras } from './returnable'

export type ReturnDeliveryChoice = ReturnType<typeof useReturnDelivery>

/** Lets the user choose how the goods come back, and where a driver collects them. */
export function useReturnDelivery(extras: ReturnFormExtras) {
  const view = useView()
  const offered = offeredReturnWays(extras.deliveryType)
  const way = ref<ReturnWay>(offered[0]!)
  /** The server has refused to name a store. The return can then be sent without one. */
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

  const address = computed(() => picked.value ?? (known.data.value && deliveredAddress(known.data.value)))
  const isPhoneHidden = computed(() => !picked.value && hasCustomerOfOtherSeller(known.data.value ?? {}))

  /**
   * Returns whether the server has answered. If not, asks again: the user must check the new answer before sending the
   * return.
   */
  async function isAnswered() {
    await known.settled()
    if (!known.failure.value || isRefused) return true
    if (await known.load()) endBecauseChanged()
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
    info: () => returnDeliveryFields(way.value, known.data.value, picked.value),
  }
}
