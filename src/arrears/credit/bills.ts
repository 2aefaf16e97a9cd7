import { withFlags } from '@/core/server/answers'
import type { BranchCompany, PricedStore } from '@/buying/price-lists'
import { shortenedMoment, type DateRecord } from '@/core/texts/dates'
import { minus, numberText, yuan, type Amount } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { userHas } from '@/core/rules'
import { currentUser, me } from '@/core/user'
import type { AdvanceReceipt, CreditAccount } from '@/payment/receipts'
import type { Card } from '@/ui/document-card'
import { facts } from '@/ui/facts'
import type { State } from '@/ui/status-text'
import type { Due } from '../due'

// What a franchise store may order on credit, and the bills that follow.

/** For whom staff above the stores look at accounts and bills; nobody's when nothing is chosen. */
export interface Chosen {
  companyInfo?: BranchCompany
  storeInfo?: PricedStore
}

type Day = DateRecord | string

export interface Bill {
  id: number
  billNo: string
  billName?: string
  accountType?: string
  accountTypeDesc?: string
  /** 未出账单, 已出账单 or 历史账单. */
  status?: string
  billStartDate?: Day
  billEndDate?: Day
  repaymentDeadlineDate?: Day
  billTotalAmount?: Amount
  currentBillAmount?: Amount
  currentAdjustmentAmount?: Amount
  currentPaidAmount?: Amount
  currentUnpaidAmount?: Amount
  createTime?: Day
}

export interface BillDetail {
  billInfoDO?: Bill
  appStore?: {
    companyName?: string
    storeName?: string
    salesManagerName?: string
    storeBoss?: string
    storeBossPhone?: string
  }
  advOrderList?: AdvanceReceipt[]
  /** Only earmarked receipts pay it. */
  isZKZY?: boolean
}

export interface BilledAccount extends Partial<Pick<CreditAccount, 'creditLimitAvailable'>> {
  accountTypeDesc?: string
  /** Days of the month. */
  billDate?: number
  repaymentDeadlineDate?: number
  creditLimit?: Amount
  tempCreditLimit?: Amount
  /** The bill that still grows. */
  unbilledBill?: Bill
}

export interface LimitChange {
  id: number
  changeTypeDesc?: string
  /** Below zero when something was taken. */
  changeAmount?: Amount
  creditLimitAvailableAfterChange?: Amount
  referenceNumber?: string
  remark?: string
}

/** Who sees his own store and no other. */
export const leadsStore = () => userHas('sellerType', 'SUPERVISOR', 'MANAGER')

/** What is chosen by name; else the user's own. */
export function namesOf({ companyInfo, storeInfo }: Chosen) {
  const { structureName, storeName } = currentUser() ?? {}
  return {
    company: companyInfo?.structureName ?? structureName,
    store: companyInfo || storeInfo ? storeInfo?.storeName : storeName,
  }
}

export const findAccounts = ({ storeInfo }: Chosen) =>
  post<BilledAccount[] | undefined>('/app/stCreditLimit/accountList', {
    ...me(),
    storeId: storeInfo?.storeId ?? '',
  })

export const findBill = async (billNo: string) =>
  withFlags(await post<BillDetail | undefined>('/app/stBill/findStBillDetailByBillNo', { ...me(), billNo }), [
    'isZKZY',
  ])

/** With the decimals that it has. */
export const money = (amount: Amount) => yuan(amount, numberText)
const day = (value?: Day) => shortenedMoment('isYMD', value) || '-'

const states: Record<string, State> = { 未出账单: 'busy', 已出账单: 'act', 历史账单: 'over' }

export function billCard(bill: Bill, { companyName, storeName }: BillDetail['appStore'] = {}): Card {
  const { status = '' } = bill
  const isNamed = companyName || storeName
  return {
    title: bill.billName || '-',
    status: status in states ? { text: status, state: states[status]! } : { text: '未知', state: 'over' },
    facts: facts([
      isNamed && { label: '分公司', value: companyName || '-' },
      isNamed && { label: '门店', value: storeName || '-' },
      { label: '账单单号', value: bill.billNo || '-' },
      { label: '入账周期', value: `${day(bill.billStartDate)}～${day(bill.billEndDate)}` },
      { label: '还款截至日', value: day(bill.repaymentDeadlineDate) },
      { label: '账单总金额', value: money(bill.billTotalAmount) },
      {
        label: '本期账单金额',
        value: money(bill.currentBillAmount),
        beside: { label: '调整金额', value: money(bill.currentAdjustmentAmount) },
      },
      { label: '本期已还金额', value: money(bill.currentPaidAmount) },
    ]),
    total: {
      label: '本期未还金额',
      text: money(bill.currentUnpaidAmount),
      isSettled: minus(bill.currentUnpaidAmount, 0) <= 0,
    },
  }
}

export function limitCard(change: LimitChange): Card {
  const isLess = minus(change.changeAmount, 0) < 0
  return {
    facts: [
      { label: '变更方式', value: change.changeTypeDesc || '-' },
      {
        label: '变更金额',
        value: money(change.changeAmount),
        marked: isLess ? 'contrary' : true,
      },
      { label: '变更后金额', value: money(change.creditLimitAvailableAfterChange) },
      { label: '相关单号', value: change.referenceNumber || '-' },
      { label: '备注', value: change.remark || '-' },
    ],
  }
}

/** What is left to pay of a bill, which is repaid whole; nothing when nothing is, or it is not known. */
export function dueOf({ billInfoDO: bill, advOrderList, isZKZY }: BillDetail): Due | undefined {
  const amount = minus(bill?.currentUnpaidAmount, 0)
  if (!bill || amount <= 0) return undefined
  const limits: Due['limits'] = ['EMP_CREDIT', 'STORE_CREDIT_MONEY']
  const paid = minus(bill.currentPaidAmount, 0)
  return { kind: 'bill', number: bill.billNo, amount, paid, limits, advOrderList, isZKZY }
}
