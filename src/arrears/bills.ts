import type { BranchCompany, PricedStore } from '@/buying/price-lists'
import type { DateRecord } from '@/core/dates'
import type { Amount } from '@/core/format'
import type { AdvanceReceipt } from '@/payment/receipts'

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

export interface BilledAccount {
  accountTypeDesc?: string
  /** Days of the month. */
  billDate?: number
  repaymentDeadlineDate?: number
  creditLimit?: Amount
  tempCreditLimit?: Amount
  creditLimitAvailable?: Amount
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
