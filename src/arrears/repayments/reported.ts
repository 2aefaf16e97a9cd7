import { yuanAsReceived } from '@/core/server/answers'
import { maskedPhone, maskedOrderNumber, type Amount } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { hasCustomerOfOtherSeller } from '@/orders/facts'
import type { Listing } from '@/ui/record-list'

/** A driver's report that a customer has paid less than was due. The store decides whether the rest becomes a debt. */
export interface ReportedArrears {
  id: number
  orderNumber: string
  /** The state in Chinese. It is '审核通过' if the rest has become a debt. */
  status?: string
  customerName?: string
  customerPhone?: string
  /** False if the customer belongs to another customer manager. */
  ascriptionSeller?: boolean
  deliveryName?: string
  deliveryPhone?: string
  orderMoney?: Amount
  arrearsMoney?: Amount
  /** The amount that the driver had to collect. */
  agencyMoney?: Amount
  /** The amount that the driver has received. */
  realMoney?: Amount
  paymentMethod?: string
  createTime?: string
}

const auditStamp = (text: string) => ({
  text,
  colour: text === '审核通过' ? 'var(--van-green)' : 'var(--van-danger-color)',
})

export const reportedListing: Listing<ReportedArrears> = {
  title: '欠款审核',
  tabs: { auditing: '待审核', audited: '已审核' },
  request: ({ tab }) => ({ path: `/app/seller/arrearsAudit/${tab}/list`, fields: me(), size: 10 }),
  key: ({ id }) => id,
  card: (one, tab) => ({
    title: `订单编号：${maskedOrderNumber(one.orderNumber)}`,
    status: one.status && (tab === 'auditing' ? { text: one.status, state: 'act' } : auditStamp(one.status)),
    facts: [
      {
        label: '会员',
        value: one.customerName || '--',
        leads: true,
        phone: maskedPhone(one.customerPhone, hasCustomerOfOtherSeller(one)),
      },
      { label: '配送员', value: one.deliveryName || '--', phone: one.deliveryPhone },
      {
        label: '应付金额',
        value: yuanAsReceived(one.orderMoney),
        beside: { label: '欠款金额', value: yuanAsReceived(one.arrearsMoney), decides: tab === 'auditing' },
      },
      {
        label: '代收金额',
        value: yuanAsReceived(one.agencyMoney),
        beside: { label: '实收金额', value: yuanAsReceived(one.realMoney) },
      },
      { label: '支付方式', value: one.paymentMethod || '无' },
      { label: '申请日期', value: one.createTime?.slice(0, 19) ?? '' },
    ],
  }),
  empty: '暂无数据',
  kind: 'order',
}

export const auditReportedArrears = (arrearsAuditId: number, result: boolean) =>
  post('/app/seller/arrearsAudit/audit', { ...me(), arrearsAuditId, result })
