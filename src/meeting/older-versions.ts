import { isShown } from '@/core/app/hidden'
import { userId } from '@/core/user'
import { toast } from '@/platform/dialogs'
import { own, scopeOf, sellers, type Segment, type Version } from './versions'

// Earlier pages of the meeting sheet, to which no menu leads.

const ofStore: Segment = { title: '门店统计', shows: 'statistics', scope: 'MD' }

export const olderVersions = {
  olderOwn: {
    segmentsOf: role => {
      if (role === 'office') return [ofStore, sellers]
      if (role === 'leader') return [own('ME'), sellers, ofStore]
      return role ? [own('DG')] : []
    },
    renewsLogin: true,
    isNarrowed: true,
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
      const ofSeller: Segment = { ...own(scopeOf(empId)), shows: isForm ? 'own' : 'sheet' }
      return [ofSeller, { ...ofStore, isUntitled: true }, sellers]
    },
    isFull: true,
    onPull: 'load',
    openSeller(view, { empId }) {
      // The list stays beneath, for the next one.
      view.open({ view: 'page/personal/sellerLog/sellerDetail', extrasobj: { empId }, create: true })
      toast('查看客户经理信息...')
    },
  },
} satisfies Record<string, Version>
