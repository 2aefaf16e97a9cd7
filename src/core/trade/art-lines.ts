// The product lines of art paint, and whatever one does otherwise than the others. A new line is a row in `brands`; the
// type check names the tables that tell more of each.

interface ArtBrand {
  /** The brand's number at the back-end. */
  id: number
  /** Its goods can also have this number: those of Ilvane in MV, and some raw paste. */
  secondId?: number
  name: string
  /** What messages and bills call it; an empty text where they don't name it. */
  shortName: string
  /** A picture on a wall: it has a height, a width and a colour scheme. */
  isMural?: boolean
  /** It can be designed for a customer: the codes of the goods that stand for that, and of those for what each design costs. */
  design?: { sku: string; fee: string }
  /** Several styles stand under one code. */
  hasStyles?: boolean
  hasLevels?: boolean
  /** A repair tells the level, too, not only the form that orders it. */
  hasLevelInRepairs?: boolean
  /** Little of it costs a least sum, and not as much as a least area: all of it, or as its level says. */
  leastCharge?: 'whole' | 'byLevel'
  /** Tarnwick's stores take a least sum for it. */
  hasTarnwicksLeast?: boolean
  /** Sellers may lower its price, as far as each effect says. */
  hasLeastPrices?: boolean
  /** Without this, all companies sell it. */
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

/** A line that goods belong to. */
export type ArtLine = keyof typeof brands
/** "ALL" stands for several of them in one order. */
export type ProductLine = ArtLine | 'ALL'

export const brandInfo: Record<ArtLine, ArtBrand> = brands

/** In the order in which their goods are listed, checked and sent. */
export const artLines = Object.keys(brands) as ArtLine[]

export const isArtLine = (code: string | undefined): code is ArtLine => artLines.includes(code as ArtLine)

/** A line that this version of the app doesn't know yet. */
export const isNewLine = (code: string | undefined) => Boolean(code) && code !== 'ALL' && !isArtLine(code)

/** The line for whose designs goods stand as the fee; nothing for all other goods. */
export const lineOfFee = ({ sku }: { sku?: string }) =>
  artLines.find(line => sku && brandInfo[line].design?.fee === sku)

export const isDesignFee = (goods: { sku?: string }) => lineOfFee(goods) !== undefined

/** What is known of a line; nothing of a new one. */
export const traitsOf = (line: string | undefined): Partial<ArtBrand> =>
  isArtLine(line) ? brandInfo[line] : {}
