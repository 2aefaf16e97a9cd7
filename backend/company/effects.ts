import type { ArtLine } from '../../src/core/trade/art-lines'

// Finished walls of art paint, murals or raw paste. They are sold by area.

export interface WallEffect {
  id: number
  line: ArtLine
  sku: string
  name: string
  colour: string
  /**
   * Prices of a square metre: `retailPrice` is what customers pay, `markPrice` what the store shows, `vipPrice` the
   * lowest price for members.
   */
  retailPrice: number
  markPrice: number
  vipPrice?: number
  level?: '畅享' | '尊享' | '单效果'
  /** 1 is on sale, 2 is delisted. Delisted effects are sold while stocks last. */
  status: 1 | 2
  /** The colour schemes of a mural. Empty for other effects; raw paste has a `gloss` instead. */
  styles: { id: number; name: string; colour: string }[]
  gloss?: string
  /** The earlier name of a raw paste's style. */
  formerStyle?: string
}

type Effect = Omit<WallEffect, 'id' | 'line'>

const effect = (
  sku: string,
  name: string,
  colour: string,
  [retailPrice, markPrice = retailPrice, vipPrice]: [retail: number, mark?: number, vip?: number],
  traits: Partial<Effect> = {},
): Effect => ({
  sku,
  name,
  colour,
  retailPrice,
  markPrice,
  vipPrice,
  status: 1,
  styles: [],
  ...traits,
})

const scheme = (id: number, name: string, colour: string) => ({ id, name, colour })

interface LineTraits {
  brandId: number
  soldBy: 'westvale' | 'others' | 'all'
  /** The smallest areas that are charged, in square metres: `each` for an effect, `order` for the whole order. */
  least: { each?: number; order?: number }
  effects: Effect[]
  /** The fee for a design that is made for one customer. Undefined if this line has no such designs. */
  designFee: Effect | undefined
  /** The lowest price that sellers may set, as a part of the usual price: 0.85 is 85 %. */
  minRetailPrice?: number
}

export const lineTraits: Record<ArtLine, LineTraits> = {
  MV: {
    brandId: 158,
    soldBy: 'all',
    least: { order: 10 },
    effects: [
      effect('MV1001', '流沙绒艺术漆', 'c9b79c', [198, 218, 180], { level: '畅享' }),
      effect('MV1002', '月影丝艺术漆', 'a8b5bd', [238, 258], { level: '畅享' }),
      effect('MV2001', '罗马洞石艺术漆', 'd5c8b0', [328, 358, 300], { level: '尊享' }),
      effect('MV2002', '清水混凝土艺术漆', '9d9d98', [298, 298], { level: '尊享' }),
      effect('MV3001', '手工夯土艺术漆', 'b4835a', [368, 398], { level: '单效果' }),
      effect('MV0001', '微水泥艺术漆', '8f8b85', [268]),
      effect('MV0002', '天鹅绒艺术漆（旧款）', '7a5c6e', [188], { status: 2 }),
      effect('MVDZ', 'Morvane定制效果', 'c3a06b', [420]),
    ],
    designFee: undefined,
  },
  QDR: {
    brandId: 114,
    soldBy: 'others',
    least: { each: 5, order: 20 },
    effects: [
      effect('QDR1001', '公装仿石艺术漆', 'a7a096', [128, 138]),
      effect('QDR1002', '公装质感艺术漆', 'c7bfa9', [98]),
    ],
    designFee: undefined,
  },
  SN: {
    brandId: 172,
    soldBy: 'all',
    least: { each: 3 },
    effects: [
      effect('SN1001', '山水墙绘', '7fa3a8', [220, 240], {
        styles: [
          scheme(3, '青绿山水', '7fa3a8'),
          scheme(4, '水墨山水', '77797c'),
          scheme(5, '金箔山水', 'c9a550'),
        ],
      }),
      effect('SN1002', '花鸟墙绘', 'd79aa5', [240], {
        styles: [scheme(6, '玉兰', 'd9c6cf'), scheme(7, '翠竹', '7da374')],
      }),
      effect('SN1003', '童趣墙绘', 'f0c26b', [180, 200], { styles: [scheme(8, '森林', '86b56f')] }),
      effect('SNXG-DZ', '定制墙绘', 'b98fc2', [260]),
    ],
    designFee: effect('SNXG-DZF', '墙绘图案定制费', 'b98fc2', [600, 680]),
  },
  WV: {
    brandId: 201,
    soldBy: 'westvale',
    least: { order: 15 },
    effects: [
      effect('WV1001', 'Westvale雅晶石', 'cfc7b7', [188, 208, 169]),
      effect('WV1002', 'Westvale马来漆', '9c5f4a', [228, 248, 205]),
      effect('WVDZ', 'Westvale定制效果', 'b7a58a', [360]),
    ],
    designFee: undefined,
  },
  YJ: {
    brandId: 112,
    soldBy: 'others',
    least: { order: 8 },
    effects: [
      effect('YJ1001', '原浆 素面', 'd8cfc0', [158, 168], { gloss: '哑光' }),
      effect('YJ1002', '原浆 素面', 'e3dccf', [168, 178], { gloss: '柔光' }),
      effect('YJ2001', '原浆 粗砂', 'b9a78d', [178], { gloss: '哑光', formerStyle: '素面' }),
    ],
    designFee: undefined,
    minRetailPrice: 0.85,
  },
  ZP: {
    brandId: 114,
    soldBy: 'all',
    least: {},
    effects: [
      effect('ZP1001', '墙面找平（2厘米内）', 'a9b7bd', [45]),
      effect('ZP1002', '墙面找平（2至4厘米）', '8fa3ab', [68]),
    ],
    designFee: undefined,
  },
}

export const artLines = Object.keys(lineTraits) as ArtLine[]

export const isArtLine = (code: string): code is ArtLine => code in lineTraits

export const isDesignFee = ({ sku }: { sku?: string }) =>
  artLines.some(line => sku && lineTraits[line].designFee?.sku === sku)

export const wallEffects = artLines
  .flatMap(line => {
    const { effects, designFee } = lineTraits[line]
    return [...effects, ...(designFee ? [designFee] : [])].map(one => ({ ...one, line }))
  })
  .map((one, index): WallEffect => ({ ...one, id: 7001 + index }))

/** The only goods of an intent order, until the customer has chosen the effects. */
export const intentDeposit = {
  id: 7900,
  sku: 'XIAOGUO-DJ',
  name: '效果意向定金',
  colour: 'b62d29',
  retailPrice: 1000,
  markPrice: 1000,
}
