/*
 * Keeps points accounts, exchanges, points changes and proven identities as records that are read
 * through the `world`, and answers the requests that show or spend points. A signed-in caller is
 * turned into a holder (`type` plus `cusId`), and the holder is matched against the accounts. An
 * exchange first checks the account and the sent lines, then lowers the balance, gives out
 * coupons, and puts an entry into the list that the exchange log reads. The exported standing
 * functions derive a level name and proof of identity from the same accounts.
 */
import type { ExchangedGoods, ExchangeRecord, ExchangePickupStore } from '../../src/loyalty/exchange-records'
import type { PointsAccount as SentAccount } from '../../src/loyalty/points/accounts'
import type { LevelBenefit } from '../../src/loyalty/points/benefits'
import type { PointsOffer, PointsOffersAnswer } from '../../src/loyalty/points/exchange'
import type { LevelChange, LevelLog, PointsChange, PointsLog } from '../../src/loyalty/points/log'
import { findStore } from '../company/company'
import { catalogue, goodsFields } from '../company/catalogue'
import { drawingUrl, type Shape } from '../drawings'
import { callerOf, type Person } from '../company/people'
import { findById, pageOf, records, refuse, type Area, type Call, type Fields, type World } from '../world'
import { giveCoupons } from './coupons'

// The points that members and small decoration companies collect at each store, and what they get for them.

interface PointsAccount
  extends
    Required<Pick<SentAccount, 'balance' | 'startTime'>>,
    Pick<SentAccount, 'freezeBalance' | 'buyMoney' | 'buyQty'> {
  /**
   * Requests send this id as `lineId`, and exchanges and points changes refer to it as
   * `accountId`.
   */
  id: number
  storeId: number
  /**
   * Holds the user id for type HY, but the id of the company's store for type XZ, so it identifies
   * a customer only together with `type`.
   */
  cusId: number
  type: 'HY' | 'XZ'
  /** If false, the points are frozen: the customer can't exchange them. */
  status: boolean
  level: keyof typeof levels
}

/**
 * The order is from lowest to highest and must stay so: the level history takes all names between
 * the first and the customer's own. The names must also differ from each other, because that
 * history looks up a position by name.
 */
const levels = {
  COMMON: '普通',
  SILVER_MEDAL: '银牌',
  GOLD_MEDAL: '金牌',
  DIAMOND: '钻石',
  PLATINUM: '铂金',
  BLACK_GOLD: '黑金',
}

/**
 * In milliseconds, so multiples can be added to or subtracted from timestamps.
 */
const day = 24 * 3600_000

/**
 * A customer has at most one account per type and store. `findAccountAtStore` returns the first
 * match, so a second one for the same store would never be found there.
 */
export const pointsAccounts = records((): PointsAccount[] => {
  // Months count from 0 in `Date`, so this is 1 February 2025 in local time.
  const usual = { status: true, startTime: new Date(2025, 1, 1).getTime() }
  const member = { ...usual, cusId: 600, type: 'HY' } as const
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
    { ...member, id: 6005, cusId: 4006, storeId: 301, balance: 3100, level: 'PLATINUM' },
    { ...member, id: 6006, cusId: 4011, storeId: 297, balance: 420, level: 'SILVER_MEDAL' },
    { ...member, id: 6007, cusId: 4031, storeId: 20071, balance: 1500, level: 'DIAMOND' },
    { ...member, id: 6008, cusId: 4033, storeId: 20071, balance: 8800, level: 'BLACK_GOLD' },
    { ...member, id: 6009, cusId: 4041, storeId: 71, balance: 760, level: 'GOLD_MEDAL' },
  ]
})

/**
 * The customers who have proved their identity, such as `HY 4006`. The proof counts for their accounts at all stores.
 */
const provenCustomers = records(() => new Set(['HY 4006']))
/**
 * The type is part of the key, so proof for HY 4006 says nothing about an XZ customer with the
 * same number.
 */
const hasProvenIdentity = (world: World, { type, cusId }: PointsAccount) =>
  provenCustomers(world).has(`${type} ${cusId}`)

type Holder = Partial<Pick<PointsAccount, 'type' | 'cusId'>>

/** Returns who owns the points of a user: the member, or the project manager's company. Staff have none. */
function pointsHolder({ user: { userId, type, storeId } }: Person): Holder {
  if (type === 2) return { type: 'XZ', cusId: storeId }
  // The empty holder matches no account, since `accountsOf` then compares each account's type with
  // undefined. Staff thus get an empty list instead of an error.
  return type === undefined ? { type: 'HY', cusId: userId } : {}
}

const accountsOf = (world: World, { type, cusId }: Holder) =>
  pointsAccounts(world).filter(account => account.type === type && account.cusId === cusId)
const ownAccounts = (call: Call) => accountsOf(call.world, pointsHolder(callerOf(call)))

/**
 * Fields arrive as text, hence the conversions before comparing with the numeric ids.
 */
const findAccountAtStore = (world: World, { userId, type, storeId }: Fields) =>
  pointsAccounts(world).find(
    one => one.cusId === Number(userId) && one.type === type && one.storeId === Number(storeId),
  ) ?? refuse('积分账户不存在！')

/** Returns the name of a customer's level at a store, and whether the customer has proved their identity. */
export function customerStanding(world: World, customer: Holder, store?: number) {
  const accounts = accountsOf(world, customer)
  // Prefers the account at the given store and falls back to the customer's first one. Member 600
  // is 普通 at store 297, but 钻石 if no store is given, because account 6001 comes first. Without any
  // account, `own` is undefined, which gives no level name and no proof.
  const own = accounts.find(({ storeId }) => storeId === store) ?? accounts[0]
  return {
    levelName: own && levels[own.level],
    isRealAuthentication: Boolean(own && hasProvenIdentity(world, own)),
  }
}

/** Returns the name of a signed-in user's level, and whether the user has proved their identity. */
export const userStanding = (world: World, person: Person) =>
  customerStanding(world, pointsHolder(person), person.user.storeId)

/**
 * Set `denomination` only for coupons: `exchange` gives out coupons for exactly those offers that
 * have one. Goods to be delivered need the `useType` 线下商品, which makes `checkExchangeLine` ask for
 * a way of delivery.
 */
const offer = (
  id: number,
  skuName: string,
  useType: string,
  exchangeIntegralQty: number,
  picture: [Shape, string],
  denomination?: number,
) =>
  ({
    id,
    gid: 9000 + id,
    sku: `JF${9000 + id}`,
    skuName,
    useType,
    exchangeIntegralQty,
    picture,
    denomination,
  }) satisfies PointsOffer & { picture: [Shape, string] }

/** The goods and coupons that customers get for points. */
const offers = [
  offer(1, '10元运费抵扣券', '运费抵扣券', 100, ['card', '5f9a4a'], 10),
  offer(2, '50元商品现金抵扣券', '商品现金抵扣券', 500, ['card', 'c0392b'], 50),
  offer(3, 'Harlund 羊毛滚筒 9寸', '线下商品', 300, ['tool', 'd07a3f']),
  offer(4, 'Telmar 工具箱 16寸', '线下商品', 800, ['fitting', '2f6db5']),
  offer(5, 'Norbeck 电动搅拌器', '线下商品', 3600, ['tool', '6fae6f']),
]

/**
 * Takes `picture` out, so that answers carry the finished URL and not the arguments for drawing
 * it.
 */
const withPicture = ({ picture, ...one }: (typeof offers)[number]) =>
  ({ ...one, coverImageUri: drawingUrl(...picture, one.sku) }) satisfies PointsOffer

/**
 * `kind` is what the log's `exchangeType` field is compared with. It differs from the
 * `exchangeType` on the goods of a package, such as DIAMOND_PACKAGE.
 */
interface Exchange extends ExchangeRecord {
  accountId: number
  kind: 'COMMON' | 'PACKAGE'
}

/** The gift packages that a customer got for reaching new levels. */
const packages = (world: World): Exchange[] =>
  ['DIAMOND_PACKAGE', 'GOLD_MEDAL_PACKAGE'].map((exchangeType, index) => {
    const exchangeTypeDirections = ['钻石礼包', '金牌礼包'][index]
    // The catalogue needs at least three entries here: the diamond package takes the second, the
    // gold one the third.
    const paint = catalogue(world)[index + 1]!
    const belongs = { exchangeType, exchangeTypeDirections, exchangeQty: 1 }
    const { skuName, coverImageUri } = goodsFields(paint)
    return {
      accountId: 6001,
      kind: 'PACKAGE',
      exchangeNum: `LB${2600 - index}`,
      exchangeTime: world.now().getTime() - (index + 1) * 60 * day,
      totalIntegralExchangeQty: 0,
      exchangeGoodsListVO: [
        { ...belongs, id: 1, gid: paint.id, skuName, coverImageUri, useType: '产品券' },
        { ...withPicture(offers[0]!), ...belongs, id: 2, gid: -1 },
      ],
    }
  })

/**
 * The callback reads `pickupStore`, a constant declared further down, so it must not run before
 * the module has finished loading.
 */
const exchanges = records((world): Exchange[] => [
  ...packages(world),
  ...Array.from({ length: 12 }, (_, index): Exchange => {
    // Offers repeat every three entries and quantities alternate between 1 and 2. Index 1, for
    // example, is two of offer 2, which makes 2 × 500 = 1000 points.
    const one = offers[index % 3]!
    const exchangeQty = 1 + (index % 2)
    // Stays undefined for coupons, and then the spread below adds no pickup store either.
    const deliveryType = one.useType === '线下商品' ? '门店领取' : undefined
    return {
      accountId: 6001,
      kind: 'COMMON',
      exchangeNum: `JF${2600 - index}`,
      exchangeTime: world.now().getTime() - (index + 1) * 9 * day,
      totalIntegralExchangeQty: exchangeQty * one.exchangeIntegralQty,
      exchangeGoodsListVO: [
        { ...withPicture(one), exchangeQty, deliveryType, ...(deliveryType && pickupStore) },
      ],
    }
  }),
])

/**
 * Evaluated while the module loads, so store 301 must exist by then or loading fails.
 */
const pickupStore: ExchangePickupStore = {
  storeName: findStore(301)!.name,
  storeAddress: findStore(301)!.address,
  salesConsultName: '林晓',
  salesConsultPhone: '13900000100',
}

/** Refuses an offer that has changed, and goods for which the customer has chosen no way of delivery. */
function checkExchangeLine({
  id,
  exchangeIntegralQty,
  exchangeQty = 0,
  ...line
}: ReturnType<typeof offer> & ExchangedGoods) {
  const offered = findById(offers, id, '该商品已下架！')
  // Compares the price that the customer saw with the current one: offer 3 sent with 250 points
  // instead of 300 is refused. A missing quantity counts as 0 and is refused too, and the negated
  // comparison also catches values that aren't numbers.
  if (offered.exchangeIntegralQty !== exchangeIntegralQty || !(exchangeQty > 0))
    refuse('兑换商品有变化，请刷新重试！')
  // Pickup at the store needs no more details, whereas a courier needs addressee, phone and
  // address.
  const isComplete =
    line.deliveryType === '门店领取' ||
    (line.deliveryType === '快递到家' && line.addressee && line.addresseePhone && line.deliveryAddress)
  if (offered.useType === '线下商品' && !isComplete) refuse('请选择领取方式！')
  // Price, name and denomination come from the stored offer. The customer's remaining fields stay
  // apart in `line`.
  return { ...offered, exchangeQty, line }
}

/**
 * The checks on account, lines and balance all come before the balance changes, so a request
 * refused by them leaves points, coupons and log as they were.
 */
function exchange(call: Call) {
  const { world, session, fields } = call
  // Searches only the caller's own accounts, so the id of another customer's account isn't found.
  const account = findById(ownAccounts(call), fields.lineId, '积分账户不存在！')
  const lines = (JSON.parse(fields.exchangeGoodsJson!) as Parameters<typeof checkExchangeLine>[0][]).map(
    checkExchangeLine,
  )
  // Two of offer 1 and one of offer 3 cost 2 × 100 + 1 × 300 = 500 points.
  const points = lines.reduce((sum, line) => sum + line.exchangeQty * line.exchangeIntegralQty, 0)
  if (!account.status) refuse('积分已冻结！')
  // Frozen points can't be spent: account 6001 has 2380 − 100 = 2280 available, so an exchange for
  // 2300 is refused although the balance is higher. An empty list is refused with the same
  // message.
  if (!lines.length || points > account.balance - (account.freezeBalance ?? 0)) refuse('积分不足！')
  // Changes the stored account itself, so later requests see the lower balance.
  account.balance -= points
  for (const { useType, denomination, exchangeQty } of lines)
    if (denomination) {
      const isForFreight = useType === '运费抵扣券'
      giveCoupons(world, session, exchangeQty, { denomination, isForFreight, getType: '积分兑换' })
    }
  const id = world.nextId()
  // Added at the front, so the log shows the latest exchange first.
  exchanges(world).unshift({
    accountId: account.id,
    kind: 'COMMON',
    exchangeNum: `JF${id}`,
    exchangeTime: world.now().getTime(),
    totalIntegralExchangeQty: points,
    exchangeGoodsListVO: lines.map(({ line, ...offered }) => ({
      ...withPicture(offered),
      ...line,
      ...(line.deliveryType === '门店领取' && pickupStore),
    })),
  })
}

type Change = PointsChange & { accountId: number }

/** Points are added for orders, and taken back for returned goods. */
const changes = records((world): Change[] =>
  (
    [
      { accountId: 6001, changeType: 'PLACE_ORDER', changeTypeDesc: '下单', changeBalance: 860 },
      { accountId: 6001, changeType: 'RETURN_ORDER', changeTypeDesc: '退单', changeBalance: -60 },
      {
        accountId: 6001,
        changeType: 'ACTIVITY',
        changeTypeDesc: '活动赠送',
        changeBalance: 100,
        freezeStatus: false,
      },
      { accountId: 6001, changeType: 'PLACE_ORDER', changeTypeDesc: '下单', changeBalance: 3280 },
      { accountId: 6002, changeType: 'PLACE_ORDER', changeTypeDesc: '下单', changeBalance: 640 },
      { accountId: 6003, changeType: 'PLACE_ORDER', changeTypeDesc: '下单', changeBalance: 900 },
      { accountId: 6004, changeType: 'PLACE_ORDER', changeTypeDesc: '下单', changeBalance: 5200 },
    ] satisfies Change[]
  ).map((change, index): Change => ({
    freezeStatus: true,
    changeTime: world.now().getTime() - (index + 1) * 5 * day,
    ...change,
  })),
)

/** The benefits of every level above the lowest. */
const benefits: LevelBenefit[] = [
  {
    id: 1,
    skuName: '上门测量',
    goodsType: '服务',
    exchangeGoodsQty: 2,
    unit: '次',
    description: '预约后由门店安排师傅上门。',
  },
  { id: 2, skuName: '商品现金抵扣券', goodsType: '产品类', denomination: 50, exchangeGoodsQty: 20 },
  { id: 3, skuName: '羊毛滚筒', goodsType: '工具类', exchangeGoodsQty: 1, unit: '把' },
  { id: 4, skuName: '效果图设计', goodsType: '设计类', exchangeGoodsQty: 1, unit: '套' },
  { id: 5, skuName: '生日礼品', goodsType: '礼品类', exchangeGoodsQty: 1, unit: '份' },
]

export const main: Area = server => {
  const who = ['userId', 'identityType']

  server.route(
    '/app/integral/exchange/integral/store',
    { fields: [...who, 'cusId', 'type?'] },
    ({ world, fields: { cusId, type } }) =>
      pointsAccounts(world)
        .filter(account => account.cusId === Number(cusId) && (!type || account.type === type))
        .map(({ level, ...account }): SentAccount => ({
          ...account,
          storeName: findStore(account.storeId)?.name,
          levelNumber: level,
          levelName: levels[level],
          isRealAuthentication: hasProvenIdentity(world, { level, ...account }),
        })),
  )

  server.route(
    '/app/customer/rest/query/memberLevel',
    { fields: ['userId', 'type', 'storeId'] },
    ({ world, fields }): LevelLog => {
      const { level, startTime } = findAccountAtStore(world, fields)
      const names = Object.values(levels)
      // Leaves out the lowest level, which nobody rises to. For GOLD_MEDAL at index 2, `slice(1,
      // 3)` gives 银牌 and 金牌, dated at the start time and 60 days later, and the answer lists 金牌
      // first. A COMMON account gets an empty list.
      const risen = names.slice(1, names.indexOf(levels[level]) + 1)
      return {
        cusMemberLevelLogDOS: risen
          .map((levelName, index): LevelChange => ({
            levelName,
            type: 'UP',
            changeTime: startTime + index * 60 * day,
          }))
          .toReversed(),
      }
    },
  )

  server.route('/app/customer/memberEquity', { fields: ['storeId', 'levelNumber'] }, () => benefits)

  server.route(
    '/app/customer/add/realAuthentication',
    { takes: 'upload', fields: ['identityType', 'cusId'] },
    ({ world, fields: { identityType, cusId }, files }) => {
      // Demands exactly three files, under the keys 0, 1 and 2. Integer keys are listed in
      // ascending order, so the order of uploading doesn't matter.
      if (Object.keys(files).join() !== '0,1,2') refuse('请上传身份证照片！')
      const type = { 2: 'XZ', 6: 'HY' }[identityType!] ?? refuse('客户类型错误！')
      // The text must have the same form as the key in `hasProvenIdentity`, or the proof is never
      // found. Sending it again changes nothing, as this is a set.
      provenCustomers(world).add(`${type} ${cusId}`)
    },
  )

  server.route(
    '/app/customer/rest/query/integra',
    { fields: ['userId', 'type', 'storeId', 'integralChangeType'] },
    ({ world, fields }): PointsLog => {
      const { id } = findAccountAtStore(world, fields)
      return { cusIntegralLogDOList: changes(world).filter(({ accountId }) => accountId === id) }
    },
  )

  server.route(
    '/app/integral/exchange/list/pending/evaluation',
    { fields: [...who, 'cusId', 'keywords', 'storeId'] },
    (): PointsOffersAnswer => ({ exchangeGoodsListVO: offers.map(withPicture) }),
  )

  const sent = [...who, 'storeId', 'lineId', 'exchangeGoodsJson']
  server.route('/app/integral/exchange/exchange/goods', { fields: sent }, exchange)

  const asked = [...who, 'exchangeType', 'keywords', 'page', 'size', 'lineId', 'storeId']
  server.route('/app/integral/exchange/exchange/goods/log', { fields: asked }, call => {
    const { exchangeType, keywords = '', lineId } = call.fields
    const accounts = lineId ? [Number(lineId)] : ownAccounts(call).map(({ id }) => id)
    // One item with a matching name is enough to keep the whole exchange. Empty keywords match
    // every item that has a name.
    const found = exchanges(call.world).filter(
      ({ accountId, kind, exchangeGoodsListVO = [] }) =>
        accounts.includes(accountId) &&
        kind === exchangeType &&
        exchangeGoodsListVO.some(({ skuName }) => skuName?.includes(keywords)),
    )
    return pageOf(found, call.fields, 'pages')
  })
}
