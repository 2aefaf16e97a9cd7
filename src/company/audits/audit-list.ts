import { hasGoodsMissingInCart } from '@/buying/passed-audits'
import { withNumbers } from '@/core/server/answers'
import { yuan, amountWithoutCommas } from '@/core/texts/format'
import { pendingAuditCount, refreshPendingAudits } from '@/core/server/feeds'
import { facts } from '@/ui/facts'
import type { Listing } from '@/ui/record-list'
import type { RecordState } from '@/ui/status-text'
import {
  auditListRequest,
  auditStatuses,
  type AuditStatus,
  type ListedAudit,
  type AuditReader,
} from './audits'

const statuses: Record<string, AuditStatus> = { waiting: 1, passed: 2, cancelled: 3 }

/** A pending list needs an action of the project manager. */
export const auditState = (status: AuditStatus, reader: AuditReader): RecordState =>
  status > 1 ? 'over' : reader === 'manager' ? 'act' : 'busy'

export const auditListing = (reader: AuditReader): Listing<ListedAudit> => ({
  title: reader === 'manager' ? '料单审核' : '料单申请',
  tabs: {
    all: '全部',
    /**
     * Returns the title of the tab with pending lists. It contains their number, so that the project manager sees the
     * number from every tab.
     */
    get waiting() {
      const count = reader === 'manager' && pendingAuditCount.value
      return count ? `${auditStatuses[1]}(${count})` : auditStatuses[1]
    },
    passed: auditStatuses[2],
    cancelled: auditStatuses[3],
  },
  request({ tab }) {
    if (reader === 'manager') refreshPendingAudits()
    return auditListRequest(reader, statuses[tab] ?? '')
  },
  key: ({ auditNo }) => auditNo,
  read: audit => withNumbers(audit, ['status']),
  card: ({ auditNo, status, createTime, worker, receiver, totalGoodsQty, totalPrice }) => ({
    title: auditNo,
    status: { text: auditStatuses[status], state: auditState(status, reader) },
    facts: facts([
      reader === 'manager' && worker && { label: '工人', value: worker },
      receiver && { label: '收货人', value: receiver, leads: true },
      createTime && { label: '提交时间', value: createTime },
      totalGoodsQty && { label: '商品数量', value: `${totalGoodsQty}件` },
      // The project manager still has to move the goods of this list into the shopping cart.
      status === 2 &&
        hasGoodsMissingInCart(auditNo) && { label: '下料清单', value: '尚未转入', marked: true },
    ]),
    total: totalPrice ? { label: '合计：', text: yuan(totalPrice, amountWithoutCommas) } : undefined,
  }),
  empty: '暂无数据',
  kind: 'audit',
})
