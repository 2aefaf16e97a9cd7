import { onScopeDispose, watch, type Ref } from 'vue'

/** How many things this page has opened up to this place in the browser's history. */
const depth = () => Number(history.state) || 0

/** The phone's back key closes it, before it leaves the page and all that was entered there. */
export function closeOnBack(isOpen: Ref<boolean>) {
  let own = 0
  watch(isOpen, () => {
    if (isOpen.value) history.pushState((own = depth() + 1), '')
    else if (depth() >= own) history.back()
  })

  const follow = () => {
    if (depth() < own) isOpen.value = false
  }
  addEventListener('popstate', follow)
  onScopeDispose(() => removeEventListener('popstate', follow))
}
