/*
 * Loads the points history or the level history of one account and turns either into the same kind
 * of line, ready to show. Both requests name the account by the same three fields. If the answer
 * holds no list, the loaders return undefined instead of an empty list.
 */
import { dateOnly, formatKnownMoment } from '@/core/texts/dates'
import { numberWithCommas } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { pointsExpiryDate } from '@/core/rules'
import { isFrozen, type PointsAccount } from './accounts'

/** A change of points or of the member level, as AccountLog.vue shows it. */
export interface AccountLogLine {
  title?: string
  label: string
  points?: string
  mark?: string
}

/**
 * The holder of the account goes out as userId, so staff who look at a customer get the customer's
 * log and not their own.
 */
const accountFields = ({ cusId: userId, type, storeId }: PointsAccount) => ({ userId, type, storeId })

export interface PointsChange {
  changeTime?: number
  changeBalance?: number
  changeType?: string
  changeTypeDesc?: string
  /** False while these points are frozen. */
  freezeStatus?: boolean
}

const reasons: Record<string, string> = { PLACE_ORDER: '订单消费', RETURN_ORDER: '退单返还' }

export interface PointsLog {
  cusIntegralLogDOList?: PointsChange[]
}

/** Leaves out exchanges for goods: they have their own list. */
export async function loadPointsLog(account: PointsAccount) {
  const answer = await post<PointsLog | undefined>('/app/customer/rest/query/integra', {
    ...accountFields(account),
    integralChangeType: 'QT',
  })
  return answer?.cusIntegralLogDOList?.map((change): AccountLogLine => {
    const { changeTime, changeBalance, changeType = '', changeTypeDesc, freezeStatus } = change
    // A frozen account marks all its lines. Otherwise only a freezeStatus of exactly false does
    // so: a missing status counts as not frozen.
    return {
      title: reasons[changeType] ?? changeTypeDesc,
      label: `${dateOnly(changeTime) || '-'}　有效期至${pointsExpiryDate()}`,
      points: numberWithCommas(changeBalance),
      mark: isFrozen(account) || freezeStatus === false ? '已冻结' : undefined,
    }
  })
}

export interface LevelChange {
  changeTime?: number
  type?: 'UP' | 'DOWN'
  /** The level after the change. */
  levelName?: string
}

export interface LevelLog {
  cusMemberLevelLogDOS?: LevelChange[]
}

export async function loadLevelLog(account: PointsAccount) {
  const answer = await post<LevelLog | undefined>(
    '/app/customer/rest/query/memberLevel',
    accountFields(account),
  )
  // Only DOWN counts as a fall, so a change without a type is marked as a rise.
  return answer?.cusMemberLevelLogDOS?.map(({ changeTime, type, levelName }): AccountLogLine => ({
    title: levelName,
    label: formatKnownMoment(changeTime, 'isHM') || '-',
    mark: type === 'DOWN' ? '降级' : '升级',
  }))
}
