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

const unmovedAudits = () => store.list('passedAudits')
const auditKey = (auditNo: string) => `${userId()} ${auditNo}`

export const hasUnmovedGoods = (auditNo: string) => unmovedAudits().includes(auditKey(auditNo))

export function rememberUnmovedGoods(auditNo: string) {
  if (!hasUnmovedGoods(auditNo)) store.set('passedAudits', [...unmovedAudits(), auditKey(auditNo)])
}

export function forgetUnmovedGoods(auditNo: string) {
  const left = unmovedAudits().filter(mark => mark !== auditKey(auditNo))
  if (left.length < unmovedAudits().length) store.set('passedAudits', left)
}
