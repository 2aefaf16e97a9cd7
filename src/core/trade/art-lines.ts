// The product lines of art paint, and how they differ. To add a line, add it to `brands`. The type check then shows
// which other tables need it.

interface ArtBrand {
  id: number
  /**
   * The brand number of some goods of the line, in place of `id`: those of Ilvane in `MV`, and some raw paste in `YJ`.
   */
  secondId?: number
  name: string
  /** The name in messages and bills. An empty text if they don't name the line. */
  shortName: string
  /** A picture on a wall. It has a height, a width and a colour scheme. */
  isMural?: boolean
  /** Set if the line can be designed for a customer: the product codes of the design and of its fee. */
  design?: { sku: string; fee: string }
  /** The same product code stands for several styles, such as degrees of gloss. */
  hasStyles?: boolean
  hasLevels?: boolean
  /**
   * The pages of a repair and of its payments show the level of the goods, such as 尊享. For other lines, only the form
   * that orders the repair shows it.
   */
  hasLevelInRepairs?: boolean
  /**
   * Small orders cost a minimum amount, and not the price of a minimum area. "whole": one minimum for the whole line.
   * "byLevel": it depends on the level of the goods.
   */
  leastCharge?: 'whole' | 'byLevel'
  /** The stores of Tarnwick charge a minimum amount for this line. */
  hasTarnwicksLeast?: boolean
  /** Sellers may lower the price, down to the minimum of each effect. */
  hasLeastPrices?: boolean
  /** Missing if all companies sell this line. */
  soldBy?: 'westvale' | 'others' | 'showroom'
}

const brands = {
  MV: {
    id: 158,
    secondId: 277,
    name: 'Morvane艺术漆',
    shortName: '艺术漆',
    hasLevels: true,
    hasLevelInRepairs: true,
    leastCharge: 'byLevel',
    hasTarnwicksLeast: true,
  },
  QDR: {
    id: 114,
    name: '公装艺术漆',
    shortName: '',
    hasLevels: true,
    hasTarnwicksLeast: true,
    soldBy: 'showroom',
  },
  SN: {
    id: 172,
    name: '主题墙绘',
    shortName: '主题墙绘',
    isMural: true,
    design: { sku: 'SNXG-DZ', fee: 'SNXG-DZF' },
    hasStyles: true,
  },
  WV: { id: 201, name: 'Westvale', shortName: 'Westvale', soldBy: 'westvale' },
  YJ: {
    id: 112,
    secondId: 113,
    name: '原浆',
    shortName: '原浆',
    hasStyles: true,
    leastCharge: 'whole',
    hasLeastPrices: true,
    soldBy: 'others',
  },
  ZP: { id: 114, name: '找平', shortName: '找平' },
} satisfies Record<string, ArtBrand>

export type ArtLine = keyof typeof brands
/** The product line of an order. "ALL" means that the order has several lines. */
export type ProductLine = ArtLine | 'ALL'

export const brandInfo: Record<ArtLine, ArtBrand> = brands

/** All product lines, in the order in which their goods are listed, checked and sent. */
export const artLines = Object.keys(brands) as ArtLine[]

export const isArtLine = (code: string | undefined): code is ArtLine => artLines.includes(code as ArtLine)

/** Tells whether this version of the app doesn't know a product line yet. */
export const isArtLineUnknownToApp = (lineCode: string | undefined) =>
  Boolean(lineCode) && lineCode !== 'ALL' && !isArtLine(lineCode)

/** Returns the product line if these goods are the fee for one of its designs, or `undefined` for all other goods. */
export const artLineOfDesignFee = ({ sku }: { sku?: string }) =>
  artLines.find(line => sku && brandInfo[line].design?.fee === sku)

export const isDesignFee = (goods: { sku?: string }) => artLineOfDesignFee(goods) !== undefined

/** An unknown line has no traits. */
export const artLineTraits = (line: string | undefined): Partial<ArtBrand> =>
  isArtLine(line) ? brandInfo[line] : {}
