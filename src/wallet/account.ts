import { yuan } from '@/core/texts/format'
import { currentUser, isStoreStaff } from '@/core/user'

/** The account that a screen with balances passes to the forms for top-ups and withdrawals. */
export interface AccountExtras {
  /** Tells whether the account is the seller's own or the store's. Missing for customers, who have only one account. */
  fromView?: 'sellerPreDepositb' | 'storePreDepositb'
  /** In yuan. Missing if the opener doesn't know the balance. */
  myBalance?: number
  /** In yuan. Missing if the opener doesn't know the balance. */
  storeBalance?: number
  /** Missing for the user's own store. */
  storeName?: string
}

/**
 * Returns the text before the name of a balance: "我的" or the store's name. The text is empty for customers, who have
 * only one balance.
 */
export function accountOwnerText({
  fromView,
  storeName = currentUser()?.storeName ?? '门店',
}: AccountExtras) {
  if (!isStoreStaff()) return ''
  return fromView === 'sellerPreDepositb' ? '我的' : storeName
}

export const balanceText = (balance: number | undefined) => (balance === undefined ? '¥--' : yuan(balance))
