import { byRole, type Role } from '@/core/user'

/** Who sells art paint, who carries it out, and who only sees how far it is. */
const parts: Record<Role, 'sells' | 'works' | 'looks'> = {
  seller: 'sells',
  storeHead: 'sells',
  storeManager: 'sells',
  administrator: 'sells',
  member: 'looks',
  projectManager: 'looks',
  worker: 'looks',
  deliveryMan: 'looks',
  artCentre: 'works',
}

export const partInArtPaint = () => byRole(parts) ?? 'looks'
