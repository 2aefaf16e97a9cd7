/** A seller's business card as the back-end keeps it. Every save sends the whole record back. */
export interface BusinessCard {
  id: number
  name?: string
  xingShiPinyin?: string
  mingZiPinyin?: string
  mobile?: string
  position?: string
  positionEnglish?: string
  /** The portrait. */
  picUrl?: string
  /** The code of the holder's own WeChat account. */
  wechatQrUrl?: string
  /** The small picture of the card, which WeChat shows. */
  shareCardUrl?: string
  /** The big picture of the card, for the photo album. */
  attribute1?: string
  wechatNumber?: string
  qqNumber?: string
  /** The e-mail address. */
  eamil?: string
  province?: string
  city?: string
  area?: string
  subdistrict?: string
  detailedAddress?: string
}
