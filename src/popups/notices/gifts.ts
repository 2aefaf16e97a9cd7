/** A row of a goods record's promotions, as the goods detail prepares it. The rows of one promotion share its code. */
export interface Gift {
  actCode?: string
  title?: string
  desc?: string
  beginTime?: string
  endTime?: string
  giftImageUri?: string
  giftTitle?: string
  giftSku?: string
}

/** The gifts of the first promotion only. */
export const giftsOf = (rows: Gift[] = []) =>
  rows.filter((row, index) => index === 0 || (row.actCode && row.actCode === rows[0]!.actCode))
