/*
 * Holds the credit accounts of franchise stores, their monthly bills and the log of credit
 * changes, three lists that have to agree with each other. An order or a return goes through
 * chargeCredit, which has changeCredit adjust the available credit and write the log, and then
 * updates the open bill. Other changes can call changeCredit directly and leave the bills alone.
 * Accounts and bills are changed in place, so code that holds such an object sees the new amounts.
 */
import type { CreditBill, BilledAccount, StoreCreditChange } from '../../src/arrears/credit/bills'
import { toDateParts } from '../../src/core/texts/dates'
import type { CreditAccount } from '../../src/payment/receipts'
import { yuan } from '../company/catalogue'
import { records, type World } from '../world'

// The credit with which franchise stores order goods, and the monthly bills for it.

export type StoreAccount = CreditAccount &
  BilledAccount &
  Required<
    Pick<CreditAccount, 'accountType' | 'creditLimitAvailable'> & Pick<BilledAccount, 'accountTypeDesc'>
  > & { storeId: number }

/**
 * These amounts are required in a stored bill, so that chargeCredit can calculate with them
 * without handling missing values.
 */
type Amounts = keyof Pick<CreditBill, 'currentBillAmount' | 'currentPaidAmount' | 'currentUnpaidAmount'>
export type StoreBill = CreditBill &
  Required<Pick<CreditBill, 'accountType'>> &
  Record<Amounts, number> & { storeId: number }

const franchise = 20011

/**
 * The available credit must fit the bills below. For UNIVERSAL, 35000 + 5000 minus the open 4600
 * and the unpaid 5400 of last month leaves 30000; for ACTIVITY, 2000 - 1950 leaves 50.
 */
export const creditAccounts = records((): StoreAccount[] => [
  {
    storeId: franchise,
    status: true,
    accountType: 'UNIVERSAL',
    accountTypeDesc: '通用额度',
    billDate: 1,
    repaymentDeadlineDate: 10,
    creditLimit: 35000,
    tempCreditLimit: 5000,
    creditLimitAvailable: 30000,
  },
  {
    storeId: franchise,
    status: true,
    accountType: 'ACTIVITY',
    accountTypeDesc: '活动额度',
    billDate: 1,
    repaymentDeadlineDate: 20,
    creditLimit: 2000,
    creditLimitAvailable: 50,
  },
])

/**
 * Returns the stored accounts themselves, which chargeCredit needs to change them. A store without
 * accounts gets undefined instead of an empty list.
 */
export const creditAccountsOf = (world: World, storeId?: number) => {
  const accounts = creditAccounts(world).filter(one => one.storeId === storeId)
  return accounts.length ? accounts : undefined
}

/** The newest first. */
export const creditBills = records((world): StoreBill[] => {
  const now = world.now()
  const bill = (
    accountType: string,
    monthsAgo: number,
    currentBillAmount: number,
    currentPaidAmount: number,
    status: string,
  ): StoreBill => {
    // Counts months from the billed one and lets Date carry over: day(1, 0) is the last day of the
    // billed month, and in January a bill from two months ago falls in November of the previous
    // year.
    const day = (months: number, date: number) =>
      toDateParts(new Date(now.getFullYear(), now.getMonth() - monthsAgo + months, date))
    const { year, monthValue } = day(0, 1)
    const month = String(monthValue).padStart(2, '0')
    // The account type must exist among the accounts, since its description and repayment day are
    // read without a check.
    const account = creditAccounts(world).find(one => one.accountType === accountType)!
    const id = world.nextId()
    return {
      id,
      storeId: franchise,
      accountType,
      accountTypeDesc: account.accountTypeDesc,
      billNo: `ZD${year}${month}${id}`,
      billName: `${year}年${monthValue}月${account.accountTypeDesc}账单`,
      status,
      billStartDate: day(0, 1),
      billEndDate: day(1, 0),
      repaymentDeadlineDate: day(1, account.repaymentDeadlineDate!),
      billTotalAmount: currentBillAmount,
      currentBillAmount,
      currentAdjustmentAmount: 0,
      currentPaidAmount,
      currentUnpaidAmount: currentBillAmount - currentPaidAmount,
      createTime: day(0, 1),
    }
  }
  // The paid bills start two months back, so 8200 belongs to that month and 9120 to the one six
  // months ago. ACTIVITY has no open bill.
  return [
    bill('UNIVERSAL', 0, 4600, 0, '未出账单'),
    bill('UNIVERSAL', 1, 6400, 1000, '已出账单'),
    bill('ACTIVITY', 1, 1950, 0, '已出账单'),
    ...[8200, 3150, 5480.5, 2760, 9120].map((amount, index) =>
      bill('UNIVERSAL', index + 2, amount, amount, '历史账单'),
    ),
  ]
})

/** Finds the bill of this month, to which new orders are still added. */
export const findOpenBill = (world: World, { storeId, accountType }: StoreAccount) =>
  creditBills(world).find(
    one => one.storeId === storeId && one.accountType === accountType && one.status === '未出账单',
  )

/**
 * Store, account type and time in milliseconds are added so that one list can serve all accounts.
 */
type Logged = StoreCreditChange & { storeId: number; accountType: string; time: number }

/** The newest first. */
export const creditChanges = records((world): Logged[] => {
  const day = 24 * 3_600_000
  const change = (
    accountType: string,
    daysAgo: number,
    changeTypeDesc: string,
    changeAmount: number,
    creditLimitAvailableAfterChange: number,
    remark?: string,
  ): Logged => ({
    id: world.nextId(),
    storeId: franchise,
    accountType,
    time: world.now().getTime() - daysAgo * day,
    changeTypeDesc,
    changeAmount,
    creditLimitAvailableAfterChange,
    remark,
  })
  // Read from the bottom, each balance follows from the one before on the same account: 35000,
  // 40000, 31800, 40000, 33600, 34600, 30000. The last must equal the available credit of the
  // account, also for ACTIVITY with 2000 and then 50.
  return [
    change('UNIVERSAL', 0, '要货下单', -4600, 30000),
    change('UNIVERSAL', 20, '账单还款', 1000, 34600, '部分还款'),
    change('UNIVERSAL', 31, '要货下单', -6400, 33600),
    change('ACTIVITY', 35, '要货下单', -1950, 50),
    change('UNIVERSAL', 50, '账单还款', 8200, 40000),
    change('UNIVERSAL', 62, '要货下单', -8200, 31800),
    change('ACTIVITY', 90, '签约额度调整', 2000, 2000),
    change('UNIVERSAL', 300, '临时额度调整', 5000, 40000, '旺季备货'),
    change('UNIVERSAL', 400, '签约额度调整', 35000, 35000),
  ]
})

/** A negative `part` uses credit, a positive one gives it back. */
export function changeCredit(
  world: World,
  account: StoreAccount,
  part: number,
  why: { changeTypeDesc: string; referenceNumber: string },
) {
  const { storeId, accountType } = account
  // Comes before the log entry, which records the credit left after the change. No limit is
  // checked here, so the caller has to compare the amount with the available credit first.
  account.creditLimitAvailable = yuan(account.creditLimitAvailable + part)
  creditChanges(world).unshift({
    id: world.nextId(),
    storeId,
    accountType,
    time: world.now().getTime(),
    changeAmount: part,
    creditLimitAvailableAfterChange: account.creditLimitAvailable,
    ...why,
  })
}

/** Uses credit for an order (negative `part`) or gives it back, and adds the amount to the bill of this month. */
export function chargeCredit(world: World, account: StoreAccount, part: number, referenceNumber: string) {
  changeCredit(world, account, part, {
    changeTypeDesc: part < 0 ? '要货下单' : '订单退回',
    referenceNumber,
  })
  // Without an open bill, the credit and the log have changed already and no bill is touched.
  const bill = findOpenBill(world, account)
  if (!bill) return
  // The sign turns around: a part of -200 raises a bill of 4600 to 4800, and giving back 200
  // lowers it again. A return reduces the bill that is open now, even if the order was on an
  // earlier one.
  bill.currentBillAmount = yuan(bill.currentBillAmount - part)
  bill.billTotalAmount = bill.currentBillAmount
  // Derived from the new bill amount, so it has to come after it; what was already paid stays as
  // it is.
  bill.currentUnpaidAmount = yuan(bill.currentBillAmount - bill.currentPaidAmount)
}
