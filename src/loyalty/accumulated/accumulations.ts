import type { DateParts } from '@/core/texts/dates'
import { post, type ListPage } from '@/core/server/request'
import { currentUser, is, me } from '@/core/user'

// In some promotion activities, a store adds up what a customer buys. The customer exchanges the total for gifts or
// price reductions.

/** A customer's total in one promotion activity. */
export interface AccumulatedPurchases {
  actId: number | string
  cusId: number | string
  /** `HY` is a member, `XZ` a small decoration company, `PF` a wholesale customer. */
  type: 'HY' | 'XZ' | 'PF'
  title?: string
  mobile?: string
  beginTime?: DateParts
  endTime?: DateParts
  /** The customer can exchange the total until this time. */
  rechargeExpiredTime?: DateParts
  accumulateQty?: number
  exchangeQty?: number
}

/** Goods that were added to a customer's total, or a gift or price reduction for which the total was exchanged. */
export interface AccumulationLogEntry {
  createTime?: DateParts
  skuName?: string
  quantity?: number
  /** How many yuan each price reduction (立减) takes off. `quantity` is the number of reductions. */
  amount?: number
}

/**
 * The two logs of an activity: what was added up, and what was exchanged. The buttons that open them have the same
 * names.
 */
export type AccumulationLog = '详情' | '兑换明细'

/** Returns the store whose activities the user takes part in. */
const activityStoreId = () => {
  const { storeId, salesConsultStoreId } = currentUser() ?? {}
  return (is('projectManager') ? salesConsultStoreId : storeId) ?? ''
}

export const loadAccumulatedPurchases = (page: number, text: string) =>
  post<ListPage<AccumulatedPurchases> | undefined>('/app/act/actAccumulateStatistics/page/condition', {
    ...me(),
    storeId: activityStoreId(),
    page,
    size: 10,
    keywords: text.replace(/\s+/g, ' '),
  })

/**
 * Returns the key of a promotion activity, for `useCreationWithoutDuplicates`. If an exchange got no answer, the user
 * is asked before the next exchange in this activity, but not in others.
 */
export const promotionActivityKey = ({ actId }: AccumulatedPurchases) => `activity ${actId}`

export const accumulationFields = ({ cusId, type, actId }: AccumulatedPurchases) => ({
  ...me(),
  cusId,
  type,
  actId,
  storeId: activityStoreId(),
})

export function loadAccumulationLog(accumulation: AccumulatedPurchases, log: AccumulationLog, page: number) {
  const name = log === '兑换明细' ? 'actExchangeLog' : 'actAccumulateLog'
  const fields = { ...accumulationFields(accumulation), page, size: 10 }
  return post<ListPage<AccumulationLogEntry> | undefined>(`/app/act/${name}/page/condition`, fields)
}
