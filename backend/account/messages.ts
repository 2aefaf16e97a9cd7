/*
 * Serves notices and delivery news, and counts which of them the user has not read. Notices are
 * kept as records, while delivery news is worked out from the orders on each request, so it needs
 * ids that stay the same between requests. Both kinds share one set of read ids per user: the list
 * routes add to it, and the count route compares with it.
 */
import type { DeliveryNews, OfficeNotice as SentNotice } from '../../src/account/messages/kinds'
import type { UnreadCounts } from '../../src/core/server/feeds'
import { drawingUrl } from '../drawings'
import { deliverySteps } from '../orders/logistics'
import { ordersOf } from '../orders/orders'
import { findById, records, type Area, type Session, type World } from '../world'

// The users' messages: notices from the back office, and news of their deliveries.

type Notice = SentNotice & { userId: number }

const hour = 3600_000

const notices = records(world => {
  const hoursAgo = (hours: number) => world.now().getTime() - hours * hour
  return [
    {
      id: 9002,
      userId: 100,
      title: '春季色卡已到店',
      messageType: '活动通知',
      createTime: hoursAgo(3),
      detailed: `<p>新一季色卡已送到各门店，请到前台领取，并向顾客介绍。</p>
<p><img src="${drawingUrl('card', 'b8a58c', '春季色卡')}"></p>`,
    },
    {
      id: 9001,
      userId: 100,
      title: '仓库盘点，周六暂停发货',
      messageType: '系统通知',
      createTime: hoursAgo(50),
      detailed: '<p>本周六仓库盘点，当天不发货。周五17:00前付款的订单照常配送，请提前告知顾客。</p>',
    },
  ] satisfies Notice[]
})

const noticesOf = (world: World, { userId }: Session) => notices(world).filter(one => one.userId === userId)

/** Returns the delivery steps of the user's orders, the newest first. */
const deliveryNewsOf = (world: World, session: Session) =>
  ordersOf(world, session)
    .filter(({ status, handover, refusal }) => status === 'PENDING_RECEIVE' || handover || refusal)
    .flatMap(order => {
      const steps = deliverySteps(world, order).filter(({ logisticsType }) => /配送|签收/.test(logisticsType))
      // The numbers count down to 1 at the last step, so with three steps the ids end in 3, 2 and
      // 1. A step added at the front gets 4, and the read marks of the others stay valid.
      return steps.map(({ createTime }, place) => ({
        id: `${order.orderNumber} ${steps.length - place}`,
        orderNo: order.orderNumber,
        createTime,
      }))
    })
    .toSorted((one, other) => Date.parse(other.createTime) - Date.parse(one.createTime))

/** The ids of the read messages, by user id. */
const readIds = records(() => new Map<number, Set<number | string>>())
/**
 * Returns the live set, not a copy. It is stored on first use, so ids added by the callers are
 * kept.
 */
const idsReadBy = (world: World, { userId }: Session) => {
  const known = readIds(world).get(userId) ?? new Set()
  readIds(world).set(userId, known)
  return known
}

export const main: Area = server => {
  const person = ['userId', 'identityType']

  server.route('/app/user/message/unread/number', { fields: person }, ({ world, session }): UnreadCounts => {
    const known = idsReadBy(world, session)
    return {
      notifyMsg: noticesOf(world, session).filter(({ id }) => !known.has(id)).length,
      logisticMsg: deliveryNewsOf(world, session).filter(({ id }) => !known.has(id)).length,
    }
  })

  // Opening a list marks its messages as read.
  server.route('/app/user/message/list', { fields: person }, ({ world, session }) => {
    const own = noticesOf(world, session)
    own.forEach(({ id }) => idsReadBy(world, session).add(id))
    return own
  })

  server.route('/app/delivery/message', { fields: ['userID', 'identityType'] }, ({ world, session }) => {
    const own = deliveryNewsOf(world, session)
    // Notice ids are numbers and these are strings, so the two kinds cannot clash in the shared
    // set.
    own.forEach(({ id }) => idsReadBy(world, session).add(id))
    return own.map(({ orderNo, createTime }): DeliveryNews => ({ orderNo, createTime }))
  })

  // Searches only the user's own notices, so the id of another user's notice is refused as
  // unknown. Does not mark the notice as read.
  server.route(
    '/app/user/message/notification',
    { fields: [...person, 'messageId'] },
    ({ world, session, fields }) => findById(noticesOf(world, session), fields.messageId, '消息不存在！'),
  )
}
