/*
 * Holds the points accounts of customers, the goods offered for points and the exchanges made, and
 * answers two requests: for the accounts of one customer and for a page of the exchange log. An
 * exchange refers to its account by id, and an account to its customer by type and number
 * together. `accountsOf` finds the accounts of the person who calls; both `standingOf` and the
 * exchange log build on it.
 */
import type { ExchangedGoods, ExchangeRecord } from '../src/loyalty/exchange-records'
import { storeOf } from './company'
import { pictureOf, type Shape } from './drawings'
import { callerOf } from './people'
import { pageOf, records, type Area, type World } from './world'

// The points that members and small decoration companies collect at each store, and what they get for them.

interface PointsAccount {
  id: number
  storeId: number
  /**
   * The user id of a member (`HY`) or the store id of a company (`XZ`), so it identifies somebody
   * only together with `type`.
   */
  cusId: number
  type: 'HY' | 'XZ'
  /** With the frozen ones. */
  balance: number
  /**
   * Part of `balance`, not on top of it: 2380 with 100 frozen leaves 2280 to spend.
   */
  freezeBalance?: number
  /** False: nothing can be exchanged. */
  status: boolean
  level: keyof typeof levels
  startTime: number
  buyMoney?: number
  buyQty?: number
}

/**
 * The keys are the codes that an account stores and that requests get as `levelNumber`; the values
 * are the names to show.
 */
const levels = {
  COMMON: '普通',
  SILVER_MEDAL: '银牌',
  GOLD_MEDAL: '金牌',
  DIAMOND: '钻石',
  PLATINUM: '铂金',
  BLACK_GOLD: '黑金',
}

const day = 24 * 3600_000

export const pointsAccounts = records((world): PointsAccount[] => {
  // The accounts begin 200 days back, before the oldest exchange below, which is 12 * 9 = 108 days
  // old.
  const usual = { status: true, startTime: world.now().getTime() - 200 * day }
  const member = { ...usual, cusId: 600, type: 'HY' } as const
  // Fields after the spread replace the usual ones: account 6003 belongs to customer 4001 instead
  // of 600 and has the status false.
  return [
    {
      ...member,
      id: 6001,
      storeId: 301,
      balance: 2380,
      freezeBalance: 100,
      level: 'DIAMOND',
      buyMoney: 45_800,
    },
    { ...member, id: 6002, storeId: 297, balance: 640, level: 'COMMON', buyQty: 35 },
    { ...member, id: 6003, cusId: 4001, storeId: 301, balance: 900, level: 'GOLD_MEDAL', status: false },
    { ...usual, id: 6004, cusId: 30001, type: 'XZ', storeId: 301, balance: 5200, level: 'GOLD_MEDAL' },
  ]
})

/** Who has proved his identity: one of them for all his accounts. */
const proven = records(() => new Set<string>())
/**
 * The key joins type and number, as in "HY 600", so a member and a company with equal numbers stay
 * apart.
 */
const isProven = (world: World, { type, cusId }: PointsAccount) => proven(world).has(`${type} ${cusId}`)

/** The points accounts of a member, or of the company that a project manager works for. */
export function accountsOf(world: World, { user: { userId, type, storeId } }: ReturnType<typeof callerOf>) {
  // A user type other than 2 or undefined leaves `kind` undefined, which equals no account type,
  // so the result is empty.
  const [kind, id] = type === 2 ? ['XZ', storeId] : type === undefined ? ['HY', userId] : []
  return pointsAccounts(world).filter(({ type, cusId }) => type === kind && cusId === id)
}

/** How the centre calls somebody's level, and whether he has proved who he is. */
export function standingOf(world: World, person: ReturnType<typeof callerOf>) {
  const accounts = accountsOf(world, person)
  // The account at the person's current store comes first, then the first one found. Somebody
  // without accounts gets no level name and counts as not proved.
  const own = accounts.find(({ storeId }) => storeId === person.user.storeId) ?? accounts[0]
  return { levelName: own && levels[own.level], isRealAuthentication: Boolean(own && isProven(world, own)) }
}

const goods = (
  id: number,
  skuName: string,
  useType: string,
  exchangeIntegralQty: number,
  picture: [Shape, string],
  denomination?: number,
) => ({ id, gid: id + 10_000, skuName, useType, exchangeIntegralQty, picture, denomination })

/** What the stores give for points. */
const offered = [
  goods(1, '运费抵扣券10元', '运费抵扣券', 100, ['card', '5f9a4a'], 10),
  goods(2, '商品现金抵扣券50元', '商品现金抵扣券', 500, ['card', 'c0392b'], 50),
  goods(3, 'Harlund 羊毛滚筒 9寸', '线下商品', 300, ['tool', 'd07a3f']),
]

interface Exchange extends ExchangeRecord {
  accountId: number
  kind: 'COMMON' | 'PACKAGE'
}

/**
 * Takes `picture` out of the goods, because the record carries the finished image in
 * `coverImageUri` instead.
 */
const lineOf = ({ picture, ...one }: (typeof offered)[number], exchangeQty: number): ExchangedGoods => ({
  ...one,
  exchangeQty,
  coverImageUri: pictureOf(...picture, String(one.gid)),
})

const exchanges = records((world): Exchange[] =>
  Array.from({ length: 12 }, (_, index) => {
    // Goods repeat every three entries and the count alternates between 1 and 2. Index 1 gives two
    // coupons of 500 points, so 1000 points, 18 days ago, with the number JF20260099. Numbers and
    // times both fall, so the list runs from the newest to the oldest.
    const one = offered[index % offered.length]!
    const count = 1 + (index % 2)
    return {
      accountId: 6001,
      kind: 'COMMON',
      exchangeNum: `JF2026${String(100 - index).padStart(4, '0')}`,
      exchangeTime: world.now().getTime() - (index + 1) * 9 * day,
      totalIntegralExchangeQty: count * one.exchangeIntegralQty,
      exchangeGoodsListVO: [
        { ...lineOf(one, count), deliveryType: one.useType === '线下商品' ? '门店领取' : undefined },
      ],
    }
  }),
)

export const main: Area = server => {
  const who = ['userId', 'identityType']

  server.route(
    '/app/integral/exchange/integral/store',
    { fields: [...who, 'cusId', 'type?'] },
    ({ world, fields: { cusId, type } }) =>
      pointsAccounts(world)
        .filter(account => account.cusId === Number(cusId) && (!type || account.type === type))
        .map(({ level, ...account }) => ({
          ...account,
          storeName: storeOf(account.storeId)?.name,
          levelNumber: level,
          levelName: levels[level],
          isRealAuthentication: isProven(world, { level, ...account }),
        })),
  )

  const asked = [...who, 'exchangeType', 'keywords', 'page', 'size', 'lineId', 'storeId']
  server.route('/app/integral/exchange/exchange/goods/log', { fields: asked }, call => {
    const { exchangeType, keywords = '', lineId } = call.fields
    // Here `lineId` is the id of a points account; without it, the log covers the accounts of the
    // caller.
    const accounts = lineId ? [Number(lineId)] : accountsOf(call.world, callerOf(call)).map(({ id }) => id)
    // One of the goods with the keywords in its name is enough, and goods without a name never
    // match. The kind must equal the requested type exactly; all exchanges above are `COMMON`, so
    // `PACKAGE` finds none.
    const found = exchanges(call.world).filter(
      ({ accountId, kind, exchangeGoodsListVO = [] }) =>
        accounts.includes(accountId) &&
        kind === exchangeType &&
        exchangeGoodsListVO.some(({ skuName }) => skuName?.includes(keywords)),
    )
    return pageOf(found, call.fields, 'pages')
  })
}
