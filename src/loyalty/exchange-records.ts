import { times } from '@/core/texts/format'
import { post, type ListPage } from '@/core/server/request'
import { me } from '@/core/user'

// Exchanges of points, each with the goods that the customer got.

export interface ExchangeRecord {
  exchangeNum: string
  exchangeTime?: number
  totalIntegralExchangeQty?: number
  exchangeGoodsListVO?: ExchangedGoods[]
}

/** The store where the customer picks up the goods, and the customer manager there. */
export interface ExchangePickupStore {
  storeName?: string
  storeAddress?: string
  salesConsultName?: string
  salesConsultPhone?: string
}

export interface ExchangedGoods extends ExchangePickupStore {
  id: number
  /** The id for the detail screen of the goods. It is -1 if there is no detail screen. */
  gid?: number
  skuName?: string
  coverImageUri?: string
  /** The kind of goods, such as '运费抵扣券'. */
  useType?: string
  /** The value of one coupon, in yuan. */
  denomination?: number
  exchangeQty?: number
  /** How the customer gets the goods. Only set for goods that the store hands over. */
  deliveryType?: ExchangeDeliveryType
  addressee?: string
  addresseePhone?: string
  deliveryAddress?: string
  /** The code of the package to which the goods belong. The customer got this package with a member level. */
  exchangeType?: string
  exchangeTypeDirections?: string
}

export type ExchangeDeliveryType = '门店领取' | '快递到家'

/** Selects exchange records. If `lineId` and `storeId` are empty, these are the records of all points accounts. */
export interface ExchangeRecordFilter {
  /**
   * For `PACKAGE`, the customer's id. For `COMMON`, the id of the customer manager if the head of the store looks at
   * the records. Default: the signed-in user.
   */
  userId?: number | string
  /** `COMMON` selects goods that cost points, `PACKAGE` the packages that came with a member level. */
  exchangeType: 'COMMON' | 'PACKAGE'
  lineId: number | string
  storeId: number | string
}

export const loadExchangeRecords = (of: ExchangeRecordFilter, page: number, keywords = '') =>
  post<ListPage<ExchangeRecord> | undefined>('/app/integral/exchange/exchange/goods/log', {
    ...me(),
    ...of,
    keywords,
    page,
    size: 10,
  })

/** Returns the amount that these cash or freight coupons take off together. It is 0 for other goods. */
export const couponsWorth = ({ useType = '', denomination, exchangeQty }: Partial<ExchangedGoods>) =>
  ['商品现金抵扣券', '运费抵扣券'].includes(useType) ? times(denomination, exchangeQty) : 0
