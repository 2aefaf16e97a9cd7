import { ref } from 'vue'
import { is, userId } from '@/core/user'
import { store } from '@/platform/store'
import { useView } from '@/platform/use-view'

const duration = 5 * 60 * 1000

/**
 * Returns whether the card shows 审核中. That lasts five minutes after a member has registered under the store-promotion
 * agreement.
 */
export function useIsReviewTagShown() {
  const view = useView()
  const isUnderReview = ref(false)

  function check() {
    const registered = Number(store.get('cooperateDelegate'))
    // If the new member isn't signed in yet, the stored time is kept until then.
    if (!registered || !userId() || !is('member')) return
    const left = registered + duration - Date.now()
    isUnderReview.value = left > 0
    if (left > 0) view.after(left, check)
    else store.remove('cooperateDelegate')
  }

  check()
  return isUnderReview
}
