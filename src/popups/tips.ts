import type { Asker } from '@/platform/use-view'
import type { Gift } from './notices/gifts'
import type { NoticeScreen, NoticeType } from './notices/notices'

/** What stands behind a screen's note or help mark. */
export interface TipsQuestion<Screen extends NoticeScreen = NoticeScreen> {
  fromView: Screen
  type: NoticeType<Screen>
  /** `artType` holds the codes of the product lines; without it those count that the user sells. */
  tempDic?: { artType?: string }
}

/** Shows agreements or notices; true once the user has tapped "知道了". */
export const showTips = <Screen extends NoticeScreen>(view: Asker, question: TipsQuestion<Screen>) =>
  view.ask({ view: 'qdrTipsAndDelegate', extrasobj: question as unknown as TipsQuestion }) as Promise<
    true | undefined
  >

/** Shows the gifts of a promotion. */
export const showGifts = (view: Asker, gifts: Gift[]) =>
  view.ask({ view: 'qdrTipsAndDelegate', extrasobj: { gifts } })

/** A decoration company with those who can order for it. */
export interface CompanyWithManagers {
  storeName?: string
  employeeVOList?: Manager[]
}

export interface Manager {
  id: number | string
  name: string
  mobile?: string
}

/** The user chooses one of a decoration company's project managers. */
export const pickManager = (view: Asker, company: CompanyWithManagers) =>
  view.ask({ view: 'qdrTipsAndDelegate', extrasobj: { company } }) as Promise<Manager | undefined>
