import { readJson } from '@/platform/json'

/** Goods with the prices that the server has calculated, before the order is placed. */
export interface PricedGoods {
  totalGoodsInfo?: PricedLine[]
  totalQty?: number
  totalPrice?: number
  /** "RETAIL": the customer is not a member. */
  customerType?: string
}

export interface PricedLine {
  /** The id of the goods. */
  id: number | string
  goodsName?: string
  /** "0": paint, "1": levelling goods, "2": auxiliary materials. */
  goodsType?: '0' | '1' | '2'
  goodsLineType: 'GOODS' | 'PRESENT' | 'PRODUCT_COUPON'
  goodsQty: number
  markPrice?: number
  vipPrice?: number
  retailPrice?: number
  /** The kind of product coupon that pays for the goods. */
  materialListType?: string
  /** The government subsidises the goods. */
  isGuobu?: boolean
}

/** Returns false for gifts, and for goods paid by a product coupon. */
export const isSoldForMoney = ({ goodsLineType }: PricedLine) => goodsLineType === 'GOODS'

/** Reads the order that the order confirmation passes to other screens as JSON. */
export const readPricedGoods = (json?: string) => readJson<PricedGoods>(json)
