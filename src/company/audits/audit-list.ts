import { money } from '@/buying/lines'
import { isUnmoved } from '@/buying/passed-audits'
import { withNumbers } from '@/core/server/answers'
import { yuan } from '@/core/texts/format'
import { pendingAudits, refreshPendingAudits } from '@/core/server/feeds'
import { facts } from '@/ui/facts'
import type { Listing } from '@/ui/record-list'
import type { State } from '@/ui/status-text'
import { auditRequest, auditStatuses, type AuditStatus, type ListedAudit, type Reader } from './audits'

const statuses: Record<string, AuditStatus> = { waiting: 1, passed: 2, cancelled: 3 }

/** A pending list waits for the project manager. */
export const stateOf = (status: AuditStatus, reader: Reader): State =>
  status > 1 ? 'over' : reader === 'manager' ? 'act' : 'busy'

export const auditListing = (reader: Reader): Listing<ListedAudit> => ({
  title: reader === 'manager' ? '料单审核' : '料单申请',
  tabs: {
    all: '全部',
    /** With how many there are: the user sees it in the other tabs, too. */
    get waiting() {
      const count = reader === 'manager' && pendingAudits.value
      return count ? `${auditStatuses[1]}(${count})` : auditStatuses[1]
    },
    passed: auditStatuses[2],
    cancelled: auditStatuses[3],
  },
  request({ tab }) {
    if (reader === 'manager') refreshPendingAudits()
    return auditRequest(reader, statuses[tab] ?? '')
  },
  key: ({ auditNo }) => auditNo,
  read: audit => withNumbers(audit, ['status']),
  card: ({ auditNo, status, createTime, worker, receiver, totalGoodsQty, totalPrice }) => ({
    title: auditNo,
    status: { text: auditStatuses[status], state: stateOf(status, reader) },
    facts: facts([
      reader === 'manager' && worker && { label: '工人', value: worker },
      receiver && { label: '收货人', value: receiver, leads: true },
      createTime && { label: '提交时间', value: createTime },
      totalGoodsQty && { label: '商品数量', value: `${totalGoodsQty}件` },
      // He has to see to it himself.
      status === 2 && isUnmoved(auditNo) && { label: '下料清单', value: '尚未转入', marked: true },
    ]),
    total: totalPrice ? { label: '合计：', text: yuan(totalPrice, money) } : undefined,
  }),
  empty: '暂无数据',
  kind: 'audit',
})
