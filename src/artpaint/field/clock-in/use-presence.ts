import { computed, type Ref } from 'vue'
import { isAgreePrivacy } from '@/core/privacy'
import { Refusal } from '@/core/request'
import { useLoad, type Load } from '@/core/work'
import { locateUser } from '@/maps/location'
import { pointOf } from '@/maps/national-map'
import { isWithinRing, type Point } from '@/maps/points'
import { toast } from '@/platform/dialogs'
import { PhoneFailure } from '@/platform/phone-failure'

/** Where a worker is. */
export interface Here extends Point {
  addresses: string
  /** The nearest building. */
  poi?: string
}

/** Whether a worker is at the site. */
export interface Presence {
  here: Load<Here>
  /** Where the site lies, once that is known. */
  site: Ref<Point | undefined>
  isAtSite: Ref<boolean>
  /** Looks anew. True: the position is known. */
  locate: () => Promise<boolean>
  /** Where several places have the site's name, the worker can choose another. */
  choosePlace?: Ref<(() => unknown) | undefined>
}

/** By the distance on the national map. */
export function usePresence(address: string): Presence {
  const site = useLoad(() => findSite(address), { later: true })
  const here = useLoad<Here>(
    async () => {
      const place = isAgreePrivacy() ? await locateUser() : undefined
      if (!place) throw new PhoneFailure('failed', '定位失败，请重新获取定位信息！')
      return place
    },
    { later: true },
  )
  return {
    here,
    site: site.data,
    isAtSite: computed(() =>
      Boolean(here.data.value && site.data.value && isWithinRing(here.data.value, site.data.value)),
    ),
    async locate() {
      if (address && !site.data.value) await site.load()
      await here.load()
      return !here.failure.value
    },
  }
}

async function findSite(address: string) {
  try {
    return await pointOf(address)
  } catch (failure) {
    const isUnknown = failure instanceof Refusal
    toast(isUnknown ? `【${address}】信息异常，请联系客服检查！` : '信息编码失败，请重试！')
    return undefined
  }
}
