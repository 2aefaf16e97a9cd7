import { settings } from '@/core/settings'
import { linkWithData } from '@/core/web-address'
import { openview } from '@/platform/views'
import { shareLink } from '@/popups/sharing'
import type { Article } from './articles'

/** One that ships with the app, or that the content server has. */
type Named = Pick<Article, 'id' | 'title' | 'url'>

/** With `tipsInfo` the reader is told that it is for staff only, and can't share it. */
export const openArticle = ({ id, title, url }: Named, tipsInfo = '') =>
  url
    ? openview({ view: 'qdrWeb', extrasobj: { apiUrl: url, title } })
    : openview({ view: 'page/tradeSchoolInfo', extrasobj: { tradeId: id, title, tipsInfo } })

/** Shares the article's own address, or its page for people outside the app. */
export const shareArticle = ({ id, title, url }: Named, text = '') =>
  shareLink({
    title,
    text,
    picture: url ? settings.qdrLogoImgURL : settings.qdrShareImgURL,
    link:
      url ??
      linkWithData(`${settings.qdrServerBackstageUrl}/productPromotion/qdrTradeSchoolInfo`, {
        qdrId: id,
        qdrTitle: title,
      }),
    iosHideQQ: true,
  })
