import { post } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { servedCustomer } from '@/core/user/staff'
import { currentUser, me } from '@/core/user'
import { linkWithData } from '@/core/texts/web-address'
import { sharedPage, shareLink } from '@/popups/sharing'
import type { GoodsLine } from './goods'
import type { Promotion } from './promotions'

/** One goods, with all that its detail shows. */
export interface GoodsRecord extends GoodsLine {
  skuName: string
  /** "-" as long as it is not known. */
  monthSales?: number | '-'
  goodsLevelType?: string
  rotationImageUriList?: string[]
  isCollect?: boolean
  actAppBaseAllVOS?: Promotion[]
  /** The description as HTML, and the address of a PDF document shown above it. */
  goodsDetail?: string
  pdfFile?: string
}

/** What a goods detail takes from whoever opens it. */
export interface DetailExtras {
  goodId: number | string
  /** What a list knows of the goods, to show at once. */
  goods?: GoodsLine
  /** Special supply that the user may only look at. */
  isRetailMembers?: 'isRetailMembers' | ''
  /** Goods of art paint, their product line, and who has made the order that they are in. */
  isArtPaint?: boolean
  brandType?: string
  currentUserId?: number | string
  currentUserType?: number | string
  /** Looked at from a customer's pages, or from the cart of a contract. */
  isCustomerHome?: boolean | 'isCustomerHome'
  isContract?: boolean
}

/** The same of special supply that staff sell. */
export interface VipDetailExtras extends Pick<DetailExtras, 'goodId' | 'goods'> {
  rankCode?: string
  /** Staff ask for the rank's price in their own name, whomever they serve. */
  isVipGoods?: 'isVipGoods'
}

/** Whose price is asked for. */
export interface GoodsQuestion {
  goodsId: number | string
  userId: number | string
  identityType: number | string
  /** Only for special supply. */
  rankCode?: string
  storeId?: number | string
}

/** The store whose prices count: the user's, or that of the decoration company he serves. */
export const priceStoreId = () => servedCustomer()?.storeId ?? currentUser()?.storeId

/** The question names whose price counts, so nobody has to sign in for it. */
export const findGoods = (question: GoodsQuestion) =>
  post<GoodsRecord | undefined>(
    question.rankCode === undefined ? '/app/goods/get/goodsDetail' : '/app/goods/seller/zg/goodsDetail',
    question,
    { token: false },
  )

const mark = (path: string) => (goodsId: number | string) => post(path, { goodsId, ...me() })

export const addFavourite = mark('/app/user/collect/add')
export const removeFavourite = mark('/app/user/collect/remove')
export const recordVisit = mark('/app/user/browseHistory/add')

/** Whoever opens the link sees the goods as the user does, with the same price: also that of a store he has chosen. */
export function shareGoods({ skuName }: GoodsRecord, question: GoodsQuestion, isArtPaint?: boolean) {
  const { userId, identityType, goodsId, rankCode, storeId } = question
  const { structureName = '', number = '', fitCompayType = '' } = currentUser() ?? {}
  shareLink({
    title: skuName || 'Quendry',
    text: '',
    link: linkWithData(sharedPage(settings.qdrGoodsDetailURL), {
      userId,
      userType: identityType,
      goodsId,
      rankCode,
      storeId,
      isArtPaint,
      goodsType: '',
      structureName,
      number,
      fitCompayType,
    }),
    picture: settings.qdrShareGoodsImgURL,
    iosHideQQ: true,
  })
}
