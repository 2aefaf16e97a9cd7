/*
 * Serves the credit accounts of stores, their bills and the log of credit changes, and takes
 * repayments of bills. Reads and repayments alike pass through `visibleRecords`, so the caller's
 * role decides which stores can be reached. Balance payments and online payments share the check
 * in `findBillToRepay` and the booking in `repay`, which updates the bill and its credit account
 * together. An online payment is checked when it starts and again when it is confirmed, since the
 * bill can change in between.
 */
import type { BillDetail, BilledAccount } from '../../src/arrears/credit/bills'
import { formatServerMoment } from '../../src/core/texts/dates'
import { yuan } from '../company/catalogue'
import { findBranchCompany, findStore } from '../company/company'
import { callerOf, people } from '../company/people'
import { addToOutbox } from '../outbox'
import { addPaymentPaths } from '../payment/phone-payments'
import { preparePaymentFromBalance } from '../wallet/balances'
import {
  changeCredit,
  creditAccounts,
  creditBills,
  creditChanges,
  findOpenBill,
  type StoreBill,
} from '../wallet/credit-accounts'
import { usableReceipts } from '../wallet/receipts'
import { dayText, isBetween, pageOf, refuse, type Area, type Call } from '../world'

// The credit of franchise stores, their bills, and how these are repaid.

/**
 * Store staff see the records of their own store. Higher staff see those of `storeId`, or of all stores if it is empty.
 */
function visibleRecords<One extends { storeId: number }>(call: Call, all: One[]) {
  const { user } = callerOf(call)
  const isOfStore = ['SELLER', 'SUPERVISOR', 'MANAGER'].includes(user.sellerType ?? '')
  // For the three store roles the requested `storeId` is ignored. For others, a missing or empty
  // one becomes NaN or 0, and both switch the filter below off.
  const storeId = isOfStore ? user.storeId : Number(call.fields.storeId)
  return all.filter(one => !storeId || one.storeId === storeId)
}

/**
 * A bill of a store that the caller can't see gets the same refusal as a number that doesn't
 * exist.
 */
const findBill = (call: Call) =>
  visibleRecords(call, creditBills(call.world)).find(({ billNo }) => billNo === call.fields.billNo) ??
  refuse('账单不存在！')

/** Finds the bill to repay. Refuses any amount but the whole unpaid one. */
function findBillToRepay(call: Call) {
  const bill = findBill(call)
  // This has to come before the comparison of amounts. If 5400 is sent again for a bill with 0
  // unpaid, the caller should learn that it is settled, not that the amount has changed.
  if (!bill.currentUnpaidAmount) refuse('该账单已还清，请勿重复还款！')
  if (Number(call.fields.totalFeeParse) !== bill.currentUnpaidAmount) refuse('账单金额有变化，请刷新后重试！')
  return bill
}

function repay({ world }: Call, bill: StoreBill, amount: number) {
  // The same amount moves from unpaid to paid, so their sum stays the same. With 1000 paid and
  // 5400 unpaid, a repayment of 5400 gives 6400 and 0.
  bill.currentPaidAmount = yuan(bill.currentPaidAmount + amount)
  bill.currentUnpaidAmount = yuan(bill.currentUnpaidAmount - amount)
  // A store can have accounts of several types, so the store alone doesn't identify the one to
  // credit. The bill must have a matching account.
  const account = creditAccounts(world).find(
    one => one.storeId === bill.storeId && one.accountType === bill.accountType,
  )!
  changeCredit(world, account, amount, { changeTypeDesc: '账单还款', referenceNumber: bill.billNo })
}

function prepareRepayment(call: Call) {
  const bill = findBillToRepay(call)
  // The amount is fixed here, while the returned function reads the bill's unpaid amount again
  // when it runs.
  const amount = bill.currentUnpaidAmount
  return () => {
    // Two payments of 5400 can both be started while the bill is open. The first brings the unpaid
    // amount to 0. The second finds 5400 > 0, so it leaves the bill and the credit alone and only
    // reports a refund in the outbox.
    if (amount > bill.currentUnpaidAmount)
      addToOutbox(call.world, `账单 ${bill.billNo} 重复还款，¥${amount} 已原路退回`)
    else repay(call, bill, amount)
  }
}

export const main: Area = server => {
  const person = ['userId', 'identityType']

  // The spread makes a new object, so the open bill is added to the answer without being stored on
  // the account.
  server.route('/app/stCreditLimit/accountList', { fields: [...person, 'storeId'] }, call =>
    visibleRecords(call, creditAccounts(call.world)).map((account): BilledAccount => ({
      ...account,
      unbilledBill: findOpenBill(call.world, account),
    })),
  )

  const filter = ['keywords', 'storeId', 'accountType', 'startTime', 'endTime']
  const paged = { fields: [...person, 'page', 'size', ...filter] }
  const isWithin = ({ fields: { startTime, endTime } }: Call, day: string) =>
    isBetween(day, startTime, endTime)

  server.route('/app/stBill/list/page', paged, call => {
    const { keywords = '' } = call.fields
    // The keyword may be in the number or the name of the bill. An empty one matches every bill,
    // and the period is compared with the day on which the bill starts.
    const found = visibleRecords(call, creditBills(call.world)).filter(
      bill =>
        isWithin(call, formatServerMoment('isYMD', bill.billStartDate)) &&
        `${bill.billNo} ${bill.billName}`.includes(keywords),
    )
    return pageOf(found, call.fields, 'pages')
  })

  server.route('/app/stCreditLimit/log/page', paged, call => {
    const { keywords = '' } = call.fields
    // The fields are joined with a space, so a keyword without spaces can't match across the end
    // of one and the start of the next.
    const found = visibleRecords(call, creditChanges(call.world)).filter(
      ({ time, referenceNumber = '', changeTypeDesc, remark = '' }) =>
        isWithin(call, dayText(time)) &&
        [referenceNumber, changeTypeDesc, remark].join(' ').includes(keywords),
    )
    return pageOf(found, call.fields, 'pages')
  })

  const document = [...person, 'billNo']
  server.route('/app/stBill/findStBillDetailByBillNo', { fields: document }, (call): BillDetail => {
    const bill = findBill(call)
    const store = findStore(bill.storeId)!
    // Takes the first supervisor of the store. If there is none, the name and phone are left
    // undefined.
    const boss = people(call.world).find(
      ({ user }) => user.storeId === store.id && user.sellerType === 'SUPERVISOR',
    )?.user
    return {
      billInfoDO: bill,
      appStore: {
        companyName: findBranchCompany(store.company).name,
        storeName: store.name,
        salesManagerName: '蒋渠道',
        storeBoss: boss?.name,
        storeBossPhone: boss?.mobile,
      },
      advOrderList: usableReceipts(call.world, store.id, store.id),
      isZKZY: false,
    }
  })

  // The field lists extend one another, and a trailing `?` marks a field that a request may leave
  // out.
  const amount = [...document, 'totalFeeParse']
  const balance = [...amount, 'payType', 'advOrderNo?']
  server.route('/app/stBill/handle/payPrepay', { fields: balance }, call => {
    const bill = findBillToRepay(call)
    const { payType, advOrderNo } = call.fields
    // Kept in a constant, because `repay` changes the unpaid amount of the bill.
    const due = bill.currentUnpaidAmount
    const customer = { customerId: bill.storeId }
    // The money is taken before the repayment is booked. If the balance can't pay and this throws,
    // the bill and the credit stay as they were. The paying customer is the store itself.
    preparePaymentFromBalance(call.world, callerOf(call), customer, { payType, advOrderNo }, due)(bill.billNo)
    repay(call, bill, due)
  })
  const online = { direct: amount, allinpay: [...amount, 'payMethod'] }
  addPaymentPaths(server, 'stBill', online, prepareRepayment)
}
