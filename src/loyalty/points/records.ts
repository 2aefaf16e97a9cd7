import { post } from '@/core/request'
import { isFrozen, type PointsAccount } from './accounts'

/** Points that the customer has got or lost. */
export interface PointsRecord {
  changeTime?: number
  changeBalance?: number
  changeType?: string
  changeTypeDesc?: string
  /** False while they are frozen. */
  freezeStatus?: boolean
}

export async function pointsRecords({ cusId, type, storeId }: PointsAccount) {
  // What he got for his points has a list of its own.
  const fields = { userId: cusId, type, storeId, integralChangeType: 'QT' }
  const path = '/app/customer/rest/query/integra'
  const answer = await post<{ cusIntegralLogDOList?: PointsRecord[] } | undefined>(path, fields)
  return answer?.cusIntegralLogDOList
}

export function reasonOf({ changeType, changeTypeDesc }: PointsRecord) {
  if (changeType === 'PLACE_ORDER') return '订单消费'
  return changeType === 'RETURN_ORDER' ? '退单返还' : changeTypeDesc
}

export const isUsable = ({ freezeStatus }: PointsRecord, account: PointsAccount) =>
  !isFrozen(account) && freezeStatus !== false
