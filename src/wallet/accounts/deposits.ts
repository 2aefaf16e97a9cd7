import { requiredAmount, parseList } from '@/core/server/answers'
import type { Amount } from '@/core/texts/format'

/**
 * The money that a customer has paid in for a promotion, and the money that the customer was given for it. Neither can
 * be withdrawn.
 */
export interface PromotionBalance {
  unCashBalance?: number
  donationBalance?: number
  startTime?: number | string
  endTime?: number | string
  /** Whether the customer can still spend this money. */
  status?: boolean
}

/** A customer's pre-deposits, in yuan. */
export interface Deposits {
  /** The part that the customer can withdraw. */
  cashBalance: number
  unCashBalance: number
  donationBalance: number
  /** The promotions from which `unCashBalance` and `donationBalance` come. */
  promotions: PromotionBalance[]
}

export type DepositPart = 'unCashBalance' | 'donationBalance'

export interface SentDeposits {
  cashBalance?: Amount
  unCashBalance?: Amount
  donationBalance?: Amount
  cusPreDepositPromotionList?: PromotionBalance[]
}

export const parseDeposits = (sent: SentDeposits): Deposits => ({
  cashBalance: requiredAmount(sent.cashBalance || 0),
  unCashBalance: requiredAmount(sent.unCashBalance || 0),
  donationBalance: requiredAmount(sent.donationBalance || 0),
  promotions: parseList(sent.cusPreDepositPromotionList ?? []),
})
