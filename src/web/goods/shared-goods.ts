import type { ArtLine } from '@/core/trade/art-lines'
import { linkData } from '../link'

/** The data in a link to goods: the goods, and the user whose price the page shows. */
interface SharedGoods {
  userId: string | number
  userType: string | number
  goodsId: string | number
  rankCode: string
  /** Missing in older links. */
  storeId: string | number
  isArtPaint: boolean
  goodsType: string
}

/** The `userType` of customer managers in these links. */
const seller = 0

/**
 * The product lines whose goods are ordered with a service. Art paint for public buildings (`QDR`) is shown as ordinary
 * goods here.
 */
const hasService: Record<ArtLine, boolean> = {
  MV: true,
  QDR: false,
  SN: true,
  WV: true,
  YJ: true,
  ZP: true,
}

/**
 * Returns the request for the goods that the page's link names. If it names none, the back-end refuses the request with
 * a message.
 */
export function goodsRequestFromLink() {
  const data = linkData<SharedGoods>()
  const {
    goodsId = '',
    userId = '',
    userType = data ? seller : '',
    rankCode,
    storeId,
    goodsType = '',
  } = data ?? {}
  // A customer manager's link with a `rankCode` is for special supply (专供), which has a path of its own.
  const isSpecialSupplyOfManager = rankCode && String(userType) === String(seller)
  return {
    path: isSpecialSupplyOfManager ? '/app/goods/seller/zg/goodsDetail' : '/app/goods/get/goodsDetail',
    fields: { goodsId, userId, identityType: userType, rankCode: rankCode || undefined, storeId },
    isArtPaint: data?.isArtPaint === true || hasService[goodsType as ArtLine] === true,
  }
}
