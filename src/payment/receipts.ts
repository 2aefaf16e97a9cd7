import type { DateRecord } from '@/core/dates'

/** Money that a customer paid in at a store before he ordered. */
export interface AdvanceReceipt {
  id: number
  /** Names the receipt in every payment. */
  advOrderNo: string
  payAmount: number
  /** The part that the government pays. */
  guobuAmount?: number
  /** Earmarked for an activity: such money pays for nothing else. */
  actNumber?: string
  actTitle?: string
  customerId?: number | string
  customerName?: string
  customerPhone?: string
  payUpTime?: DateRecord | string
}

/** What a franchise store may order on credit; it can have several such accounts. */
export interface CreditAccount {
  /** Without it the account can't be used. */
  status?: boolean
  /** Names the account in a payment. */
  accountType?: string
  creditLimitAvailable: number
}
