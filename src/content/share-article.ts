import { settings } from '@/core/app/settings'
import { linkWithData } from '@/core/texts/web-address'
import { shareLink } from '@/popups/sharing'
import type { Article } from './articles'

/** Shares the article's own address, or its page for people outside the app. */
export const shareArticle = ({ id, title, url }: Pick<Article, 'id' | 'title' | 'url'>, text = '') =>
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
