import { isShown } from '@/core/app/hidden'
import { userId } from '@/core/user'
import { toast } from '@/platform/dialogs'
import {
  ownSheetSegment,
  sheetScopeOfPerson,
  sellersSegment,
  type Segment,
  type MeetingVersion,
} from './versions'

// Older pages of the meeting sheet. No menu opens them.

const ofStore: Segment = { title: '门店统计', shows: 'statistics', scope: 'MD' }

export const olderMeetingVersions = {
  olderOwn: {
    segmentsOf: role => {
      if (role === 'office') return [ofStore, sellersSegment]
      if (role === 'leader') return [ownSheetSegment('ME'), sellersSegment, ofStore]
      return role ? [ownSheetSegment('DG')] : []
    },
    renewsLogin: true,
    hasStoreFilter: true,
    officeSharesNothing: true,
    onPull: 'begin',
    search: 'lasting',
    openSeller: (view, { empId, name = '' }, { tempDate }) =>
      view.open({
        view: 'page/personal/sellerLog/sellerDetail',
        extrasobj: { empId, empName: name, tempDate },
      }),
  },
  olderSeller: {
    segmentsOf: (_, empId) => {
      const isForm = isShown.fullSheets && String(empId) === userId()
      const ofSeller: Segment = {
        ...ownSheetSegment(sheetScopeOfPerson(empId)),
        shows: isForm ? 'own' : 'sheet',
      }
      return [ofSeller, { ...ofStore, isUntitled: true }, sellersSegment]
    },
    needsAllFigures: true,
    onPull: 'load',
    openSeller(view, { empId }) {
      // Keeps the page with the list open beneath, so that the user can go back and open the next seller.
      view.open({ view: 'page/personal/sellerLog/sellerDetail', extrasobj: { empId }, create: true })
      toast('查看客户经理信息...')
    },
  },
} satisfies Record<string, MeetingVersion>
