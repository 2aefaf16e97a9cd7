import { computed, type Ref } from 'vue'
import { isAgreePrivacy } from '@/core/privacy'
import { Refusal } from '@/core/request'
import { useLoad, type Load } from '@/core/work'
import { toast } from '@/platform/dialogs'
import { PhoneFailure } from '@/platform/phone-failure'
import { locateUser } from './location'
import { pointOf } from './national-map'
import { isWithinRing, type Point } from './points'

/** Where the user is. */
export interface Here extends Point {
  addresses: string
  /** The nearest building. */
  poi?: string
}

/** Whether the user is where he clocks in. */
export interface Presence {
  here: Load<Here>
  /** Where the place lies, once that is known. */
  place: Ref<Point | undefined>
  isThere: Ref<boolean>
  /** Looks anew. True: the position is known. */
  locate: () => Promise<boolean>
}

/** The user's position, as a map service tells it; nothing before the first `load`. */
export const useHere = (ask: () => Promise<Here | undefined>) =>
  useLoad(
    async () => {
      const here = isAgreePrivacy() ? await ask() : undefined
      if (!here) throw new PhoneFailure('failed', '定位失败，请重新获取定位信息！')
      return here
    },
    { later: true },
  )

/** By the distance on the national map. */
export function usePresence(address: string): Presence {
  const { data: place, load: findPlace } = useLoad(() => findAddress(address), { later: true })
  const here = useHere(locateUser)
  return {
    here,
    place,
    isThere: computed(() =>
      Boolean(here.data.value && place.value && isWithinRing(here.data.value, place.value)),
    ),
    async locate() {
      if (address && !place.value) await findPlace()
      await here.load()
      return !here.failure.value
    },
  }
}

async function findAddress(address: string) {
  try {
    return await pointOf(address)
  } catch (failure) {
    const isUnknown = failure instanceof Refusal
    toast(isUnknown ? `【${address}】信息异常，请联系客服检查！` : '信息编码失败，请重试！')
    return undefined
  }
}
