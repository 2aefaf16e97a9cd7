import { userId } from '@/core/user'
import { store } from '@/platform/store'

// A project manager passes a worker's material list and has it moved into his own. When the second step fails, the server
// counts the list as done: only the app knows that it is missing, until it was moved or is being ordered.

declare module '@/platform/store' {
  interface Stored {
    passedAudits: string[]
  }
}

const stored = 'passedAudits'
const unmoved = () => store.list(stored)
const markOf = (auditNo: string) => `${userId()} ${auditNo}`

export const isUnmoved = (auditNo: string) => unmoved().includes(markOf(auditNo))

export function willBeMoved(auditNo: string) {
  if (!isUnmoved(auditNo)) store.set(stored, [...unmoved(), markOf(auditNo)])
}

export function hasArrived(auditNo: string) {
  const left = unmoved().filter(mark => mark !== markOf(auditNo))
  if (left.length < unmoved().length) store.set(stored, left)
}
