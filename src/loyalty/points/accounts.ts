import { post } from '@/core/request'
import { is, me } from '@/core/user'
import type { Holder } from '../holder'

/** The points that a customer has at a store. */
export interface PointsAccount {
  id: number
  storeId: number | string
  storeName?: string
  /** The holder as the back-end keeps him. */
  cusId: number | string
  type: string
  /** With the frozen ones. */
  balance?: number
  freezeBalance?: number
  /** Anything but true: the whole account is frozen. */
  status?: boolean | string
  isRealAuthentication?: boolean | string
  levelName?: string
  levelNumber?: string
  startTime?: number
  buyMoney?: number
  buyQty?: number
}

/** `seller` is in charge of the customer whom the head of a store looks at. */
export const pointsAccountsOf = (holder: Holder, seller?: { empId: number | string }) =>
  post<PointsAccount[] | undefined>('/app/integral/exchange/integral/store', {
    ...me(),
    ...(seller && { userId: seller.empId }),
    cusId: holder.id,
    // Heads and managers of stores name no kind.
    type: holder.isOwn || is('seller') ? holder.pointsType : undefined,
  })
