/** A row of the promotions for some goods. A promotion has a row for each of its gifts, all with the same `actCode`. */
export interface GiftRow {
  actCode?: string
  title?: string
  desc?: string
  beginTime?: string
  endTime?: string
  giftImageUri?: string
  giftTitle?: string
  giftSku?: string
}

export const firstPromotionGifts = (rows: GiftRow[] = []) =>
  rows.filter((row, index) => index === 0 || (row.actCode && row.actCode === rows[0]!.actCode))
