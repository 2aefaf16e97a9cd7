import type { User } from '@/core/user'
import MembersTab from './MembersTab.vue'
import { monthOrDays } from './period'
import { productLines } from './product-lines'
import { useRetailFilters } from './retail-filters'
import { useRetail } from './retail'
import SalesTab from './SalesTab.vue'
import { planned, wholesale, type Tab, type Version } from './versions'
import { seesWholesale } from './wholesale'
import { useWholesaleFilters } from './wholesale-filters'

// An earlier page with sales figures, to which no menu leads.

const byMonth = (viewer?: User): Tab[] => {
  const companies = { withoutOwn: true }
  const filters = useRetailFilters(viewer, companies)
  const lines = productLines.filter(({ code }) => code !== 'MVTL')
  const month = { period: 'month', months: true, earliest: '2017-01-01' }
  return [
    {
      title: '零售',
      ...month,
      component: SalesTab,
      sales: useRetail(filters, viewer, { lines, hasLevelling: false }),
    },
    ...wholesale(seesWholesale(), { ...month, earliest: '2021-01-01' }, useWholesaleFilters(companies), {
      hasLevelling: false,
    }),
    { title: '会员', ...month, component: MembersTab, settings: { filters, viewer } },
    { ...planned, ...month },
  ]
}

export const olderVersions = {
  achievementV0: {
    title: '业绩查看',
    behindTitle: 'page/guide/achievementInfo',
    tabs: byMonth,
    inHeadlines: monthOrDays,
  },
} satisfies Record<string, Version>
