import { artLines, isArtLine, traitsOf } from '@/core/trade/art-lines'
import { getProcedureAuth } from '@/core/trade/art-paint'
import { artGoodsUnit } from '@/core/trade/constants'
import { minus, sum, times } from '@/core/texts/format'
import { setsIntentDeposit } from '@/core/rules'
import { goodsIdOf, type CartLine } from '../cart'
import { sampleOf } from '../goods-change'
import { intentGoodsId, isOfLevel } from '../lines'
import { changedPrices } from '../prices'
import { isAbout, type Trial } from '../trial'
import { isLater, type OrderedGoods, type Settlement, type Step, type TopUp } from './step'

// The goods of a step: as its screen shows them, and as the server gets them.

// Shown

/** The goods that stand on the screen. */
export function shownGoods(step: Step): CartLine[] {
  const { extras, settlement, kind, lines, fee } = step
  const { list = [] } = extras
  if (kind === 'intent') return (settlement.totalGoodsInfo ?? []).map(withSetPrice(list))
  if (isLater(step)) {
    const ordered = settlement.orderGoodsInfos ?? []
    const added = settlement.xiaoguobucha ? [] : ordered.filter(isTopUp).map(asTopUp)
    return [...list.map(withMeasuredArea(ordered)), ...added]
  }
  const priced = [...lines, ...topUpsOf(step)].map(line => ({ ...line, ...pricesOf(line, settlement) }))
  return [...priced, ...fee]
}

/** What brings small areas up to the least, one a product line, in the order in which it is listed. */
export function topUpsOf({ settlement }: Pick<Step, 'settlement'>): CartLine[] {
  const { xiaoguobucha, orderGoodsInfos = [] } = settlement
  const found: Record<string, TopUp> =
    xiaoguobucha ??
    Object.fromEntries(orderGoodsInfos.filter(isTopUp).map(goods => [topUpKey(goods), asTopUp(goods)]))
  const keys = [...artLines, 'ALL', ...Object.keys(found).filter(isOfLevel)]
  const lines = keys.flatMap(key => found[key] ?? [])
  return lines.map(line => ({ ...line, materialQty: line.decimalsQty || line.materialQty }))
}

const isTopUp = ({ skuName }: OrderedGoods) => Boolean(skuName?.includes('补差'))

function topUpKey({ companyFlag, buchaSku }: OrderedGoods) {
  if (buchaSku && traitsOf(companyFlag).leastCharge === 'byLevel') return `${companyFlag}_${buchaSku}`
  return isArtLine(companyFlag) ? companyFlag : 'ALL'
}

const asTopUp = (goods: OrderedGoods) =>
  ({
    ...goods,
    id: String(goods.gid),
    goodsName: goods.skuName,
    goodsUnit: artGoodsUnit,
    goodsSpecification: artGoodsUnit,
    materialQty: goods.decimalsQty,
  }) as TopUp

/** What was measured on the walls counts in place of what was entered. */
const withMeasuredArea = (ordered: OrderedGoods[]) => (line: CartLine) => {
  const { decimalsQty, baseInspectAcreage } =
    ordered.find(
      ({ brandId, sku, colorNumber = '', area = '' }) =>
        brandId === line.brandId &&
        sku === line.sku &&
        colorNumber === (line.colorNumber ?? '') &&
        area === (line.area ?? ''),
    ) ?? {}
  const entered = sum([line.materialQty])
  const isKnown = entered && [decimalsQty, baseInspectAcreage].some(area => sum([area]) === entered)
  return isKnown ? line : { ...line, materialQty: baseInspectAcreage || decimalsQty || line.materialQty }
}

/** The server's prices fill in what a line lacks; the member price is always the server's. */
function pricesOf(line: CartLine, { totalGoodsInfo = [] }: Settlement) {
  const priced = totalGoodsInfo.find(({ id }) => id === goodsIdOf(line.id))
  return {
    retailPrice: line.retailPrice || priced?.retailPrice,
    markPrice: line.markPrice || priced?.markPrice,
    vipPrice: priced?.vipPrice ?? line.vipPrice,
  }
}

/** One store sets the deposit of an intent order itself. */
const setsIntentPrice = ({ kind, extras }: Step) =>
  kind === 'intent' && setsIntentDeposit() && Boolean(extras.list?.length)

const withSetPrice = (list: CartLine[]) => (goods: CartLine) => {
  const { actualPrice, retailPrice, markPrice } =
    list.find(line => goodsIdOf(line.id) === goods.id && line.actualPrice) ?? {}
  return { ...goods, ...(actualPrice && { actualPrice, retailPrice, markPrice }) }
}

/** Whoever may change the working steps sees retail prices, and everybody does once the order exists. */
export function showsRetail(step: Step) {
  if (isLater(step) || setsIntentPrice(step)) return true
  const flag = shownGoods(step).find(({ companyFlag }) => companyFlag)?.companyFlag
  return getProcedureAuth(flag) !== 0
}

/** By how much the goods of a new order are cheaper than the store marks them. */
export const goodsDiscount = (step: Step) =>
  isLater(step)
    ? 0
    : sum(
        shownGoods(step).map(({ markPrice, retailPrice, materialQty }) =>
          sum([markPrice]) && sum([retailPrice]) ? times(minus(markPrice, retailPrice), materialQty) : 0,
        ),
      )

// Sent

const round = (area: number) => area.toFixed(2)

/** The area that is charged, where the trial says of a line what that is. */
function chargedArea(line: CartLine, trial: Trial | undefined) {
  const tried = trial?.goodsList?.findLast(goods => isAbout(goods, line))
  if (!tried) return undefined
  return sum([tried.trialQty]) ? round(sum([line.materialQty, tried.trialQty])) : sum([line.materialQty])
}

/** The goods as the server prices them. */
export function goodsToSettle(step: Step) {
  const { lines, fee, trial, kind } = step
  if (kind === 'intent') {
    const id = intentGoodsId()
    const one = { qty: 1, colorNumber: '', area: '', goodsLineType: 'GOODS', acreage: 1, doubleQty: 1 }
    return id ? [{ id, ...one, ...setIntentPrice(step) }] : []
  }
  const effects = lines.map(line => {
    const doubleQty = chargedArea(line, trial)
    return {
      id: goodsIdOf(line.id),
      qty: sum([line.materialQty]) || 1,
      colorNumber: line.colorNumber,
      area: line.area,
      goodsLineType: 'GOODS',
      acreage: sum([line.materialQty]) || 1,
      ...(doubleQty !== undefined && { doubleQty }),
      ...changedPrices(line),
    }
  })
  return [...effects, ...fee.map(line => ({ ...feeFields(line), doubleQty: line.materialQty }))]
}

/** The goods of a new order. */
export function goodsToOrder(step: Step) {
  const { lines, fee, trial, kind } = step
  const effects = lines.map(line => ({
    id: goodsIdOf(line.id),
    qty: '0',
    goodsLineType: 'GOODS',
    colorNumber: line.colorNumber ?? '',
    area: line.area ?? '',
    ...changedPrices(line),
    height: sum([line.height]),
    width: sum([line.width]),
    styleNumber: line.styleNumber ?? '',
    acreage: sum([line.materialQty]) || 1,
    decimalsQty: chargedArea(line, trial) || '1',
    ...sampleOf(line),
  }))
  const designs = fee.map(line => ({
    ...feeFields(line),
    decimalsQty: line.materialQty,
    height: 0,
    width: 0,
    styleNumber: '图案定制',
  }))
  return [...effects, ...designs, ...(kind === 'intent' ? intentLine(step) : [])]
}

const feeFields = ({ id, materialQty }: CartLine) => ({
  id: goodsIdOf(id),
  qty: materialQty,
  colorNumber: '无',
  area: '无',
  goodsLineType: 'GOODS',
  acreage: materialQty,
})

function intentLine(step: Step) {
  const id = intentGoodsId()
  const steps = getProcedureAuth('MV') ? { addProcedure: 0, subtractProcedure: 0 } : {}
  const fields = {
    qty: '0',
    goodsLineType: 'GOODS',
    colorNumber: '',
    area: '',
    styleNumber: '',
    height: 0,
    width: 0,
  }
  return id ? [{ id, ...fields, acreage: 1, decimalsQty: 1, ...steps, ...setIntentPrice(step) }] : []
}

function setIntentPrice(step: Step) {
  const set =
    setsIntentPrice(step) && step.extras.list!.find(({ id }) => goodsIdOf(id) === String(intentGoodsId()))
  return set && { actualPrice: set.actualPrice, addProcedure: 0, subtractProcedure: 0 }
}
