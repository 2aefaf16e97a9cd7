/*
 * Keeps the material lists that workers send for approval, and moves approved ones into the
 * project manager's shopping cart. A list starts as pending and is then approved, rejected or
 * cancelled; an approved list can be moved once. The routes find lists through `visibleLists`,
 * which limits every user to the lists he may see, and change the found list in place. Prices are
 * not stored with a list but calculated whenever it is shown.
 */
import type { PricedGoods } from '../../src/checkout/priced-order'
import type { Audit, AuditStatus, ListedAudit } from '../../src/company/audits/audits'
import {
  addCartLine,
  materialListOf,
  parseQuantity,
  storeIdOf,
  removeOrderedGoods,
} from '../cart/material-list'
import { goodsCost, goodsCount, pricedLines } from '../checkout/entry'
import { newNumber } from '../numbers'
import {
  momentText,
  pageOf,
  records,
  refuse,
  type Area,
  type Call,
  type Fields,
  type Session,
  type World,
} from '../world'
import { callerOf, findUser } from './people'

// Material lists that workers of decoration companies send to their project manager.

interface SentList {
  auditNo: string
  auditHeaderId: number
  createTime: string
  /**
   * 1 is pending and 2 approved. 3 stands for both a rejection by the manager and a cancellation
   * by the worker.
   */
  status: AuditStatus
  worker: Session
  /**
   * Ids and quantities can be text, so they are converted with `Number` before they go into a
   * cart.
   */
  goods: { id: number | string; qty: number | string }[]
  /** What the worker has entered besides the goods. */
  facts: Omit<Audit, 'auditNo' | 'createTime' | 'goodsList' | 'totalGoodsQty' | 'totalPrice'>
  /** The price has not been calculated yet. */
  isUnpriced?: boolean
  /** The project manager has already moved the approved list to the shopping cart. */
  isMoved?: boolean
}

const site = {
  receiver: '吴师傅',
  receiverPhone: '13900000103',
  deliveryCity: '成都市',
  deliveryCounty: '武侯区',
  deliveryStreet: '桂溪街道',
  detailedAddress: '天府家园1栋1单元101',
}
const wholeFacts: SentList['facts'] = {
  ...site,
  remark: '请在上午送到，电梯可用',
  ownerName: '何女士',
  ownerPhone: '13800000056',
  contractNo: 'HT2026018',
  reservationDeliveryTime: '明天 08:00-13:00',
}

/** Example lists. The goods are given by id and quantity. */
const exampleLists: [
  AuditStatus,
  hoursAgo: number,
  Record<number, number>,
  SentList['facts'],
  Partial<SentList>?,
][] = [
  [1, 3, { 2008: 12, 1014: 3 }, wholeFacts],
  // A list with nothing but goods.
  [1, 20, { 1001: 1, 1014: 2, 1027: 3, 2005: 4, 2008: 5, 2015: 6, 2022: 7 }, {}, { isUnpriced: true }],
  [2, 170, { 2005: 40 }, { ...site, isOwnerReceiving: true }, { isMoved: true }],
  [3, 220, { 1003: 2 }, site],
]

/** The newest first. */
const sentLists = records(world =>
  exampleLists.map(([status, hoursAgo, quantities, facts, more]) => {
    // Object.entries returns the ids as text, and in ascending order: `{ 2008: 12, 1014: 3 }` puts
    // 1014 first.
    const goods = Object.entries(quantities).map(([id, qty]) => ({ id, qty }))
    const worker = { userId: 103, identityType: 3 }
    // The examples are numbered in the order of `exampleLists`, whose ages must rise from 3 to 220
    // hours to keep the newest first.
    return withNumber(world, { status, worker, goods, facts, ...more }, hoursAgo)
  }),
)

function withNumber(
  world: World,
  list: Omit<SentList, 'auditNo' | 'auditHeaderId' | 'createTime'>,
  hoursAgo = 0,
): SentList {
  // The number and the creation time come from the same moment. For an example list of 3 hours
  // ago, 10,800,000 milliseconds are subtracted.
  const time = world.now().getTime() - hoursAgo * 3_600_000
  return {
    auditNo: newNumber(world, 'LD', time),
    auditHeaderId: world.nextId(),
    createTime: momentText(time),
    ...list,
  }
}

/**
 * Prices are those of the worker's store, also when the project manager looks at the list.
 */
const pricedGoods = (world: World, { goods, worker }: Pick<SentList, 'goods' | 'worker'>) =>
  pricedLines(world, { goodsList: goods, productCouponList: null }, storeIdOf(world, worker))

/**
 * An unpriced list still shows its quantity; only the total price stays undefined.
 */
function listTotals(world: World, list: SentList) {
  const lines = pricedGoods(world, list)
  return {
    totalGoodsQty: goodsCount(lines),
    totalPrice: list.isUnpriced ? undefined : goodsCost(lines),
  } satisfies Partial<Audit>
}

const row = (world: World, list: SentList): ListedAudit => ({
  auditNo: list.auditNo,
  auditHeaderId: list.auditHeaderId,
  status: list.status,
  createTime: list.createTime,
  worker: findUser(world, list.worker)?.user.name,
  receiver: list.facts.receiver,
  ...listTotals(world, list),
})

const record = (world: World, list: SentList): Audit => ({
  auditNo: list.auditNo,
  createTime: list.createTime,
  ...list.facts,
  goodsList: pricedGoods(world, list),
  ...listTotals(world, list),
})

/** Returns the lists that the user may see: a worker's own lists, or all lists of the project manager's company. */
function visibleLists(call: Call) {
  // A manager's lists are found by comparing the worker's store with his own. For anyone else both
  // the user id and the identity type must match, so the same person in another role does not see
  // the list.
  const { world, session } = call
  const { storeId } = callerOf(call).user
  return sentLists(world).filter(({ worker }) =>
    session.identityType === 2
      ? findUser(world, worker)?.user.storeId === storeId
      : worker.userId === session.userId && worker.identityType === session.identityType,
  )
}

/**
 * A list that exists but is not visible to the user gets the same answer as one that does not
 * exist.
 */
const findList = (call: Call) =>
  visibleLists(call).find(({ auditNo }) => auditNo === call.fields.auditNo) ?? refuse('料单不存在！')

/**
 * Returns the stored list itself, not a copy, so that callers change its state by setting
 * `status`. Once a list has left state 1, it can be neither approved, rejected nor cancelled.
 */
function findPending(call: Call) {
  const list = findList(call)
  return list.status === 1 ? list : refuse('该料单已处理，请刷新后查看！')
}

const mustHaveRole = ({ session }: Call, identityType: number) =>
  session.identityType === identityType || refuse('您没有权限处理该料单！')

/** The project manager's shopping cart can hold only one approved list. */
const checkCartHasRoom = ({ world, session }: Call) =>
  materialListOf(world, session).lines.some(({ section }) => section === 'audited') &&
  refuse('下料清单中还有已审核的料单，请先下单或删除！')

function readGoods(text = '') {
  const goods = JSON.parse(text) as SentList['goods']
  if (!goods.length) refuse('请选择商品！')
  // The result is dropped, as the call serves only to check the quantity. The goods keep the
  // quantity as it was sent.
  for (const { qty } of goods) parseQuantity(qty)
  return goods
}

export const main: Area = server => {
  const person = ['userID', 'identityType']

  // Shows workers the price of their goods before they send the list.
  server.route('/app/goodsMoney/worker', { takes: 'json' }, ({ world, session, json }): PricedGoods => {
    if (session.identityType !== 3) refuse('只有工人可以提交下料清单审核')
    type Line = SentList['goods'][number] & { goodsLineType?: string; materialListType?: string }
    const { goodsList } = json as { goodsList: Line[] }
    for (const { qty } of goodsList) parseQuantity(qty)
    // Goods and product coupons arrive mixed in one list, but `pricedLines` takes them apart. A
    // line without a type counts as goods.
    const isCoupon = ({ goodsLineType }: Line) => goodsLineType === 'PRODUCT_COUPON'
    const totalGoodsInfo = pricedLines(
      world,
      {
        goodsList: goodsList.filter(line => !isCoupon(line)),
        productCouponList: goodsList.filter(isCoupon),
      },
      storeIdOf(world, session),
    )
    return {
      totalGoodsInfo,
      totalQty: goodsCount(totalGoodsInfo),
      totalPrice: goodsCost(totalGoodsInfo),
    }
  })

  const place = 'deliveryCity deliveryCounty deliveryStreet residenceName detailedAddress'.split(' ')
  const people = 'receiver receiverPhone ownerName ownerPhone contractNo'.split(' ')
  // These names serve twice: as accepted fields of the route and as the facts copied into the
  // list. A name added here is therefore stored as well, unlike `goodsList` and `deliveryId`,
  // which are added only at the route.
  const sent = [...people, ...place, 'reservationDeliveryTime', 'remark']
  server.route(
    '/app/material/audit/save',
    { fields: [...person, ...sent, 'goodsList', 'deliveryId'] },
    call => {
      const { world, session, fields } = call
      mustHaveRole(call, 3)
      const goods = readGoods(fields.goodsList)
      if (!fields.receiver || !fields.deliveryCity) refuse('请选择收货地址')
      if (!fields.reservationDeliveryTime) refuse('请选择配送时间')
      // Empty fields are left out, so an empty remark is absent from the facts rather than stored
      // as empty text.
      const facts: Fields = Object.fromEntries(
        sent.flatMap(name => (fields[name] ? [[name, fields[name]]] : [])),
      )
      // The owner counts as the receiver when both phone numbers are the same.
      const isOwnerReceiving = fields.receiverPhone === fields.ownerPhone
      const list = withNumber(world, {
        status: 1,
        worker: session,
        goods,
        facts: { ...facts, isOwnerReceiving },
      })
      // Comes after all checks, so that a refused list leaves the worker's goods where they are.
      removeOrderedGoods(world, session, goods)
      // Adding at the front keeps the newest list first, the order in which the pages show them.
      sentLists(world).unshift(list)
    },
  )

  const paged = { fields: [...person, 'status', 'page', 'size'] }
  // Without a status, lists in every state are returned. The status arrives as text and is
  // converted for the comparison.
  const inState = (call: Call) =>
    visibleLists(call)
      .filter(({ status }) => !call.fields.status || status === Number(call.fields.status))
      .map(list => row(call.world, list))
  server.route('/app/material/audit/list', paged, call => pageOf(inState(call), call.fields, 'pages'))
  // Shows the same rows as the route above, but only to managers. The worker's route needs no such
  // check, because `visibleLists` already limits the rows.
  server.route('/app/material/audit/manager/list', paged, call => {
    mustHaveRole(call, 2)
    return pageOf(inState(call), call.fields, 'total', 'pages')
  })

  const one = { fields: ['auditNo'] }
  server.route('/app/material/audit/details', one, call => record(call.world, findList(call)))
  server.route('/app/material/audit/modify', one, call => {
    mustHaveRole(call, 3)
    findPending(call).status = 3
  })

  const again = ['userId', 'identityType', 'auditNo', 'auditHeaderId']
  server.route('/app/material/audit/copy', { fields: again }, call => {
    mustHaveRole(call, 3)
    // Works for a list in any state and leaves that list unchanged. The lines get no `section`, so
    // they do not count as audited goods.
    for (const { id, qty } of findList(call).goods)
      addCartLine(call.world, call.session, { goodsId: Number(id), qty: Number(qty) })
  })

  server.route('/app/material/audit/manager/check', { fields: [...person, 'auditNo', 'isAudited'] }, call => {
    mustHaveRole(call, 2)
    const list = findPending(call)
    // Any value other than `'true'` rejects the list.
    const isPassed = call.fields.isAudited === 'true'
    // Only an approval needs room in the cart; a rejection stays possible while audited goods are
    // there. The check precedes the change of state, so a refused approval leaves the list
    // pending.
    if (isPassed) checkCartHasRoom(call)
    list.status = isPassed ? 2 : 3
  })

  server.route(
    '/app/material/audit/manager/transform/materialList',
    { fields: [...person, 'auditNo'] },
    call => {
      const { world, session } = call
      mustHaveRole(call, 2)
      const list = findList(call)
      if (list.status !== 2) refuse('该料单未审核通过！')
      // Must come before the check of the cart. Right after a move the cart still holds the
      // audited lines, and a second try would otherwise get the message about the full cart.
      if (list.isMoved) refuse('该料单已转入下料清单，请勿重复操作！')
      // Checked again, although the approval did so already: two lists can be approved while the
      // cart is empty, and once the first is moved, the second has to wait.
      checkCartHasRoom(call)
      // The section `audited` is what `checkCartHasRoom` looks for, so these lines block further
      // lists until they are gone.
      for (const { id, qty } of list.goods)
        addCartLine(world, session, { goodsId: Number(id), qty: Number(qty), section: 'audited' })
      const { remark, receiver, receiverPhone, ...facts } = list.facts
      const { deliveryCity, deliveryCounty, deliveryStreet, residenceName, detailedAddress } = facts
      // The cart keeps the worker, the receiver and the address of the list. The owner, the
      // contract number and the delivery time are not carried over.
      materialListOf(world, session).audit = {
        auditNo: list.auditNo,
        worker: findUser(world, list.worker)?.user.name,
        remark,
        receiver,
        receiverPhone,
        deliveryCity,
        deliveryCounty,
        deliveryStreet,
        residenceName,
        detailedAddress,
      }
      // Set last, after the goods and the details are in the cart, and never reset, so the list
      // cannot be moved again even when the cart is empty.
      list.isMoved = true
    },
  )
}
