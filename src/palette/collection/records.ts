// What the collection's server sends.

/** The server sends ids as numbers or as texts. */
export type CollectionId = number | string

/** Anything in the collection that has a title: a banner, a topic, a texture, a wall painting or a room. */
export interface Item {
  id: CollectionId
  resourcesText?: string
  description?: string
  imgUrl?: string
  /**
   * The address of a web page. In a banner for art paint: the id and the type of the item that the banner opens, such
   * as `17,texture`.
   */
  resourcesUrl?: string
  /** The colour cards that the item opens, instead of a list of sub-items. */
  cardSeriesCode?: string
  cardTypeCode?: string
  /** Shows the item as a slide above the other items of its list. */
  isShowApplets?: boolean
  /** The group that a room belongs to, such as `7大主题,生活色彩`. */
  modifierName?: string
  /** The interior style, if the item is a room. */
  style?: string
  /** The number of the room's colour. */
  cardNumber?: string
}

/** A colour card: one colour of a series. */
export interface Colour {
  id: CollectionId
  cardSeries?: string
  cardSeriesCode?: string
  cardType?: string
  cardTypeCode?: string
  cardName?: string
  cardNumber?: string
  red?: number | string
  green?: number | string
  blue?: number | string
  imgUrl?: string
  /** The address of a picture of the texture. The picture is shown instead of the flat colour. */
  attribute1?: string
  /** The colours that go with this one: "name,number,red,green,blue|…". */
  attribute3?: string
  /** The web address of a panorama that shows a room in this colour. */
  solidFigureUrl?: string
}
