import { maskedPhone } from '@/core/texts/format'
import { canFirmsCollectPoints, userCountsMembersAsRetail } from '@/core/rules'
import { isStoreStaff } from '@/core/user'
import { needsIdentityProof, hasProvedIdentity } from '@/loyalty/points/accounts'
import { facts } from '@/ui/facts'
import {
  collectsPoints,
  isDecorationCompany,
  isUnknownKind,
  customerKinds,
  type Customer,
  type CustomerKind,
} from '../customer'
import type { CustomerRecord } from '../record'

// Three screens show a customer with small differences: `centre`, `purchases` (what the customer bought in one period)
// and `older` (the older version of `centre`).

export type CustomerPageVersion = 'centre' | 'purchases' | 'older'

/** What the page knows about a customer before the record has loaded. */
export interface OpenedCustomer extends Pick<Customer, 'attendIntegral'> {
  version: CustomerPageVersion
  kind: CustomerKind
  /** Set if the customer has not ordered yet. */
  isProVip?: string
}

export function customerTypeText(
  { customerType }: CustomerRecord,
  { version, kind, isProVip }: OpenedCustomer,
) {
  if (!customerType) return '无'
  const isRetail = version !== 'older' && userCountsMembersAsRetail() && customerType.includes('会员')
  const type = isRetail ? '零售' : customerType
  if (version === 'centre')
    return `${type}${kind === customerKinds.smallFirm ? ' • 小装' : ''}${isProVip ? '【未下单】' : ''}`
  const notes = [kind === customerKinds.smallFirm && '小装', isProVip && '准会员'].filter(Boolean)
  return notes.length ? `${type}(${notes.join('｜')})` : type
}

/**
 * Returns whom the user can call. On the main page of a customer (`centre`), store staff call the customer, or choose
 * one of the staff of a decoration company. In all other cases, the user calls the customer's seller.
 */
export function customerContacts(
  { guideName, guideMobile, mobile }: CustomerRecord,
  { version, kind }: OpenedCustomer,
) {
  const seller = guideName || '无'
  if (version !== 'centre' || !isStoreStaff())
    return facts<'staff'>([
      { label: '客户经理', value: guideMobile ? '' : seller, phone: guideMobile, shownPhone: seller },
    ])
  if (isDecorationCompany(kind)) return facts<'staff'>([{ label: '员工信息', value: '查看', link: 'staff' }])
  const phone = { phone: mobile, shownPhone: maskedPhone(mobile), isAlwaysDialled: true }
  return facts<'staff'>([{ label: '联系电话', value: mobile ? '' : '--', ...phone }])
}

/** Only customers of high levels must prove their identity. */
export function identityProofState(record: CustomerRecord, { version, ...customer }: OpenedCustomer) {
  const hasProved = hasProvedIdentity(record)
  const isAsked = needsIdentityProof(record.levelName)
  const hasPoints = version === 'older' || (collectsPoints(customer) && !userCountsMembersAsRetail())
  return {
    isProven: hasProved,
    isShown: (hasProved || isAsked) && hasPoints,
    mustProve:
      !hasProved &&
      isAsked &&
      (version === 'older' || !userCountsMembersAsRetail()) &&
      !isUnknownKind(customer.kind),
  }
}

/** Returns why the user can't see the customer's points and level. */
export function pointsAccessProblem({ version, kind, ...customer }: OpenedCustomer) {
  if (version === 'older') return undefined
  const isClosed = !collectsPoints(customer) || userCountsMembersAsRetail()
  if (version === 'centre') return isClosed ? '积分兑换功能暂未开放，敬请期待！' : undefined
  const isClosedThere = isDecorationCompany(kind) && !canFirmsCollectPoints()
  return isClosed || isClosedThere ? '积分功能还未启用哦！' : undefined
}
