import { dateOnly, knownMoment } from '@/core/texts/dates'
import { numberText } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { pointsEnd } from '@/core/rules'
import { isFrozen, type PointsAccount } from './accounts'

/** Something that has happened to an account, as AccountLog.vue shows it. */
export interface LogLine {
  title?: string
  label: string
  points?: string
  mark?: string
}

const question = ({ cusId: userId, type, storeId }: PointsAccount) => ({ userId, type, storeId })

/** Points that the customer has got or lost. */
export interface PointsChange {
  changeTime?: number
  changeBalance?: number
  changeType?: string
  changeTypeDesc?: string
  /** False while they are frozen. */
  freezeStatus?: boolean
}

const reasons: Record<string, string> = { PLACE_ORDER: '订单消费', RETURN_ORDER: '退单返还' }

export interface PointsLog {
  cusIntegralLogDOList?: PointsChange[]
}

/** What he has exchanged has a list of its own. */
export async function pointsChanges(account: PointsAccount) {
  const answer = await post<PointsLog | undefined>('/app/customer/rest/query/integra', {
    ...question(account),
    integralChangeType: 'QT',
  })
  return answer?.cusIntegralLogDOList?.map((change): LogLine => {
    const { changeTime, changeBalance, changeType = '', changeTypeDesc, freezeStatus } = change
    return {
      title: reasons[changeType] ?? changeTypeDesc,
      label: `${dateOnly(changeTime) || '-'}　有效期至${pointsEnd()}`,
      points: numberText(changeBalance),
      mark: isFrozen(account) || freezeStatus === false ? '已冻结' : undefined,
    }
  })
}

export interface LevelChange {
  changeTime?: number
  type?: 'UP' | 'DOWN'
  /** The level after it. */
  levelName?: string
}

export interface LevelLog {
  cusMemberLevelLogDOS?: LevelChange[]
}

export async function levelChanges(account: PointsAccount) {
  const answer = await post<LevelLog | undefined>('/app/customer/rest/query/memberLevel', question(account))
  return answer?.cusMemberLevelLogDOS?.map(({ changeTime, type, levelName }): LogLine => ({
    title: levelName,
    label: knownMoment(changeTime, 'isHM') || '-',
    mark: type === 'DOWN' ? '降级' : '升级',
  }))
}
