import { isShown } from '@/core/app/hidden'
import type { User } from '@/core/user'
import { alert, toast } from '@/platform/dialogs'
import { useCompanySales } from './companies'
import MembersTab from './MembersTab.vue'
import { isStoreHead, useMemberFilters } from './retail-filters'
import SalesTab from './SalesTab.vue'
import { useSalesBySource } from './terminal'
import type { SalesSource } from './terminal-filters'

// The tabs of the page that shows 终端销量 and 考核销量 separately.

const salesPeriodSettings = {
  period: 'sales',
  withinYear: true,
  help: '筛选日期：仅支持查询最多1年的数据（如：2020年3月31日～2021年3月31日），更多数据请从后台报表查看！',
}

const tabsBySource = {
  terminal: {
    title: '终端销量',
    ...salesPeriodSettings,
    earliest: '2017-01-01',
    meaning: '终端销量定义：门店直接销售给会员/小装的订单，包含门店自提/送货上门/物流/仓库自提',
  },
  examine: {
    title: '考核销量',
    ...salesPeriodSettings,
    earliest: '2021-01-01',
    meaning:
      '考核销量定义：公司直接销售给会员/小装/加盟商/分销商/分销仓库，包含门店自提（直营）/送货上门/物流/仓库自提/配送到店（加盟）',
  },
}

/**
 * Returns which sales the user sees: those of stores to their customers (`terminal`), or those by which staff are
 * assessed (`examine`). Staff of direct stores and sellers for decoration companies only see `examine`. Staff of other
 * stores only see `terminal`, unless they lead the store.
 */
export function visibleSalesSources(viewer?: User): SalesSource[] {
  const isOfStore = viewer?.postType === 'SALES_POST_STORE'
  if (viewer?.postType === 'SALES_POST_HOME' || (isOfStore && viewer.storeType === 'ZY')) return ['examine']
  return isOfStore && !isStoreHead(viewer) ? ['terminal'] : ['terminal', 'examine']
}

export function salesSourceTabs(viewer?: User) {
  const members = useMemberFilters()
  const companies = useCompanySales()
  return [
    ...visibleSalesSources(viewer).map(source => {
      const sales = useSalesBySource(source, viewer)
      return { ...tabsBySource[source], component: SalesTab, sales, reset: sales.reset }
    }),
    ...(isShown.salesMembers
      ? [
          {
            title: '会员',
            period: 'members',
            months: true,
            earliest: '2017-01-01',
            component: MembersTab,
            settings: { filters: members, viewer, countsAnyway: true },
          },
        ]
      : []),
    {
      title: '统计',
      ...salesPeriodSettings,
      earliest: '2017-01-01',
      component: SalesTab,
      sales: companies,
      reset: companies.reset,
    },
  ]
}

const posts: User['postType'][] = [
  'SALES_POST_STORE',
  'SALES_POST_HOME',
  'SALES_POST_RETAIL',
  'FUNCTIONAL_POSITION',
  'MANAGEMENT_POST',
]

/** Returns whether the user's post is known. If it isn't, shows a message, and the page doesn't open its first tab. */
export function checkPostType(viewer?: User) {
  if (!viewer) toast('帐号权限更新中，请稍后...')
  else if (!posts.includes(viewer.postType)) void alert('权限配置异常，请联系开发人员检查！')
  else return true
  return false
}
