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
