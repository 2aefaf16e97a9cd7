/** One of the brand's colour families. */
export interface ColourFamily {
  id: number
  name: string
  /** The address of its picture. */
  urlPath: string
}

/** A colour of a family, as the brand's workbook lists it. */
export interface FamilyColour {
  colorNumber?: string
  name?: string
  /** A CSS colour. */
  rgb?: string
  brandName?: string
}
