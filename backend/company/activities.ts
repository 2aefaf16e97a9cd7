/*
 * Describes the activities for which customers pay in advance, and serves them as a list for one
 * kind of customer or singly with their goods. Both routes build the activities afresh with
 * `activities`, so nothing is stored between calls.
 */
import type { ActivityRecord } from '../../src/payment/activity'
import type { Activity } from '../../src/wallet/collection/activities'
import { refuse, type Area, type World } from '../world'
import { catalogue, goodsFields, type Goods } from './catalogue'

// Activities for which customers pay in advance (专款专用). This money pays only for the goods of the activity.

/** Returns whether only money that was paid for an activity can pay for these goods. */
export const isEarmarked = ({ type }: Goods) => type === '真石漆'

/**
 * The numbers contain the current year of the world's clock: in 2026 the first is `ZK202601`. A
 * number kept from an earlier year therefore finds no activity any more.
 */
export const activities = (world: World) => {
  const year = world.now().getFullYear()
  const remarks = '预存的金额只能购买活动商品。\n活动结束后，余额可以申请退款。'
  const activity = (
    number: number,
    title: string,
    partakeObject: string,
    minAmount: number | undefined,
  ): Required<Pick<Activity, 'actNumber'>> & ActivityRecord => ({
    actNumber: `ZK${year}0${number}`,
    title,
    partakeObject,
    minAmount,
    remarks,
  })
  // `undefined` as the last value means that the activity has no minimum payment.
  return [
    activity(1, '真石漆装企专供', 'XZ', 10000),
    activity(2, '真石漆专供活动', 'MEMBER', 3000),
    activity(3, '真石漆新客体验', 'RETAIL', 2000),
    activity(4, '真石漆随心存', 'RETAIL', undefined),
  ]
}

export const main: Area = server => {
  server.route(
    '/app/goodsCondition/paymentHead/list',
    { fields: ['userId', 'identityType', 'type', 'partakeObject'] },
    ({ world, fields }) =>
      activities(world)
        .filter(({ partakeObject }) => partakeObject === fields.partakeObject)
        .map(({ actNumber, title, minAmount, remarks }): Activity => ({
          actNumber,
          title,
          minAmount,
          remarks,
        })),
  )

  server.route(
    '/app/goodsCondition/paymentHead/detail',
    { fields: ['actNumber', 'userId', 'identityType'], takes: 'query' },
    ({ world, fields }) => {
      const activity = activities(world).find(({ actNumber }) => actNumber === fields.actNumber)
      // The goods do not depend on the activity: each activity's details carry every earmarked
      // item of the catalogue.
      const goods = catalogue(world).filter(isEarmarked)
      return { ...(activity ?? refuse('活动不存在')), goodsDOList: goods.map(one => goodsFields(one)) }
    },
  )
}
