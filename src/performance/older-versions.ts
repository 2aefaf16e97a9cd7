/*
 * Builds the tabs of a page whose figures are chosen by month. One set of retail filters goes to
 * both the retail and the members tab, while the wholesale tabs get their own.
 */
import type { User } from '@/core/user'
import MembersTab from './MembersTab.vue'
import { monthOrDaysText } from './period'
import { productLines } from './product-lines'
import { useRetailFilters } from './retail-filters'
import { useRetailSales } from './retail'
import SalesTab from './SalesTab.vue'
import { plannedTab, wholesaleTabs, type PerformanceTab, type PerformanceVersion } from './versions'
import { userMaySeeWholesale } from './wholesale'
import { useWholesaleFilters } from './wholesale-filters'

// The tabs of an older page with sales figures. No menu opens this page.

const tabsByMonth = (viewer?: User): PerformanceTab[] => {
  const companies = { withoutOwn: true }
  const filters = useRetailFilters(viewer, companies)
  // `filter` returns a new array, so the shared `productLines` keeps the line that is left out
  // here.
  const lines = productLines.filter(({ code }) => code !== 'MVTL')
  // Each tab spreads these settings. The wholesale tabs then replace `earliest`, so they begin in
  // 2021 instead of 2017.
  const month = { period: 'month', months: true, earliest: '2017-01-01' }
  return [
    {
      title: '零售',
      ...month,
      component: SalesTab,
      sales: useRetailSales(filters, viewer, { lines, hasLevelling: false }),
    },
    ...wholesaleTabs(
      userMaySeeWholesale(),
      { ...month, earliest: '2021-01-01' },
      useWholesaleFilters(companies),
      {
        hasLevelling: false,
      },
    ),
    { title: '会员', ...month, component: MembersTab, settings: { filters, viewer } },
    { ...plannedTab, ...month },
  ]
}

/**
 * `satisfies` checks the entries but keeps the exact key in the type.
 */
export const olderPerformanceVersions = {
  achievementV0: {
    title: '业绩查看',
    behindTitle: 'page/guide/achievementInfo',
    tabs: tabsByMonth,
    inHeadlines: monthOrDaysText,
  },
} satisfies Record<string, PerformanceVersion>
