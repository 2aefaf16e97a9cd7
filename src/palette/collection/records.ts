// What the collection's server sends.

/** Ids come as numbers or as texts. */
export type Id = number | string

/** A banner, a topic, a texture, a wall painting: whatever has a title and leads on. */
export interface Item {
  id: Id
  resourcesText?: string
  /** A sentence about it. */
  description?: string
  imgUrl?: string
  /** A web page. Of a banner for art paint: the item that it stands for and its type, "17,texture". */
  resourcesUrl?: string
  /** The colour cards that it leads to, in place of items. */
  cardSeriesCode?: string
  cardTypeCode?: string
  /** It is a slide above those with which it came. */
  isShowApplets?: boolean
  /** What else it belongs to. */
  modifierName?: string
  /** Of a room: how it is furnished, and the number of its colour. */
  style?: string
  cardNumber?: string
}

/** The card of one colour. */
export interface Colour {
  id: Id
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
  /** The picture of a texture, which stands in place of its colour. */
  attribute1?: string
  /** Colours that go with it: "name,number,red,green,blue|…". */
  attribute3?: string
  /** The web address of a room in this colour, seen all around. */
  solidFigureUrl?: string
}
