/** A picture for a holiday, or cards of colours that match. */
export interface PictureNotice {
  noticeType: 'isNewYear' | 'isColorDetail'
  title?: string
  bgImageURL?: string
  collocationList?: ColourCard[]
  collocationIndex?: number
}

export interface ColourCard {
  id: number | string
  /** A CSS colour, such as "#d8232a". */
  backgroundColor: string
  cardName: string
  cardNumber: string
}
