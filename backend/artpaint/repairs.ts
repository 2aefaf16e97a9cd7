/*
 * Handles the requests about repairs: ordering, canceling, dispatching workers, reporting their
 * work and paying. A repair goes from SUBMIT to REPAIRING with the first dispatch, to COMPLETED
 * when the work on its product lines is done, and to FINISHED when a payment then makes the amount
 * paid equal the price. It can be canceled only in SUBMIT. The ways of paying share
 * checkRepairPayment, and received money goes through addPayments, which decides whether the
 * repair is finished. Handlers check the request first and change the repair last.
 */
import type { PaidRepair } from '../../src/artpaint/finance/payment'
import type { Repair as SentRepair, RepairPayment, RepairRecord } from '../../src/artpaint/repair/repair'
import { balanceOf, preparePaymentFromBalance, type StoredPayment } from '../wallet/balances'
import { sum } from '../company/catalogue'
import { companyOfProjectManager } from '../company/decoration-companies'
import { personContact } from '../orders/records'
import { newNumber } from '../numbers'
import { addPaymentPaths } from '../payment/phone-payments'
import { callerOf, findUser } from '../company/people'
import { checkFields, momentText, refuse, serverTimeText, type Area, type Call, type World } from '../world'
import { artCustomerFields, siteFields } from './detail'
import { findArtOrder, mustBeEditable } from './orders'
import {
  findRepair,
  repairAmountPaid,
  repairPrice,
  repairs,
  repairTexts,
  type Repair,
  type RepairLine,
} from './repair-records'
import { isFinanceManager, payTypeNames, prepareArtReceipt, readReceipt } from './vouchers'
import { addWorkRecord, checkWorkers, parseDay, workRecordFields, isWorkDone, type Work } from './work'

// Repairs of art paint: how they are ordered, done and paid.

/** Returns a repair as the server sends it in lists, in its own detail and to finance. */
export function repairRecord(world: World, repair: Repair): RepairRecord & PaidRepair {
  // The seller fields come from the creator of the repair, but the store id comes from the
  // repaired order.
  const { order, creator, status } = repair
  const { name, storeName } = personContact(world, creator)
  return {
    repairOrderNo: repair.number,
    fwOrderNo: order.number,
    status,
    statusDesc: repairTexts[status],
    sellerId: creator.userId,
    sellerName: name,
    storeId: order.storeId,
    storeName,
    createTime: momentText(repair.createdAt),
    totalPrice: repairPrice(repair),
    ...artCustomerFields(world, order),
    ...siteFields(order),
  }
}

/**
 * A product line appears once, however many lines of the repair belong to it, because work is
 * reported for a whole product line.
 */
const repairedArtLines = ({ lines }: Repair) => [...new Set(lines.map(({ companyFlag }) => companyFlag))]

const repairPayments = ({ payments }: Repair) =>
  payments.map(({ payType, amount, time }): RepairPayment => ({
    payTime: momentText(time),
    payTypeDesc: payTypeNames[payType],
    amount,
  }))

/**
 * There is at most one unpaid entry, because checkRepairPayment refuses a new payment while one is
 * open. So the first match is enough.
 */
export const findPaymentLeftToFinance = ({ left }: Repair) => left.find(({ status }) => status === 'UNPAID')

function detail({ world, fields }: Call): SentRepair {
  const repair = findRepair(world, fields.repairOrderNo)
  const { order, creator } = repair
  const { userId } = order.customer
  // Only a customer who manages projects for a decoration company has a firm. For others, the
  // store credit stays undefined.
  const firm = companyOfProjectManager(world, userId)
  return {
    fwRepairInfoDO: repairRecord(world, repair),
    repairConstructInfoDOList: repair.lines,
    dispatchedWorkerList: repair.records,
    repairPaymentDetailsDOList: repairPayments(repair),
    unpaidInfo: findPaymentLeftToFinance(repair) && { status: 'UNPAID' },
    sellerPreDeposit: balanceOf(world, `seller ${creator.userId}`),
    storeCreditMoney: firm && balanceOf(world, `fund ${firm.storeId}`),
  }
}

// Ordering

const lineFields = 'area skuName sku companyFlag colorNumber acreage totalPrice remarks'

function orderRepair({ world, session, fields }: Call) {
  const repaired = mustBeEditable(findArtOrder(world, fields.fwOrderNo), session)
  // Only finished work can be repaired. An order that is COMPLETED but not yet fully paid is
  // accepted too.
  if (!['COMPLETED', 'FINISHED'].includes(repaired.status)) refuse('该效果单还未完工，不能修补！')
  const sent = JSON.parse(fields.repairConstructInfo!) as RepairLine[]
  if (!sent.length) refuse('请选择效果商品！')
  const lines = sent.map((line): RepairLine => {
    checkFields('repairConstructInfo', line, lineFields.split(' '))
    // The goods must occur in the repaired order. Only the sku is compared, so the area and the
    // colour may differ from the order.
    if (!repaired.lines.some(({ sku }) => sku === line.sku)) refuse('效果单中没有该商品！')
    // The comparison is negated so that it also refuses text that isn't a number: NaN >= 0 is
    // false. Zero is accepted for both amounts.
    if (!(Number(line.acreage) >= 0) || !(Number(line.totalPrice) >= 0)) refuse('请输入修补面积和金额！')
    const amounts = { acreage: Number(line.acreage), totalPrice: Number(line.totalPrice) }
    // The later properties replace what the client sent: amounts become numbers, and the id and
    // status are set by the server.
    return { ...line, ...amounts, id: world.nextId(), status: true }
  })
  const repair: Repair = {
    number: newNumber(world, 'XB'),
    order: repaired,
    status: 'SUBMIT',
    createdAt: world.now().getTime(),
    creator: session,
    lines,
    records: [],
    payments: [],
    left: [],
  }
  // New repairs go to the front, since the list is kept newest first. This happens after the
  // checks on the lines, so a refused request adds nothing.
  repairs(world).unshift(repair)
  return repairRecord(world, repair)
}

/**
 * Returns the repair if the user ordered it: only this user may pay and cancel it. Refuses the request of anyone else.
 */
function mustHaveOrderedRepair({ world, session, fields }: Call) {
  const repair = findRepair(world, fields.repairOrderNo)
  return repair.creator.userId === session.userId ? repair : refuse('无权操作此修补单！')
}

function cancelRepair(call: Call) {
  const repair = mustHaveOrderedRepair(call)
  if (repair.status !== 'SUBMIT') refuse('该修补单已派工，不能取消！')
  // Once canceled, the entry is no longer found by findPaymentLeftToFinance, so finance can't
  // receive money for a canceled repair.
  for (const one of repair.left) if (one.status === 'UNPAID') one.status = 'CANCELED'
  // Money is given back before the payments are cleared, because the loop needs their amounts.
  // Afterwards, the amount paid is 0.
  for (const { amount, giveBack } of repair.payments) giveBack?.(amount, { type: '取消订单返还' })
  Object.assign(repair, { status: 'CANCELED', payments: [] })
}

// Workers and their reports

interface RepairWork extends Work {
  workType: 'REPAIR_WORKER' | 'CHANGE_REPAIR_WORKER' | 'REPAIR_CONSTRUCTION'
}

const workFields =
  'companyFlag fwOrderNo remark workType sellerId? ordStatus? operationType? workerGroupId workerGroupName ' +
  'constructionEmpIds constructionEmpNames constructionEmpPhones approachTime completeTime constructionStatus? ' +
  'feeDetails? goodsDetails?'

/**
 * The status that a repair must have for each kind of work. The first dispatch needs SUBMIT;
 * changing workers and reporting need REPAIRING. An unknown kind gives undefined, which equals no
 * status, so it is refused.
 */
const statusBeforeWork = {
  REPAIR_WORKER: 'SUBMIT',
  CHANGE_REPAIR_WORKER: 'REPAIRING',
  REPAIR_CONSTRUCTION: 'REPAIRING',
}

function addRepairWork(call: Call) {
  const { world, session, fields } = call
  const repair = findRepair(world, fields.repairOrderNo)
  if (session.identityType !== 8) refuse('无权操作此修补单！')
  const all = JSON.parse(fields.repairWorkerInfo!) as RepairWork[]
  if (!all.length) refuse('请填写派工信息！')
  // A dispatch always counts as finished here; a report does only with construction status '1'. At
  // least one entry must count, so reports of '1' and another value pass together, and the second
  // is recorded as UNQUALIFIED.
  const isFinished = (one: RepairWork) =>
    one.workType !== 'REPAIR_CONSTRUCTION' || one.constructionStatus === '1'
  if (!all.some(isFinished)) refuse('请选择施工状态！')
  for (const one of all) {
    checkFields('repairWorkerInfo', one, workFields.split(' '))
    // The field fwOrderNo carries the number of the repair here, not that of the order.
    if (one.fwOrderNo !== repair.number || statusBeforeWork[one.workType] !== repair.status)
      refuse('修补单状态已变更，请刷新重试！')
    if (!repairedArtLines(repair).includes(one.companyFlag)) refuse('修补单中没有该产品线！')
    // Dates are compared as text. A missing completion date fails the comparison too, and a single
    // day, with both dates equal, is accepted.
    if (!one.approachTime || !(one.approachTime <= one.completeTime)) refuse('请选择正确的日期！')
    checkWorkers({ ...one, constructorIds: one.constructionEmpIds })
    // The checks below concern only reports. Dispatched work may end in the future, while reported
    // work must have ended today or earlier.
    if (one.workType !== 'REPAIR_CONSTRUCTION') continue
    if (one.completeTime > serverTimeText(world).slice(0, 10)) refuse('完工日期必须小于或等于当前日期！')
    if (isWorkDone(repair, 'REPAIR_CONSTRUCTION')(one.companyFlag)) refuse('该产品线已完工，请勿重复提交！')
  }
  // Records are added in a second loop, after each entry has passed the checks, so a bad entry
  // can't leave half of the request recorded.
  for (const one of all.toReversed())
    addWorkRecord(call, repair, {
      fwDispatchType: one.workType,
      deliveryResult: isFinished(one) ? 'QUALIFIED' : 'UNQUALIFIED',
      ...workRecordFields(one),
      constructTime: parseDay(one.approachTime),
      createTime: serverTimeText(world),
    })
  // The first dispatch starts the repair. Later requests complete it once isWorkDone holds for
  // each product line: with MV and SN, a finished report for MV alone leaves it REPAIRING, and the
  // one for SN makes it COMPLETED.
  if (repair.status === 'SUBMIT') repair.status = 'REPAIRING'
  else if (repairedArtLines(repair).every(isWorkDone(repair, 'REPAIR_CONSTRUCTION')))
    repair.status = 'COMPLETED'
}

// Paying

function addPayments(repair: Repair, ...payments: StoredPayment[]) {
  // The payment must be added before the comparison, which includes it. Payments made while the
  // work goes on never finish the repair, even if they cover the price.
  repair.payments.push(...payments)
  if (repair.status === 'COMPLETED' && repairAmountPaid(repair) === repairPrice(repair))
    repair.status = 'FINISHED'
}

/**
 * Returns the repair and the amount to pay. Refuses the request if the repair can't be paid now, or the amount is
 * wrong.
 */
function checkRepairPayment(call: Call) {
  const repair = mustHaveOrderedRepair(call)
  const amount = Number(call.fields.payAmount)
  if (['FINISHED', 'CANCELED'].includes(repair.status)) refuse('该修补单已结束，不能付款！')
  // An amount waiting for finance blocks the other ways of paying, so the same rest can't be paid
  // twice.
  if (findPaymentLeftToFinance(repair)) refuse('该修补单已提交财务收款，请先取消本次支付！')
  // An empty text needs its own check, because Number('') is 0 and would pass as an amount. A
  // missing field gives NaN.
  if (!Number.isFinite(amount) || call.fields.payAmount === '') refuse('请输入付款金额！')
  const rest = sum([repairPrice(repair), -repairAmountPaid(repair)])
  // Before the work is done, any amount from 0 up is accepted. Afterwards, it must be exactly the
  // rest: with a price of 300, it is 200 after paying 100, and -150 after paying 450. If 300 was
  // paid early, a payment of 0 passes and can finish the repair.
  if (repair.status === 'COMPLETED' ? amount !== rest : amount < 0) refuse('付款金额错误！')
  return { repair, amount }
}

function payFromBalance(call: Call) {
  const { world, fields } = call
  const { repair, amount } = checkRepairPayment(call)
  // The client must send the number of the repaired order here, not that of the repair.
  if (fields.advOrderNo !== repair.order.number) refuse('订单编号错误！')
  if (!['STORE_CREDIT_MONEY', 'SELLER_PREPAY'].includes(fields.payType!)) refuse('不支持的支付方式！')
  const customer = { customerId: repair.order.customer.userId }
  // The payment is prepared first; calling `take` with the number of the repair yields the payment
  // to store.
  const take = preparePaymentFromBalance(world, callerOf(call), customer, { payType: fields.payType }, amount)
  addPayments(repair, take(repair.number))
}

/**
 * Checks the payment now and returns the function that records it, with the amount that was
 * checked and the time of that later call.
 */
function prepareOnline(call: Call, { payType }: { payType: string }) {
  const { repair, amount } = checkRepairPayment(call)
  return () => addPayments(repair, { payType, amount, time: call.world.now().getTime() })
}

function leaveToFinance(call: Call) {
  const { repair, amount } = checkRepairPayment(call)
  // This only notes the amount. It counts as paid when receiveRepairPayment turns it into
  // payments.
  repair.left.push({ amount, status: 'UNPAID', createdAt: call.world.now().getTime() })
}

function cancelFinancePayment(call: Call) {
  // Finance managers may cancel the open payment of any repair, other users only that of a repair
  // they ordered.
  const repair = isFinanceManager(callerOf(call))
    ? findRepair(call.world, call.fields.repairOrderNo)
    : mustHaveOrderedRepair(call)
  const left = findPaymentLeftToFinance(repair) ?? refuse('该款项已支付或已取消，请刷新重试！')
  left.status = 'CANCELED'
}

function receiveRepairPayment(call: Call) {
  const { world, fields } = call
  if (!isFinanceManager(callerOf(call))) refuse('您没有财务权限！')
  const repair = findRepair(world, fields.repairOrderNo)
  const left = findPaymentLeftToFinance(repair) ?? refuse('该款项已处理，请刷新查看！')
  const { lines, total } = readReceipt(call, 'repairOrderNo')
  // The receipt must match the open amount exactly; finance can't receive a part of it.
  if (total !== left.amount) refuse('收款金额有误，请核对！')
  const seller = findUser(world, repair.creator) ?? refuse('客户经理不存在！')
  const take = prepareArtReceipt(world, lines, seller, repair.order.customer.userId)
  // The entry is closed only after the receipt and the seller were checked. One receipt may yield
  // several payments, which are added together, so the comparison with the price sees their sum.
  left.status = 'PAID'
  addPayments(repair, ...take(repair.number))
}

export const main: Area = server => {
  const one = ['userId', 'identityType', 'repairOrderNo']
  const designer = ['designerId', 'designerName', 'designerPhone', 'designerStoreId']
  server.route('/app/artLacquer/getFwRepairInfo', { fields: one }, detail)
  server.route(
    '/app/artLacquer/addArtRepair',
    { fields: ['userId', 'identityType', 'fwOrderNo', 'repairConstructInfo', ...designer] },
    orderRepair,
  )
  server.route('/app/artLacquer/cancelArtRepair', { fields: one }, cancelRepair)
  server.route(
    '/app/artLacquer/addArtRepairWorkerInfo',
    { fields: [...one, 'repairWorkerInfo'] },
    addRepairWork,
  )

  const pay = [...one, 'payAmount']
  server.route(
    '/app/artLacquer/repairPayCredit',
    { fields: [...pay, 'payType', 'advOrderNo'] },
    payFromBalance,
  )
  server.route('/app/artLacquer/repairFinance', { fields: pay }, leaveToFinance)
  server.route('/app/artLacquer/cancelrepairUnpaid', { fields: one }, cancelFinancePayment)
  server.route(
    '/app/artLacquer/repaymentArtRepair',
    { fields: [...one, 'receiptDetails', 'allAmount'] },
    receiveRepairPayment,
  )
  // The request fields of each online way to pay. Both include payAmount, which checkRepairPayment
  // reads.
  const online = { direct: pay, allinpay: [...pay, 'payMethod', 'amountPayable?'] }
  addPaymentPaths(server, 'repair', online, prepareOnline)
}
