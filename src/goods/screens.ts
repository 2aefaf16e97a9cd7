import { page } from '@/platform/screens'

const screens = {
  'page/goodsDetails': page(() => import('./goodsDetails.vue')),
  qdrGoodsList: page(() => import('./qdrGoodsList.vue')),
  qdrGoodsListV2: page(() => import('./qdrGoodsListV2.vue')),
  'page/goodList': page(() => import('./goodList.vue')),
  'page/goodsOilList': page(() => import('./goodsOilList.vue')),
  'page/goodsOtherList': page(() => import('./goodsOtherList.vue')),
  'page/guide/goodsInfoVip': page(() => import('./goodsInfoVip.vue')),
  'page/oilFast': page(() => import('./oilFast.vue')),
  'page/fastOrder': page(() => import('./quick-order/QuickOrder.vue')),
  'page/waterFast': page(() => import('./quick-order/QuickOrder.vue'), { only: 'water' }),
  'page/electricFast': page(() => import('./quick-order/QuickOrder.vue'), { only: 'electric' }),
  'page/woodFast': page(() => import('./quick-order/QuickOrder.vue'), { only: 'wood' }),
  'page/tileFast': page(() => import('./quick-order/QuickOrder.vue'), { only: 'tile' }),
  'page/waterFastCopy': page(() => import('./quick-order/QuickOrder.vue'), { only: 'olderWater' }),
  'page/leveling': page(() => import('./leveling.vue')),
  'page/specialGoods': page(() => import('./specialGoods.vue')),
  'page/guide/rankList': page(() => import('./rankList.vue')),
  'page/searchGoods': page(() => import('./searchGoods.vue')),
  'page/history': page(() => import('./history.vue')),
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
  'page/gxbList': page(() => import('./gxbList.vue')),
  'page/ofenBuy': page(() => import('./ofenBuy.vue')),
  'page/hotGoods': page(() => import('./hotGoods.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
