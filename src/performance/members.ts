/*
 * Maps the server's count fields to titled kinds, choosing the set of kinds by the viewer's
 * number, and adds the counts up.
 */
import { sum, type Amount } from '@/core/texts/format'
import { countsMembersAsRetail } from '@/core/rules'
import type { User } from '@/core/user'

// The number of members, by kind.

type Counts = Partial<Record<string, Amount>>

export interface MemberKind {
  title: string
  /** Missing until the server has answered. */
  count?: number
}

const kinds = { zgCustomerQty: '专供', vipCustomerQty: 'VIP', cashCompanyQty: '小装' }
const kindsOfRetailUnits = { lsCustomerQty: '零售', monthlyCompanyQty: '大装' }

/**
 * Without an answer, `count` stays undefined. In an answer, a missing field counts as 0, and the
 * text '10' becomes 10.
 */
export const membersByKind = (counts: Counts | undefined, viewer?: User): MemberKind[] =>
  Object.entries(countsMembersAsRetail(viewer?.number) ? kindsOfRetailUnits : kinds).map(
    ([field, title]) => ({
      title,
      count: counts && Math.trunc(Number(counts[field] ?? 0)),
    }),
  )

export const totalMembers = (members: MemberKind[]) => sum(members.map(({ count }) => count))
