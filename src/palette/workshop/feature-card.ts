/** A picture of an advertising page. On some pictures, the user can paint a wall in one of three colours. */
export interface FeatureCard {
  id: number
  imgPicture: string
  /** A picture of a room with a transparent wall: the chosen colour shows through. */
  colorPicture?: string
  /** Hexadecimal colours of six digits, without `#`. */
  colorList?: string[]
}
