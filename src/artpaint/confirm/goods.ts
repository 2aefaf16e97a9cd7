import { artLines, isArtLine, artLineTraits } from '@/core/trade/art-lines'
import { workStepChangeRight } from '@/core/trade/art-paint'
import { artGoodsUnit } from '@/core/trade/constants'
import { minus, sum, times } from '@/core/texts/format'
import { hasOwnIntentDeposit } from '@/core/rules'
import { goodsIdOf, type EffectLine } from '../cart'
import { sampleBoardFields } from '../goods-change'
import { intentGoodsId, isProductLineLevelKey } from '../lines'
import { changedPriceFields } from '../prices'
import { isTrialGoodsOf, type Trial } from '../trial'
import {
  isLaterPayment,
  type OrderedGoods,
  type StepSettlement,
  type PaymentStep,
  type TopUpLine,
} from './step'

// The goods of an art-paint payment: as the screen shows them, and as requests send them.

// On screen

export function shownGoods(step: PaymentStep): EffectLine[] {
  const { extras, settlement, kind, lines, fee } = step
  const { list = [] } = extras
  if (kind === 'intent') return (settlement.totalGoodsInfo ?? []).map(withSetPrice(list))
  if (isLaterPayment(step)) {
    const ordered = settlement.orderGoodsInfos ?? []
    const added = settlement.xiaoguobucha ? [] : ordered.filter(isTopUp).map(toTopUpLine)
    return [...list.map(withMeasuredArea(ordered)), ...added]
  }
  const priced = [...lines, ...topUpLines(step)].map(line => ({ ...line, ...linePrices(line, settlement) }))
  return [...priced, ...fee]
}

/** Returns the top-ups (补差) for small walls, sorted by product line. */
export function topUpLines({ settlement }: Pick<PaymentStep, 'settlement'>): EffectLine[] {
  const { xiaoguobucha, orderGoodsInfos = [] } = settlement
  const found: Record<string, TopUpLine> =
    xiaoguobucha ??
    Object.fromEntries(orderGoodsInfos.filter(isTopUp).map(goods => [topUpKey(goods), toTopUpLine(goods)]))
  const keys = [...artLines, 'ALL', ...Object.keys(found).filter(isProductLineLevelKey)]
  const lines = keys.flatMap(key => found[key] ?? [])
  return lines.map(line => ({ ...line, materialQty: line.decimalsQty || line.materialQty }))
}

const isTopUp = ({ skuName }: OrderedGoods) => Boolean(skuName?.includes('补差'))

function topUpKey({ companyFlag, buchaSku }: OrderedGoods) {
  if (buchaSku && artLineTraits(companyFlag).leastCharge === 'byLevel') return `${companyFlag}_${buchaSku}`
  return isArtLine(companyFlag) ? companyFlag : 'ALL'
}

const toTopUpLine = (goods: OrderedGoods) =>
  ({
    ...goods,
    id: String(goods.gid),
    goodsName: goods.skuName,
    goodsUnit: artGoodsUnit,
    goodsSpecification: artGoodsUnit,
    materialQty: goods.decimalsQty,
  }) as TopUpLine

/** Replaces the area that the user has entered by the area measured on the wall. */
const withMeasuredArea = (ordered: OrderedGoods[]) => (line: EffectLine) => {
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

/**
 * Returns the prices of a line. The server's member price replaces the line's own. The other prices come from the
 * server only if the line lacks them.
 */
function linePrices(line: EffectLine, { totalGoodsInfo = [] }: StepSettlement) {
  const priced = totalGoodsInfo.find(({ id }) => id === goodsIdOf(line.id))
  return {
    retailPrice: line.retailPrice || priced?.retailPrice,
    markPrice: line.markPrice || priced?.markPrice,
    vipPrice: priced?.vipPrice ?? line.vipPrice,
  }
}

/** Returns whether the store sets the deposit of this intent order itself. Only one store does. */
const setsIntentPrice = ({ kind, extras }: PaymentStep) =>
  kind === 'intent' && hasOwnIntentDeposit() && Boolean(extras.list?.length)

const withSetPrice = (list: EffectLine[]) => (goods: EffectLine) => {
  const { actualPrice, retailPrice, markPrice } =
    list.find(line => goodsIdOf(line.id) === goods.id && line.actualPrice) ?? {}
  return { ...goods, ...(actualPrice && { actualPrice, retailPrice, markPrice }) }
}

/**
 * Returns whether the screen shows retail prices instead of the shop's prices. Existing orders always show them. New
 * orders show them if the user may change the working steps (加工序), or if the store sets the deposit itself.
 */
export function showsRetailPrices(step: PaymentStep) {
  if (isLaterPayment(step) || setsIntentPrice(step)) return true
  const flag = shownGoods(step).find(({ companyFlag }) => companyFlag)?.companyFlag
  return workStepChangeRight(flag) !== 0
}

/** Returns how much cheaper the goods of a new order are than the shop's listed prices. */
export const newOrderGoodsDiscount = (step: PaymentStep) =>
  isLaterPayment(step)
    ? 0
    : sum(
        shownGoods(step).map(({ markPrice, retailPrice, materialQty }) =>
          sum([markPrice]) && sum([retailPrice]) ? times(minus(markPrice, retailPrice), materialQty) : 0,
        ),
      )

// Goods in requests

const toTwoDecimals = (area: number) => area.toFixed(2)

/** Returns the area that is charged for a line, with its top-up. Missing if the budget doesn't contain the line. */
function chargedArea(line: EffectLine, trial: Trial | undefined) {
  const tried = trial?.goodsList?.findLast(goods => isTrialGoodsOf(goods, line))
  if (!tried) return undefined
  return sum([tried.trialQty])
    ? toTwoDecimals(sum([line.materialQty, tried.trialQty]))
    : sum([line.materialQty])
}

export function goodsForPriceRequest(step: PaymentStep) {
  const { lines, fee, trial, kind } = step
  if (kind === 'intent') {
    const id = intentGoodsId()
    const one = { qty: 1, colorNumber: '', area: '', goodsLineType: 'GOODS', acreage: 1, doubleQty: 1 }
    return id ? [{ id, ...one, ...intentPriceFields(step) }] : []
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
      ...changedPriceFields(line),
    }
  })
  return [...effects, ...fee.map(line => ({ ...designFeeFields(line), doubleQty: line.materialQty }))]
}

export function goodsForNewOrder(step: PaymentStep) {
  const { lines, fee, trial, kind } = step
  const effects = lines.map(line => ({
    id: goodsIdOf(line.id),
    qty: '0',
    goodsLineType: 'GOODS',
    colorNumber: line.colorNumber ?? '',
    area: line.area ?? '',
    ...changedPriceFields(line),
    height: sum([line.height]),
    width: sum([line.width]),
    styleNumber: line.styleNumber ?? '',
    acreage: sum([line.materialQty]) || 1,
    decimalsQty: chargedArea(line, trial) || '1',
    ...sampleBoardFields(line),
  }))
  const designs = fee.map(line => ({
    ...designFeeFields(line),
    decimalsQty: line.materialQty,
    height: 0,
    width: 0,
    styleNumber: '图案定制',
  }))
  return [...effects, ...designs, ...(kind === 'intent' ? intentDepositLines(step) : [])]
}

const designFeeFields = ({ id, materialQty }: EffectLine) => ({
  id: goodsIdOf(id),
  qty: materialQty,
  colorNumber: '无',
  area: '无',
  goodsLineType: 'GOODS',
  acreage: materialQty,
})

function intentDepositLines(step: PaymentStep) {
  const id = intentGoodsId()
  const steps = workStepChangeRight('MV') ? { addProcedure: 0, subtractProcedure: 0 } : {}
  const fields = {
    qty: '0',
    goodsLineType: 'GOODS',
    colorNumber: '',
    area: '',
    styleNumber: '',
    height: 0,
    width: 0,
  }
  return id ? [{ id, ...fields, acreage: 1, decimalsQty: 1, ...steps, ...intentPriceFields(step) }] : []
}

function intentPriceFields(step: PaymentStep) {
  const set =
    setsIntentPrice(step) && step.extras.list!.find(({ id }) => goodsIdOf(id) === String(intentGoodsId()))
  return set && { actualPrice: set.actualPrice, addProcedure: 0, subtractProcedure: 0 }
}
