// Functions that this build switches on or off.

/** Asks the national map service for positions and places. The user can't pick an address on a map. */
export const usesNationalMap: boolean = true
/** Hides the gifts for accumulated purchases, and the redemption codes of product coupons. */
export const isGoodsExchangeClosed: boolean = true
