/** A quantity of goods. Emptied, it answers 0. */
export interface QuantityQuestion {
  keyboardType: 'GoodsQty'
  GoodsQty?: number | string
  isUseDecimal?: boolean
}

/**
 * An identity number. The opener shows it and follows every key: "updateData" brings `IDNumber`, and with the last one
 * `isDone`.
 */
export interface IdQuestion {
  keyboardType: 'IDCard'
  IDNumber?: string
}
