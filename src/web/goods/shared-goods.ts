import type { ArtLine } from '@/core/trade/art-lines'
import { linkData } from '../link'

/** What a link to goods says: whose price counts, and for which goods. */
interface SharedGoods {
  userId: string | number
  userType: string | number
  goodsId: string | number
  rankCode: string
  /** Older links lack it. */
  storeId: string | number
  isArtPaint: boolean
  goodsType: string
}

/** How links call a customer manager. */
const seller = 0

/** The product lines whose goods are ordered with a service. Public works are not shown as such here. */
const isWithService: Record<ArtLine, boolean> = {
  MV: true,
  QDR: false,
  SN: true,
  WV: true,
  YJ: true,
  ZP: true,
}

/** What the page asks for the goods of its link. Without any the back-end says so. */
export function sharedGoods() {
  const data = linkData<SharedGoods>()
  const {
    goodsId = '',
    userId = '',
    userType = data ? seller : '',
    rankCode,
    storeId,
    goodsType = '',
  } = data ?? {}
  // Staff have special supply of their own.
  const isForStaff = rankCode && String(userType) === String(seller)
  return {
    path: isForStaff ? '/app/goods/seller/zg/goodsDetail' : '/app/goods/get/goodsDetail',
    fields: { goodsId, userId, identityType: userType, rankCode: rankCode || undefined, storeId },
    isArtPaint: data?.isArtPaint === true || isWithService[goodsType as ArtLine] === true,
  }
}
