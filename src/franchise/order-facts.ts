import { dateOnly, knownMoment } from '@/core/texts/dates'
import { row } from '@/ui/bill-rows'
import type { Card } from '@/ui/document-card'
import { facts } from '@/ui/facts'
import type { Requisition, Shipment } from './order'
import { stateOf } from './states'

// What the pages of a requisition and of a shipment tell, beside goods and payments.

const timeText = (time?: number) => knownMoment(time, 'isHMS') || '-'
export const dateText = (time?: number) => dateOnly(time) || '-'

/** What is not paid for as usual: returned goods and gifts. */
const badges = (orderType?: string) => (orderType && orderType !== '要货单' ? [orderType] : [])

export const requisitionCard = (order: Requisition): Card => ({
  title: order.mainPurchaseNo,
  badges: badges(order.orderType),
  status: stateOf('要货单', order.status),
  facts: facts([
    { label: '提交时间', value: timeText(order.submitTime) },
    order.payUpTime && { label: '付款时间', value: timeText(order.payUpTime) },
    { label: '预计提货', value: dateText(order.receiveTime) },
  ]),
})

export const requisitionAmounts = (order: Requisition) => [
  row('商品金额', order.totalGoodsprice),
  row('促销优惠', order.promotionDiscount),
  row('产品券优惠', order.productCouponDiscount),
  row('订单金额', order.mainOrderTotalprice, { isTotal: true }),
]

/** From the accounts of the store. A gift costs nothing. */
export const accountPayments = ({ orderType, stPreDeposit, rebateMoney }: Requisition) =>
  orderType === '赠品单' ? [] : [row('门店预存款支付', stPreDeposit), row('货返账户支付', rebateMoney)]

/** `leads`: from here the user gets to the requisition. */
export const shipmentCard = (shipment: Shipment, leads: boolean): Card<'requisition'> => ({
  title: shipment.subPurchaseNo,
  badges: badges(shipment.orderType),
  status: stateOf('出货单', shipment.subStatus),
  facts: facts<'requisition'>([
    {
      label: '要货单号',
      value: shortNumber(shipment.mainPurchaseNo) || '-',
      link: leads && shipment.mainPurchaseNo ? 'requisition' : undefined,
    },
    { label: '拆单日期', value: dateText(shipment.splitTime) },
    { label: '运费付款', value: dateText(shipment.freightTime) },
    { label: '出货日期', value: dateText(shipment.realShipmentTime) },
  ]),
})

export const shipmentAmounts = (shipment: Shipment) => [
  row('要货单金额', shipment.orderAmountSubtotal),
  row('出货金额', shipment.subOrderTotalprice, { isTotal: true }),
  row('运费', shipment.freight),
]

/** The newest first, as the server sends them. */
export const stepsOf = ({ maSubOrderDeliveryInfoVO }: Shipment) =>
  (maSubOrderDeliveryInfoVO?.phSubDeliveryDetailsDOList ?? []).map(({ createTime, ...step }) => ({
    ...step,
    createTime: timeText(createTime),
  }))

/** How an order names another one that belongs to it. */
export const shortNumber = (number = '') =>
  number.length < 9 ? number : `${number.slice(0, 3)}***${number.slice(-6)}`
