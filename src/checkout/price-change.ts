import { mayChangePaintPrice, mayChangeOtherPrices } from '@/core/rules'
import { isSold, type PricedLine, type PricedOrder } from './priced-order'

// Staff of some stores may sell at other prices than the usual ones, within limits.

export interface PriceExtras {
  /** Prices were changed before. */
  isExistChangePrice?: boolean
  /** The order before any change, and as it is now. */
  originOrderInfo: PricedOrder
  orderInfo: string
  isGovernmentSubsidies?: '' | '不参加' | '参加'
}

export interface ChangeableLine extends PricedLine {
  /** Names the line in the price sheet and in the order confirmation. */
  lineId: number
  /** A new price must be above this one. */
  minPrice: number
  maxPrice: number
  /** The new price as typed. */
  purchasePrice?: string
}

/** What a customer pays when no price is changed: it is the lower limit. */
export type UsualPrice = 'retailPrice' | 'vipPrice'

const isPaint = ({ goodsType }: PricedLine) => String(goodsType) === '0'
/** Levelling goods and auxiliary materials. */
const isOther = ({ goodsType }: PricedLine) => ['1', '2'].includes(String(goodsType))

/** Whether the order holds other goods than paint whose price this user may change. */
export const changesOtherGoods = (order: PricedOrder) =>
  mayChangeOtherPrices() && (order.totalGoodsInfo ?? []).some(isOther)

/** The lines of an order, as it was before any change, whose price this user may change. */
export function changeableLines(order: PricedOrder, usual: UsualPrice) {
  const changesPaint = mayChangePaintPrice()
  const changesOthers = mayChangeOtherPrices()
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
    .filter(line => isSold(line) && ((changesPaint && isPaint(line)) || (changesOthers && isOther(line))))
}

/** The price that an earlier change gave a line; nothing when it was not changed. */
export function earlierPrice(line: PricedLine, order: PricedOrder, usual: UsualPrice) {
  const price = order.totalGoodsInfo?.find(other => other.id === line.id && isSold(other))?.[usual]
  return price && price > (line[usual] ?? Infinity) ? String(price) : undefined
}

export const isChangeable = ({ minPrice, maxPrice }: ChangeableLine) => minPrice < maxPrice

/** What speaks against a new price; an empty text when it is within the limits. */
export function limitBroken({ purchasePrice, minPrice, maxPrice }: ChangeableLine) {
  const price = Number(purchasePrice) || 0
  if (price > maxPrice) return `不能大于最高价${maxPrice}元哦`
  return price <= minPrice ? `必须大于最低价${minPrice}元哦` : ''
}

/** Subsidised goods are sold at their retail price, whatever price was typed. */
export const losesChange = ({ isGuobu, purchasePrice, retailPrice }: ChangeableLine) =>
  Boolean(isGuobu) && Number(purchasePrice) !== Number(retailPrice)
