import { userHas } from '@/core/user/company'
import { userId, type User } from '@/core/user'
import type { Opener } from '@/platform/use-view'
import type { Narrowing, SheetScope, OverseenSeller } from './requests'

// The pages of the meeting sheet: who sees which segments, and whose figures a segment shows.

export interface Segment {
  title: string
  /** `own` shows the form in which the user fills in the sheet. */
  shows: 'own' | 'sheet' | 'statistics' | 'report' | 'system' | 'sellers'
  scope?: SheetScope
  /** Texts that are shared from this segment have no title. */
  isUntitled?: boolean
}

type Role = 'office' | 'leader' | 'seller'

/** The user's post decides first, because office staff can also be heads of stores. */
export function meetingRole(user: User | undefined): Role | undefined {
  if (user?.postType === 'MANAGEMENT_POST' || user?.postType === 'SALES_POST_RETAIL') return 'office'
  if (user?.sellerType === 'SUPERVISOR' || user?.sellerType === 'MANAGER') return 'leader'
  return user?.sellerType === 'SELLER' ? 'seller' : undefined
}

export const ownSheetSegment = (scope: SheetScope): Segment => ({ title: '流程表', shows: 'own', scope })
const sheet = (scope: SheetScope): Segment => ({ title: '明细统计', shows: 'sheet', scope })
const statistics = (scope: SheetScope): Segment => ({ title: '明细统计', shows: 'statistics', scope })
const report = (scope: SheetScope): Segment => ({ title: '日报统计', shows: 'report', scope })
const system = (scope: SheetScope): Segment => ({ title: '系统数据', shows: 'system', scope })
export const sellersSegment: Segment = { title: '导购列表', shows: 'sellers' }

/**
 * Returns the scope for the sheet of one person: `ME` if the user leads a store and opens the user's own sheet, `DG`
 * for every other sheet.
 */
export const sheetScopeOfPerson = (empId: string | number) =>
  userHas('sellerType', 'SUPERVISOR', 'MANAGER') && String(empId) === userId() ? 'ME' : 'DG'

export interface MeetingVersion {
  segmentsOf: (role: Role | undefined, empId: string | number) => Segment[]
  /** Only staff of stores and offices may see the page. */
  refusesOthers?: boolean
  /** Lets office staff filter the figures and the sellers. */
  hasStoreFilter?: boolean
  /** Renews the login in the background, because the role in the login decides what the page shows. */
  renewsLogin?: boolean
  /** A tap on the open segment loads this segment again. */
  loadsOnTap?: boolean
  /**
   * What happens when the user pulls the page down: `load` loads the segment again, `begin` also goes back to today and
   * removes the filter.
   */
  onPull?: 'load' | 'begin'
  /** Lets the user search for sellers. With `daily`, the search text is cleared when the user chooses another day. */
  search?: 'lasting' | 'daily'
  openSeller?: (
    view: Opener,
    seller: OverseenSeller,
    shown: { tempDate: string; narrowing: Narrowing },
  ) => unknown
  /** The user must enter every figure. Today's sheet is sent without its date. */
  needsAllFigures?: boolean
  /** Office staff have no button for sharing. */
  officeSharesNothing?: boolean
}

const storeFigures = [statistics('MD'), report('MD'), system('MD')]

export const meetingVersions = {
  own: {
    segmentsOf: role => {
      if (role === 'office') return [...storeFigures, sellersSegment]
      if (role === 'leader') return [ownSheetSegment('ME'), ...storeFigures, sellersSegment]
      return role ? [ownSheetSegment('DG'), statistics('ME'), report('ME'), system('DG')] : []
    },
    renewsLogin: true,
    hasStoreFilter: true,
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
    segmentsOf: (_, empId) => [sheet, report, system].map(segment => segment(sheetScopeOfPerson(empId))),
    loadsOnTap: true,
    onPull: 'load',
  },
} satisfies Record<string, MeetingVersion>
