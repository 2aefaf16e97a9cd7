/*
 * Finds the promotion and gift that a top-up amount earns, and lists the promotions with the goods
 * they cover. Both routes build their answer from the fixed ladders through `promotionRecord`;
 * only the search by amount fills in the gift. Top-ups use the same search to check the gift again
 * before payment.
 */
import type { RechargePromotion, GiftStep } from '../../src/wallet/recharge/promotion'
import { catalogue, goodsFields, types, type GoodsType } from '../company/catalogue'
import type { Area, World } from '../world'

// Promotions that add a gift when members top up their balance. Such a deposit pays only for certain goods.

interface Ladder {
  actId: number
  actName: string
  categories: string[]
  /** The gift for each amount. The key is the smallest amount that earns it. */
  gifts: Record<number, number>
  /** Top-ups of this amount or more don't belong to this promotion. */
  end: number
}

const ladders: Ladder[] = [
  {
    actId: 11,
    actName: '墙漆充值送预存款',
    categories: ['内墙漆', '外墙漆', '基础漆'],
    gifts: { 1000: 100, 2000: 200, 5000: 500 },
    end: 10_000,
  },
  {
    actId: 12,
    actName: '全屋焕新充值送预存款',
    categories: ['内墙漆', '木器漆', '找平基材', '防水填缝'],
    gifts: { 10_000: 1500, 20_000: 3500 },
    end: 50_000,
  },
]

function steps({ gifts, end }: Ladder) {
  const starts = Object.keys(gifts).map(Number)
  // Each step ends a cent below the next one, and the last a cent below `end`. Ladder 11 gives
  // 1000 to 1999.99, 2000 to 4999.99 and 5000 to 9999.99. This relies on whole-number keys, which
  // JavaScript lists in ascending order.
  return starts.map(
    (minAmount, index) =>
      ({
        minAmount,
        maxAmount: (starts[index + 1] ?? end) - 0.01,
        subAmount: gifts[minAmount]!,
      }) satisfies GiftStep,
  )
}

function promotionRecord(world: World, ladder: Ladder, handselAmount?: number) {
  const year = world.now().getFullYear()
  const isCovered = ({ type }: { type: GoodsType }) => ladder.categories.includes(types[type].category)
  return {
    actId: ladder.actId,
    actName: ladder.actName,
    handselAmount,
    beginTime: `${year}-01-01 00:00:00`,
    endTime: `${year}-12-31 23:59:59`,
    rechargeExpiredTime: `${year + 1}-12-31 23:59:59`,
    actLadderDOList: steps(ladder),
    goodsResponseVOList: catalogue(world)
      .filter(goods => goods.status === 1 && isCovered(goods))
      .map(goods => goodsFields(goods)),
  } satisfies RechargePromotion
}

export function findRechargePromotion(world: World, amount: number) {
  // The first ladder with a fitting step wins, so ranges should not overlap. 2500 earns 200 from
  // ladder 11, 10,000 earns 1500 from ladder 12, and 500 or 50,000 earns nothing.
  for (const ladder of ladders) {
    const step = steps(ladder).find(one => one.minAmount <= amount && amount <= one.maxAmount)
    if (step) return promotionRecord(world, ladder, step.subAmount)
  }
  return undefined
}

export const main: Area = server => {
  const fields = ['userId', 'identityType']
  server.route('/app/act/find/act', { fields: [...fields, 'amount'] }, ({ world, fields }) =>
    findRechargePromotion(world, Number(fields.amount)),
  )
  server.route('/app/act/find/actNew', { fields }, ({ world }) =>
    ladders.map(one => promotionRecord(world, one)),
  )
}
