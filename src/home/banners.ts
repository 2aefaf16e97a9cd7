import { isWestvaleAdvertised, canFirmsApplyForAccounts } from '@/core/user/company'
import { settings } from '@/core/app/settings'
import { is } from '@/core/user'
import { store } from '@/platform/store'
import { openView } from '@/platform/views'

/** A picture at the top of the home page. A tap opens a web page, goods or an article. */
export interface Banner {
  /** If `url` is empty, this is the number of the article to open. */
  id: number
  type: string
  /**
   * The title. For goods, it is a text like "isZG=0&goodsId=70121". If `isZG` isn't 0, the goods are shown as special
   * supply.
   */
  name: string
  url: string
}

const article = (id: number, name: string): Banner => ({
  id,
  type: 'wx',
  name,
  url: `${settings.storageUrl}/cms/articles/${id}.html`,
})
const brand = (id: number, name: string): Banner => ({ id, type: '', name, url: '' })

const renewal = article(3, '旧墙焕新季')
const artPaint = article(4, '艺术漆上墙')
const levelling = article(5, '先找平，再刷漆')
const goods: Banner = { id: 6, type: 'goods', name: 'isZG=0&goodsId=70121', url: '' }
const trades = article(7, '水电材料怎么选')
const application = (): Banner => ({
  id: 10,
  type: 'app-ht',
  name: '装饰公司账号申请书',
  url: settings.companyApplicationURL,
})
const westvale = [brand(11, 'Westvale艺术漆'), brand(12, 'Westvale儿童漆'), brand(13, 'Westvale全屋净味')]

/** Returns the banners for the user's city and company. */
export function topBanners() {
  const common = [renewal, artPaint, levelling]
  if (isWestvaleAdvertised()) return [...common, ...westvale, trades]
  return [...common, goods, trades, ...(canFirmsApplyForAccounts() ? [application()] : [])]
}

export const bannerPicture = ({ id }: Banner) => `${settings.storageUrl}/cms/images/banner-${id}.jpg`

const isApplication = ({ name }: Banner) => name.includes('申请书')

/**
 * Stores the banner that opens the application form for decoration companies. Only for customer managers: they also
 * find this form in other menus.
 */
export function rememberFirmApplicationForm(banners: Banner[]) {
  const isManager = is('seller')
  store.set('huevraAccountApply', isManager ? banners.find(isApplication) : undefined)
}

export function openBanner(banner: Banner) {
  const { id, type, name, url } = banner
  if (url && isApplication(banner) && Number(type) === 0)
    openView({ view: 'page/other/qdrDesginOpinionInfo' })
  else if (url) openView({ view: 'qdrWeb', extrasobj: { apiUrl: url, title: name } })
  else if (name.includes('goodsId=')) openGoods(name)
  else openArticle(id, type, name)
}

function openGoods(link: string) {
  const [, special, goodId] = /^isZG=(\d+)&goodsId=(\w+)$/.exec(link) ?? []
  const isRetailMembers = Number(special) ? 'isRetailMembers' : ''
  if (goodId) openView({ view: 'page/goodsDetails', extrasobj: { goodId, isRetailMembers } })
}

/** Opens an article. If `name` is a text like "12|title", it opens the article with this number instead. */
function openArticle(id: number, type: string, name: string) {
  const [tradeId = String(id), title = name] = name.includes('|') ? name.split('|') : []
  if (title.includes('邂逅爱情')) openView({ view: 'page/palette/paletteFeatures' })
  else if (type === 'isNewYear')
    openView({
      view: 'qdrCustomNoticeView',
      extrasobj: { tempInfo: { noticeType: type, title: '', bgImageURL: '' } },
    })
  else openView({ view: 'page/tradeSchoolInfo', extrasobj: { tradeId, title } })
}
