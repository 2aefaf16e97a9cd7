import { proofingStatusText } from '@/artpaint/lines'
import type { CardHead } from '@/artpaint/order-card'
import { sightInLists } from '@/artpaint/order-list'
import { siteLine } from '@/artpaint/people'
import { shortenedMoment } from '@/core/dates'
import { knownArtRights } from '@/core/feeds'
import { maskedPhone } from '@/core/format'
import { post, type Page } from '@/core/request'
import { me } from '@/core/user'
import { facts } from '@/ui/facts'
import { hoursInWork, type ListedRequest } from './request'

// Requests for sample boards in lists.

/** In one state or in several, joined by commas; without any, in all. */
export const findRequests = (status: string, page: number, keywords: string) =>
  post<Page<ListedRequest> | undefined>('/app/fwProofing/page/condition', {
    ...me(),
    page,
    size: 5,
    status,
    keywords: keywords || undefined,
    type: sightInLists({ configArtInfo: knownArtRights() }),
  })

export const requestHead = ({ proofingNo, status }: ListedRequest): CardHead => ({
  title: proofingNo,
  state: proofingStatusText(status),
})

export function requestFacts(request: ListedRequest) {
  const { createTime, isUrgent, confirmedTime, finishTime, customerPhone } = request
  const hours = hoursInWork(request)
  const site = siteLine(request)
  const time = (label: string, at?: string, badge?: string) =>
    at && { label, value: shortenedMoment('isHM', at), badge }
  const person = (label: string, value?: string, phone?: string, shownPhone = phone) =>
    value && { label, value, phone, shownPhone }
  return facts([
    time('申请时间', createTime, isUrgent ? '加急' : undefined),
    time('完成时间', finishTime) ||
      time('开始打样', confirmedTime, hours === undefined ? undefined : `已打样${hours}小时`),
    person('客户经理', request.salesConsultName, request.salesConsultPhone),
    request.customerStoreName && { label: '装饰公司', value: request.customerStoreName },
    person('客户', request.customerName, customerPhone, maskedPhone(customerPhone)),
    { label: '地址', value: site || '-', copy: Boolean(site) },
  ])
}
