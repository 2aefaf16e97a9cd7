/*
 * Turns a requisition or a shipment, as the server sends it, into the cards, amount rows and
 * logistics steps of its page. These are pure functions without shared state: the caller passes a
 * loaded order and gets data to display. Times and numbers that are absent become a dash, so a row
 * keeps its place.
 */
import { dateOnly, formatKnownMoment } from '@/core/texts/dates'
import { billRow } from '@/ui/bill-rows'
import type { Card } from '@/ui/document-card'
import { facts } from '@/ui/facts'
import type { Requisition, FranchiseShipment } from './order'
import { orderStateBadge } from './states'

// What the pages of a requisition and of a shipment show, except goods and payments.

const timeText = (time?: number) => formatKnownMoment(time, 'isHMS') || '-'
/**
 * The dash stands in whenever dateOnly gives an empty result.
 */
export const dateOrDash = (time?: number) => dateOnly(time) || '-'

/**
 * The ordinary type "要货单" gets no badge, nor does an order without a type. "赠品单", for example,
 * gives one badge.
 */
const typeBadges = (orderType?: string) => (orderType && orderType !== '要货单' ? [orderType] : [])

/**
 * The time of payment has a row only once it is known, while the other two rows stay and show a
 * dash.
 */
export const requisitionCard = (order: Requisition): Card => ({
  title: order.mainPurchaseNo,
  badges: typeBadges(order.orderType),
  status: orderStateBadge('要货单', order.status),
  facts: facts([
    { label: '提交时间', value: timeText(order.submitTime) },
    order.payUpTime && { label: '付款时间', value: timeText(order.payUpTime) },
    { label: '预计提货', value: dateOrDash(order.receiveTime) },
  ]),
})

/**
 * The amounts are shown as they were sent. Nothing is added up here, so the total doesn't depend
 * on the rows above it.
 */
export const requisitionAmounts = (order: Requisition) => [
  billRow('商品金额', order.totalGoodsprice),
  billRow('促销优惠', order.promotionDiscount),
  billRow('产品券优惠', order.productCouponDiscount),
  billRow('订单金额', order.mainOrderTotalprice, { isTotal: true }),
]

/** A gift costs nothing, so it has no payments. */
export const accountPaymentRows = ({ orderType, stPreDeposit, rebateMoney }: Requisition) =>
  orderType === '赠品单'
    ? []
    : [billRow('门店预存款支付', stPreDeposit), billRow('货返账户支付', rebateMoney)]

/**
 * The link needs both the caller's consent and a number; otherwise the number or the dash is plain
 * text. The value shown is shortened, so whoever follows the link must take the full number from
 * the shipment.
 */
export const franchiseShipmentCard = (
  shipment: FranchiseShipment,
  linksToRequisition: boolean,
): Card<'requisition'> => ({
  title: shipment.subPurchaseNo,
  badges: typeBadges(shipment.orderType),
  status: orderStateBadge('出货单', shipment.subStatus),
  facts: facts<'requisition'>([
    {
      label: '要货单号',
      value: shortFranchiseOrderNumber(shipment.mainPurchaseNo) || '-',
      link: linksToRequisition && shipment.mainPurchaseNo ? 'requisition' : undefined,
    },
    { label: '拆单日期', value: dateOrDash(shipment.splitTime) },
    { label: '运费付款', value: dateOrDash(shipment.freightTime) },
    { label: '出货日期', value: dateOrDash(shipment.realShipmentTime) },
  ]),
})

/**
 * The first row is the price of the whole requisition, which can be split into several shipments,
 * so the rows don't add up to the total.
 */
export const shipmentAmounts = (shipment: FranchiseShipment) => [
  billRow('要货单金额', shipment.orderAmountSubtotal),
  billRow('出货金额', shipment.subOrderTotalprice, { isTotal: true }),
  billRow('运费', shipment.freight),
]

/** The newest step comes first: the server sends them in this order. */
export const logisticsSteps = ({ maSubOrderDeliveryInfoVO }: FranchiseShipment) =>
  (maSubOrderDeliveryInfoVO?.phSubDeliveryDetailsDOList ?? []).map(({ createTime, ...step }) => ({
    ...step,
    createTime: timeText(createTime),
  }))

/** Shortens the number of an order to its first three and last six characters. */
export const shortFranchiseOrderNumber = (number = '') =>
  number.length < 9 ? number : `${number.slice(0, 3)}***${number.slice(-6)}`
