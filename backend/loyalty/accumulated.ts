/*
 * Shows customers what they have bought and exchanged in a store's activities, and records new
 * exchanges. A `Participation` links one user to one activity and holds two logs, `bought` and
 * `exchanged`; totals and remaining exchanges are computed from these logs on each request and are
 * not stored. The requests first narrow the participations to those of the session. An exchange
 * appends to `exchanged`, which lowers what the next offer allows.
 */
import { toDateParts } from '../../src/core/texts/dates'
import type { AccumulatedPurchases, AccumulationLogEntry } from '../../src/loyalty/accumulated/accumulations'
import type { AccumulationOffer } from '../../src/loyalty/accumulated/offer'
import { findGoods, goodsFields } from '../company/catalogue'
import { pageOf, records, refuse, type Area, type Call, type Fields, type World } from '../world'

// Activities in which a store counts what its customers buy. Customers exchange the quantity for gifts or reductions.

interface Activity {
  actId: number
  title: string
  storeId: number
  /** The quantity that a customer must buy for each gift or reduction. */
  step: number
  /** The ids of the gifts. */
  gifts?: number[]
  /** If true, each exchange brings every gift once. Otherwise, the customer chooses how many of each. */
  isFixed?: boolean
  /**
   * Yuan off for one exchange. An activity has either this or `gifts`, and `exchangeOffer` fills
   * the matching list.
   */
  reduction?: number
}

const activities: Activity[] = [
  { actId: 81, title: '内墙漆累计满10桶送工具', storeId: 301, step: 10, gifts: [2013, 2014, 2015] },
  { actId: 82, title: '底漆累计满5桶减50元', storeId: 301, step: 5, reduction: 50 },
  { actId: 83, title: '腻子累计满100袋送刮尺', storeId: 301, step: 100, gifts: [2016], isFixed: true },
]

/**
 * An entry as stored, with its time in milliseconds. `pageOfLog` replaces `at` by the `createTime`
 * that the app reads.
 */
interface LoggedQuantity extends Omit<AccumulationLogEntry, 'createTime'> {
  at: number
  quantity: number
}

interface Participation extends Pick<AccumulatedPurchases, 'actId' | 'cusId' | 'type' | 'mobile'> {
  /** The user: a member, or the project manager of a decoration company. */
  userId: number
  bought: LoggedQuantity[]
  /**
   * Quantities here count exchanges, not goods bought, so they are compared with `bought` only
   * after that total is divided by `step`.
   */
  exchanged: LoggedQuantity[]
}

const day = 24 * 3600_000

const participations = records((world): Participation[] => {
  const daysAgo = (days: number) => world.now().getTime() - days * day
  // Spaces the purchases six days apart, the newest first: `bought(12, 8, 14, 6)` lies 3, 9, 15
  // and 21 days back.
  const bought = (...quantities: number[]) =>
    quantities.map((quantity, index) => ({ at: daysAgo(3 + index * 6), quantity }))
  const member = { userId: 600, cusId: 600, type: 'HY', mobile: '13800000006' } as const
  const foreman = { userId: 102, cusId: 30001, type: 'XZ', mobile: '13900000102' } as const
  const early = { at: daysAgo(20), quantity: 1, skuName: 'Telmar 羊毛刷4寸' }
  return [
    { ...member, actId: 81, bought: bought(12, 8, 14, 6), exchanged: [early] },
    { ...member, actId: 82, bought: bought(4, 3, 5), exchanged: [] },
    { ...foreman, actId: 83, bought: bought(120, 95), exchanged: [] },
    { ...foreman, actId: 82, bought: bought(2), exchanged: [] },
  ]
})

const totalQuantity = (entries: LoggedQuantity[]) =>
  entries.reduce((total, { quantity }) => total + quantity, 0)

/**
 * The `actId` of each participation must exist in `activities`; the assertion hides a missing one
 * from the type checker.
 */
const activityOf = ({ actId }: Participation) => activities.find(one => one.actId === actId)!

/**
 * Rounds down before it subtracts, so an incomplete step gives nothing yet but still counts
 * towards the next one. Activity 81 of the member: 12 + 8 + 14 + 6 = 40, divided by 10 is 4, less
 * 1 exchanged leaves 3. Activity 82: 12 divided by 5 gives 2, and the other 2 wait for more
 * purchases.
 */
const exchangesLeft = (one: Participation) =>
  Math.floor(totalQuantity(one.bought) / activityOf(one).step) - totalQuantity(one.exchanged)

/**
 * Months count from 0 in `Date`. The activity therefore runs from 1 January to 31 December of the
 * current year, and exchanges end on 31 March of the next year, at the last second of that day.
 */
function statistics(world: World, one: Participation): AccumulatedPurchases {
  const { actId, cusId, type, mobile, bought, exchanged } = one
  const year = world.now().getFullYear()
  return {
    actId,
    cusId,
    type,
    mobile,
    title: activityOf(one).title,
    beginTime: toDateParts(new Date(year, 0, 1)),
    endTime: toDateParts(new Date(year, 11, 31)),
    rechargeExpiredTime: toDateParts(new Date(year + 1, 2, 31, 23, 59, 59)),
    accumulateQty: totalQuantity(bought),
    exchangeQty: totalQuantity(exchanged),
  }
}

const ownParticipations = ({ world, session }: Call) =>
  participations(world).filter(({ userId, type }) => {
    // The same number can be the id of a member and of an employee, so the kind must match as
    // well. Identity 6 sees only `HY` entries and every other identity only the rest: user 102
    // with identity 2 gets the `XZ` entries.
    return userId === session.userId && (type === 'HY') === (session.identityType === 6)
  })

/**
 * Searches only what belongs to the session, so the ids of another customer's participation are
 * refused like unknown ones. The fields are text, hence the conversion of the stored numbers.
 */
const findParticipation = (call: Call) =>
  ownParticipations(call).find(
    ({ actId, cusId, type }) =>
      String(actId) === call.fields.actId && String(cusId) === call.fields.cusId && type === call.fields.type,
  ) ?? refuse('您没有参加该活动！')

/**
 * Sorts a copy, the newest first, and leaves the stored log in its order.
 */
const pageOfLog = (fields: Fields, entries: LoggedQuantity[]) =>
  pageOf(
    entries
      .toSorted((one, other) => other.at - one.at)
      .map(({ at, ...entry }): AccumulationLogEntry => ({ ...entry, createTime: toDateParts(new Date(at)) })),
    fields,
    'pages',
  )

function exchangeOffer(world: World, one: Participation): AccumulationOffer['promotionsListResponse'] {
  const { gifts, isFixed, reduction } = activityOf(one)
  const left = exchangesLeft(one)
  // With fixed gifts the quantity is already set to all remaining exchanges. Otherwise it starts
  // at 0, and the customer divides up to `maxChooseNumber` among the gifts. An activity with a
  // reduction has no gifts, so `giftList` stays undefined.
  const giftList = gifts?.map(id => ({ id, ...goodsFields(findGoods(world, id)), qty: isFixed ? left : 0 }))
  return {
    promotionGiftList: giftList && [{ giftList, isGiftOptionalQty: !isFixed, maxChooseNumber: left }],
    promotionDiscountList: reduction ? [{ enjoyTimes: left, discountPrice: reduction }] : [],
  }
}

export const main: Area = server => {
  const who = ['userId', 'identityType', 'storeId']
  const paged = ['page', 'size']
  const participation = [...who, 'cusId', 'type', 'actId']

  server.route(
    '/app/act/actAccumulateStatistics/page/condition',
    { fields: [...who, ...paged, 'keywords'] },
    call => {
      const { storeId, keywords = '' } = call.fields
      const found = ownParticipations(call).filter(one => {
        const activity = activityOf(one)
        // Without keywords the search text is empty, and every title includes it.
        return String(activity.storeId) === storeId && activity.title.includes(keywords)
      })
      const rows = found.map(one => statistics(call.world, one))
      return pageOf(rows, call.fields, 'pages')
    },
  )

  server.route('/app/act/actAccumulateLog/page/condition', { fields: [...participation, ...paged] }, call =>
    pageOfLog(call.fields, findParticipation(call).bought),
  )
  server.route('/app/act/actExchangeLog/page/condition', { fields: [...participation, ...paged] }, call =>
    pageOfLog(call.fields, findParticipation(call).exchanged),
  )

  server.route('/app/act/accumulateExchange', { fields: participation }, (call): AccumulationOffer => ({
    accumulateStatistics: statistics(call.world, findParticipation(call)),
    promotionsListResponse: exchangeOffer(call.world, findParticipation(call)),
  }))

  server.route('/app/act/addActExchange1', { fields: [...participation, 'userName', 'details'] }, call => {
    const one = findParticipation(call)
    const details = JSON.parse(call.fields.details!) as (AccumulationLogEntry & { quantity: string })[]
    const at = call.world.now().getTime()
    // Takes over just the fields that the log needs and turns the quantity, which is sent as text,
    // into a number. Without this, the total would join texts instead of adding. All lines share
    // one time.
    const taken = details.map(({ skuName, amount, quantity }) => ({
      at,
      skuName,
      amount,
      quantity: Number(quantity),
    }))
    // Written as `!(… > 0)` so that NaN from an unreadable quantity is refused too; `<= 0` would
    // let it through. An empty list totals 0 and is refused. With 3 exchanges left, lines of 2 and
    // 1 pass, and a total of 4 does not.
    if (!(totalQuantity(taken) > 0) || totalQuantity(taken) > exchangesLeft(one)) refuse('可兑换数量不足！')
    // `one` is the stored participation and not a copy, so `exchangesLeft` counts these lines from
    // now on.
    one.exchanged.push(...taken)
  })
}
