import { yuan } from '@/core/texts/format'
import { currentUser, isStoreStaff } from '@/core/user'

/** The account that a screen with balances passes to the forms for top-ups and withdrawals. */
export interface AccountExtras {
  /** Tells whether the account is the seller's own or the store's. Missing for customers, who have only one account. */
  fromView?: 'sellerPreDepositb' | 'storePreDepositb'
  /** The balance of the user's own account, in yuan. Missing if the opener doesn't know it. */
  myBalance?: number
  /** The balance of the store's account, in yuan. Missing if the opener doesn't know it. */
  storeBalance?: number
  /** The name of the store. Missing if it is the user's own store. */
  storeName?: string
}

/**
 * Returns whose balance it is, as a text before the name of the balance: "我的" or the store's name. The text is empty
 * for customers, who have only one balance.
 */
export function accountOwnerText({
  fromView,
  storeName = currentUser()?.storeName ?? '门店',
}: AccountExtras) {
  if (!isStoreStaff()) return ''
  return fromView === 'sellerPreDepositb' ? '我的' : storeName
}

export const balanceText = (balance: number | undefined) => (balance === undefined ? '¥--' : yuan(balance))
