/*
 * Registers the goods screens under the names by which views are opened. Each entry joins a name
 * to a component that is imported on demand and, where needed, to the type of the extras that the
 * view takes or to fixed settings. The declaration at the end adds these entries to the platform's
 * views, so the names and extras are known to the type checker wherever a view is opened.
 */
import { page } from '@/platform/screens'
import type { GoodsDetailExtras, SpecialGoodsExtras } from './detail'
import type { MainCategory } from './filtered/filters'

/** `page: 1` opens the screen as a page with a back button. Otherwise it looks like a tab. */
interface TabOrPageExtras {
  page?: number | string
}

/** The customer whose browsing history is shown. Without `cusId`, it is the user's own history. */
interface HistoryExtras {
  cusId?: number | string
  cusType?: number | string
  cusName?: string
}

/**
 * Has no type annotation on purpose: the inferred type keeps each name with its own extras, and a
 * general record type would lose them. Several names can share one component. The quick order is
 * registered six times: five entries fix one trade with `only`, whose value is a key of `trades`,
 * and page/fastOrder leaves the choice of trade to its tabs.
 */
const screens = {
  'page/goodsDetails': page<GoodsDetailExtras>(() => import('./goodsDetails.vue')),
  qdrGoodsList: page(() => import('./qdrGoodsList.vue')),
  qdrGoodsListV2: page(() => import('./qdrGoodsListV2.vue')),
  'page/goodList': page<TabOrPageExtras & { ctid?: MainCategory; fromPage?: '涂料' }>(
    () => import('./goodList.vue'),
  ),
  'page/goodsOilList': page(() => import('./goodsOilList.vue')),
  'page/goodsOtherList': page(() => import('./goodsOtherList.vue')),
  'page/guide/goodsInfoVip': page<SpecialGoodsExtras>(() => import('./goodsInfoVip.vue')),
  'page/oilFast': page<TabOrPageExtras & { ctid?: MainCategory }>(() => import('./oilFast.vue')),
  'page/fastOrder': page(() => import('./quick-order/QuickOrder.vue')),
  'page/waterFast': page(() => import('./quick-order/QuickOrder.vue'), { only: 'water' }),
  'page/electricFast': page(() => import('./quick-order/QuickOrder.vue'), { only: 'electric' }),
  'page/woodFast': page(() => import('./quick-order/QuickOrder.vue'), { only: 'wood' }),
  'page/tileFast': page(() => import('./quick-order/QuickOrder.vue'), { only: 'tile' }),
  'page/waterFastCopy': page(() => import('./quick-order/QuickOrder.vue'), { only: 'olderWater' }),
  'page/leveling': page<TabOrPageExtras>(() => import('./leveling.vue')),
  'page/specialGoods': page<{ ctid?: string; isRetailMembers?: 'isRetailMembers' }>(
    () => import('./specialGoods.vue'),
  ),
  'page/guide/rankList': page<{ rankCode?: string }>(() => import('./rankList.vue')),
  'page/searchGoods': page<{ fromView?: 'isVip'; rankCode?: string }>(() => import('./searchGoods.vue')),
  'page/history': page<HistoryExtras>(() => import('./history.vue')),
  'page/personal/collect': page(() => import('./collect.vue')),
  'page/gxb': page(() => import('./ProcessPackages.vue'), { title: '工序包' }),
  'page/workReport': page(() => import('./ProcessPackages.vue'), {
    title: '工作汇报',
    packages: [
      { id: 1, processName: '周报上传' },
      { id: 2, processName: '周报查看' },
      { id: 3, processName: '签到' },
      { id: 4, processName: '签到记录' },
    ],
  }),
  'page/gxbList': page<{ gid: number; gname: string }>(() => import('./gxbList.vue')),
  'page/ofenBuy': page<{ ctid?: MainCategory }>(() => import('./ofenBuy.vue')),
  'page/hotGoods': page(() => import('./hotGoods.vue')),
}
export default screens

/**
 * The alias is needed because an interface cannot extend a `typeof` expression directly. New
 * entries in `screens` reach `Views` through it without further changes.
 */
type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
  interface Events {
    /** Loads the list of special-supply goods again. The filters stay. */
    refreshsd: undefined
    /** Repeats the search for goods. */
    refreshscgd: undefined
  }
}
