import { getToken } from '@/core/server/request'
import { webAddress } from '@/core/texts/web-address'
import { toast } from '@/platform/dialogs'
import { openByName, openview } from '@/platform/views'

/** Opens what a banner links to: a web page, or a screen as "path&id" or "path&id&second id". */
export function openBannerLink(link: string, title = '') {
  if (webAddress(link)) {
    openview({ view: 'bannerTpl', extrasobj: { bannerUrl: link, bannerName: title } })
    return
  }
  const [view = '', id, secondId = -1] = link.split('&')
  if (id === undefined) return
  if (view.includes('tickets') && !getToken()) {
    openview({ view: 'login' })
    toast('请登录')
    return
  }
  // Each screen reads the id under a name of its own.
  const ids = {
    storeId: id,
    goodcatId: id,
    goodsId: id,
    activityId: id,
    storeCouponId: id,
    newsId: id,
    Bcity: id,
  }
  openByName({ view, create: true, extrasobj: { ...ids, userId: secondId, shopId: secondId } })
}
