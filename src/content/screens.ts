import { page, popup } from '@/platform/screens'
import type { CatalogueVideo } from './videos/videos'

interface ArticleExtras {
  /** The number of the article. */
  tradeId: number | string
  /** The title in the header while the article loads. */
  title?: string
  /** Set for an article about colours, which the content server sends. */
  fromView?: 'color'
  /** Any text here means that the article is confidential. */
  tipsInfo?: string
}

const screens = {
  'page/tradeList': page<{ title?: string }>(() => import('./articles/ArticleList.vue'), {
    list: 'products',
  }),
  'page/schoolList': page<{ title?: string }>(() => import('./articles/ArticleList.vue'), { list: 'school' }),
  'page/tradeSchoolInfo': page<ArticleExtras>(() => import('./articles/tradeSchoolInfo.vue')),
  // Answers true if the reader wants to share the article.
  qdrGuideView: popup<undefined, true>(() => import('./articles/qdrGuideView.vue')),

  'page/guide/myCode': page<{ parentId?: 'center' }>(() => import('./codes/myCode.vue')),
  'page/guide/qrCode': page(() => import('./codes/qrCode.vue')),

  promotion: page(() => import('./promotions/Promotions.vue')),
  promotionInfo: page<{ listId: number | string; listname: string }>(
    () => import('./promotions/Promotions.vue'),
    { single: true },
  ),

  qdrDemo: page(() => import('./videos/qdrDemo.vue')),
  qdrVideoList: page(() => import('./videos/qdrVideoList.vue')),
  qdrVideoDetail: page<{ videoInfo?: CatalogueVideo }>(() => import('./videos/qdrVideoDetail.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
declare module '@/platform/store' {
  interface Stored {
    /** How often the user was shown how to share the article about the company's accounts on WeChat and Douyin. */
    lookWXAndDYCount: string
  }
}
