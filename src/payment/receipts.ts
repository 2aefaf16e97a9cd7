import { isSameId } from '@/core/server/answers'
import type { DateParts } from '@/core/texts/dates'

/** Money that a customer has paid at a store before there was an order (预收款). */
export interface AdvanceReceipt {
  id: number
  /** The number that names this receipt in payment requests. */
  advOrderNo: string
  payAmount: number
  /** The part of this money that the government pays. */
  guobuAmount?: number
  /**
   * The number of the promotion for which the customer has paid in advance. This money can only pay for goods of the
   * promotion.
   */
  actNumber?: string
  actTitle?: string
  customerId?: number | string
  customerName?: string
  customerPhone?: string
  payUpTime?: DateParts | string
}

export const isSameReceipt = (one: AdvanceReceipt | undefined, other: AdvanceReceipt) =>
  isSameId(one?.advOrderNo, other.advOrderNo)

/** An account from which a franchise store can order on credit. A store can have several. */
export interface CreditAccount {
  /** The account can only be used if this is true. */
  status?: boolean
  /** The code that names this account in payment requests. */
  accountType?: string
  creditLimitAvailable?: number
}

/** Money for a promotion pays only for its goods, and these goods (专款专用) take no other money. */
export const canReceiptPayGoods = ({ actNumber }: AdvanceReceipt, isZKZY = false) =>
  Boolean(actNumber) === isZKZY

/** The extras of the popup in which the user chooses an advance receipt. */
export interface ReceiptQuestion {
  receipts: AdvanceReceipt[]
  /** In yuan. */
  amount?: number
  /** The goods belong to a promotion for which customers pay in advance (专款专用): only its receipts can be chosen. */
  isZKZY?: boolean
  /**
   * Which receipts with a government subsidy can be chosen. "any": all. A receipt's number: only this receipt. Missing:
   * none.
   */
  subsidised?: string
}

/** Returns why the user can't choose a receipt, or an empty text. */
export function receiptProblem(receipt: AdvanceReceipt, { isZKZY, subsidised }: ReceiptQuestion) {
  if (!canReceiptPayGoods(receipt, isZKZY))
    return isZKZY ? '请选择“专款专用”的预收款哦！' : '请选择不含“专款专用”的预收款哦！'
  const isAccepted = !Number(receipt.guobuAmount) || ['any', receipt.advOrderNo].includes(subsidised ?? '')
  return isAccepted ? '' : '请选择不含“国补”的预收款哦！'
}

/**
 * The extras of the popup in which the user chooses a credit account. The popup leaves out accounts that can't be used.
 */
export interface CreditQuestion {
  accounts: CreditAccount[]
  amount?: number
}

/** If there are several accounts, leaves out those without a type, as a payment couldn't name them. */
export function usableCreditAccounts(accounts: CreditAccount[] = []) {
  const usable = accounts.filter(({ status }) => status)
  return usable.length > 1 ? usable.filter(({ accountType }) => accountType) : usable
}

export const isCreditTooLow = ({ creditLimitAvailable = 0 }: CreditAccount, amount = 0) =>
  amount > creditLimitAvailable
