import { valueForUserRole, type Role } from '@/core/user'

/** What each role does in art paint: sells it, carries out the work, or only looks at the progress. */
const artPaintRoles: Record<Role, 'sells' | 'works' | 'looks'> = {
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

export const artPaintRole = () => valueForUserRole(artPaintRoles) ?? 'looks'
