import type { ListedGoods } from './goods'

/** The server sends "POT" instead of "桶". */
export const goodsUnitText = ({ goodsUnit }: Pick<ListedGoods, 'goodsUnit'>) =>
  goodsUnit === 'POT' ? '桶' : goodsUnit
