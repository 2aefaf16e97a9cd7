import { toast, toasts } from '@/platform/dialogs'

let isUntold = false
let soon: ReturnType<typeof setTimeout> | undefined

/** Shows "操作成功" after a change that has no message of its own, unless a screen soon shows the new state. */
export function toastSuccessUnlessSeenSoon() {
  isUntold = true
  const before = toasts[0]
  clearTimeout(soon)
  soon = setTimeout(() => {
    // If another message has appeared meanwhile, it is about a newer action. The earlier success then needs no message.
    if (toasts[0] && toasts[0] !== before) isUntold = false
    toastUnseenSuccess()
  }, 1500)
}

/** Notes that the user sees the new state, or has begun another action. */
export const noteSuccessSeen = () => void (isUntold = false)

/** Shows "操作成功" if no screen has shown the success yet, and tells whether this was so. */
export function toastUnseenSuccess() {
  const isTold = isUntold
  isUntold = false
  if (isTold) toast('操作成功')
  return isTold
}
