import type { Component } from 'vue'
import { chineseDate } from '@/core/texts/dates'
import type { User } from '@/core/user'
import type { ScreenPath } from '@/platform/views'
import type { SalesModel } from './figures'
import MembersTab from './MembersTab.vue'
import { monthOrDaysText, type PerformancePeriod } from './period'
import PlannedTab from './PlannedTab.vue'
import { useRetailFilters } from './retail-filters'
import { useRetailSales } from './retail'
import SalesTab from './SalesTab.vue'
import { checkPostType, salesSourceTabs } from './terminal-tabs'
import { userMaySeeWholesale, useWholesaleSales } from './wholesale'
import { useWholesaleFilters } from './wholesale-filters'
import WholesaleTab from './WholesaleTab.vue'

// The versions of the page with sales figures.

export interface PerformanceVersion {
  title: string
  /** The screen that two quick taps on the title open. */
  behindTitle?: ScreenPath
  /** The screen that a button in the header opens. `hasAssessmentButton` switches this button on and off. */
  assessment?: ScreenPath
  /**
   * Returns the tabs. The page calls this function only once, so the filters keep the user's choices until the page is
   * closed.
   */
  tabs: (viewer: User | undefined) => PerformanceTab[]
  /**
   * Returns whether the page opens its first tab at once. If not, no tab is open until the user taps one. By default,
   * the first tab opens.
   */
  opens?: (viewer: User | undefined) => boolean
  /** Tells store staff which store's figures they see. */
  namesStore?: boolean
  /** Returns the text for a period in a headline. */
  inHeadlines: (period: PerformancePeriod) => string
}

export interface PerformanceTab {
  title: string
  /** Tabs with the same key share their period. */
  period: string
  /** The user chooses a whole month, not days. */
  months?: boolean
  /**
   * The first day that the user can choose. Without it, only the last year can be chosen, and a question mark explains
   * this.
   */
  earliest?: string
  /** Limits the period to 365 days. In this tab, choosing the same period again doesn't reload the figures. */
  withinYear?: boolean
  /** The text behind the question mark beside the period. */
  help?: string
  /** The text behind the question mark beside the title. */
  meaning?: string
  /** Gets `period`, `periodText` (the period for headlines), `sales` and the fields of `settings` as props. */
  component: Component
  /** The figures that the component shows in tables. The type of `sections` differs from tab to tab. */
  sales?: Pick<SalesModel, 'enter'> & { sections: unknown[] }
  settings?: object
  /** Removes the user's choices. Called when the user pulls the tab down. */
  reset?: () => void
}

export const plannedTab: Pick<PerformanceTab, 'title' | 'component'> = {
  title: '统计',
  component: PlannedTab,
}

/** Returns the tab with the sales to franchise stores, or no tab if the user may not see them. */
export function wholesaleTabs(
  isSeen: boolean,
  when: Pick<PerformanceTab, 'period' | 'months' | 'earliest' | 'help'>,
  filters = useWholesaleFilters(),
  terms?: Parameters<typeof useWholesaleSales>[1],
): PerformanceTab[] {
  const sales = useWholesaleSales(filters, terms)
  return isSeen ? [{ title: '批发', ...when, component: WholesaleTab, sales, settings: { filters } }] : []
}

const tabsByDay =
  (version: 'old' | 'new') =>
  (viewer?: User): PerformanceTab[] => {
    const filters = useRetailFilters(viewer)
    const days = { period: 'sales' }
    const allDays = { period: 'members', earliest: '2017-01-01' }
    return [
      { title: '零售', ...days, component: SalesTab, sales: useRetailSales(filters, viewer, { version }) },
      ...wholesaleTabs(userMaySeeWholesale('XZGL'), days),
      { title: '会员', ...allDays, component: MembersTab, settings: { filters, viewer } },
      { ...plannedTab, ...allDays },
    ]
  }

export const performanceVersions = {
  achievement: {
    title: '业绩查看',
    behindTitle: 'page/guide/achievementQJ',
    assessment: 'page/guide/achievementQJ',
    tabs: tabsByDay('old'),
    inHeadlines: monthOrDaysText,
  },
  achievementQJ: { title: '业绩查看-考核版', tabs: tabsByDay('new'), inHeadlines: monthOrDaysText },
  achievementInfo: {
    title: '业绩查看(内测中)',
    tabs: salesSourceTabs,
    opens: checkPostType,
    namesStore: true,
    inHeadlines: ({ start, end }) => `${chineseDate(start)}~${chineseDate(end)}`,
  },
} satisfies Record<string, PerformanceVersion>
