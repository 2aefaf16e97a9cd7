import type { ArtLine } from '../../src/core/trade/art-lines'

// Art paint, murals and raw paste: what is made of them on a wall. They are sold by area, in a store of their own.

export const artLines: ArtLine[] = ['MV', 'QDR', 'SN', 'WV', 'YJ', 'ZP']

export interface WallEffect {
  id: number
  line: ArtLine
  sku: string
  name: string
  colour: string
  /** Of a square metre: what customers pay, what the store shows, and the least for members. */
  retailPrice: number
  markPrice: number
  vipPrice?: number
  level?: '畅享' | '尊享' | '单效果'
  /** Delisted ones are sold while they last. */
  status: 1 | 2
  /** Of a mural: its colour schemes by number. Raw paste has one style, and a gloss. */
  styles: { id: number; name: string; colour: string }[]
  gloss?: string
  /** The style that raw paste stood under before. */
  formerStyle?: string
}

const effect = (
  line: ArtLine,
  sku: string,
  name: string,
  colour: string,
  [retailPrice, markPrice = retailPrice, vipPrice]: [retail: number, mark?: number, vip?: number],
  traits: Partial<WallEffect> = {},
) => ({
  line,
  sku,
  name,
  colour,
  retailPrice,
  markPrice,
  vipPrice,
  status: 1 as const,
  styles: [],
  ...traits,
})

const scheme = (id: number, name: string, colour: string) => ({ id, name, colour })

/** Designed for one customer, and what the design costs. */
const designed = [
  effect('SN', 'SNXG-DZ', '定制墙绘', 'b98fc2', [260]),
  effect('SN', 'SNXG-DZF', '墙绘图案定制费', 'b98fc2', [600, 680]),
]

// New effects belong at the end, so that the others keep their ids.
export const wallEffects: WallEffect[] = [
  effect('MV', 'MV1001', '流沙绒艺术漆', 'c9b79c', [198, 218, 180], { level: '畅享' }),
  effect('MV', 'MV1002', '月影丝艺术漆', 'a8b5bd', [238, 258], { level: '畅享' }),
  effect('MV', 'MV2001', '罗马洞石艺术漆', 'd5c8b0', [328, 358, 300], { level: '尊享' }),
  effect('MV', 'MV2002', '清水混凝土艺术漆', '9d9d98', [298, 298], { level: '尊享' }),
  effect('MV', 'MV3001', '手工夯土艺术漆', 'b4835a', [368, 398], { level: '单效果' }),
  effect('MV', 'MV0001', '微水泥艺术漆', '8f8b85', [268]),
  effect('MV', 'MV0002', '天鹅绒艺术漆（旧款）', '7a5c6e', [188], { status: 2 }),
  effect('MV', 'MVDZ', 'Morvane定制效果', 'c3a06b', [420]),
  effect('QDR', 'QDR1001', '公装仿石艺术漆', 'a7a096', [128, 138]),
  effect('QDR', 'QDR1002', '公装质感艺术漆', 'c7bfa9', [98]),
  effect('SN', 'SN1001', '山水墙绘', '7fa3a8', [220, 240], {
    styles: [
      scheme(3, '青绿山水', '7fa3a8'),
      scheme(4, '水墨山水', '77797c'),
      scheme(5, '金箔山水', 'c9a550'),
    ],
  }),
  effect('SN', 'SN1002', '花鸟墙绘', 'd79aa5', [240], {
    styles: [scheme(6, '玉兰', 'd9c6cf'), scheme(7, '翠竹', '7da374')],
  }),
  effect('SN', 'SN1003', '童趣墙绘', 'f0c26b', [180, 200], { styles: [scheme(8, '森林', '86b56f')] }),
  ...designed,
  effect('WV', 'WV1001', 'Westvale雅晶石', 'cfc7b7', [188, 208, 169]),
  effect('WV', 'WV1002', 'Westvale马来漆', '9c5f4a', [228, 248, 205]),
  effect('WV', 'WVDZ', 'Westvale定制效果', 'b7a58a', [360]),
  effect('YJ', 'YJ1001', '原浆 素面', 'd8cfc0', [158, 168], { gloss: '哑光' }),
  effect('YJ', 'YJ1002', '原浆 素面', 'e3dccf', [168, 178], { gloss: '柔光' }),
  effect('YJ', 'YJ2001', '原浆 粗砂', 'b9a78d', [178], { gloss: '哑光', formerStyle: '素面' }),
  effect('ZP', 'ZP1001', '墙面找平（2厘米内）', 'a9b7bd', [45]),
  effect('ZP', 'ZP1002', '墙面找平（2至4厘米）', '8fa3ab', [68]),
].map((one, index) => ({ ...one, id: 7001 + index }))

/** Stands for an intent order, which has no effects yet. */
export const intentDeposit = {
  id: 7900,
  sku: 'XIAOGUO-DJ',
  name: '效果意向定金',
  colour: 'b62d29',
  retailPrice: 1000,
  markPrice: 1000,
}
