/** The picture of a holiday, or colours that go together. */
export interface PictureNotice {
  noticeType: 'isNewYear' | 'isColorDetail'
  title?: string
  bgImageURL?: string
  collocationList?: ColourCard[]
  collocationIndex?: number
}

export interface ColourCard {
  id: number | string
  /** A CSS colour. */
  backgroundColor: string
  cardName: string
  cardNumber: string
}
