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
  /** The price of one piece in this order. Missing or 0 if the retail price applies. */
  actualPrice?: Amount
  qty?: Amount
  /** An area, with decimals. If it isn't 0, the total is calculated with the area, not with `qty`. */
  decimalsQty?: Amount
  /** The line of art paint that the goods belong to, such as `MV`. */
  companyFlag?: string
  addProcedure?: Amount
  subtractProcedure?: Amount
  isEvaluation?: boolean
}

/** Returns the price of one piece, the total and the quantity. `before` is the retail price if the goods cost less. */
export function linePricesAndQuantity({ retailPrice, actualPrice, qty, decimalsQty }: OrderedLine) {
  const hasArea = sum([decimalsQty]) !== 0
  const count = hasArea ? decimalsQty : Math.trunc(sum([qty]))
  const isReduced = sum([actualPrice]) !== 0 && sum([actualPrice]) !== sum([retailPrice])
  const price = isReduced ? actualPrice : retailPrice
  return {
    price,
    total: times(price, count),
    before: isReduced ? retailPrice : undefined,
    // The deposit for art paint has an area, but no `qty`.
    quantity: sum([qty]) ? qty : (decimalsQty ?? 0),
  }
}
