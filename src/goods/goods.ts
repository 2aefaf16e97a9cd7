import { isStoreStaff } from '@/core/user'

export interface ListedGoods {
  id: number
  goodsName: string
  sku?: string
  goodsSpecification?: string
  goodsUnit?: string
  /**
   * `markPrice` is the price for the user, or for the customer whom the user serves. `retailPrice` is the same for
   * everybody.
   */
  markPrice?: number
  retailPrice?: number
  coverImageUri?: string
  /** 0: invalid. 1: enabled. 2: delisted. */
  goodsStatus?: number | string
  /** How many square metres the goods cover. */
  workArea?: number
  /** The cost of a square metre, in yuan. */
  workCost?: number
  /** "COMMON", or a code for special supply. */
  priceType?: string
  /** The quantity in the user's material list. */
  materialQty?: number
}

type GoodsStatus = Pick<ListedGoods, 'goodsStatus'>

const statusCode = ({ goodsStatus }: GoodsStatus) => (goodsStatus === undefined ? 1 : Number(goodsStatus))

export const isDelisted = (goods: GoodsStatus) => statusCode(goods) === 2

const stamps: Record<number, string> = { 0: '已失效', 2: '已下市' }

/** Returns the label for goods that can't be bought, "已失效" or "已下市". Returns undefined if they can be. */
export const unavailableLabel = (goods: GoodsStatus) => stamps[statusCode(goods)]

/** Only store staff see delisted goods, and nobody sees invalid ones. */
export const isVisibleGoods = (goods: GoodsStatus) =>
  statusCode(goods) === 1 || (isDelisted(goods) && isStoreStaff())
