import { yuan } from '@/core/format'

/** The account that a screen of balances hands to those that top it up or pay it out. */
export interface AccountExtras {
  /** The account is the seller's own, or his store's. A customer has a single one. */
  fromView?: 'sellerPreDepositb' | 'storePreDepositb'
  /** Balances in yuan, as far as they are known. */
  myBalance?: number
  storeBalance?: number
}

export const balanceText = (balance: number | undefined) => (balance === undefined ? '¥--' : yuan(balance))
