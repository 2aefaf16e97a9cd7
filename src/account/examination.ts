import { ref } from 'vue'
import { is, userId } from '@/core/user'
import { store } from '@/platform/store'
import { useView } from '@/platform/use-view'

const duration = 5 * 60 * 1000

/** Whether the company still examines a new member, who has registered under the store-promotion agreement. */
export function useExamination() {
  const view = useView()
  const isExamined = ref(false)

  function check() {
    const registered = Number(store.get('cooperateDelegate'))
    // Whoever registers may not be signed in yet.
    if (!registered || !userId() || !is('member')) return
    const left = registered + duration - Date.now()
    isExamined.value = left > 0
    if (left > 0) view.after(left, check)
    else store.remove('cooperateDelegate')
  }

  check()
  return isExamined
}
