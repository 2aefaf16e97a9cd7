// What this build switches on or off.

/** Positions come from the national map service, and addresses are not picked on a map. */
export const isChangeMap: boolean = true
/** No gifts for accumulated purchases, no verification codes for product coupons. */
export const isCloseGoodsExchange: boolean = true
