import type { ListedGoods } from './goods'

/** Returns the name of the unit. The server sends "POT" instead of "桶". */
export const unitOf = ({ goodsUnit }: Pick<ListedGoods, 'goodsUnit'>) =>
  goodsUnit === 'POT' ? '桶' : goodsUnit
