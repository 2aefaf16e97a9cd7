/*
 * Works out the open bill, the past bills and the repayments of stores that pay monthly, and
 * answers the app's routes for them. Bill lines are not stored: they are derived from orders and
 * returns on each call, and a line is unpaid as long as no recorded repayment contains its number.
 * The user chooses lines, which are checked against the unpaid ones, and then pays from the
 * deposit at once or gets a repayment number for paying online. Both ways end in `settle`, which
 * records the repayment and gives back the credit.
 */
import { getContext } from 'hono/context-storage'
import type { MonthlyBill, BillLine, PastBill, BillRepayment } from '../../src/company/bills/bills'
import { examplePdf } from '../drawings'
import { htmlPage } from '../html-page'
import { orders } from '../orders/orders'
import { returnsOf } from '../orders/returns'
import { addToOutbox } from '../outbox'
import { bankForm } from '../payment/bank'
import { addPaymentPaths } from '../payment/phone-payments'
import { balanceOf, changeBalance, balanceChanges } from '../wallet/balances'
import { dayText, isBetween, pageOf, records, refuse, type Area, type Call, type World } from '../world'
import { sum, yuan } from './catalogue'
import { findStore } from './company'
import { callerOf } from './people'

// The monthly bills of large decoration companies: what they have bought on credit, less what they have returned.

type Amounts = keyof Pick<BillLine, 'orderCreditMoney' | 'interestAmount' | 'adjustMoney'>
/**
 * Makes the amounts definite numbers, so that lines can be added up. `time` is in milliseconds and
 * decides which month a line belongs to.
 */
type Line = BillLine & Record<Amounts, number> & { time: number }

interface Repayment {
  firm: number
  time: number
  amount: number
  lines: Line[]
}

/**
 * An order and its return are separate lines with separate numbers. Lines are compared by this
 * number, because `billLines` creates new objects on each call.
 */
const lineNumber = ({ orderNo, returnNo }: BillLine) => returnNo ?? orderNo
/**
 * `adjustMoney` is negative, so it lowers the cost. An order for 1000 from an earlier month costs
 * 1000 + 10 - 5 = 1005.
 */
const lineCost = ({ orderCreditMoney, interestAmount, adjustMoney }: Line) =>
  sum([orderCreditMoney, interestAmount, adjustMoney])
const totalCost = (lines: Line[]) => sum(lines.map(lineCost))
/**
 * Leaves out interest and waivers, which never used up any credit.
 */
const totalCredit = (lines: Line[]) => sum(lines.map(({ orderCreditMoney }) => orderCreditMoney))

/**
 * In January, one month ago is month -1, which `Date` turns into December of the year before.
 */
const monthStart = (world: World, monthsAgo = 0) =>
  new Date(world.now().getFullYear(), world.now().getMonth() - monthsAgo, 1)

/** Returns everything that a company has bought on credit or returned, the newest first. */
function billLines(world: World, firm: number): Line[] {
  // The returns below are looked up from this list too, so a canceled order disappears together
  // with its returns.
  const bought = orders(world).filter(
    ({ status, payments }) => status !== 'CANCELED' && payments.some(({ billedTo }) => billedTo === firm),
  )
  const lines = bought.map(({ orderNumber, payments, placedAt }): Line => {
    const credit = sum(payments.filter(({ billedTo }) => billedTo === firm).map(({ amount }) => amount))
    // Late payments cost 1 % interest, and half of it is waived.
    const fee = placedAt < monthStart(world).getTime() ? yuan(credit / 100) : 0
    return {
      id: idOf(orderNumber),
      orderNo: orderNumber,
      orderType: 'ORDER',
      orderCreditMoney: credit,
      interestAmount: fee,
      adjustMoney: -yuan(fee / 2),
      time: placedAt,
    }
  })
  // Only the part refunded as store credit counts, as a negative amount that lowers the totals. A
  // return without such a refund gives no line.
  const given = returnsOf(world, bought).flatMap(({ returnNumber, refunds, createTime }): Line[] => {
    const back = refunds.filter(({ payType }) => payType === 'STORE_CREDIT_MONEY')
    return back.length
      ? [
          {
            id: idOf(returnNumber),
            returnNo: returnNumber,
            orderType: 'RETURN',
            orderCreditMoney: -sum(back.map(({ amount }) => amount)),
            interestAmount: 0,
            adjustMoney: 0,
            time: new Date(createTime).getTime(),
          },
        ]
      : []
  })
  return [...lines, ...given].toSorted((one, other) => other.time - one.time)
}

/**
 * Takes the last eight characters, so two numbers with the same ending share an id. Use
 * `lineNumber` to tell lines apart.
 */
const idOf = (number: string) => Number(number.slice(-8))

const hour = 3_600_000

/** The newest first. The example data has one repayment, for everything that was bought long ago. */
const repayments = records((world): Repayment[] => {
  // The lines are over 950 hours old, about 39 days, so the orders among them are from an earlier
  // month and bear interest. The repayment comes 50 hours after that limit, later than everything
  // it covers. This must not call `unpaidLines`, which itself asks for the repayments.
  const firm = 30002
  const now = world.now().getTime()
  const lines = billLines(world, firm).filter(({ time }) => time < now - 950 * hour)
  return [{ firm, lines, amount: totalCost(lines), time: now - 900 * hour }]
})

const repaymentsOf = (world: World, firm: number) => repayments(world).filter(one => one.firm === firm)

/**
 * Goods returned after their order was repaid still appear here, because the return has its own
 * number. Such a line lowers the next repayment.
 */
function unpaidLines(world: World, firm: number) {
  const repaid = new Set(repaymentsOf(world, firm).flatMap(({ lines }) => lines.map(lineNumber)))
  return billLines(world, firm).filter(line => !repaid.has(lineNumber(line)))
}

/**
 * The id of the store serves as the number of the firm. Users without a store count as store 0.
 */
function callerFirm(call: Call) {
  const { storeId = 0 } = callerOf(call).user
  return findStore(storeId)?.pays === 'MONTHLY' ? storeId : refuse('贵公司没有月结账单！')
}

/**
 * For a month written 2024-05, firm 30002 gets the number ZD20240530002. The firm must be an
 * existing store.
 */
const billNames = (firm: number, start: Date) => {
  const [year, month] = dayText(start.getTime()).split('-')
  return {
    billNo: `ZD${year}${month}${firm}`,
    billName: `${findStore(firm)!.name}${year}年${month}月账单`,
  }
}

/**
 * `isShown` limits only the list of unpaid orders. The totals cover all lines, whatever dates the
 * user has picked.
 */
function openBill(world: World, firm: number, isShown: (line: Line) => boolean): MonthlyBill {
  const start = monthStart(world)
  const isOfMonth = ({ time }: { time: number }) => time >= start.getTime()
  const [all, unpaid, repaid] = [billLines(world, firm), unpaidLines(world, firm), repaymentsOf(world, firm)]
  const ofMonth = all.filter(isOfMonth)
  const before = all.filter(line => !isOfMonth(line))
  const late = unpaid.filter(line => !isOfMonth(line))
  const paidIn = (list: Repayment[]) => sum(list.map(({ amount }) => amount))
  const currentPaidAmount = paidIn(repaid.filter(isOfMonth))
  const signed = balanceChanges(world, `fund ${firm}`).filter(({ type }) => type === '签约额度增加')
  // Orders and returns of the month are shown apart. With an order for 1000 and a return of 200,
  // both of this month and unpaid, the bill amount is 1000, the adjustment 200 and the amount to
  // pay 800.
  return {
    ...billNames(firm, start),
    storeId: firm,
    creditLimit: sum(signed.map(({ money }) => money)),
    creditLimitAvailable: balanceOf(world, `fund ${firm}`),
    currentShouldPayAmount: totalCost(unpaid),
    billTotalAmount: sum([totalCost(unpaid), currentPaidAmount]),
    currentBillAmount: totalCredit(ofMonth.filter(({ orderNo }) => orderNo)),
    currentPaidAmount,
    currentAdjustMoney: sum(unpaid.map(({ adjustMoney }) => adjustMoney)),
    currentAdjustmentAmount: -totalCredit(ofMonth.filter(({ returnNo }) => returnNo)),
    historyBillTotalAmount: totalCost(before),
    historyPaidAmount: paidIn(repaid.filter(one => !isOfMonth(one))),
    priorNotPaidBillAmount: totalCredit(late),
    priorNotPaidInterestAmount: sum(late.map(({ interestAmount }) => interestAmount)),
    notPayOrderDetails: unpaid.filter(isShown),
    paidOrderDetails: repaid.map(repaymentRecord),
  }
}

const repaymentRecord = ({ amount, lines }: Repayment) => ({
  totalRepaymentAmount: amount,
  billRepaymentDetails: lines,
})

/**
 * A repayment belongs to the bill of the month in which it was made, not of the month in which the
 * goods were bought.
 */
const repaidOn = (world: World, firm: number, billNo: string) =>
  repaymentsOf(world, firm).filter(({ time }) => billNames(firm, new Date(time)).billNo === billNo)

/** Returns the past 14 bills, all repaid. */
const pastBills = (world: World, firm: number) =>
  Array.from({ length: 14 }, (_, index) => {
    // Starts with last month, because the current month is still the open bill.
    const start = monthStart(world, index + 1)
    const names = billNames(firm, start)
    const repaid = sum(repaidOn(world, firm, names.billNo).map(({ amount }) => amount))
    // Months without recorded repayments get an example amount from 1800 to 4399. Index 1 gives
    // 2531, and index 4 gives 1800 + 2924 % 2600 = 2124.
    const amount = repaid || 1800 + ((index * 731) % 2600)
    const bill: PastBill = {
      ...names,
      years: start.getFullYear(),
      currentBillAmount: amount,
      currentPaidAmount: amount,
    }
    return bill
  })

/**
 * Searches only the bills of the caller's own firm, so the number of another firm's bill is
 * refused.
 */
const findPast = (call: Call) =>
  pastBills(call.world, callerFirm(call)).find(({ billNo }) => billNo === call.fields.billNo) ??
  refuse('账单不存在！')

/** Returns the lines of the bill that the user wants to repay. Refuses lines that are already repaid. */
function chosenLines(call: Call) {
  const firm = callerFirm(call)
  const chosen = JSON.parse(call.fields.orderDetails!) as BillLine[]
  if (!chosen.length) refuse('请选择要还款的订单！')
  // Only the numbers are taken from the request. The amounts come from the firm's current unpaid
  // lines.
  const unpaid = unpaidLines(call.world, firm)
  const numbers = new Set(chosen.map(lineNumber))
  const lines = unpaid.filter(line => numbers.has(lineNumber(line)))
  // The counts also differ if a number is unknown or was sent twice, since the set keeps it once.
  if (lines.length !== chosen.length) refuse('所选订单已还款，请刷新账单后重试！')
  return { firm, lines, total: totalCost(lines) }
}

type ChosenLines = ReturnType<typeof chosenLines>

/**
 * Doesn't check whether the lines are still unpaid, so callers must do that first.
 */
function settle(world: World, { firm, lines, total }: ChosenLines) {
  const { billNo } = billNames(firm, monthStart(world))
  // Goes to the front to keep the newest first. From here on, `unpaidLines` leaves these lines
  // out.
  repayments(world).unshift({ firm, lines, amount: total, time: world.now().getTime() })
  // Gives back the credit without interest: lines that cost 1005 may free only 1000.
  changeBalance(world, `fund ${firm}`, totalCredit(lines), { type: '账单还款', orderNumber: billNo })
}

/** The lines that users have begun to repay online, by the number of the repayment. */
const onlineRepayments = records(() => new Map<string, ChosenLines>())

/**
 * Returns the amount of an online repayment, and a function that completes the repayment when the money has arrived.
 */
function prepareRepayment(call: Call) {
  const { world, fields } = call
  const { repaymentNo = '' } = fields
  const chosen = onlineRepayments(world).get(repaymentNo) ?? refuse('还款单不存在！')
  // Runs before the payment and again when the money arrives, because the same lines may be repaid
  // in another way in between. One repaid line is enough to stop the whole repayment.
  const isDue = () => {
    const unpaid = unpaidLines(world, chosen.firm).map(lineNumber)
    return chosen.lines.every(line => unpaid.includes(lineNumber(line)))
  }
  if (!isDue()) refuse('所选订单已还款，请勿重复支付！')
  const paid = () =>
    isDue()
      ? settle(world, chosen)
      : void addToOutbox(world, `账单还款 ${repaymentNo} 重复支付，¥${chosen.total} 已原路退回`)
  return { paid, amount: chosen.total }
}

export const main: Area = server => {
  const person = ['userId', 'identityType']

  server.route('/app/bill/look', { fields: [...person, 'startTimeStr', 'endTimeStr'] }, call => {
    const { startTimeStr: from, endTimeStr: to } = call.fields
    return openBill(call.world, callerFirm(call), ({ time }) => isBetween(dayText(time), from, to))
  })

  server.route('/app/bill/history/list', { fields: [...person, 'page', 'size'] }, call =>
    pageOf(pastBills(call.world, callerFirm(call)), call.fields, 'pages'),
  )
  server.route('/app/bill/history/detail', { fields: [...person, 'billNo'] }, (call): MonthlyBill => {
    const { billNo, billName = '', currentBillAmount, currentPaidAmount } = findPast(call)
    const firm = callerFirm(call)
    // The limit and the available credit are those of today, even for an old bill.
    const { creditLimit, creditLimitAvailable } = openBill(call.world, firm, () => true)
    // The list runs from new to old, and a firm's bill numbers differ only in year and month, so
    // the first smaller number is the month before. The oldest bill has none and shows 0.
    const before = pastBills(call.world, firm).find(other => other.billNo < billNo)
    const repaid = repaidOn(call.world, firm, billNo)
    return {
      billNo,
      billName,
      storeId: firm,
      creditLimit,
      creditLimitAvailable,
      currentShouldPayAmount: 0,
      billTotalAmount: currentBillAmount,
      currentBillAmount,
      currentPaidAmount,
      currentAdjustMoney: 0,
      currentAdjustmentAmount: 0,
      historyBillTotalAmount: before?.currentBillAmount ?? 0,
      historyPaidAmount: before?.currentPaidAmount ?? 0,
      priorNotPaidBillAmount: 0,
      priorNotPaidInterestAmount: 0,
      notPayOrderDetails: [],
      // The single repayments of older bills are unknown, so these bills have only a total.
      paidOrderDetails: repaid.length
        ? repaid.map(repaymentRecord)
        : [{ totalRepaymentAmount: currentPaidAmount, billRepaymentDetails: [] }],
    }
  })

  const chosen = [...person, 'orderDetails', 'billNo']
  server.route('/app/bill/pay/page', { fields: chosen }, (call): BillRepayment => {
    const { firm, lines, total } = chosenLines(call)
    return {
      totalPayAmount: total,
      currentCreditMoney: balanceOf(call.world, `fund ${firm}`),
      repaymentCreditMoney: totalCredit(lines),
      stPreDiposit: balanceOf(call.world, `firm ${firm}`),
      billorderDetailsRequests: JSON.parse(call.fields.orderDetails!),
      billNo: call.fields.billNo!,
    }
  })
  server.route('/app/bill/pay', { fields: [...chosen, 'stPreDepositAmount'] }, call => {
    const { world, fields } = call
    const asked = chosenLines(call)
    const fromDeposit = Number(fields.stPreDepositAmount)
    // An empty or missing deposit amount means paying online. The lines are kept under a new
    // number, which reaches the app through `refuse` with code 1, and `prepareRepayment` later
    // finds them by it.
    if (!fromDeposit && asked.total > 0) {
      const repaymentNo = `ZDHK${world.nextId()}`
      onlineRepayments(world).set(repaymentNo, asked)
      refuse('', 1, repaymentNo)
    }
    // Part payments aren't possible. If returns outweigh orders, the total is negative: for -200
    // the app must send -200, and the deposit changes by +200.
    if (fromDeposit !== asked.total) refuse('还款金额有变化，请刷新账单后重试！')
    if (fromDeposit > balanceOf(world, `firm ${asked.firm}`)) refuse('预存款不足，请使用第三方支付')
    changeBalance(world, `firm ${asked.firm}`, -fromDeposit, { type: '账单还款', orderNumber: fields.billNo })
    settle(world, asked)
  })

  const online = [...person, 'repaymentNo']
  const inApp = { direct: online, allinpay: [...online, 'payMethod'] }
  addPaymentPaths(server, 'bill', inApp, call => prepareRepayment(call).paid)
  server.route('/app/unionpay/bill/pay/html', { fields: online }, call => {
    const { paid, amount } = prepareRepayment(call)
    return bankForm(call.world, paid, amount)
  })

  const table = (lines: BillLine[]) => {
    const rows = lines.map(line => `<tr><td>${lineNumber(line)}</td><td>${line.orderCreditMoney}</td></tr>`)
    return `<table><tr><th>单号</th><th>金额</th></tr>${rows.join('')}</table>`
  }
  // This is an HTML table sent with Excel's content type, which Excel can open as a sheet.
  const spreadsheet = (title: string, lines: BillLine[]) =>
    getContext().body(htmlPage(title, '', table(lines)), 200, { 'Content-Type': 'application/vnd.ms-excel' })
  const document = (text: string) =>
    getContext().body(examplePdf(text), 200, { 'Content-Type': 'application/pdf' })

  // The app asks for a bill's PDF or Excel file with these fields in the URL.
  const unbilled = { fields: [...person, 'storeId'] }
  server.route('/app/bill/down/notOutbill', unbilled, call => document(`${callerFirm(call)}`))
  server.route('/app/bill/down/notOutBillExcel', unbilled, call =>
    spreadsheet('未出账单', unpaidLines(call.world, callerFirm(call))),
  )
  const past = { fields: [...person, 'billNo'] }
  server.route('/app/bill/down/bill', past, call => document(findPast(call).billNo))
  // A past bill has one row with its total, not its single orders.
  server.route('/app/bill/down/billExcel', past, call => {
    const { billNo, billName = '', currentBillAmount } = findPast(call)
    return spreadsheet(billName, [
      { id: 0, orderNo: billNo, orderType: 'BILL', orderCreditMoney: currentBillAmount },
    ])
  })
}
