import { computed, shallowRef, watch, type Ref } from 'vue'
import { listIn } from '@/core/server/answers'
import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { useLoad } from '@/core/server/work'
import type { Payer } from './payers'

/** An activity for which money can be earmarked. */
export interface Activity {
  actNumber?: string
  title?: string
  /** The least amount in yuan. */
  minAmount?: number
  remarks?: string
}

async function findActivities(partakeObject = '') {
  const fields = { ...me(), type: 'YSK', partakeObject }
  return listIn((await post<Activity[] | undefined>('/app/goodsCondition/paymentHead/list', fields)) ?? [])
}

/** The activities that are open to a payer, and the one that he pays for. */
export function useActivities(payer: Ref<Payer | undefined>) {
  const answer = useLoad(() => findActivities(payer.value?.customerType), { later: true, showsFailure: true })
  const { data, failure, load } = answer
  const chosen = shallowRef<Activity>()
  watch(payer, () => {
    chosen.value = data.value = undefined
    if (payer.value) void load()
  })
  return {
    activities: computed(() => (payer.value && data.value) || []),
    failure: computed(() => payer.value && failure.value),
    load,
    chosen,
    choose: (activity?: Activity) => void (chosen.value = activity),
  }
}
