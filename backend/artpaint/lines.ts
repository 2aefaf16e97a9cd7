import type { ArtOrderLine, ArtSurcharge } from '../../src/artpaint/order'
import { findGoods, goodsFields, sum, yuan } from '../company/catalogue'
import { intentDeposit, wallEffects } from '../company/effects'
import { findCouponsById, couponReductions } from '../loyalty/coupons'
import type { Order } from '../orders/order'
import { refuse, type Session, type World } from '../world'
import type { ArtOrder } from './order'
import { effectFields, calculateEffectPrices, type TrialLine } from './trial'

// The goods of art-paint orders, and what they cost.

/**
 * Returns the order line for an effect that the app sends. A style or a colour scheme tells which version of a mural is
 * meant.
 */
export function artOrderLine(
  world: World,
  storeId: number | undefined,
  goods: { id?: number | string; sku?: string; styleNumber?: string; colorNumber?: string },
): Omit<ArtOrderLine, 'id'> {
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

/**
 * Returns the account whose prices apply to an order: the decoration company's, or the account that created the order.
 */
export const priceAccount = ({ creator, customer }: Record<'creator' | 'customer', Session>) =>
  customer.identityType === 2 ? customer : creator

const toTrialLine = ({ gid, baseInspectAcreage, ...line }: ArtOrderLine): TrialLine => ({
  ...line,
  id: gid ?? 0,
  materialQty: baseInspectAcreage,
})

/** Returns what the lines cost, in total and in parts. Small walls are charged for more than their area. */
export function costOfLines(world: World, account: Session, lines: ArtOrderLine[]) {
  const deposits = lines.filter(({ sku }) => sku === intentDeposit.sku)
  const effects = lines.filter(line => !deposits.includes(line))
  const trial = calculateEffectPrices(world, account, effects.map(toTrialLine))
  const times = (factor: (line: ArtOrderLine) => number) =>
    yuan(effects.reduce((total, line) => total + factor(line) * sum([line.baseInspectAcreage]), 0))
  const total = sum([
    trial.totalPrice,
    ...deposits.map(({ actualPrice, price }) => sum([actualPrice]) || price),
  ])
  const added = times(({ addProcedure }) => sum([addProcedure]))
  const leftOut = times(({ subtractProcedure }) => sum([subtractProcedure]))
  /** How much the seller has lowered the prices in total. */
  const discount = times(({ price, actualPrice }) =>
    sum([actualPrice]) ? sum([price, -sum([actualPrice])]) : 0,
  )
  return { trial, total, added, leftOut, discount, goods: sum([total, -added, leftOut, discount]) }
}

/** Returns the goods of a payment for the lists of orders. Each has the quantity 1, whatever its area. */
export const artPaymentLines = (
  world: World,
  lines: ArtOrderLine[],
): Omit<Order['lines'][number], 'lineId'>[] =>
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

export const surchargeTotal = ({ surcharges }: { surcharges: ArtSurcharge[] }) =>
  sum(surcharges.map(({ totalPrice }) => totalPrice))

/** Returns the value of the order's coupons, separately for goods and for top-ups. */
export const couponValues = (world: World, { couponIds }: ArtOrder) =>
  couponReductions(findCouponsById(world, couponIds))

/**
 * Returns the price of the whole order, including surcharges. Coupons for top-ups (补差) are added, all others deducted.
 */
export function artOrderPrice(world: World, order: ArtOrder) {
  const { goods, topUp } = couponValues(world, order)
  return sum([
    costOfLines(world, priceAccount(order), order.lines).total,
    surchargeTotal(order),
    topUp,
    -goods,
  ])
}
