import { readJson } from '@/platform/json'

/** An order as the server prices it, before it is placed. */
export interface PricedOrder {
  totalGoodsInfo?: PricedLine[]
  totalQty?: number
  totalPrice?: number
  /** "RETAIL": somebody who buys without being a member. */
  customerType?: string
}

export interface PricedLine {
  /** The goods. */
  id: number | string
  goodsName?: string
  /** Paint, levelling goods, auxiliary materials. */
  goodsType?: '0' | '1' | '2'
  goodsLineType: 'GOODS' | 'PRESENT' | 'PRODUCT_COUPON'
  goodsQty: number
  markPrice?: number
  vipPrice?: number
  retailPrice?: number
  /** The kind of product coupon that pays for them. */
  materialListType?: string
  /** The government subsidises them. */
  isGuobu?: boolean
}

/** Neither a gift nor paid for by a coupon. */
export const isSold = ({ goodsLineType }: PricedLine) => goodsLineType === 'GOODS'

/** The order confirmation hands its order over as JSON. */
export const readOrder = (json?: string) => readJson<PricedOrder>(json)
