import { isSameId } from '@/core/server/answers'
import type { DateRecord } from '@/core/texts/dates'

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

export const isSameReceipt = (one: AdvanceReceipt | undefined, other: AdvanceReceipt) =>
  isSameId(one?.advOrderNo, other.advOrderNo)

/** What a franchise store may order on credit; it can have several such accounts. */
export interface CreditAccount {
  /** Without it the account can't be used. */
  status?: boolean
  /** Names the account in a payment. */
  accountType?: string
  creditLimitAvailable?: number
}

/** Earmarked money pays for nothing but its activity, whose goods take no other money. */
export const suitsOrder = ({ actNumber }: AdvanceReceipt, isZKZY = false) => Boolean(actNumber) === isZKZY

/** What the user chooses a receipt for. */
export interface ReceiptQuestion {
  receipts: AdvanceReceipt[]
  /** What is to be paid. */
  amount?: number
  /** The goods are earmarked for an activity. */
  isZKZY?: boolean
  /** Of the receipts with a subsidy part, the one with this number can be chosen, or any. Else none can. */
  subsidised?: string
}

/** What speaks against a receipt; an empty text for one that can pay. */
export function receiptProblem(receipt: AdvanceReceipt, { isZKZY, subsidised }: ReceiptQuestion) {
  if (!suitsOrder(receipt, isZKZY))
    return isZKZY ? '请选择“专款专用”的预收款哦！' : '请选择不含“专款专用”的预收款哦！'
  const isTaken = !Number(receipt.guobuAmount) || ['any', receipt.advOrderNo].includes(subsidised ?? '')
  return isTaken ? '' : '请选择不含“国补”的预收款哦！'
}

/** The same for a credit account; those that can't be used are left out. */
export interface CreditQuestion {
  accounts: CreditAccount[]
  amount?: number
}

/** A single account need not have a name; of several only those that have one can be chosen. */
export function usableAccounts(accounts: CreditAccount[] = []) {
  const usable = accounts.filter(({ status }) => status)
  return usable.length > 1 ? usable.filter(({ accountType }) => accountType) : usable
}

export const isShort = ({ creditLimitAvailable = 0 }: CreditAccount, amount = 0) =>
  amount > creditLimitAvailable
