import { parseList } from '@/core/server/answers'
import { formatKnownMoment } from '@/core/texts/dates'
import type { ArtRights } from '@/core/server/feeds'
import { yuan, type Amount } from '@/core/texts/format'
import { post, type ListPage } from '@/core/server/request'
import { zhengzhouCodeByName } from '@/core/rules'
import { me } from '@/core/user'
import type { Card } from '@/ui/document-card'
import { facts } from '@/ui/facts'
import type { Listing, ListQuestion } from '@/ui/record-list'
import type { ArtPaintOrder } from '../order'
import { artListDefaults, artListRequest, emptyListTexts } from '../order-list'
import { isShowroomOrderOfOthers, peopleFacts, type OrderParties } from '../people'
import { isRepairPayment, type PaymentOpener, type PaymentRow } from './payment'

// The list of payments that customer managers have left to finance or to the boss of a franchise store.

export interface ListedPayment
  extends
    PaymentRow,
    Omit<OrderParties, 'placed' | 'home' | 'structureCode'>,
    // The store of the order and the customer's own store, each with its seller.
    Pick<
      ArtPaintOrder,
      'storeName' | 'empName' | 'empNamePhone' | 'gstoreName' | 'gempName' | 'gempNamePhone'
    > {
  /** The time in milliseconds. */
  createTime?: number
  /** The total of the whole order or of the repair. */
  orderPrice?: Amount
  /** The amount of this payment. A refund is negative. */
  amountPayable?: Amount
  salesNumber?: string
  shippingAddress?: string
  /** The employee who sold the order. */
  salesName?: string
  salesPhone?: string
}

type Tab = PaymentOpener['qdrActive']

export const paymentTabs: Record<string, Tab> = { UNPAID: '待处理', PAID: '已处理', CANCELED: '已取消' }

const paymentListRequest = (configArtInfo: ArtRights | undefined, { tab, keywords }: ListQuestion) => ({
  ...artListRequest('/app/artLacquer/unpaid/page/condition', {
    ...me(),
    fwOrderUnpaidStatus: tab,
    keywords,
    // Finance asks for all payments (`a`), other users ask for their own (`b`).
    type: configArtInfo?.unpaidinfo ? 'a' : 'b',
  }),
  as: 'query' as const,
})

/** The number isn't enough: one order can have a payment of each type. */
export const paymentKey = ({ orderNumber, orderType }: PaymentRow) =>
  orderNumber && `${orderNumber} ${orderType}`

/** Asks the server whether the payment is still in the list of those to be settled. */
export async function isStillPending({ orderItem, configArtInfo }: PaymentOpener) {
  const question = { tab: 'UNPAID', keywords: orderItem.orderNumber }
  const { path, fields, size, ...options } = paymentListRequest(configArtInfo, question)
  const found = await post<ListPage<ListedPayment> | undefined>(path, { ...fields, page: 1, size }, options)
  return parseList(found?.list ?? []).some(row => paymentKey(row) === paymentKey(orderItem))
}

export const paymentListing = (configArtInfo?: ArtRights): Listing<ListedPayment> => ({
  ...artListDefaults,
  title: '效果收退款订单',
  tabs: paymentTabs,
  search: { placeholder: '输入单号' },
  request: question => paymentListRequest(configArtInfo, question),
  end: undefined,
  key: paymentKey,
  card: paymentCard,
  ...emptyListTexts('用尽了洪荒之力，也没有找到相关效果订单哦！'),
})

type ListedAmount = Pick<ListedPayment, 'amountPayable' | 'fwOrderUnpaidStatus'>

const isRefund = ({ amountPayable }: ListedAmount) => Number(amountPayable) < 0

/** For a cancelled payment, the server sends the text. */
export function paymentStateText(payment: ListedAmount, tab: string) {
  if (tab === 'UNPAID') return isRefund(payment) ? '待退款' : '待付款'
  if (tab === 'PAID') return isRefund(payment) ? '已退款' : '已付款'
  return payment.fwOrderUnpaidStatus || '-'
}

const listedParties = (payment: ListedPayment): OrderParties => ({
  ...payment,
  structureCode: zhengzhouCodeByName(payment.structureName),
  placed: isShowroomOrderOfOthers(payment)
    ? { store: payment.storeName, name: payment.empName, phone: payment.empNamePhone }
    : { store: payment.storeName, name: payment.salesName, phone: payment.salesPhone },
  home: { store: payment.gstoreName, name: payment.gempName, phone: payment.gempNamePhone },
})

function paymentCard(payment: ListedPayment, tab: string): Card {
  const { orderNumber, orderPrice, amountPayable, createTime } = payment
  const isRepair = isRepairPayment(payment)
  return {
    badges: payment.orderTypeDesc
      ? [{ text: payment.orderTypeDesc, colour: 'var(--van-danger-color)', isFramed: true }]
      : [],
    status: {
      text: paymentStateText(payment, tab),
      state: isRefund(payment) ? 'refund' : tab === 'UNPAID' ? 'act' : 'over',
    },
    facts: facts([
      { label: '下单日期', value: formatKnownMoment(createTime, 'isHMS') || '-' },
      { label: isRepair ? '修补单号' : '门店单号', value: orderNumber },
      !isRepair && { label: '销货单号', value: payment.salesNumber || '-' },
      { label: isRepair ? '修补金额' : '订单总价', value: yuan(orderPrice) },
      { label: isRefund(payment) ? '应退金额' : '应付金额', value: yuan(amountPayable), marked: true },
      { label: '公司名称', value: payment.structureName || '-' },
      ...peopleFacts(listedParties(payment), { masked: true }),
      { label: '地址', value: payment.shippingAddress || '-', leads: true },
    ]),
  }
}
