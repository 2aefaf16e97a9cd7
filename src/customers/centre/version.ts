import { maskedPhone } from '@/core/texts/format'
import { firmsHavePoints, isOfRetailUnit } from '@/core/rules'
import { isStoreStaff } from '@/core/user'
import { isHighLevel, isProven } from '@/loyalty/points/accounts'
import { facts } from '@/ui/facts'
import { collectsPoints, isFirm, isNewKind, kinds, type Customer, type Kind } from '../customer'
import type { CustomerRecord } from '../record'

// Three screens show one customer: the centre, what he bought in one period, and the former centre. What they say of him
// differs a little.

export type Version = 'centre' | 'purchases' | 'older'

export interface Shown extends Pick<Customer, 'attendIntegral'> {
  version: Version
  kind: Kind
  /** He has not ordered yet. */
  isProVip?: string
}

/** What he is, in words. */
export function typeText({ customerType }: CustomerRecord, { version, kind, isProVip }: Shown) {
  if (!customerType) return '无'
  const isRetail = version !== 'older' && isOfRetailUnit() && customerType.includes('会员')
  const type = isRetail ? '零售' : customerType
  if (version === 'centre')
    return `${type}${kind === kinds.smallFirm ? ' • 小装' : ''}${isProVip ? '【未下单】' : ''}`
  const notes = [kind === kinds.smallFirm && '小装', isProVip && '准会员'].filter(Boolean)
  return notes.length ? `${type}(${notes.join('｜')})` : type
}

/** Whom the user calls. Staff reach a member himself, and the people of a decoration company. */
export function contactsOf({ guideName, guideMobile, mobile }: CustomerRecord, { version, kind }: Shown) {
  const seller = guideName || '无'
  if (version !== 'centre' || !isStoreStaff())
    return facts<'staff'>([
      { label: '客户经理', value: guideMobile ? '' : seller, phone: guideMobile, shownPhone: seller },
    ])
  if (isFirm(kind)) return facts<'staff'>([{ label: '员工信息', value: '查看', link: 'staff' }])
  const phone = { phone: mobile, shownPhone: maskedPhone(mobile), isAlwaysDialled: true }
  return facts<'staff'>([{ label: '联系电话', value: mobile ? '' : '--', ...phone }])
}

/** Whether he has proved who he is, and whether he should: only customers of high levels are asked to. */
export function proofOf(record: CustomerRecord, { version, ...customer }: Shown) {
  const hasProved = isProven(record)
  const isAsked = isHighLevel(record.levelName)
  const hasPoints = version === 'older' || (collectsPoints(customer) && !isOfRetailUnit())
  return {
    isProven: hasProved,
    isShown: (hasProved || isAsked) && hasPoints,
    mustProve:
      !hasProved && isAsked && (version === 'older' || !isOfRetailUnit()) && !isNewKind(customer.kind),
  }
}

/** Why his points and his level can't be looked at. */
export function whyNoPoints({ version, kind, ...customer }: Shown) {
  if (version === 'older') return undefined
  const isClosed = !collectsPoints(customer) || isOfRetailUnit()
  if (version === 'centre') return isClosed ? '积分兑换功能暂未开放，敬请期待！' : undefined
  const isClosedThere = isFirm(kind) && !firmsHavePoints()
  return isClosed || isClosedThere ? '积分功能还未启用哦！' : undefined
}
