import type { OrderLine, Surcharge } from '../../src/artpaint/order'
import { findGoods, goodsFields, sum, yuan } from '../company/catalogue'
import { intentDeposit, wallEffects } from '../company/effects'
import { couponsById, worthOf } from '../loyalty/coupons'
import type { Order } from '../orders/order'
import { refuse, type Session, type World } from '../world'
import type { ArtOrder } from './order'
import { effectFields, priceTrial, type PricedLine } from './trial'

// The goods of art-paint orders, and what they cost.

/** A line of an order, for goods as the app sends them. A mural is told by its style or its colour scheme. */
export function artLine(
  world: World,
  storeId: number | undefined,
  goods: { id?: number | string; sku?: string; styleNumber?: string; colorNumber?: string },
): Omit<OrderLine, 'id'> {
  const isDeposit = Number(goods.id) === intentDeposit.id || goods.sku === intentDeposit.sku
  if (isDeposit) {
    const { name, sku, retailPrice } = intentDeposit
    const { coverImageUri } = goodsFields(findGoods(world, intentDeposit.id))
    const fields = { skuName: name, goodsPircture: coverImageUri, goodsUnit: '份', price: retailPrice }
    return { gid: intentDeposit.id, sku, ...fields }
  }
  const effect =
    wallEffects.find(({ id, sku }) => id === Number(goods.id) || sku === goods.sku) ??
    refuse('效果商品不存在！')
  const all = effectFields(effect, storeId)
  const { id, goodsName, coverImageUri, retailPrice, ...fields } =
    all.find(one => goods.styleNumber && one.styleNumber === goods.styleNumber) ??
    all.find(one => goods.colorNumber && 'colorNumber' in one && one.colorNumber === goods.colorNumber) ??
    all[0]!
  return {
    ...fields,
    gid: id,
    skuName: goodsName,
    goodsPircture: fields.imgPicture ?? coverImageUri,
    price: retailPrice,
  }
}

/** Whose prices an order has: a decoration firm has its own. */
export const priceAccount = ({ creator, customer }: Record<'creator' | 'customer', Session>) =>
  customer.identityType === 2 ? customer : creator

const toPrice = ({ gid, baseInspectAcreage, ...line }: OrderLine): PricedLine => ({
  ...line,
  id: gid ?? 0,
  materialQty: baseInspectAcreage,
})

/** What the lines of an order come to. Small areas are charged for more than they have. */
export function costOfLines(world: World, account: Session, lines: OrderLine[]) {
  const deposits = lines.filter(({ sku }) => sku === intentDeposit.sku)
  const effects = lines.filter(line => !deposits.includes(line))
  const trial = priceTrial(world, account, effects.map(toPrice))
  const times = (factor: (line: OrderLine) => number) =>
    yuan(effects.reduce((total, line) => total + factor(line) * sum([line.baseInspectAcreage]), 0))
  const total = sum([
    trial.totalPrice,
    ...deposits.map(({ actualPrice, price }) => sum([actualPrice]) || price),
  ])
  const added = times(({ addProcedure }) => sum([addProcedure]))
  const leftOut = times(({ subtractProcedure }) => sum([subtractProcedure]))
  /** By how much the seller has lowered the prices. */
  const discount = times(({ price, actualPrice }) =>
    sum([actualPrice]) ? sum([price, -sum([actualPrice])]) : 0,
  )
  return { trial, total, added, leftOut, discount, goods: sum([total, -added, leftOut, discount]) }
}

/** The goods of a payment as lists of orders show them: each of them once, whatever its area. */
export const paidLines = (world: World, lines: OrderLine[]): Omit<Order['lines'][number], 'lineId'>[] =>
  lines.map(({ gid = 0, actualPrice, price }) => {
    const unitPrice = sum([actualPrice]) || sum([price])
    return {
      ...goodsFields(findGoods(world, gid)),
      id: Number(gid),
      goodsQty: 1,
      goodsLineType: 'GOODS',
      goodsType: '2',
      retailPrice: unitPrice,
      vipPrice: unitPrice,
      purchasePrice: unitPrice,
      isGuobu: false,
    }
  })

export const surchargesOf = ({ surcharges }: { surcharges: Surcharge[] }) =>
  sum(surcharges.map(({ totalPrice }) => totalPrice))

/** What the coupons of an order change of its price. */
export const couponsOn = (world: World, { couponIds }: ArtOrder) => worthOf(couponsById(world, couponIds))

/** What a whole order comes to. */
export function priceOfOrder(world: World, order: ArtOrder) {
  const { goods, topUp } = couponsOn(world, order)
  return sum([costOfLines(world, priceAccount(order), order.lines).total, surchargesOf(order), topUp, -goods])
}
