import { amountIn } from '@/core/server/answers'
import { sum, type Amount } from '@/core/texts/format'
import { post, Refusal, send, type Page } from '@/core/server/request'
import { me } from '@/core/user'
import { writeJson } from '@/platform/json'

// A large decoration company buys on credit, and repays by monthly bill.

/** An order bought on credit, or a return of its goods. */
export interface BillLine {
  id: number | string
  orderNo?: string
  /** Only returns have one. */
  returnNo?: string
  orderType: string
  orderCreditMoney?: Amount
  /** The late fee. */
  interestAmount?: Amount
  /** Below zero when less is due. */
  adjustMoney?: Amount
}

/** Orders and returns are numbered apart. */
export const keyOf = ({ id, orderNo, returnNo }: BillLine) => `${returnNo || orderNo} ${id}`

/** What the line costs altogether; below zero when it is given back. */
export const costOf = ({ orderCreditMoney, interestAmount, adjustMoney }: BillLine) =>
  sum([orderCreditMoney, interestAmount, adjustMoney])

/** The number of the order or the return, hidden in part. */
export function maskedNumber({ orderNo = '', returnNo = orderNo }: BillLine) {
  return `${returnNo.slice(0, 5)}****${returnNo.slice(-5)}`
}

export interface Bill {
  billNo: string
  billName: string
  storeId: number | string
  creditLimit?: Amount
  creditLimitAvailable?: Amount
  /** What is due in this period, and the bill's total. */
  currentShouldPayAmount?: Amount
  billTotalAmount?: Amount
  currentBillAmount?: Amount
  currentPaidAmount?: Amount
  currentAdjustMoney?: Amount
  /** Refunds. */
  currentAdjustmentAmount?: Amount
  historyBillTotalAmount?: Amount
  historyPaidAmount?: Amount
  /** What was left of the last period, and its late fee. */
  priorNotPaidBillAmount?: Amount
  priorNotPaidInterestAmount?: Amount
  notPayOrderDetails?: BillLine[]
  paidOrderDetails?: { totalRepaymentAmount?: Amount; billRepaymentDetails?: BillLine[] }[]
}

/** The bill of this period; dates may be empty. */
export const findBill = (startTimeStr = '', endTimeStr = '') =>
  post<Bill | undefined>('/app/bill/look', { ...me(), startTimeStr, endTimeStr })

/** A row of the past bills. */
export interface PastBill {
  billNo: string
  billName?: string
  years: number | string
  currentBillAmount?: Amount
  currentPaidAmount?: Amount
}

export const pastBillsPage = (page: number) =>
  post<Page<PastBill> | undefined>('/app/bill/history/list', { ...me(), page, size: 10 })

export const findPastBill = (billNo: string) =>
  post<Bill | undefined>('/app/bill/history/detail', { ...me(), billNo })

/** What it takes to repay the chosen lines. */
export interface Repayment {
  totalPayAmount: Amount
  currentCreditMoney?: Amount
  repaymentCreditMoney?: Amount
  /** The company's pre-deposit: it pays all or nothing. */
  stPreDiposit?: Amount
  /** Goes back to the server as it came. */
  billorderDetailsRequests: unknown
  billNo: string
}

export async function prepareRepayment({ billNo }: Bill, chosen: BillLine[]) {
  const text = (value?: number | string) => (value === undefined ? undefined : String(value))
  const orderDetails = JSON.stringify(
    chosen.map(({ id, orderNo, returnNo, orderType }) => ({
      id: text(id),
      orderNo: text(orderNo),
      returnNo: text(returnNo),
      orderType: text(orderType),
    })),
  )
  const repayment = await post<Repayment | undefined>('/app/bill/pay/page', {
    ...me(),
    orderDetails,
    billNo,
  })
  amountIn(repayment?.totalPayAmount)
  return repayment!
}

/**
 * Repays from the pre-deposit, or begins a payment online: then `repaymentNo` names it for `payOnline('/bill/pay', …)` and
 * the bank's form.
 */
export async function repayBill(repayment: Repayment, fromPreDeposit: boolean) {
  const { billorderDetailsRequests, billNo, totalPayAmount } = repayment
  const { envelope } = await send<string | undefined>('/app/bill/pay', {
    ...me(),
    orderDetails: writeJson(billorderDetailsRequests),
    billNo,
    stPreDepositAmount: fromPreDeposit ? totalPayAmount : 0,
  })
  const { code, message, content: repaymentNo } = envelope
  if (code === 0) return { isPaid: true as const, message }
  if (code === 1 && repaymentNo) return { isPaid: false as const, repaymentNo }
  throw new Refusal(envelope)
}
