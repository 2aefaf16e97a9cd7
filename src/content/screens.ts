import { page, popup } from '@/platform/screens'
import type { CatalogueVideo } from './videos/videos'

interface ArticleExtras {
  /** The article's number. */
  tradeId: number | string
  /** Stands in the header until the article is there. */
  title?: string
  /** It is one of the colour articles, which lie on the content server. */
  fromView?: 'color'
  /** Whatever it says, the article is confidential. */
  tipsInfo?: string
}

const screens = {
  'page/tradeList': page<{ title?: string }>(() => import('./articles/ArticleList.vue'), {
    list: 'products',
  }),
  'page/schoolList': page<{ title?: string }>(() => import('./articles/ArticleList.vue'), { list: 'school' }),
  'page/tradeSchoolInfo': page<ArticleExtras>(() => import('./articles/tradeSchoolInfo.vue')),
  // It answers when the reader wants to share the article.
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
    /** How often the user was shown how to share the company's channels. */
    lookWXAndDYCount: string
  }
}
