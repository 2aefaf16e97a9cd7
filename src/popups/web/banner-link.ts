import { getToken } from '@/core/server/request'
import { validWebAddress } from '@/core/texts/web-address'
import { toast } from '@/platform/dialogs'
import { openByPath, openView } from '@/platform/views'

/** Opens the link of a banner. It is the address of a web page, or names a screen: "path&id" or "path&id&second id". */
export function openBannerLink(link: string, title = '') {
  if (validWebAddress(link)) {
    openView({ view: 'bannerTpl', extrasobj: { bannerUrl: link, bannerName: title } })
    return
  }
  const [view = '', id, secondId = -1] = link.split('&')
  if (id === undefined) return
  if (view.includes('tickets') && !getToken()) {
    openView({ view: 'login' })
    toast('请登录')
    return
  }
  // The screens use different names for the id, so it is sent under all of them.
  const ids = {
    storeId: id,
    goodcatId: id,
    goodsId: id,
    activityId: id,
    storeCouponId: id,
    newsId: id,
    Bcity: id,
  }
  openByPath({ view, create: true, extrasobj: { ...ids, userId: secondId, shopId: secondId } })
}
