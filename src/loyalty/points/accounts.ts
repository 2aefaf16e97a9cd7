import { listIn } from '@/core/server/answers'
import { dateOnly } from '@/core/texts/dates'
import { feed } from '@/core/server/feeds'
import { minus, numberText, yuan } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { pointsEnd } from '@/core/rules'
import { is, me } from '@/core/user'
import { holderOf, type Holder } from '../holder'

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

/** Who is in charge of a customer, when the head of his store looks at him. */
export interface CustomerManager {
  empId: number | string
  sellerName?: string
}

export async function pointsAccountsOf(holder: Holder, manager?: CustomerManager) {
  const sent = await post<PointsAccount[] | undefined>('/app/integral/exchange/integral/store', {
    ...me(),
    ...(manager && { userId: manager.empId }),
    cusId: holder.id,
    // Heads and managers of stores name no kind.
    type: holder.isOwn || is('seller') ? holder.pointsType : undefined,
  })
  return listIn(sent ?? [])
}

/** The signed-in customer's: the centre and all screens of his points show the same. */
export const ownAccounts = feed(() => pointsAccountsOf(holderOf()))

export const isFrozen = ({ status }: PointsAccount) => String(status) !== 'true'
export const isProven = ({ isRealAuthentication }: Pick<PointsAccount, 'isRealAuthentication'>) =>
  String(isRealAuthentication) === 'true'

/** Holders of high levels are asked to prove who they are. */
export const isHighLevel = (levelName = '') => ['钻石', '铂金', '黑金'].includes(levelName)

/** What can be spent, unless the whole account is frozen. */
export const freePoints = ({ balance, freezeBalance }: Pick<PointsAccount, 'balance' | 'freezeBalance'>) =>
  minus(balance, freezeBalance)

/** What the holder has bought at the store: the money if it is known, else the quantity. */
export function purchasesOf({ buyMoney = 0, buyQty = 0 }: PointsAccount) {
  if (buyMoney > 0) return `累计消费：${yuan(buyMoney)}`
  return buyQty > 0 ? `累计购买：${numberText(buyQty)}` : ''
}

export const validityOf = ({ startTime }: PointsAccount, until = '~') =>
  `${dateOnly(startTime) || '-'}${until}${pointsEnd()}`
