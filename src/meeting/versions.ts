import { userId, type User } from '@/core/user'
import type { Scope } from './requests'

// The pages of the meeting sheet, told as data: whose figures they show, to whom, and in which parts.

export interface Segment {
  title: string
  /** "own": the sheet that the user fills in himself. */
  shows: 'own' | 'sheet' | 'statistics' | 'report' | 'system' | 'sellers'
  scope?: Scope
}

type Role = 'office' | 'leader' | 'seller'

/** As what somebody reads the sheets. The post decides first: office staff may be heads of stores, too. */
export function roleOf(user: User | undefined): Role | undefined {
  if (user?.postType === 'MANAGEMENT_POST' || user?.postType === 'SALES_POST_RETAIL') return 'office'
  if (user?.sellerType === 'SUPERVISOR' || user?.sellerType === 'MANAGER') return 'leader'
  return user?.sellerType === 'SELLER' ? 'seller' : undefined
}

const own = (scope: Scope): Segment => ({ title: '流程表', shows: 'own', scope })
const sheet = (scope: Scope): Segment => ({ title: '明细统计', shows: 'sheet', scope })
const statistics = (scope: Scope): Segment => ({ title: '明细统计', shows: 'statistics', scope })
const report = (scope: Scope): Segment => ({ title: '日报统计', shows: 'report', scope })
const system = (scope: Scope): Segment => ({ title: '系统数据', shows: 'system', scope })
const ofStore: Segment = { title: '门店统计', shows: 'statistics', scope: 'MD' }
const sellers: Segment = { title: '导购列表', shows: 'sellers' }

/** Whoever leads a store asks for his own sheet otherwise than for those of his sellers. */
const scopeOf = (empId: string | number, role: Role | undefined) =>
  role === 'leader' && String(empId) === userId() ? 'ME' : 'DG'

export interface Version {
  segmentsOf: (role: Role | undefined, empId: string | number) => Segment[]
  /** It is for store and office staff alone. */
  refusesOthers?: boolean
  /** Office staff narrow its figures and sellers. */
  isNarrowed?: boolean
  /** The login is renewed beside it: the role in it decides what is shown. */
  renewsLogin?: boolean
  /** A tap on the open segment loads it again. */
  loadsOnTap?: boolean
  /** Pulling the page down loads what it shows. */
  loadsOnPull?: boolean
  /** Office staff only read it. */
  officeSharesNothing?: boolean
}

const storeFigures = [statistics('MD'), report('MD'), system('MD')]

export const versions = {
  own: {
    segmentsOf: role => {
      if (role === 'office') return [...storeFigures, sellers]
      if (role === 'leader') return [own('ME'), ...storeFigures, sellers]
      return role ? [own('DG'), statistics('ME'), report('ME'), system('DG')] : []
    },
    renewsLogin: true,
    isNarrowed: true,
    refusesOthers: true,
    loadsOnTap: true,
  },
  seller: {
    segmentsOf: (role, empId) => [sheet, report, system].map(segment => segment(scopeOf(empId, role))),
    loadsOnTap: true,
    loadsOnPull: true,
  },
  olderOwn: {
    segmentsOf: role => {
      if (role === 'office') return [ofStore, sellers]
      if (role === 'leader') return [own('ME'), sellers, ofStore]
      return role ? [own('DG')] : []
    },
    renewsLogin: true,
    isNarrowed: true,
    officeSharesNothing: true,
  },
  olderSeller: {
    segmentsOf: (role, empId) => [sheet(scopeOf(empId, role)), ofStore, sellers],
    loadsOnPull: true,
  },
} satisfies Record<string, Version>
