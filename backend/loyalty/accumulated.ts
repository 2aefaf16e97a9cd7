import { dateRecord } from '../../src/core/texts/dates'
import type { Accumulation, LogEntry } from '../../src/loyalty/accumulated/accumulations'
import type { Offer } from '../../src/loyalty/accumulated/offer'
import { findGoods, goodsFields } from '../company/catalogue'
import { pageOf, records, refuse, type Area, type Call, type Fields, type World } from '../world'

// Activities in which a store adds up what its customers buy, until they exchange it for gifts or reductions.

interface Activity {
  actId: number
  title: string
  storeId: number
  /** How much must be bought for each gift or reduction. */
  step: number
  /** The goods to choose from; with `isFixed` each of them comes by itself. */
  gifts?: number[]
  isFixed?: boolean
  reduction?: number
}

const activities: Activity[] = [
  { actId: 81, title: '内墙漆累计满10桶送工具', storeId: 301, step: 10, gifts: [2013, 2014, 2015] },
  { actId: 82, title: '底漆累计满5桶减50元', storeId: 301, step: 5, reduction: 50 },
  { actId: 83, title: '腻子累计满100袋送刮尺', storeId: 301, step: 100, gifts: [2016], isFixed: true },
]

interface Entry extends Omit<LogEntry, 'createTime'> {
  at: number
  quantity: number
}

interface Participation extends Pick<Accumulation, 'actId' | 'cusId' | 'type' | 'mobile'> {
  /** Members, and the project managers of companies. */
  userId: number
  bought: Entry[]
  exchanged: Entry[]
}

const day = 24 * 3600_000

const participations = records((world): Participation[] => {
  const daysAgo = (days: number) => world.now().getTime() - days * day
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

const sum = (entries: Entry[]) => entries.reduce((total, { quantity }) => total + quantity, 0)

const activityOf = ({ actId }: Participation) => activities.find(one => one.actId === actId)!

/** How many gifts or reductions are left. */
const leftOf = (one: Participation) => Math.floor(sum(one.bought) / activityOf(one).step) - sum(one.exchanged)

function statistics(world: World, one: Participation): Accumulation {
  const { actId, cusId, type, mobile, bought, exchanged } = one
  const year = world.now().getFullYear()
  return {
    actId,
    cusId,
    type,
    mobile,
    title: activityOf(one).title,
    beginTime: dateRecord(new Date(year, 0, 1)),
    endTime: dateRecord(new Date(year, 11, 31)),
    rechargeExpiredTime: dateRecord(new Date(year + 1, 2, 31, 23, 59, 59)),
    accumulateQty: sum(bought),
    exchangeQty: sum(exchanged),
  }
}

const own = ({ world, session }: Call) =>
  participations(world).filter(({ userId, type }) => {
    return userId === session.userId && (type === 'HY') === (session.identityType === 6)
  })

const find = (call: Call) =>
  own(call).find(
    ({ actId, cusId, type }) =>
      String(actId) === call.fields.actId && String(cusId) === call.fields.cusId && type === call.fields.type,
  ) ?? refuse('您没有参加该活动！')

const logged = (fields: Fields, entries: Entry[]) =>
  pageOf(
    entries
      .toSorted((one, other) => other.at - one.at)
      .map(({ at, ...entry }): LogEntry => ({ ...entry, createTime: dateRecord(new Date(at)) })),
    fields,
    'pages',
  )

function offerOf(world: World, one: Participation): Offer['promotionsListResponse'] {
  const { gifts, isFixed, reduction } = activityOf(one)
  const left = leftOf(one)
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
      const found = own(call).filter(one => {
        const activity = activityOf(one)
        return String(activity.storeId) === storeId && activity.title.includes(keywords)
      })
      const rows = found.map(one => statistics(call.world, one))
      return pageOf(rows, call.fields, 'pages')
    },
  )

  server.route('/app/act/actAccumulateLog/page/condition', { fields: [...participation, ...paged] }, call =>
    logged(call.fields, find(call).bought),
  )
  server.route('/app/act/actExchangeLog/page/condition', { fields: [...participation, ...paged] }, call =>
    logged(call.fields, find(call).exchanged),
  )

  server.route('/app/act/accumulateExchange', { fields: participation }, (call): Offer => ({
    accumulateStatistics: statistics(call.world, find(call)),
    promotionsListResponse: offerOf(call.world, find(call)),
  }))

  server.route('/app/act/addActExchange1', { fields: [...participation, 'userName', 'details'] }, call => {
    const one = find(call)
    const details = JSON.parse(call.fields.details!) as (LogEntry & { quantity: string })[]
    const at = call.world.now().getTime()
    const taken = details.map(({ skuName, amount, quantity }) => ({
      at,
      skuName,
      amount,
      quantity: Number(quantity),
    }))
    if (!(sum(taken) > 0) || sum(taken) > leftOf(one)) refuse('可兑换数量不足！')
    one.exchanged.push(...taken)
  })
}
