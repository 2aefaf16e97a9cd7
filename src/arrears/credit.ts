import type { Amount } from '@/core/format'

// The credit limit of a customer manager.

export interface CreditBalance {
  /** The fixed part of the limit, and what is added to it for a while. */
  limitBalance: number
  tempBalance: number
  availableBalance: number
}

export interface CreditChange {
  createTime?: string
  /** ORD_ADJUSTMENT: an order and its customer stand behind it. */
  kind?: string
  changeType?: string
  /** Of the order. */
  referenceNumber?: string
  customerName?: string
  customerPhone?: string
  /** False: the customer belongs to another customer manager. */
  ascriptionSeller?: boolean
  /** In words. */
  type?: string
  changeMoney?: Amount
}
