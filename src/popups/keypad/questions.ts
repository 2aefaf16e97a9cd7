/** Asks for a quantity of goods. The answer is 0 if the user deletes the quantity. */
export interface QuantityQuestion {
  keyboardType: 'GoodsQty'
  GoodsQty?: number | string
  isUseDecimal?: boolean
}

/**
 * Asks for an identity number. The keypad sends the event "updateData" with the `IDNumber` after each key, because the
 * opener shows the number. When the user has finished, the event also contains `isDone`.
 */
export interface IdQuestion {
  keyboardType: 'IDCard'
  IDNumber?: string
}
