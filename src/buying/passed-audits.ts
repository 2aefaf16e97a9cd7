import { userId } from '@/core/user'
import { store } from '@/platform/store'

// A project manager passes a worker's material list and has it moved into his own. When the second step fails, the server
// counts the list as done: only the app knows that it is missing, until it was moved or is being ordered.

declare module '@/platform/store' {
  interface Stored {
    passedAudits: string[]
  }
}

const unmoved = () => store.list('passedAudits')
const markOf = (auditNo: string) => `${userId()} ${auditNo}`

export const isUnmoved = (auditNo: string) => unmoved().includes(markOf(auditNo))

export function willBeMoved(auditNo: string) {
  if (!isUnmoved(auditNo)) store.set('passedAudits', [...unmoved(), markOf(auditNo)])
}

export function hasArrived(auditNo: string) {
  const left = unmoved().filter(mark => mark !== markOf(auditNo))
  if (left.length < unmoved().length) store.set('passedAudits', left)
}
