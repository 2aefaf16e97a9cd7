import { artLines, type ArtLine } from '@/core/trade/art-lines'
import type { FranchiseGoodsLine } from './order'

// The goods of a requisition or a shipment of a franchise store

/**
 * The names that the server uses for each line of art paint. They are needed because the code of the line can be
 * missing or different.
 */
const goodsTypes: Record<ArtLine, string[]> = {
  MV: ['Morvane', 'Morvane艺术漆'],
  QDR: ['公装艺术漆', 'Quendry艺术漆'],
  SN: ['Solenne'],
  WV: ['Westvale'],
  YJ: [],
  ZP: ['找平'],
}

/**
 * Returns the goods of these lines of art paint, and goods that belong to no line. Returns all goods if no lines are
 * named, or for "ALL".
 */
export const goodsOfArtLines = (goods: FranchiseGoodsLine[] = [], companyFlags = '') =>
  companyFlags && !companyFlags.includes('ALL')
    ? goods.filter(({ goodsType = '', companyFlag = '' }) =>
        companyFlags.includes(artLines.find(line => goodsTypes[line].includes(goodsType)) ?? companyFlag),
      )
    : goods

const colours: Record<string, string> = {
  超低端: '#2a7b53',
  低端: '#575ff6',
  中端: '#cea127',
  高端: '#b62d29',
  货返产品券: '#8464c4',
  赠品产品券: '#cc9933',
  购买产品券: '#003399',
  本品: '#561a91',
  赠品: '#000000',
}

/** Returns badges with the grade of the goods, and with how the store got them: bought, as a gift, or for a coupon. */
export function goodsBadges({ goodsGrade, goodsLineType, couponType = '' }: FranchiseGoodsLine) {
  const kind = goodsLineType === '产品券' ? couponType + goodsLineType : goodsLineType
  return [goodsGrade, kind].flatMap(text => (text ? [{ text, colour: colours[text] }] : []))
}
