import { listIn } from '@/core/server/answers'
import { knownMoment } from '@/core/texts/dates'
import type { ArtRights } from '@/core/server/feeds'
import { yuan, type Amount } from '@/core/texts/format'
import { post, type Page } from '@/core/server/request'
import { companyNamed } from '@/core/rules'
import { me } from '@/core/user'
import type { Card } from '@/ui/document-card'
import { facts } from '@/ui/facts'
import type { Listing, ListQuestion } from '@/ui/record-list'
import type { ArtPaintOrder } from '../order'
import { artListing, artRequest, nothingFound } from '../order-list'
import { isServedByShowroom, peopleFacts, type Parties } from '../people'
import { isRepairPayment, type PaymentOpener, type PaymentRow } from './payment'

// The payments that were left to finance or to the boss of a franchise store.

export interface ListedPayment
  extends
    PaymentRow,
    Omit<Parties, 'placed' | 'home' | 'structureCode'>,
    // The store and who serves the customer there; his own store and his manager there.
    Pick<
      ArtPaintOrder,
      'storeName' | 'empName' | 'empNamePhone' | 'gstoreName' | 'gempName' | 'gempNamePhone'
    > {
  /** Milliseconds. */
  createTime?: number
  /** Of the whole order, or of the repair. */
  orderPrice?: Amount
  /** What this step comes to; below zero it is paid back. */
  amountPayable?: Amount
  salesNumber?: string
  shippingAddress?: string
  /** Who sold it. */
  salesName?: string
  salesPhone?: string
}

type Tab = PaymentOpener['qdrActive']

export const tabs: Record<string, Tab> = { UNPAID: '待处理', PAID: '已处理', CANCELED: '已取消' }

const requestFor = (configArtInfo: ArtRights | undefined, { tab, keywords }: ListQuestion) => ({
  ...artRequest('/app/artLacquer/unpaid/page/condition', {
    ...me(),
    fwOrderUnpaidStatus: tab,
    keywords,
    // Finance sees all payments, anybody else those that have to do with him.
    type: configArtInfo?.unpaidinfo ? 'a' : 'b',
  }),
  as: 'query' as const,
})

/** The same order can have a payment of each kind. */
export const keyOf = ({ orderNumber, orderType }: PaymentRow) => orderNumber && `${orderNumber} ${orderType}`

/** Whether a payment still stands among those to be handled. */
export async function isWaiting({ orderItem, configArtInfo }: PaymentOpener) {
  const question = { tab: 'UNPAID', keywords: orderItem.orderNumber }
  const { path, fields, size, ...options } = requestFor(configArtInfo, question)
  const found = await post<Page<ListedPayment> | undefined>(path, { ...fields, page: 1, size }, options)
  return listIn(found?.list ?? []).some(row => keyOf(row) === keyOf(orderItem))
}

export const paymentListing = (configArtInfo?: ArtRights): Listing<ListedPayment> => ({
  ...artListing,
  title: '效果收退款订单',
  tabs,
  search: { placeholder: '输入单号' },
  request: question => requestFor(configArtInfo, question),
  end: undefined,
  key: keyOf,
  card: paymentCard,
  ...nothingFound('用尽了洪荒之力，也没有找到相关效果订单哦！'),
})

type Priced = Pick<ListedPayment, 'amountPayable' | 'fwOrderUnpaidStatus'>

const isPaidBack = ({ amountPayable }: Priced) => Number(amountPayable) < 0

/** How far the payment is. Of a cancelled one the server says so itself. */
export function stateText(payment: Priced, tab: string) {
  if (tab === 'UNPAID') return isPaidBack(payment) ? '待退款' : '待付款'
  if (tab === 'PAID') return isPaidBack(payment) ? '已退款' : '已付款'
  return payment.fwOrderUnpaidStatus || '-'
}

const partiesOf = (payment: ListedPayment): Parties => ({
  ...payment,
  structureCode: companyNamed(payment.structureName),
  placed: isServedByShowroom(payment)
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
      text: stateText(payment, tab),
      state: isPaidBack(payment) ? 'refund' : tab === 'UNPAID' ? 'act' : 'over',
    },
    facts: facts([
      { label: '下单日期', value: knownMoment(createTime, 'isHMS') || '-' },
      { label: isRepair ? '修补单号' : '门店单号', value: orderNumber },
      !isRepair && { label: '销货单号', value: payment.salesNumber || '-' },
      { label: isRepair ? '修补金额' : '订单总价', value: yuan(orderPrice) },
      { label: isPaidBack(payment) ? '应退金额' : '应付金额', value: yuan(amountPayable), marked: true },
      { label: '公司名称', value: payment.structureName || '-' },
      ...peopleFacts(partiesOf(payment), { masked: true }),
      { label: '地址', value: payment.shippingAddress || '-', leads: true },
    ]),
  }
}
