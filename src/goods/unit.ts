import type { GoodsLine } from './goods'

/** The back-end has a code for one of the units. */
export const unitOf = ({ goodsUnit }: Pick<GoodsLine, 'goodsUnit'>) =>
  goodsUnit === 'POT' ? '桶' : goodsUnit
