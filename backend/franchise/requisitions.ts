/*
 * Serves lists and details of store requisitions and their shipments, and takes a requisition from
 * payment to approval. The lists start from the stores that the caller may see and shape the
 * matches into flat lines, while the details look up one number and pass it through
 * checkIsVisible. Payments gather on the requisition itself until it is approved. Approval first
 * replaces them with the ones it was sent, then books them through the account of the store and
 * moves the status on. After that, findUnapproved turns down further requests to change them.
 */
import type {
  ListedFranchiseOrder,
  Requisition as SentRequisition,
  FranchiseShipment as SentShipment,
} from '../../src/franchise/order'
import type { OrderState } from '../../src/franchise/states'
import type { SentVoucher } from '../../src/wallet/vouchers/submission'
import { requisitionReadyTime } from '../artpaint/designs'
import { artRightsOf } from '../artpaint/rights'
import { findBranchCompany } from '../company/company'
import { sum } from '../company/catalogue'
import { callerOf } from '../company/people'
import { addToOutbox } from '../outbox'
import { addPaymentPaths } from '../payment/phone-payments'
import { changeBalance } from '../wallet/balances'
import { dayText, isBetween, momentText, pageOf, refuse, type Area, type Call, type Fields } from '../world'
import {
  franchiseBanks,
  findRequisition,
  franchiseGoodsLine,
  requisitionGoodsTotal,
  requisitions,
  splitIntoShipments,
  requisitionTotal,
  type Requisition,
  type Shipment,
} from './orders'
import { filterStores, visibleFranchiseStores } from './stores'

const hour = 3_600_000

// Lists

/** The names of the statuses in lists. The detail of a requisition sends the codes. */
const stateTexts: Record<OrderState, string> = {
  DRAFT: '保存',
  UNPAID: '待付款',
  AUDIT_WAIT: '待审核',
  PENDING_ALLOCATED: '待分配',
  SHIPMENT_ING: '出货中',
  PENDING_CONFIRM: '待确认',
  CONTAINED: '已揽货',
  PENDING_SHIPMENT: '待发货',
  PENDING_RECEIVED: '待签收',
  PIECE_CANCELED: '部分取消',
  FINISHED: '已完成',
  CANCELING: '取消中',
  CANCELED: '已取消',
}

/** The list that also shows the credit of a seller has its own codes for the statuses. */
const statusesByCode: Record<string, OrderState[]> = {
  add: ['DRAFT', 'UNPAID'],
  audit: ['AUDIT_WAIT'],
  auditing: ['PENDING_ALLOCATED'],
  pass: ['SHIPMENT_ING', 'FINISHED'],
  fail: ['PIECE_CANCELED'],
  cancel: ['CANCELED'],
}

/**
 * A code from statusesByCode stands for its whole group, and any other value is compared as a
 * status itself: 'add' matches DRAFT and UNPAID, 'UNPAID' matches just UNPAID.
 */
const hasStatus = (status: OrderState, tab = '') => (statusesByCode[tab] ?? [tab]).includes(status)

/**
 * Both lists start here. Status, number and paging stay in the chosen fields, but filterStores
 * ignores them, so the routes apply them afterwards.
 */
function findRequisitions(call: Call) {
  const { companyFlags, startTime, endTime, ...chosen } = call.fields
  const stores = filterStores(visibleFranchiseStores(call), chosen)
  return requisitions(call.world).filter(({ store, placedAt, lines }) => {
    // One matching line is enough to keep the whole requisition. Without companyFlags nothing
    // matches here, which is why the condition below lets everything through in that case.
    const isOfLine = lines.some(line => companyFlags?.includes(franchiseGoodsLine(line).companyFlag!))
    const isInTime = isBetween(momentText(placedAt), startTime, endTime)
    return stores.includes(store) && isInTime && (!companyFlags || isOfLine)
  })
}

const commonFields = ({ store, orderType, remarks }: Requisition): ListedFranchiseOrder => ({
  storeName: store.name,
  orderType,
  managerName: store.manager.name,
  receiver: store.receiver,
  remarks,
})

const listedRequisition = (one: Requisition): ListedFranchiseOrder => ({
  ...commonFields(one),
  status: stateTexts[one.status],
  mainPurchaseNo: one.number,
  orderAmountSubtotal: requisitionTotal(one),
  submitTime: one.placedAt,
  receiveTime: requisitionReadyTime(one),
})

/**
 * The goods total covers the lines of this shipment alone, while store, manager and remarks come
 * from its requisition. The shipment time is calculated, not recorded: a split at 10:00 gives
 * 10:00 on the next day, whatever the status.
 */
const listedShipment = (main: Requisition, { number, status, ...one }: Shipment): ListedFranchiseOrder => ({
  ...commonFields(main),
  status: stateTexts[status],
  subPurchaseNo: number,
  subOrderTotalprice: requisitionGoodsTotal(one.lines),
  freight: one.freight,
  whName: warehouseName(main),
  createTime: one.splitAt,
  shipmentTime: one.splitAt + 24 * hour,
})

const warehouseName = ({ store }: Requisition) => `${findBranchCompany(store.company).name}仓库`

// Details

/** Refuses a requisition if the user may not see its store. Staff who look after designs may see all requisitions. */
function checkIsVisible(call: Call, { store }: Requisition) {
  // The comparison is by object identity, so a requisition must hold the very store object that
  // franchiseStores contains; a copy with the same id would be refused.
  if (!visibleFranchiseStores(call).includes(store) && !artRightsOf(call).showJmsData)
    refuse('您没有权限查看该订单！')
}

const payTypes = ['POS', 'TRANSFER_ACCOUNTS', 'CASH', 'SCAN_CODE', 'T_WE_CHAT', 'T_ALIPAY']

function requisitionDetail(call: Call): SentRequisition {
  const one = findRequisition(call.world, call.fields.mainPurchaseNo)
  checkIsVisible(call, one)
  // The time of payment appears after approval and is that of the last payment in the list. Each
  // payment gets the number of its requisition, which replacePayments demands when the payments
  // are sent back. For the order type 货返单 the whole total counts as rebate, otherwise 0.
  return {
    mainPurchaseNo: one.number,
    status: one.status,
    orderType: one.orderType,
    structureName: findBranchCompany(one.store.company).name,
    submitTime: one.placedAt,
    payUpTime: isUnapproved(one) ? undefined : one.payments.at(-1)?.payTime,
    receiveTime: requisitionReadyTime(one),
    mainOrderTotalprice: requisitionTotal(one),
    totalGoodsprice: requisitionGoodsTotal(one.lines),
    promotionDiscount: one.discount,
    stPreDeposit: one.fromDeposit,
    rebateMoney: one.orderType === '货返单' ? requisitionTotal(one) : 0,
    phMainGoodsInfoVOList: one.lines.map(franchiseGoodsLine),
    phMainPaymentInformationList: one.payments.map(payment => ({ ...payment, mainPurchaseNo: one.number })),
    subPurchaseNoList: one.shipments.map(({ number, splitAt, lines }) => ({
      subPurchaseNo: number,
      createTime: splitAt,
      totalPrice: requisitionGoodsTotal(lines),
    })),
    bankVOList: franchiseBanks.map(code => ({ code })),
    paymentTypes: payTypes,
  }
}

/**
 * The states that have reached each step. Each set lies within the one before it, so the steps of
 * a shipment are always an unbroken run from the first: CONTAINED has two, PENDING_CONFIRM none.
 * shipmentDetail derives times from the positions, so the order matters.
 */
const steps: [status: OrderState[], describe: string, logisticsType: string][] = [
  [['PENDING_SHIPMENT', 'CONTAINED', 'PENDING_RECEIVED', 'FINISHED'], '仓库已接单，正在备货', '备货'],
  [['CONTAINED', 'PENDING_RECEIVED', 'FINISHED'], '商品已装车出库', '出库'],
  [['FINISHED'], '门店已签收', '签收'],
]

function shipmentDetail(call: Call): SentShipment {
  const number = call.fields.subPurchaseNo
  const isThis = (one: Shipment) => one.number === number
  // A shipment is found through its requisition, because the store that decides on visibility is
  // known only there.
  const main =
    requisitions(call.world).find(({ shipments }) => shipments.some(isThis)) ?? refuse('出货单不存在！')
  // The requisition was chosen by this same test, so the search finds a shipment.
  const one = main.shipments.find(isThis)!
  checkIsVisible(call, main)
  const done = steps.filter(([states]) => states.includes(one.status))
  // More than one step means that the goods have left the warehouse, one hour after the split. The
  // steps are an hour apart too: for a FINISHED shipment split at 10:00 they are 10:00, 11:00 and
  // 12:00, sent with the latest first.
  return {
    subPurchaseNo: one.number,
    mainPurchaseNo: main.number,
    subStatus: stateTexts[one.status],
    orderType: main.orderType,
    realShipmentTime: done.length > 1 ? one.splitAt + hour : undefined,
    freightTime: done.length > 1 ? one.splitAt + hour : undefined,
    splitTime: one.splitAt,
    subOrderTotalprice: requisitionGoodsTotal(one.lines),
    orderAmountSubtotal: requisitionTotal(main),
    freight: one.freight,
    maSubOrderDeliveryInfoVO: {
      phSubDeliveryDetailsDOList: done
        .map(([, describe, logisticsType], place) => ({
          describe,
          logisticsType,
          createTime: one.splitAt + place * hour,
        }))
        .toReversed(),
    },
    phSubGoodsInfoVOList: one.lines.map(franchiseGoodsLine),
  }
}

// Payments

const isUnapproved = ({ status }: Requisition) => ['DRAFT', 'UNPAID', 'AUDIT_WAIT'].includes(status)

/**
 * Guards every change to payments. Approval sets PENDING_ALLOCATED, so a repeated approval is
 * refused here and the same payments are not booked twice.
 */
function findUnapproved({ world, fields }: Call) {
  const one = findRequisition(world, fields.mainPurchaseNo)
  return isUnapproved(one) ? one : refuse('该要货单已审核，请刷新查看！')
}

/** Payments that the request lacks are removed. */
function replacePayments({ world, fields }: Call, one: Requisition) {
  if (fields.type !== 'AUDIT') refuse('操作类型错误')
  // A copy, because matched payments are taken out of it below. The requisition gets its new list
  // only once every entry has passed, so a refusal midway leaves the old payments in place.
  const before = [...one.payments]
  one.payments = (JSON.parse(fields.paymentInformation!) as SentVoucher[]).map(entry => {
    const { mainPurchaseNo, payType, posNumber, beneficiaryBank, money, payTime, remark, photoUrl } = entry
    if (mainPurchaseNo !== one.number) refuse('凭证不属于此要货单')
    // Written as a negation so that an amount that is not a number is refused along with negative
    // ones. Zero is accepted.
    if (!payTime || !(Number(money) >= 0)) refuse('请完善凭证信息')
    // The request gives just the day of a payment, so one recorded at 14:30 matches by its day.
    // The POS number, bank and remark are not compared and can therefore be edited without losing
    // the match.
    const known = before.findIndex(
      payment =>
        payment.payType === payType &&
        dayText(payment.payTime!) === payTime &&
        Number(payment.money) === Number(money) &&
        (payment.photoUrl ?? '') === photoUrl,
    )
    // Taking the match out lets two equal vouchers claim two different payments. Without a match
    // the index is -1, which would remove the last payment if the count were not 0.
    const [same] = before.splice(known, known < 0 ? 0 : 1)
    const noted = { payType, posNumber, beneficiaryBank, remark, photoUrl, money: Number(money) }
    // The order of the spreads decides: a known payment keeps its id and exact time, a new one
    // gets a fresh id and midnight of its day, and the noted values win over both.
    return { id: world.nextId(), payTime: Date.parse(`${payTime} 00:00`), ...same, ...noted }
  })
}

/** The payments first go into the account of the store, and then pay the order. */
function approveRequisition({ world }: Call, one: Requisition) {
  const account = `store ${one.store.id}` as const
  const common = { orderNumber: one.number }
  // Each payment is booked on its own, then one sum is taken off: payments of 300 and 200 give
  // +300, +200 and -500, which leaves the balance as it was.
  for (const { payType, money, beneficiaryBank, posNumber, photoUrl } of one.payments)
    changeBalance(world, account, Number(money), {
      ...common,
      type: '充值',
      payType,
      requisition: { changeOrderType: 'JMS', isView: true, beneficiaryBank, posNumber, photoUrl },
    })
  one.fromDeposit = sum(one.payments.map(({ money }) => money))
  // Without payments, or with zero amounts alone, there is nothing to take off and no entry is
  // made.
  if (one.fromDeposit)
    changeBalance(world, account, -one.fromDeposit, {
      ...common,
      type: '订单消费',
      requisition: { changeOrderType: 'JMS' },
    })
  one.status = 'PENDING_ALLOCATED'
  // Splitting is left to the action of this message. Until it runs, the requisition stays at
  // PENDING_ALLOCATED and gets no shipments from here.
  addToOutbox(world, `要货单 ${one.number} 已审核，等待分配`, {
    分两批出货() {
      splitIntoShipments(one, world.now().getTime(), 'PENDING_SHIPMENT', 'PENDING_CONFIRM')
      one.status = 'SHIPMENT_ING'
    },
  })
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  const chosen = ['structureCode', 'empIds', 'storeIds', 'status', 'info', 'page', 'size']
  const fields = [...who, ...chosen, 'startTime?', 'endTime?']
  const page = (all: ListedFranchiseOrder[], sent: Fields) => pageOf(all, sent, 'pages')

  server.route('/app/jms/order/get/main/order/list', { fields: [...fields, 'companyFlags?'] }, call => {
    const { status, info = '' } = call.fields
    const own = findRequisitions(call).filter(
      one => hasStatus(one.status, status) && one.number.includes(info),
    )
    return page(own.map(listedRequisition), call.fields)
  })
  server.route('/app/jms/order/get/sub/order/list', { fields }, call => {
    const { status, info = '' } = call.fields
    // Status and number are tested on each shipment, but the stores and the period on its
    // requisition: the period concerns the time of the order, not of the split.
    const own = findRequisitions(call).flatMap(main =>
      main.shipments
        .filter(one => hasStatus(one.status, status) && one.number.includes(info))
        .map(one => listedShipment(main, one)),
    )
    return page(own, call.fields)
  })
  server.route(
    '/app/jms/order/get/main/order/detail',
    { fields: [...who, 'mainPurchaseNo'] },
    requisitionDetail,
  )
  server.route('/app/jms/order/get/sub/order/detail', { fields: [...who, 'subPurchaseNo'] }, shipmentDetail)

  const paid = [...who, 'mainPurchaseNo', 'amount', 'remarks', 'payMethod']
  // The checks run first and the payment is recorded only when the returned function is called.
  // The status stays the same; submitting the payments changes it.
  addPaymentPaths(server, 'JMSOrder', { direct: paid, allinpay: paid }, (call, { topUpType: payType }) => {
    const { world } = call
    const money = Number(call.fields.amount)
    const one = findUnapproved(call)
    if (!(money > 0)) refuse('付款金额错误')
    return () => one.payments.push({ id: world.nextId(), payType, money, payTime: world.now().getTime() })
  })

  // The fields of two requests: one submits the payments of a requisition to finance, the other is the approval by
  // finance. Each contains all payments, with their pictures.
  const sent = [...who, 'mainPurchaseNo', 'type', 'paymentInformation']
  // The status comes last, since replacePayments may still refuse. Payments can be submitted again
  // while the requisition waits in AUDIT_WAIT.
  server.route('/app/jms/order/submit/credentials/order', { fields: sent }, call => {
    const one = findUnapproved(call)
    checkIsVisible(call, one)
    replacePayments(call, one)
    one.status = 'AUDIT_WAIT'
  })
  server.route('/app/jms/order/check/main/order', { fields: sent }, call => {
    const { postType, positionType = '' } = callerOf(call).user
    const one = findUnapproved(call)
    checkIsVisible(call, one)
    // Both conditions must hold. A user without a position type counts as '' and is refused.
    if (postType !== 'FUNCTIONAL_POSITION' || !['DDZY', 'CWJL'].includes(positionType))
      refuse('您没有审核权限！')
    // The approver's list replaces the stored one before the booking, so the amounts booked are
    // those in this request.
    replacePayments(call, one)
    approveRequisition(call, one)
  })
}
