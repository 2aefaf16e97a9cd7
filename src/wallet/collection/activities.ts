import { computed, shallowRef, watch, type Ref } from 'vue'
import { parseList } from '@/core/server/answers'
import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { useLoad } from '@/core/server/work'
import type { CodePayer } from './payers'

/** A promotion for which a payer can pay in advance (专款专用). The money is earmarked for the goods of this promotion. */
export interface Activity {
  actNumber?: string
  title?: string
  /** The smallest amount that the payer can pay in, in yuan. */
  minAmount?: number
  remarks?: string
}

async function findActivities(partakeObject = '') {
  const fields = { ...me(), type: 'YSK', partakeObject }
  return parseList((await post<Activity[] | undefined>('/app/goodsCondition/paymentHead/list', fields)) ?? [])
}

/** Returns the promotions that are open to a payer, and the one that the user has chosen. */
export function usePrepaidPromotionChoice(payer: Ref<CodePayer | undefined>) {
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
