import { yuan } from '@/core/format'
import { fire } from '@/platform/views'

/** The account that a screen of balances hands to those that top it up or pay it out. */
export interface AccountExtras {
  /** The account is the seller's own, or his store's. A customer has a single one. */
  fromView?: 'sellerPreDepositb' | 'storePreDepositb'
  /** Balances in yuan, as far as they are known. */
  myBalance?: number
  storeBalance?: number
}

/** After a change of a balance, or what may have been one: every screen that shows it loads it anew. */
export function refreshAccounts() {
  for (const id of ['wallet', 'sellerPreDepositb', 'storePreDepositb']) fire(id, 'refreash')
  fire('center.html', 'refresh')
}

export const balanceText = (balance: number | undefined) => (balance === undefined ? '¥--' : yuan(balance))
