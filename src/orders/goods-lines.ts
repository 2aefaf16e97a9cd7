import { sum, times, type Amount } from '@/core/texts/format'

// The goods of an order or a return.

export interface OrderedLine {
  goodsId: number | string
  sku?: string
  skuName?: string
  coverImageUri?: string
  goodsUnit?: string
  goodsSpecification?: string
  goodsType?: 'PRESENT' | 'PRODUCT_COUPON' | 'GOODS'
  goodsLevelType?: string
  retailPrice?: Amount
  /** What they cost in this order, where that is less. */
  actualPrice?: Amount
  qty?: Amount
  /** An area, which need not be whole. */
  decimalsQty?: Amount
  /** The line of art paint that it belongs to. */
  companyFlag?: string
  addProcedure?: Amount
  subtractProcedure?: Amount
  isEvaluation?: boolean
}

/** What goods cost, each and together; the price before a discount stands beside it. */
export function priceOf({ retailPrice, actualPrice, qty, decimalsQty }: OrderedLine) {
  const hasArea = sum([decimalsQty]) !== 0
  const count = hasArea ? decimalsQty : Math.trunc(sum([qty]))
  const isReduced = sum([actualPrice]) !== 0 && sum([actualPrice]) !== sum([retailPrice])
  const price = isReduced ? actualPrice : retailPrice
  return {
    price,
    total: times(price, count),
    before: isReduced ? retailPrice : undefined,
    // The deposit for art paint pays for an area alone.
    quantity: sum([qty]) ? qty : (decimalsQty ?? 0),
  }
}
