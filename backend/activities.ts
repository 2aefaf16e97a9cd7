/*
 * Describes the prepaid activity of the current year and serves it together with its goods. The
 * goods are picked from the catalogue by their type, not by the activity's number.
 */
import { catalogue, goodsFields, type Goods } from './catalogue'
import { refuse, type Area, type World } from './world'

// Activities for which customers pay in advance. Such money pays for nothing else.

/** Goods of the activity below. */
export const isEarmarked = ({ type }: Goods) => type === '真石漆'

export const activities = (world: World) => {
  // The activity moves along with the clock of the world: in 2026 its number is `ZK202601`, and
  // the number of another year is refused below.
  const year = world.now().getFullYear()
  return [
    {
      actNumber: `ZK${year}01`,
      title: '真石漆专供活动',
      startTime: `${year}-01-01 00:00:00`,
      endTime: `${year}-12-31 23:59:59`,
      partakeObject: 'XZ',
      minAmount: 3000,
      remarks: '预存的金额只能购买活动商品。\n活动结束后，余额可以申请退款。',
    },
  ]
}

export const main: Area = server =>
  server.route(
    '/app/goodsCondition/paymentHead/detail',
    { fields: ['actNumber', 'userId', 'identityType'], takes: 'query' },
    ({ world, fields }) => {
      const activity = activities(world).find(({ actNumber }) => actNumber === fields.actNumber)
      const goods = catalogue(world).filter(isEarmarked)
      return { ...(activity ?? refuse('活动不存在')), goodsDOList: goods.map(one => goodsFields(one)) }
    },
  )
