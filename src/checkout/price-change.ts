import { mayChangePaintPrice, mayChangeNonPaintPrices } from '@/core/rules'
import { isSoldForMoney, type PricedLine, type PricedGoods } from './priced-order'

// Staff of some stores may change the prices of goods, within limits.

export interface PriceExtras {
  /** Staff have already changed prices of this order. */
  isExistChangePrice?: boolean
  /** The order before any price was changed. `orderInfo` is the order with its current prices, as JSON. */
  originOrderInfo: PricedGoods
  orderInfo: string
  isGovernmentSubsidies?: '' | '不参加' | '参加'
}

export interface ChangeableLine extends PricedLine {
  /** Identifies the line on the screen for prices and in the order confirmation. */
  lineId: number
  /** The new price must be higher than this price. */
  minPrice: number
  maxPrice: number
  /** The new price as the user has typed it. */
  purchasePrice?: string
}

/** The field with the price that the customer usually pays. A new price must be higher. */
export type UsualPrice = 'retailPrice' | 'vipPrice'

const isPaint = ({ goodsType }: PricedLine) => String(goodsType) === '0'
const isLevellingOrAuxiliary = ({ goodsType }: PricedLine) => ['1', '2'].includes(String(goodsType))

/** Returns whether the order contains goods other than paint whose price this user may change. */
export const canChangeNonPaintPrices = (order: PricedGoods) =>
  mayChangeNonPaintPrices() && (order.totalGoodsInfo ?? []).some(isLevellingOrAuxiliary)

/** Returns the lines whose price this user may change. `order` is the order before any price was changed. */
export function changeableLines(order: PricedGoods, usual: UsualPrice) {
  const changesPaint = mayChangePaintPrice()
  const changesOthers = mayChangeNonPaintPrices()
  return (order.totalGoodsInfo ?? [])
    .map((line, place): ChangeableLine => {
      const highest = line.markPrice || line.retailPrice || 0
      return {
        ...line,
        purchasePrice: undefined,
        lineId: 2024 + place,
        minPrice: line[usual] ?? Infinity,
        maxPrice: isPaint(line) ? highest : 99999999,
      }
    })
    .filter(
      line =>
        isSoldForMoney(line) &&
        ((changesPaint && isPaint(line)) || (changesOthers && isLevellingOrAuxiliary(line))),
    )
}

/** Returns the price to which staff have changed this line. Returns nothing if they haven't changed it. */
export function priceChangedByStaff(line: PricedLine, order: PricedGoods, usual: UsualPrice) {
  const price = order.totalGoodsInfo?.find(other => other.id === line.id && isSoldForMoney(other))?.[usual]
  return price && price > (line[usual] ?? Infinity) ? String(price) : undefined
}

export const isPriceChangeable = ({ minPrice, maxPrice }: ChangeableLine) => minPrice < maxPrice

/** Returns why a new price isn't allowed, or an empty text. */
export function priceLimitProblem({ purchasePrice, minPrice, maxPrice }: ChangeableLine) {
  const price = Number(purchasePrice) || 0
  if (price > maxPrice) return `不能大于最高价${maxPrice}元哦`
  return price <= minPrice ? `必须大于最低价${minPrice}元哦` : ''
}

/** Returns whether the price that staff have typed is ignored. Subsidised goods always have their retail price. */
export const ignoresTypedPrice = ({ isGuobu, purchasePrice, retailPrice }: ChangeableLine) =>
  Boolean(isGuobu) && Number(purchasePrice) !== Number(retailPrice)
