import type { SentEffect } from '../../src/artpaint/goods'
import type { OrderLine } from '../../src/artpaint/order'
import type { Trial, TrialEntry, TrialGoods } from '../../src/artpaint/trial'
import type { Amount } from '../../src/core/money/amounts'
import { findGoods, sum, yuan } from '../company/catalogue'
import { isWestvale, storeOf } from '../company/company'
import { pictureOf } from '../drawings'
import {
  intentDeposit,
  isArtLine,
  isDesignFee,
  lineTraits,
  wallEffects,
  type WallEffect,
} from '../company/effects'
import { isStoreStaff, storeIdOf, type Account } from '../cart/material-list'
import { pageOf, refuse, type Area, type Call, type World } from '../world'

// Effects for walls, and what they come to.

const times = (amount: number, factor: number) => yuan(amount * factor)

/** Decoration firms pay less. */
const share = (storeId?: number | string) => (storeOf(storeId ?? '')?.type === 'ZS' ? 0.95 : 1)

/** Orders have them under the same names. */
type Ordered =
  | 'vipPrice'
  | 'minRetailPrice'
  | 'goodsUnit'
  | 'goodsSpecification'
  | 'styleNumber'
  | 'styleName'
  | 'categoryId'
  | 'priceType'

/** An effect as its store lists it; a mural once a colour scheme. */
export function effectFields({ id, line, styles, ...effect }: WallEffect, storeId?: number | string) {
  const price = (amount?: number) => amount && yuan(amount * share(storeId))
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
    coverImageUri: pictureOf('board', effect.colour, effect.sku),
  } satisfies SentEffect & Pick<OrderLine, Ordered>
  if (!styles.length) return [{ ...fields, imgPicture: fields.coverImageUri }]
  return styles.map(({ id: styleId, name, colour }) => ({
    ...fields,
    styleId,
    styleNumber: `${effect.sku}-${styleId}`,
    colorNumber: name,
    imgPicture: pictureOf('board', colour, name),
    threeDimensionPicture: styleId % 2 ? pictureOf('board', colour, `${name} 3D`) : undefined,
  }))
}

function found(call: Call) {
  const {
    companyFlag,
    goodsInfo = '',
    gids = '[]',
    storeId = storeIdOf(call.world, call.fields),
  } = call.fields
  const wanted = goodsInfo.toLowerCase()
  const ordered = (JSON.parse(gids) as string[]).map(Number)
  if (companyFlag === 'GQ')
    return [
      {
        ...intentDeposit,
        goodsName: intentDeposit.name,
        goodsUnit: '份',
        coverImageUri: pictureOf('board', intentDeposit.colour, '定金'),
      },
    ]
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

// The trial

/** A line as it is sent to be priced. */
export interface PricedLine {
  id: number | string
  companyFlag?: string
  styleId?: number
  sku?: string
  area?: string
  colorNumber?: string
  materialQty?: Amount
  actualPrice?: Amount
  addProcedure?: Amount
  subtractProcedure?: Amount
}

/** Of a line, or of several together. Other groups of effects have a least charge. */
function leastAreas(group: string) {
  if (group === 'ALL') return { each: 2, order: 20 }
  return isArtLine(group) ? lineTraits[group].least : undefined
}
/** What is charged at least, in yuan: for the better paints together, and for each effect that stands alone. */
const chargeTogether = 2000
const chargeAlone = 3000

/** Effects whose minimum is a charge, not an area. */
const chargeGroup = ({ line, level, sku }: WallEffect) => {
  if (level === '单效果') return sku
  return level ? 'TOTAL1' : line
}

/** What effects come to for whoever buys them. The order costs the same. */
export function priceTrial(world: World, account: Account, sent: PricedLine[]): Trial {
  const store = storeOf(storeIdOf(world, account) ?? '')
  const priced = sent.map(line => {
    const goods = findGoods(world, line.id)
    const effect = wallEffects.find(({ id }) => id === goods.id) ?? refuse(`【${goods.name}】不是效果商品`)
    const area = sum([line.materialQty])
    const steps = sum([line.addProcedure, -sum([line.subtractProcedure])])
    const price = (own: number) => sum([sum([line.actualPrice]) || yuan(own * share(store?.id)), steps])
    const [retail, mark] = [price(effect.retailPrice), price(effect.markPrice)]
    return { line, effect, area, retail, mark, added: 0, addedMoney: 0, addedMarkMoney: 0 }
  })
  type Priced = (typeof priced)[number]
  const fees = priced.filter(({ effect }) => isDesignFee(effect))
  const walls = priced.filter(one => !fees.includes(one))

  function add(one: Priced, area: number) {
    one.added = sum([one.added, area])
    one.addedMoney = sum([one.addedMoney, times(area, one.retail)])
    one.addedMarkMoney = sum([one.addedMarkMoney, times(area, one.mark)])
  }

  function entryOf(key: string, lines: Priced[]): TrialEntry {
    const dearest = lines.toSorted((one, other) => other.retail - one.retail)[0]!
    const area = sum(lines.map(one => one.area))
    const money = sum(lines.map(one => times(one.area, one.retail)))
    const markMoney = sum(lines.map(one => times(one.area, one.mark)))
    const minCharge = key === 'TOTAL1' ? chargeTogether : chargeAlone
    const least = leastAreas(key)
    const isCharge = !least
    const { each = 0, order = 0 } = least ?? {}
    if (isCharge && money < minCharge) {
      dearest.added = yuan((minCharge - money) / dearest.retail)
      dearest.addedMoney = yuan(minCharge - money)
      dearest.addedMarkMoney = yuan(Math.max(0, times(minCharge, dearest.mark / dearest.retail) - markMoney))
    } else if (!isCharge) {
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
  const trialTotalInfoMap = Object.fromEntries(
    [...new Set(walls.map(groupOf))].map(key => [
      key,
      entryOf(
        key,
        walls.filter(one => groupOf(one) === key),
      ),
    ]),
  )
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
    pageOf<object>(found(call), call.fields, 'total'),
  )

  server.route('/app/artLacquer/trialArtOrderInfo', { fields: [...who, 'goodsInfo', 'orderNo?'] }, call =>
    priceTrial(call.world, call.fields, JSON.parse(call.fields.goodsInfo!) as PricedLine[]),
  )
}
