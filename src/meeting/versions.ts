import { userHas } from '@/core/user/company'
import { userId, type User } from '@/core/user'
import type { Opener } from '@/platform/use-view'
import type { Narrowing, Scope, Seller } from './requests'

// The pages of the meeting sheet, told as data: whose figures they show, to whom, and in which parts.

export interface Segment {
  title: string
  /** "own": the sheet that the user fills in himself. */
  shows: 'own' | 'sheet' | 'statistics' | 'report' | 'system' | 'sellers'
  scope?: Scope
  /** Its figures are shared without a title. */
  isUntitled?: boolean
}

type Role = 'office' | 'leader' | 'seller'

/** As what somebody reads the sheets. The post decides first: office staff may be heads of stores, too. */
export function roleOf(user: User | undefined): Role | undefined {
  if (user?.postType === 'MANAGEMENT_POST' || user?.postType === 'SALES_POST_RETAIL') return 'office'
  if (user?.sellerType === 'SUPERVISOR' || user?.sellerType === 'MANAGER') return 'leader'
  return user?.sellerType === 'SELLER' ? 'seller' : undefined
}

export const own = (scope: Scope): Segment => ({ title: '流程表', shows: 'own', scope })
const sheet = (scope: Scope): Segment => ({ title: '明细统计', shows: 'sheet', scope })
const statistics = (scope: Scope): Segment => ({ title: '明细统计', shows: 'statistics', scope })
const report = (scope: Scope): Segment => ({ title: '日报统计', shows: 'report', scope })
const system = (scope: Scope): Segment => ({ title: '系统数据', shows: 'system', scope })
export const sellers: Segment = { title: '导购列表', shows: 'sellers' }

/** Whoever leads a store asks for his own sheet otherwise than for those of his sellers. */
export const scopeOf = (empId: string | number) =>
  userHas('sellerType', 'SUPERVISOR', 'MANAGER') && String(empId) === userId() ? 'ME' : 'DG'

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
  /** Pulling the page down loads what it shows, or what it showed at the start: today, without a filter. */
  onPull?: 'load' | 'begin'
  /** Sellers can be searched for; on another day all are listed again. */
  search?: 'lasting' | 'daily'
  /** Opens the sheet of one of them. */
  openSeller?: (view: Opener, seller: Seller, shown: { tempDate: string; narrowing: Narrowing }) => unknown
  /** No figure may be left out of the own sheet, which is sent without its date. */
  isFull?: boolean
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
    search: 'daily',
    openSeller: (view, { empId, name = '' }, shown) =>
      view.open({
        view: 'page/dailyStatistics/sellerDetail',
        extrasobj: { empId, empName: name, ...shown },
      }),
  },
  seller: {
    segmentsOf: (_, empId) => [sheet, report, system].map(segment => segment(scopeOf(empId))),
    loadsOnTap: true,
    onPull: 'load',
  },
} satisfies Record<string, Version>
