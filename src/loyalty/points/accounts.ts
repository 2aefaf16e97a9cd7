import { parseList } from '@/core/server/answers'
import { dateOnly } from '@/core/texts/dates'
import { shareAnswer } from '@/core/server/feeds'
import { minus, numberWithCommas, yuan } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { pointsExpiryDate } from '@/core/rules'
import { is, me } from '@/core/user'
import { loyaltyHolder, type LoyaltyHolder } from '../holder'

/** The points that a customer has at a store. */
export interface PointsAccount {
  id: number
  storeId: number | string
  storeName?: string
  /** The customer's id. For a decoration company, this is the id of its store. */
  cusId: number | string
  type: string
  /** Includes the frozen points. */
  balance?: number
  freezeBalance?: number
  /** The whole account is frozen unless this is true. */
  status?: boolean | string
  isRealAuthentication?: boolean | string
  levelName?: string
  levelNumber?: string
  startTime?: number
  buyMoney?: number
  buyQty?: number
}

/** The customer manager of a customer. Only needed if the head of the store looks at this customer. */
export interface CustomerManager {
  empId: number | string
  sellerName?: string
}

export async function loadPointsAccounts(holder: LoyaltyHolder, manager?: CustomerManager) {
  const sent = await post<PointsAccount[] | undefined>('/app/integral/exchange/integral/store', {
    ...me(),
    ...(manager && { userId: manager.empId }),
    cusId: holder.id,
    // Only customers and customer managers send the kind of customer.
    type: holder.isOwn || is('seller') ? holder.pointsType : undefined,
  })
  return parseList(sent ?? [])
}

/** All screens share the answer. */
export const ownPointsAccounts = shareAnswer(() => loadPointsAccounts(loyaltyHolder()))

export const isFrozen = ({ status }: PointsAccount) => String(status) !== 'true'
export const hasProvedIdentity = ({ isRealAuthentication }: Pick<PointsAccount, 'isRealAuthentication'>) =>
  String(isRealAuthentication) === 'true'

/** Returns whether the member level is high enough that its holders are asked to prove their identity. */
export const needsIdentityProof = (levelName = '') => ['钻石', '铂金', '黑金'].includes(levelName)

/** Returns the points that aren't frozen. Doesn't check whether the whole account is frozen: `isFrozen` does. */
export const spendablePoints = ({
  balance,
  freezeBalance,
}: Pick<PointsAccount, 'balance' | 'freezeBalance'>) => minus(balance, freezeBalance)

/** Returns a text about the customer's purchases at the store: the amount or, if it is unknown, the quantity. */
export function purchasesText({ buyMoney = 0, buyQty = 0 }: PointsAccount) {
  if (buyMoney > 0) return `累计消费：${yuan(buyMoney)}`
  return buyQty > 0 ? `累计购买：${numberWithCommas(buyQty)}` : ''
}

export const pointsValidityText = ({ startTime }: PointsAccount, separator = '~') =>
  `${dateOnly(startTime) || '-'}${separator}${pointsExpiryDate()}`
