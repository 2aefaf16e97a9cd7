import { requiredAmount } from '@/core/server/answers'
import { sum, type Amount } from '@/core/texts/format'
import { post, Refusal, postAllowingRefusal, type ListPage } from '@/core/server/request'
import { me } from '@/core/user'
import { writeJson } from '@/platform/json'

// A large decoration company buys on credit, and repays by monthly bill.

/** An order that was bought on credit, or a return of its goods. */
export interface BillLine {
  id: number | string
  orderNo?: string
  /** Missing for an order. */
  returnNo?: string
  orderType: string
  orderCreditMoney?: Amount
  /** The late fee. */
  interestAmount?: Amount
  /** A correction of the amount. Negative if the company has to pay less. */
  adjustMoney?: Amount
}

/** An order and a return can have the same id. */
export const billLineKey = ({ id, orderNo, returnNo }: BillLine) => `${returnNo || orderNo} ${id}`

/** Negative if the company gets money back. */
export const billLineTotal = ({ orderCreditMoney, interestAmount, adjustMoney }: BillLine) =>
  sum([orderCreditMoney, interestAmount, adjustMoney])

export function maskedBillLineNumber({ orderNo = '', returnNo = orderNo }: BillLine) {
  return `${returnNo.slice(0, 5)}****${returnNo.slice(-5)}`
}

export interface MonthlyBill {
  billNo: string
  billName: string
  storeId: number | string
  creditLimit?: Amount
  creditLimitAvailable?: Amount
  /** The amount that is due in this period. `billTotalAmount` is the total of the bill. */
  currentShouldPayAmount?: Amount
  billTotalAmount?: Amount
  currentBillAmount?: Amount
  currentPaidAmount?: Amount
  currentAdjustMoney?: Amount
  /** The refunds of this period. */
  currentAdjustmentAmount?: Amount
  historyBillTotalAmount?: Amount
  historyPaidAmount?: Amount
  /** The unpaid amount of the last period. `priorNotPaidInterestAmount` is the late fee for it. */
  priorNotPaidBillAmount?: Amount
  priorNotPaidInterestAmount?: Amount
  notPayOrderDetails?: BillLine[]
  paidOrderDetails?: { totalRepaymentAmount?: Amount; billRepaymentDetails?: BillLine[] }[]
}

/** With dates, the bill contains only the orders between them. */
export const findCurrentBill = (startTimeStr = '', endTimeStr = '') =>
  post<MonthlyBill | undefined>('/app/bill/look', { ...me(), startTimeStr, endTimeStr })

export interface PastBill {
  billNo: string
  billName?: string
  years: number | string
  currentBillAmount?: Amount
  currentPaidAmount?: Amount
}

export const findPastBills = (page: number) =>
  post<ListPage<PastBill> | undefined>('/app/bill/history/list', { ...me(), page, size: 10 })

export const findPastBill = (billNo: string) =>
  post<MonthlyBill | undefined>('/app/bill/history/detail', { ...me(), billNo })

/** The server's answer after the user has chosen lines of a bill to repay. */
export interface BillRepayment {
  totalPayAmount: Amount
  currentCreditMoney?: Amount
  repaymentCreditMoney?: Amount
  /** The balance of the company's pre-deposit. It can pay the whole amount or nothing. */
  stPreDiposit?: Amount
  /** The lines to repay. They go back to the server unchanged. */
  billorderDetailsRequests: unknown
  billNo: string
}

export async function prepareBillRepayment({ billNo }: MonthlyBill, chosen: BillLine[]) {
  const text = (value?: number | string) => (value === undefined ? undefined : String(value))
  const orderDetails = JSON.stringify(
    chosen.map(({ id, orderNo, returnNo, orderType }) => ({
      id: text(id),
      orderNo: text(orderNo),
      returnNo: text(returnNo),
      orderType: text(orderType),
    })),
  )
  const repayment = await post<BillRepayment | undefined>('/app/bill/pay/page', {
    ...me(),
    orderDetails,
    billNo,
  })
  requiredAmount(repayment?.totalPayAmount)
  return repayment!
}

/**
 * Repays lines of a bill from the pre-deposit, or starts an online payment. An online payment has a `repaymentNo`,
 * which `payWithApp('/bill/pay', …)` and the bank's form need.
 */
export async function repayBill(repayment: BillRepayment, fromPreDeposit: boolean) {
  const { billorderDetailsRequests, billNo, totalPayAmount } = repayment
  const { envelope } = await postAllowingRefusal<string | undefined>('/app/bill/pay', {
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
