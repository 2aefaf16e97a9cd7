import { userId } from '@/core/user'
import { store } from '@/platform/store'

// When a project manager approves a worker's material list, the app asks the server to move the goods into the
// manager's own list. If this second request fails, the server still counts the worker's list as done. So the app
// remembers such lists until their goods are moved or ordered.

declare module '@/platform/store' {
  interface Stored {
    passedAudits: string[]
  }
}

const auditsMissingInCart = () => store.list('passedAudits')
const auditKey = (auditNo: string) => `${userId()} ${auditNo}`

export const hasGoodsMissingInCart = (auditNo: string) => auditsMissingInCart().includes(auditKey(auditNo))

export function rememberGoodsMissingInCart(auditNo: string) {
  if (!hasGoodsMissingInCart(auditNo))
    store.set('passedAudits', [...auditsMissingInCart(), auditKey(auditNo)])
}

export function forgetGoodsMissingInCart(auditNo: string) {
  const left = auditsMissingInCart().filter(mark => mark !== auditKey(auditNo))
  if (left.length < auditsMissingInCart().length) store.set('passedAudits', left)
}
