/*
 * Describes two lists of sample board requests for the general record list: all requests in tabs
 * by status, and finished boards to choose from. Both share the query, the key and the paging in
 * `common`, and both turn each request into a card with `requestCard`. The rights of the user are
 * read from `knownArtRights` at two moments: for the scope whenever a page is requested, but for
 * the first tab only when `sampleRequestListing` is called. The rights should therefore be loaded
 * before that call.
 */
import { proofingStatusText } from '@/artpaint/lines'
import { mayDispatch } from '@/artpaint/order'
import { listedOrderScope } from '@/artpaint/order-list'
import { siteAddressLine } from '@/artpaint/people'
import { formatServerMoment } from '@/core/texts/dates'
import { knownArtRights } from '@/core/server/feeds'
import { maskedPhone } from '@/core/texts/format'
import { me } from '@/core/user'
import type { Card } from '@/ui/document-card'
import { facts } from '@/ui/facts'
import type { Listing, ListQuestion } from '@/ui/record-list'
import { hoursInWork, type ListedRequest } from './request'
import { sampleRequestProgress } from './rights'

// The lists of requests for sample boards.

const common = {
  /** The tab is a status, or several statuses joined by commas. An empty tab asks for all requests. */
  request: ({ tab, keywords }: ListQuestion) => ({
    path: '/app/fwProofing/page/condition',
    fields: {
      ...me(),
      status: tab,
      keywords: keywords || undefined,
      type: listedOrderScope({ configArtInfo: knownArtRights() }),
    },
    size: 5,
  }),
  end: 'total',
  key: ({ proofingNo }: ListedRequest) => proofingNo,
} as const
const placeholder = '打样单号/效果单号/客户/商品'

/** Lists all requests that the user may see, in tabs by their status. */
export const sampleRequestListing = (): Listing<ListedRequest, 'order'> => ({
  ...common,
  tabs: {
    AUDIT_WAIT: '待审核',
    UNPAID: '待付款',
    TO_BE_CONFIRMED: '待确认',
    PROOFING: '打样中',
    FINISHED: '待领取',
    CLOSED: '已完成',
    'CANCELED,AUDIT_NO_PASSED': '已取消|驳回',
    '': '全部',
  },
  firstTab: mayDispatch({ configArtInfo: knownArtRights() }) ? 'TO_BE_CONFIRMED' : 'AUDIT_WAIT',
  search: { placeholder, goesOn: true },
  // Only this list links a card to its order. In `boardListing` the card serves to choose a board,
  // and the number of the order is left out.
  card: request => requestCard(request, { leadsToOrder: true }),
  empty: '暂无相关打样单',
  kind: 'board',
})

/**
 * Lists requests with finished boards, so that the user can choose a board for an effect. The list first searches for
 * the goods with this number.
 */
export const boardListing = (sku?: string): Listing<ListedRequest, 'order'> => ({
  ...common,
  title: '选择样板编号',
  tabs: { CLOSED: '已完成' },
  search: { placeholder, look: 'inSight', text: sku, goesOn: true },
  card: request => requestCard(request),
  empty: '暂无相关样板',
})

/**
 * Entries without a value become false, undefined or an empty string in the array given to
 * `facts`; only the address has a row in any case, with "-" if it is empty.
 */
function requestCard(request: ListedRequest, { leadsToOrder = false } = {}): Card<'order'> {
  const { createTime, isUrgent, confirmedTime, finishTime, customerPhone, fwOrderNo } = request
  // Undefined unless the status is `PROOFING` with a start time. It is compared with undefined
  // below because 0 is a valid result: after 50 minutes the badge says 0 hours, after 90 minutes
  // 1.
  const hours = hoursInWork(request)
  const site = siteAddressLine(request)
  // Returns a falsy value without a time. The card relies on this: `||` shows the start of the
  // work only as long as there is no finish time.
  const time = (label: string, at?: string, badge?: string, warns = false) =>
    at && { label, value: formatServerMoment('isHM', at), badge, warns }
  // `phone` keeps the full number while `shownPhone` is the text to display. They are the same
  // unless a fourth argument is given, as for the customer, whose number is masked.
  const person = (label: string, value?: string, phone?: string, shownPhone = phone) =>
    value && { label, value, phone, shownPhone }
  return {
    title: request.proofingNo,
    status: { text: proofingStatusText(request.status), state: sampleRequestProgress(request) },
    facts: facts<'order'>([
      leadsToOrder && fwOrderNo && { label: '服务单号', value: fwOrderNo, link: 'order' },
      time('申请时间', createTime, isUrgent ? '加急' : undefined, true),
      time('完成时间', finishTime) ||
        time('开始打样', confirmedTime, hours === undefined ? undefined : `已打样${hours}小时`),
      person('客户经理', request.salesConsultName, request.salesConsultPhone),
      request.customerStoreName && { label: '装饰公司', value: request.customerStoreName },
      person('客户', request.customerName, customerPhone, maskedPhone(customerPhone)),
      { label: '地址', value: site || '-', copy: Boolean(site), leads: true },
    ]),
  }
}
