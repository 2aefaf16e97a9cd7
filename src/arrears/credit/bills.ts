import { withBooleans } from '@/core/server/answers'
import type { BranchCompany, PricedStore } from '@/buying/price-lists'
import { formatServerMoment, type DateParts } from '@/core/texts/dates'
import { minus, numberWithCommas, yuan, type Amount } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { userHas } from '@/core/rules'
import { currentUser, me } from '@/core/user'
import type { AdvanceReceipt, CreditAccount } from '@/payment/receipts'
import type { Card } from '@/ui/document-card'
import { facts } from '@/ui/facts'
import type { RecordState } from '@/ui/status-text'
import type { RepaymentDue } from '../due'

// A franchise store can order on credit, and pays later by bill.

/**
 * The company and store whose credit accounts are shown. Only staff above the stores can choose them. Both are missing
 * if nothing is chosen.
 */
export interface ChosenStore {
  companyInfo?: BranchCompany
  storeInfo?: PricedStore
}

type Day = DateParts | string

export interface CreditBill {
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
  billInfoDO?: CreditBill
  appStore?: {
    companyName?: string
    storeName?: string
    salesManagerName?: string
    storeBoss?: string
    storeBossPhone?: string
  }
  advOrderList?: AdvanceReceipt[]
  /** Whether only earmarked advance receipts can pay this bill. */
  isZKZY?: boolean
}

export interface BilledAccount extends Partial<Pick<CreditAccount, 'creditLimitAvailable'>> {
  accountTypeDesc?: string
  /** The day of the month on which the bill is made. */
  billDate?: number
  /** The day of the month until which the bill must be paid. */
  repaymentDeadlineDate?: number
  creditLimit?: Amount
  tempCreditLimit?: Amount
  /** The bill to which new orders are still added. */
  unbilledBill?: CreditBill
}

export interface StoreCreditChange {
  id: number
  changeTypeDesc?: string
  /** Negative if the change makes the available credit smaller. */
  changeAmount?: Amount
  creditLimitAvailableAfterChange?: Amount
  referenceNumber?: string
  remark?: string
}

/** Returns whether the user leads a store, and so sees no accounts of other stores. */
export const seesOnlyOwnStore = () => userHas('sellerType', 'SUPERVISOR', 'MANAGER')

/** If nothing is chosen, returns the user's own company and store. */
export function chosenStoreNames({ companyInfo, storeInfo }: ChosenStore) {
  const { structureName, storeName } = currentUser() ?? {}
  return {
    company: companyInfo?.structureName ?? structureName,
    store: companyInfo || storeInfo ? storeInfo?.storeName : storeName,
  }
}

export const findCreditAccounts = ({ storeInfo }: ChosenStore) =>
  post<BilledAccount[] | undefined>('/app/stCreditLimit/accountList', {
    ...me(),
    storeId: storeInfo?.storeId ?? '',
  })

export const findCreditBill = async (billNo: string) =>
  withBooleans(
    await post<BillDetail | undefined>('/app/stBill/findStBillDetailByBillNo', { ...me(), billNo }),
    ['isZKZY'],
  )

/** Returns an amount in yuan, with only as many decimals as it has. */
export const billAmountText = (amount: Amount) => yuan(amount, numberWithCommas)
const dayText = (value?: Day) => formatServerMoment('isYMD', value) || '-'

const billStates: Record<string, RecordState> = { 未出账单: 'busy', 已出账单: 'act', 历史账单: 'over' }

export function billCard(bill: CreditBill, { companyName, storeName }: BillDetail['appStore'] = {}): Card {
  const { status = '' } = bill
  const isNamed = companyName || storeName
  return {
    title: bill.billName || '-',
    status:
      status in billStates ? { text: status, state: billStates[status]! } : { text: '未知', state: 'over' },
    facts: facts([
      isNamed && { label: '分公司', value: companyName || '-' },
      isNamed && { label: '门店', value: storeName || '-' },
      { label: '账单单号', value: bill.billNo || '-' },
      { label: '入账周期', value: `${dayText(bill.billStartDate)}～${dayText(bill.billEndDate)}` },
      { label: '还款截至日', value: dayText(bill.repaymentDeadlineDate) },
      { label: '账单总金额', value: billAmountText(bill.billTotalAmount) },
      {
        label: '本期账单金额',
        value: billAmountText(bill.currentBillAmount),
        beside: { label: '调整金额', value: billAmountText(bill.currentAdjustmentAmount) },
      },
      { label: '本期已还金额', value: billAmountText(bill.currentPaidAmount) },
    ]),
    total: {
      label: '本期未还金额',
      text: billAmountText(bill.currentUnpaidAmount),
      isSettled: minus(bill.currentUnpaidAmount, 0) <= 0,
    },
  }
}

export function storeCreditChangeCard(change: StoreCreditChange): Card {
  const isLess = minus(change.changeAmount, 0) < 0
  return {
    facts: [
      { label: '变更方式', value: change.changeTypeDesc || '-' },
      {
        label: '变更金额',
        value: billAmountText(change.changeAmount),
        marked: isLess ? 'contrary' : true,
      },
      { label: '变更后金额', value: billAmountText(change.creditLimitAvailableAfterChange) },
      { label: '相关单号', value: change.referenceNumber || '-' },
      { label: '备注', value: change.remark || '-' },
    ],
  }
}

/** Returns the unpaid amount of a bill, which can't be paid in parts. Returns nothing if it is 0 or unknown. */
export function billDue({ billInfoDO: bill, advOrderList, isZKZY }: BillDetail): RepaymentDue | undefined {
  const amount = minus(bill?.currentUnpaidAmount, 0)
  if (!bill || amount <= 0) return undefined
  const limits: RepaymentDue['limits'] = ['EMP_CREDIT', 'STORE_CREDIT_MONEY']
  const paid = minus(bill.currentPaidAmount, 0)
  return { kind: 'bill', number: bill.billNo, amount, paid, limits, advOrderList, isZKZY }
}
