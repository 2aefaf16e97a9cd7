import { amountIn, listIn } from '@/core/server/answers'
import type { Amount } from '@/core/texts/format'

/** What a customer has paid in for a promotion, and what he was given for it. Neither can be paid out. */
export interface PromotionBalance {
  unCashBalance?: number
  donationBalance?: number
  startTime?: number | string
  endTime?: number | string
  /** It can still be spent. */
  status?: boolean
}

/** A customer's pre-deposits, in yuan. */
export interface Deposits {
  /** What he can have paid out. */
  cashBalance: number
  unCashBalance: number
  donationBalance: number
  /** What the other two are made of. */
  promotions: PromotionBalance[]
}

export type DepositPart = 'unCashBalance' | 'donationBalance'

export interface SentDeposits {
  cashBalance?: Amount
  unCashBalance?: Amount
  donationBalance?: Amount
  cusPreDepositPromotionList?: PromotionBalance[]
}

export const depositsIn = (sent: SentDeposits): Deposits => ({
  cashBalance: amountIn(sent.cashBalance || 0),
  unCashBalance: amountIn(sent.unCashBalance || 0),
  donationBalance: amountIn(sent.donationBalance || 0),
  promotions: listIn(sent.cusPreDepositPromotionList ?? []),
})
