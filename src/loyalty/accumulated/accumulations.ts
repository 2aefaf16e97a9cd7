import type { DateRecord } from '@/core/texts/dates'
import { post, type Page } from '@/core/server/request'
import { currentUser, is, me } from '@/core/user'

// Activities in which a store adds up what a customer buys. Later he exchanges it for gifts or reductions.

/** How far a customer has come in one activity. */
export interface Accumulation {
  actId: number | string
  cusId: number | string
  /** Member, small decoration company, wholesale. */
  type: 'HY' | 'XZ' | 'PF'
  title?: string
  mobile?: string
  beginTime?: DateRecord
  endTime?: DateRecord
  /** Until then he can exchange what he has. */
  rechargeExpiredTime?: DateRecord
  accumulateQty?: number
  exchangeQty?: number
}

/** What was added up, or what it was exchanged for. */
export interface LogEntry {
  createTime?: DateRecord
  skuName?: string
  quantity?: number
  /** What each reduction takes off. */
  amount?: number
}

/** The two logs by the buttons that lead to them. */
export type Log = '详情' | '兑换明细'

/** The store whose activities the user takes part in. */
const storeId = () => {
  const { storeId, salesConsultStoreId } = currentUser() ?? {}
  return (is('projectManager') ? salesConsultStoreId : storeId) ?? ''
}

export const accumulations = (page: number, text: string) =>
  post<Page<Accumulation> | undefined>('/app/act/actAccumulateStatistics/page/condition', {
    ...me(),
    storeId: storeId(),
    page,
    size: 10,
    keywords: text.replace(/\s+/g, ' '),
  })

/** Whose exchange it is that got no answer. */
export const ownerOf = ({ actId }: Accumulation) => `activity ${actId}`

/** The fields by which requests name an accumulation. */
export const fieldsOf = ({ cusId, type, actId }: Accumulation) => ({
  ...me(),
  cusId,
  type,
  actId,
  storeId: storeId(),
})

export function logPage(accumulation: Accumulation, log: Log, page: number) {
  const name = log === '兑换明细' ? 'actExchangeLog' : 'actAccumulateLog'
  const fields = { ...fieldsOf(accumulation), page, size: 10 }
  return post<Page<LogEntry> | undefined>(`/app/act/${name}/page/condition`, fields)
}
