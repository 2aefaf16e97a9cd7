/** A picture of the feature; on some a wall can be painted in one of three colours. */
export interface FeatureCard {
  id: number
  imgPicture: string
  /** The room whose wall is painted: the colour shows through where it is. */
  colorPicture?: string
  /** Six hexadecimal digits each. */
  colorList?: string[]
}
