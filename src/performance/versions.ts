import type { Component } from 'vue'
import { dateInWords } from '@/core/texts/dates'
import type { User } from '@/core/user'
import type { Path } from '@/platform/views'
import type { Sales } from './figures'
import MembersTab from './MembersTab.vue'
import { monthOrDays, type Period } from './period'
import PlannedTab from './PlannedTab.vue'
import { useRetailFilters } from './retail-filters'
import { useRetail } from './retail'
import SalesTab from './SalesTab.vue'
import { hasKnownPost, terminalTabs } from './terminal-tabs'
import { seesWholesale, useWholesale } from './wholesale'
import { useWholesaleFilters } from './wholesale-filters'
import WholesaleTab from './WholesaleTab.vue'

// The versions of the page with sales figures. Each is a title and its tabs.

export interface Version {
  title: string
  /** Where two quick taps on the title lead. */
  behindTitle?: Path
  /** What the header offers those who see the assessment. */
  assessment?: Path
  /** The choices in them last as long as the page. The first tab opens with it. */
  tabs: (viewer: User | undefined) => Tab[]
  /** Whether the first tab opens by itself. */
  opens?: (viewer: User | undefined) => boolean
  /** Store staff read whose figures they see. */
  namesStore?: boolean
  /** A period as headlines name it. */
  inHeadlines: (period: Period) => string
}

export interface Tab {
  title: string
  /** Tabs that name it alike share their period. */
  period: string
  /** Whole months are chosen, not days. */
  months?: boolean
  /** The first day that can be chosen. Without it only the last year can, and a question mark tells so. */
  earliest?: string
  /** At most 365 days, which are asked for only once. */
  withinYear?: boolean
  /** What a question mark beside the period tells. */
  help?: string
  /** What a question mark beside the title tells. */
  meaning?: string
  /** Gets `period` and `periodText`, its words for headlines, besides `sales` and the settings. */
  component: Component
  /** What the component shows in tables, of whatever answers. */
  sales?: Pick<Sales, 'enter'> & { sections: unknown[] }
  settings?: object
  /** Pulling the tab down takes the choices back. */
  reset?: () => void
}

export const planned: Pick<Tab, 'title' | 'component'> = { title: '统计', component: PlannedTab }

/** For whoever has to do with franchise stores; the others have no such tab. */
export function wholesale(
  isSeen: boolean,
  when: Pick<Tab, 'period' | 'months' | 'earliest' | 'help'>,
  filters = useWholesaleFilters(),
  terms?: Parameters<typeof useWholesale>[1],
): Tab[] {
  const sales = useWholesale(filters, terms)
  return isSeen ? [{ title: '批发', ...when, component: WholesaleTab, sales, settings: { filters } }] : []
}

const byDays =
  (version: 'old' | 'new') =>
  (viewer?: User): Tab[] => {
    const filters = useRetailFilters(viewer)
    const days = { period: 'sales' }
    const allDays = { period: 'members', earliest: '2017-01-01' }
    return [
      { title: '零售', ...days, component: SalesTab, sales: useRetail(filters, viewer, { version }) },
      ...wholesale(seesWholesale('XZGL'), days),
      { title: '会员', ...allDays, component: MembersTab, settings: { filters, viewer } },
      { ...planned, ...allDays },
    ]
  }

export const versions = {
  achievement: {
    title: '业绩查看',
    behindTitle: 'page/guide/achievementQJ',
    assessment: 'page/guide/achievementQJ',
    tabs: byDays('old'),
    inHeadlines: monthOrDays,
  },
  achievementQJ: { title: '业绩查看-考核版', tabs: byDays('new'), inHeadlines: monthOrDays },
  achievementInfo: {
    title: '业绩查看(内测中)',
    tabs: terminalTabs,
    opens: hasKnownPost,
    namesStore: true,
    inHeadlines: ({ start, end }) => `${dateInWords(start)}~${dateInWords(end)}`,
  },
} satisfies Record<string, Version>
