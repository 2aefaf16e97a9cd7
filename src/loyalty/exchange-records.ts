import { times } from '@/core/texts/format'
import { post, type Page } from '@/core/server/request'
import { me } from '@/core/user'

// What somebody has got for his points, one record an exchange.

export interface ExchangeRecord {
  exchangeNum: string
  exchangeTime?: number
  totalIntegralExchangeQty?: number
  exchangeGoodsListVO?: ExchangedGoods[]
}

/** Where the customer fetches something, and from whom. */
export interface PickupStore {
  storeName?: string
  storeAddress?: string
  salesConsultName?: string
  salesConsultPhone?: string
}

export interface ExchangedGoods extends PickupStore {
  id: number
  /** The goods' own id; -1 for what has no detail. */
  gid?: number
  skuName?: string
  coverImageUri?: string
  /** What kind of thing it is. */
  useType?: string
  /** What a single coupon is worth. */
  denomination?: number
  exchangeQty?: number
  /** How the customer gets what the store hands over itself. */
  deliveryType?: DeliveryType
  addressee?: string
  addresseePhone?: string
  deliveryAddress?: string
  /** The package of a member level that it belongs to. */
  exchangeType?: string
  exchangeTypeDirections?: string
}

export type DeliveryType = '门店领取' | '快递到家'

/** Which records: those of one points account, or without one all of the user's. */
export interface RecordsOf {
  /** In place of the user himself. */
  userId?: number | string
  /** What was exchanged, or the packages that came with a member level. */
  exchangeType: 'COMMON' | 'PACKAGE'
  lineId: number | string
  storeId: number | string
}

export const exchangeRecords = (of: RecordsOf, page: number, keywords = '') =>
  post<Page<ExchangeRecord> | undefined>('/app/integral/exchange/exchange/goods/log', {
    ...me(),
    ...of,
    keywords,
    page,
    size: 10,
  })

/** What coupons that take money off are worth together; anything else has no such worth. */
export const couponWorth = ({ useType = '', denomination, exchangeQty }: Partial<ExchangedGoods>) =>
  ['商品现金抵扣券', '运费抵扣券'].includes(useType) ? times(denomination, exchangeQty) : 0
