import { isStoreStaff } from '@/core/user'

/** A line of any goods list. */
export interface GoodsLine {
  id: number
  goodsName: string
  sku?: string
  goodsSpecification?: string
  goodsUnit?: string
  /** The price for whom the user works, and the one for everybody. */
  markPrice?: number
  retailPrice?: number
  coverImageUri?: string
  /** 0 invalid, 1 enabled, 2 delisted. */
  goodsStatus?: number | string
  /** Square metres that it covers, and yuan for each. */
  workArea?: number
  workCost?: number
  /** "COMMON", or a kind of special supply. */
  priceType?: string
  /** The quantity in the material list. */
  materialQty?: number
}

type Sold = Pick<GoodsLine, 'goodsStatus'>

const status = ({ goodsStatus }: Sold) => (goodsStatus === undefined ? 1 : Number(goodsStatus))

export const isDelisted = (goods: Sold) => status(goods) === 2

const stamps: Record<number, string> = { 0: '已失效', 2: '已下市' }

/** What stands across goods that are sold no more. */
export const stampOf = (goods: Sold) => stamps[status(goods)]

/** Store staff see delisted goods too, everybody else only what can be bought. */
export const isVisibleGoods = (goods: Sold) => status(goods) === 1 || (isDelisted(goods) && isStoreStaff())
