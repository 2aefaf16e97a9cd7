import { post } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { servedCustomer } from '@/core/user/staff'
import { currentUser, me } from '@/core/user'
import { linkWithData } from '@/core/texts/web-address'
import { pageAddressOnCurrentServer, openShareSheet } from '@/popups/sharing'
import type { ListedGoods } from './goods'
import type { PromotionRow } from './promotions'

/** Goods with everything that their detail screen shows. */
export interface GoodsRecord extends ListedGoods {
  skuName: string
  /** "-" until the sales are loaded. */
  monthSales?: number | '-'
  goodsLevelType?: string
  rotationImageUriList?: string[]
  isCollect?: boolean
  actAppBaseAllVOS?: PromotionRow[]
  /**
   * `goodsDetail` is the description as HTML. `pdfFile` is the address of a PDF document, which is shown above the
   * description.
   */
  goodsDetail?: string
  pdfFile?: string
}

export interface GoodsDetailExtras {
  goodId: number | string
  /** The goods as the list shows them, to be shown until the details are loaded. */
  goods?: ListedGoods
  /** Set for special supply that the user may see, but not order. */
  isRetailMembers?: 'isRetailMembers' | ''
  /**
   * Set for goods of art paint. `brandType` is their product line. `currentUserId` and `currentUserType` are the user
   * who placed their order.
   */
  isArtPaint?: boolean
  brandType?: string
  currentUserId?: number | string
  currentUserType?: number | string
  /**
   * Set if the goods were opened from a customer's pages, or from the cart of a contract. They can't be ordered there.
   */
  isCustomerHome?: boolean | 'isCustomerHome'
  isContract?: boolean
}

/** The extras of the detail screen for special supply that staff sell. */
export interface SpecialGoodsExtras extends Pick<GoodsDetailExtras, 'goodId' | 'goods'> {
  /** The code of a rank of customers. Special supply has its own prices for each rank. */
  rankCode?: string
  /** Shows the price for the rank `rankCode`, even while the user serves a customer. */
  isVipGoods?: 'isVipGoods'
}

/** The goods to load, and the person and store whose price is wanted. */
export interface GoodsDetailRequest {
  goodsId: number | string
  userId: number | string
  identityType: number | string
  /** Only for special supply. */
  rankCode?: string
  storeId?: number | string
}

export const priceStoreId = () => servedCustomer()?.storeId ?? currentUser()?.storeId

/** No login is needed, because the request names the person whose price is wanted. */
export const loadGoodsDetail = (question: GoodsDetailRequest) =>
  post<GoodsRecord | undefined>(
    question.rankCode === undefined ? '/app/goods/get/goodsDetail' : '/app/goods/seller/zg/goodsDetail',
    question,
    { token: false },
  )

const createGoodsRequest = (path: string) => (goodsId: number | string) => post(path, { goodsId, ...me() })

export const addFavourite = createGoodsRequest('/app/user/collect/add')
export const removeFavourite = createGoodsRequest('/app/user/collect/remove')
export const recordGoodsVisit = createGoodsRequest('/app/user/browseHistory/add')

/** Everybody who opens the link sees the user's price, even customers of another store. */
export function shareGoods({ skuName }: GoodsRecord, question: GoodsDetailRequest, isArtPaint?: boolean) {
  const { userId, identityType, goodsId, rankCode, storeId } = question
  const { structureName = '', number = '', fitCompayType = '' } = currentUser() ?? {}
  openShareSheet({
    title: skuName || 'Quendry',
    text: '',
    link: linkWithData(pageAddressOnCurrentServer(settings.goodsPageUrl), {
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
    picture: settings.goodsSharePictureUrl,
    iosHideQQ: true,
  })
}
