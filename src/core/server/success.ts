import { toast, toasts } from '@/platform/dialogs'

let isUntold = false
let soon: ReturnType<typeof setTimeout> | undefined

/** Says "操作成功" after a change without words of its own, unless a screen soon shows the new state. */
export function tellByState() {
  isUntold = true
  const before = toasts[0]
  clearTimeout(soon)
  soon = setTimeout(() => {
    // What the user reads since is about a newer step.
    if (toasts[0] && toasts[0] !== before) isUntold = false
    tellSuccess()
  }, 1500)
}

/** Notes that the user sees the new state, or goes on. */
export const noteSuccess = () => void (isUntold = false)

/** Says the success that no screen has shown, and tells whether there was one. */
export function tellSuccess() {
  const isTold = isUntold
  isUntold = false
  if (isTold) toast('操作成功')
  return isTold
}
