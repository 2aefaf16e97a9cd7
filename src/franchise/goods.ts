import { artLines, type ArtLine } from '@/core/trade/art-lines'
import type { GoodsLine } from './order'

// The goods of a requisition or a shipment.

/** What the server calls the goods of each line: their code may be missing, or another one. */
const goodsTypes: Record<ArtLine, string[]> = {
  MV: ['Morvane', 'Morvane艺术漆'],
  QDR: ['公装艺术漆', 'Quendry艺术漆'],
  SN: ['Solenne'],
  WV: ['Westvale'],
  YJ: [],
  ZP: ['找平'],
}

/** Those of the lines of art paint that were named, and what belongs to no line; without lines, or for "ALL", all of them. */
export const goodsOf = (goods: GoodsLine[] = [], companyFlags = '') =>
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

/** Its grade, and whether it was bought, given away, or paid with which coupon. */
export function badgesOf({ goodsGrade, goodsLineType, couponType = '' }: GoodsLine) {
  const kind = goodsLineType === '产品券' ? couponType + goodsLineType : goodsLineType
  return [goodsGrade, kind].flatMap(text => (text ? [{ text, colour: colours[text] }] : []))
}
