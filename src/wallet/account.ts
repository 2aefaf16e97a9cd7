import { yuan } from '@/core/texts/format'
import { currentUser, isStoreStaff } from '@/core/user'

/** The account that a screen of balances hands to those that top it up or pay it out. */
export interface AccountExtras {
  /** The account is the seller's own, or his store's. A customer has a single one. */
  fromView?: 'sellerPreDepositb' | 'storePreDepositb'
  /** Balances in yuan, as far as they are known. */
  myBalance?: number
  storeBalance?: number
  /** Whose store it is, if not the user's own. */
  storeName?: string
}

/** Whose balance it is, before its name: sellers have one of their own, and see those of stores. */
export function ownerOf({ fromView, storeName = currentUser()?.storeName ?? '门店' }: AccountExtras) {
  if (!isStoreStaff()) return ''
  return fromView === 'sellerPreDepositb' ? '我的' : storeName
}

export const balanceText = (balance: number | undefined) => (balance === undefined ? '¥--' : yuan(balance))
