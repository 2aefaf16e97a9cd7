import type { Asker } from '@/platform/use-view'
import type { GiftRow } from './notices/gifts'
import type { NoticeScreen, NoticeType } from './notices/notices'

/** Names the notices that a tap on a screen's note or help mark opens. */
export interface NoticesQuestion<Screen extends NoticeScreen = NoticeScreen> {
  fromView: Screen
  type: NoticeType<Screen>
  /** `artType` contains the codes of product lines. If it is missing, the lines that the user sells are used. */
  tempDic?: { artType?: string }
}

/** Shows agreements or notices. Returns `true` if the user taps "知道了". */
export const showNotices = <Screen extends NoticeScreen>(view: Asker, question: NoticesQuestion<Screen>) =>
  view.ask({ view: 'qdrTipsAndDelegate', extrasobj: question as unknown as NoticesQuestion }) as Promise<
    true | undefined
  >

export const showGifts = (view: Asker, gifts: GiftRow[]) =>
  view.ask({ view: 'qdrTipsAndDelegate', extrasobj: { gifts } })

export interface CompanyWithManagers {
  storeName?: string
  employeeVOList?: CompanyManager[]
}

export interface CompanyManager {
  id: number | string
  name: string
  mobile?: string
}

export const pickCompanyManager = (view: Asker, company: CompanyWithManagers) =>
  view.ask({ view: 'qdrTipsAndDelegate', extrasobj: { company } }) as Promise<CompanyManager | undefined>
