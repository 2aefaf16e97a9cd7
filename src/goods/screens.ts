import { page } from '@/platform/screens'
import type { DetailExtras, VipDetailExtras } from './detail'
import type { FirstLevel } from './filtered/filters'

/** 1 stands above the tabs, with a way back; without it the screen is laid out as a tab. */
interface TabOrPage {
  page?: number | string
}

/** Whose browsing history it is; without a customer, the user's own. */
interface HistoryOwner {
  cusId?: number | string
  cusType?: number | string
  cusName?: string
}

const screens = {
  'page/goodsDetails': page<DetailExtras>(() => import('./goodsDetails.vue')),
  qdrGoodsList: page(() => import('./qdrGoodsList.vue')),
  qdrGoodsListV2: page(() => import('./qdrGoodsListV2.vue')),
  'page/goodList': page<TabOrPage & { ctid?: FirstLevel; fromPage?: '涂料' }>(() => import('./goodList.vue')),
  'page/goodsOilList': page(() => import('./goodsOilList.vue')),
  'page/goodsOtherList': page(() => import('./goodsOtherList.vue')),
  'page/guide/goodsInfoVip': page<VipDetailExtras>(() => import('./goodsInfoVip.vue')),
  'page/oilFast': page<TabOrPage & { ctid?: FirstLevel }>(() => import('./oilFast.vue')),
  'page/fastOrder': page(() => import('./quick-order/QuickOrder.vue')),
  'page/waterFast': page(() => import('./quick-order/QuickOrder.vue'), { only: 'water' }),
  'page/electricFast': page(() => import('./quick-order/QuickOrder.vue'), { only: 'electric' }),
  'page/woodFast': page(() => import('./quick-order/QuickOrder.vue'), { only: 'wood' }),
  'page/tileFast': page(() => import('./quick-order/QuickOrder.vue'), { only: 'tile' }),
  'page/waterFastCopy': page(() => import('./quick-order/QuickOrder.vue'), { only: 'olderWater' }),
  'page/leveling': page<TabOrPage>(() => import('./leveling.vue')),
  'page/specialGoods': page<{ ctid?: string; isRetailMembers?: 'isRetailMembers' }>(
    () => import('./specialGoods.vue'),
  ),
  'page/guide/rankList': page<{ rankCode?: string }>(() => import('./rankList.vue')),
  'page/searchGoods': page<{ fromView?: 'isVip'; rankCode?: string }>(() => import('./searchGoods.vue')),
  'page/history': page<HistoryOwner>(() => import('./history.vue')),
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
  'page/ofenBuy': page<{ ctid?: FirstLevel }>(() => import('./ofenBuy.vue')),
  'page/hotGoods': page(() => import('./hotGoods.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
  interface Events {
    /** The special-supply list is loaded anew, with its filters. */
    refreshsd: undefined
    /** The search for goods is made once more. */
    refreshscgd: undefined
  }
}
