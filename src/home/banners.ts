import { advertisesWestvale, takesApplications } from '@/core/user/company'
import { settings } from '@/core/app/settings'
import { is } from '@/core/user'
import { store } from '@/platform/store'
import { openview } from '@/platform/views'

/** A slide at the top of the home page: it leads to a web page, to goods or to an article of the app. */
export interface Banner {
  /** Of one without an address: the article's number. */
  id: number
  type: string
  /** The title. Of goods "isZG=0&goodsId=70121"; another number than 0 shows their special-supply version. */
  name: string
  /** The web page. */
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

/** The banners of the user's city and company. */
export function topBanners() {
  const common = [renewal, artPaint, levelling]
  if (advertisesWestvale()) return [...common, ...westvale, trades]
  return [...common, goods, trades, ...(takesApplications() ? [application()] : [])]
}

export const bannerPicture = ({ id }: Banner) => `${settings.storageUrl}/cms/images/banner-${id}.jpg`

const isApplication = ({ name }: Banner) => name.includes('申请书')

/** Customer managers find the application of decoration companies in their other menus too. */
export function keepApplication(banners: Banner[]) {
  const isManager = is('seller')
  store.set('huevraAccountApply', isManager ? banners.find(isApplication) : undefined)
}

export function openBanner(banner: Banner) {
  const { id, type, name, url } = banner
  if (url && isApplication(banner) && Number(type) === 0)
    openview({ view: 'page/other/qdrDesginOpinionInfo' })
  else if (url) openview({ view: 'qdrWeb', extrasobj: { apiUrl: url, title: name } })
  else if (name.includes('goodsId=')) openGoods(name)
  else openArticle(id, type, name)
}

function openGoods(link: string) {
  const [, special, goodId] = /^isZG=(\d+)&goodsId=(\w+)$/.exec(link) ?? []
  const isRetailMembers = Number(special) ? 'isRetailMembers' : ''
  if (goodId) openview({ view: 'page/goodsDetails', extrasobj: { goodId, isRetailMembers } })
}

/** A name like "12|title" names another article. */
function openArticle(id: number, type: string, name: string) {
  const [tradeId = String(id), title = name] = name.includes('|') ? name.split('|') : []
  if (title.includes('邂逅爱情')) openview({ view: 'page/palette/paletteFeatures' })
  else if (type === 'isNewYear')
    openview({
      view: 'qdrCustomNoticeView',
      extrasobj: { tempInfo: { noticeType: type, title: '', bgImageURL: '' } },
    })
  else openview({ view: 'page/tradeSchoolInfo', extrasobj: { tradeId, title } })
}
