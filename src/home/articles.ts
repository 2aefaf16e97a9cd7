import { settings } from '@/core/settings'
import { linkWithData } from '@/core/web-address'
import { openview } from '@/platform/views'

/** An article that ships with the app, as its card shows it. */
export interface Article {
  id: string
  title: string
  /** How often it was read. */
  read: number
}

/** The newest of the product introductions, and of the business school's articles for store staff. */
export const productArticle: Article = { id: '58', title: '一桶好漆是怎样做成的', read: 2628 }
export const schoolArticle: Article = { id: '65', title: '涂刷常见问题与处理办法', read: 337645 }

export const thumbnailOf = ({ id }: Article) => `${settings.storageUrl}/cms/images/school-${id}.jpg`

export const openArticle = ({ id, title }: Article, tipsInfo = '') =>
  openview({ view: 'page/tradeSchoolInfo', extrasobj: { tradeId: id, title, tipsInfo } })

/** Shares the article's page for people outside the app. */
export const shareArticle = ({ id, title }: Article) =>
  openview({
    view: 'shareSheet',
    extrasobj: {
      title,
      text: title,
      picture: settings.qdrShareImgURL,
      link: linkWithData(`${settings.qdrServerBackstageUrl}/productPromotion/qdrTradeSchoolInfo`, {
        qdrId: id,
        qdrTitle: title,
      }),
      iosHideQQ: true,
    },
  })
