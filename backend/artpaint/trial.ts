/*
 * Lists the effects that a user can pick and works out what a set of walls costs. Both start from
 * the catalogue of effects and apply the store's factor to its prices. The calculation prices each
 * line, puts the walls into charge groups and tops up the groups that stay below their minimum.
 * The top-ups are written into the priced lines themselves, so the groups must be worked out
 * before the results of the single walls are read.
 */
import type { SentEffect } from '../../src/artpaint/goods'
import type { ArtOrderLine } from '../../src/artpaint/order'
import type { Trial, TrialEntry, TrialGoods } from '../../src/artpaint/trial'
import type { Amount } from '../../src/core/money/amounts'
import { findGoods, sum, yuan } from '../company/catalogue'
import { isWestvale, findStore } from '../company/company'
import { drawingUrl } from '../drawings'
import {
  intentDeposit,
  isArtLine,
  isDesignFee,
  lineTraits,
  wallEffects,
  type WallEffect,
} from '../company/effects'
import { isStoreStaff, storeIdOf, type UserKey } from '../cart/material-list'
import { pageOf, refuse, type Area, type Call, type World } from '../world'

// The effects for walls, and their prices.

const times = (amount: number, factor: number) => yuan(amount * factor)

/** Returns 0.95 for decoration companies, which pay less, and 1 for other stores. */
const priceFactor = (storeId?: number | string) => (findStore(storeId ?? '')?.type === 'ZS' ? 0.95 : 1)

/** The fields of an effect that order lines also have. */
type OrderLineField =
  | 'vipPrice'
  | 'minRetailPrice'
  | 'goodsUnit'
  | 'goodsSpecification'
  | 'styleNumber'
  | 'styleName'
  | 'categoryId'
  | 'priceType'

/** A mural has one entry for each colour scheme. */
export function effectFields({ id, line, styles, ...effect }: WallEffect, storeId?: number | string) {
  // A missing price stays undefined and is not calculated with. With the factor 0.95, 400 becomes
  // 380.
  const price = (amount?: number) => amount && yuan(amount * priceFactor(storeId))
  const fields = {
    id,
    companyFlag: line,
    brandId: lineTraits[line].brandId,
    sku: effect.sku,
    goodsName: effect.name,
    goodsUnit: '㎡',
    goodsSpecification: '平方',
    goodsStatus: effect.status,
    goodsLevelType: effect.level,
    markPrice: price(effect.markPrice),
    retailPrice: price(effect.retailPrice),
    vipPrice: price(effect.vipPrice),
    minRetailPrice: lineTraits[line].minRetailPrice,
    styleNumber: effect.gloss && effect.name.split(' ')[1],
    oldStyleNumber: effect.formerStyle,
    styleName: effect.gloss,
    categoryId: 95,
    priceType: 'COMMON',
    coverImageUri: drawingUrl('board', effect.colour, effect.sku),
  } satisfies SentEffect & Pick<ArtOrderLine, OrderLineField>
  // An effect without styles gives one entry. Otherwise each style overrides `styleNumber`, so
  // `fields` has to be spread first.
  if (!styles.length) return [{ ...fields, imgPicture: fields.coverImageUri }]
  return styles.map(({ id: styleId, name, colour }) => ({
    ...fields,
    styleId,
    styleNumber: `${effect.sku}-${styleId}`,
    colorNumber: name,
    imgPicture: drawingUrl('board', colour, name),
    threeDimensionPicture: styleId % 2 ? drawingUrl('board', colour, `${name} 3D`) : undefined,
  }))
}

function findEffects(call: Call) {
  const {
    companyFlag,
    goodsInfo = '',
    gids = '[]',
    storeId = storeIdOf(call.world, call.fields),
  } = call.fields
  const wanted = goodsInfo.toLowerCase()
  // The ids arrive as a JSON array of strings, but effects have numeric ids. An effect named here
  // is listed even if its status isn't 1; otherwise only store staff get to see it.
  const ordered = (JSON.parse(gids) as string[]).map(Number)
  // This flag returns the intent deposit alone, whatever the search text is.
  if (companyFlag === 'GQ')
    return [
      {
        ...intentDeposit,
        goodsName: intentDeposit.name,
        goodsUnit: '份',
        coverImageUri: drawingUrl('board', intentDeposit.colour, '定金'),
      },
    ]
  // The text search runs after murals are split into entries, so the name of a colour scheme finds
  // that scheme and not the whole mural. An empty text matches every entry.
  return wallEffects
    .filter(
      ({ id, line, status }) =>
        (!companyFlag || line === companyFlag) &&
        (status === 1 || ordered.includes(id) || isStoreStaff(call.session)),
    )
    .flatMap(effect => effectFields(effect, storeId))
    .filter(({ goodsName, sku, ...one }) =>
      [goodsName, sku, 'styleNumber' in one && one.styleNumber, 'colorNumber' in one && one.colorNumber]
        .join(' ')
        .toLowerCase()
        .includes(wanted),
    )
}

// Price calculation

/** An order line as the app sends it to be priced. */
export interface TrialLine {
  id: number | string
  companyFlag?: string
  styleId?: number
  sku?: string
  area?: string
  colorNumber?: string
  materialQty?: Amount
  /**
   * Replaces both the retail and the mark price of the catalogue, without the store's factor. 0
   * counts as not set.
   */
  actualPrice?: Amount
  /**
   * Raises the price of each square metre, also when `actualPrice` is set. `subtractProcedure`
   * lowers it in the same way.
   */
  addProcedure?: Amount
  subtractProcedure?: Amount
}

/**
 * Returns the smallest areas that are charged, in square metres: for each wall, and for the whole order. Undefined for
 * effects that have a minimum amount of money instead.
 */
function minimumAreas(group: string) {
  if (group === 'ALL') return { each: 2, order: 20 }
  return isArtLine(group) ? lineTraits[group].least : undefined
}
/** The minimum amount for all effects of the group `TOTAL1` together, in yuan. */
const minimumForGroup = 2000
/** The minimum amount for an effect that is charged alone, in yuan. */
const minimumForEffect = 3000

/** Returns the group in which an effect is charged. The minimum applies to the whole group. */
const chargeGroup = ({ line, level, sku }: WallEffect) => {
  // Walls with the same sku share one group, and therefore one minimum.
  if (level === '单效果') return sku
  return level ? 'TOTAL1' : line
}

/**
 * Returns what effects cost, including the top-ups for small walls. The price calculator of the app and the orders use
 * the same prices.
 */
export function calculateEffectPrices(world: World, account: UserKey, sent: TrialLine[]): Trial {
  // The account's store decides both the price factor and whether all walls form a single group.
  const store = findStore(storeIdOf(world, account) ?? '')
  const priced = sent.map(line => {
    const goods = findGoods(world, line.id)
    const effect = wallEffects.find(({ id }) => id === goods.id) ?? refuse(`【${goods.name}】不是效果商品`)
    const area = sum([line.materialQty])
    const steps = sum([line.addProcedure, -sum([line.subtractProcedure])])
    // With an `actualPrice` of 200, 30 added and 10 subtracted, retail and mark are both 220.
    const price = (own: number) => sum([sum([line.actualPrice]) || yuan(own * priceFactor(store?.id)), steps])
    const [retail, mark] = [price(effect.retailPrice), price(effect.markPrice)]
    return { line, effect, area, retail, mark, added: 0, addedMoney: 0, addedMarkMoney: 0 }
  })
  type Priced = (typeof priced)[number]
  const fees = priced.filter(({ effect }) => isDesignFee(effect))
  // Keeps the order in which the lines were sent. `goodsList` follows it, and
  // `createArtOrderLines` matches walls to that list by index.
  const walls = priced.filter(one => !fees.includes(one))

  // Adds to an earlier top-up instead of replacing it, because the dearest wall can be topped up
  // twice: for its own minimum and for the order's.
  function add(one: Priced, area: number) {
    one.added = sum([one.added, area])
    one.addedMoney = sum([one.addedMoney, times(area, one.retail)])
    one.addedMarkMoney = sum([one.addedMarkMoney, times(area, one.mark)])
  }

  function entryOf(key: string, lines: Priced[]): TrialEntry {
    // The copy is sorted but holds the same objects, so changes to `dearest` reach the result. A
    // group has at least one wall, because its key comes from a wall.
    const dearest = lines.toSorted((one, other) => other.retail - one.retail)[0]!
    const area = sum(lines.map(one => one.area))
    const money = sum(lines.map(one => times(one.area, one.retail)))
    const markMoney = sum(lines.map(one => times(one.area, one.mark)))
    const minCharge = key === 'TOTAL1' ? minimumForGroup : minimumForEffect
    const least = minimumAreas(key)
    const isCharge = !least
    const { each = 0, order = 0 } = least ?? {}
    if (isCharge && money < minCharge) {
      // The dearest wall carries the whole shortfall. In `TOTAL1`, 5 m² at 250 cost 1250, so 750
      // is missing, which is 3 m². With a mark price of 400, the mark top-up is 2000 × 1.6 − 2000
      // = 1200. The money is taken from the shortfall, not from the rounded area, so that the
      // group meets its minimum exactly.
      dearest.added = yuan((minCharge - money) / dearest.retail)
      dearest.addedMoney = yuan(minCharge - money)
      dearest.addedMarkMoney = yuan(Math.max(0, times(minCharge, dearest.mark / dearest.retail) - markMoney))
    } else if (!isCharge) {
      // Single walls come first, because their top-ups count towards the order's minimum. In
      // `ALL`, walls of 1.5 and 10 m² become 2 and 10, and the dearest then gets the 8 m² missing
      // from 20.
      for (const one of lines) if (one.area < each) add(one, yuan(each - one.area))
      const now = sum(lines.flatMap(one => [one.area, one.added]))
      if (now < order) add(dearest, yuan(order - now))
    }
    return {
      materialQty: area,
      totalMoney: money,
      totalMarkMoney: markMoney,
      trialQty: sum(lines.map(one => one.added)),
      trialTotalMoney: sum(lines.map(one => one.addedMoney)),
      trialTotalMarkMoney: sum(lines.map(one => one.addedMarkMoney)),
      eachLeastPfm: isCharge ? 0 : each,
      totalLeastPfm: isCharge ? 0 : order,
      minCharge: isCharge ? minCharge : 0,
      retailPrice: dearest.retail,
      markPrice: dearest.mark,
    }
  }

  const groupOf = ({ effect }: Priced) => (isWestvale(store?.company) ? 'ALL' : chargeGroup(effect))
  // Each wall belongs to exactly one group, so `entryOf` tops it up for one group only.
  const trialTotalInfoMap = Object.fromEntries(
    [...new Set(walls.map(groupOf))].map(key => [
      key,
      entryOf(
        key,
        walls.filter(one => groupOf(one) === key),
      ),
    ]),
  )
  // Design fees have no minimum and no entry here. They are added to the two price totals below,
  // but not to `totalQty`.
  const entries = Object.values(trialTotalInfoMap)
  return {
    trialTotalInfoMap,
    goodsList: walls.map(({ line, effect, added, addedMoney, addedMarkMoney }): TrialGoods => ({
      id: effect.id,
      styleId: line.styleId,
      area: line.area,
      colorNumber: line.colorNumber,
      trialQty: added,
      trialTotalMoney: addedMoney,
      trialTotalMarkMoney: addedMarkMoney,
    })),
    totalQty: sum(entries.flatMap(({ materialQty, trialQty }) => [materialQty, trialQty])),
    totalPrice: sum([
      ...entries.flatMap(({ totalMoney, trialTotalMoney }) => [totalMoney, trialTotalMoney]),
      ...fees.map(({ area, retail }) => times(area, retail)),
    ]),
    totalMarkPrice: sum([
      ...entries.flatMap(({ totalMarkMoney, trialTotalMarkMoney }) => [totalMarkMoney, trialTotalMarkMoney]),
      ...fees.map(({ area, mark }) => times(area, mark)),
    ]),
  }
}

export const main: Area = server => {
  const who = ['userId', 'identityType']
  const asked = [...who, 'page', 'size', 'companyFlag?', 'goodsInfo?', 'gids?', 'styleIds?', 'storeId?']

  server.route('/app/artLacquer/goods', { fields: asked }, call =>
    pageOf<object>(findEffects(call), call.fields, 'total'),
  )

  // Here `goodsInfo` is a JSON array of lines, while the route above takes it as search text.
  server.route('/app/artLacquer/trialArtOrderInfo', { fields: [...who, 'goodsInfo', 'orderNo?'] }, call =>
    calculateEffectPrices(call.world, call.fields, JSON.parse(call.fields.goodsInfo!) as TrialLine[]),
  )
}
