import type { PricedOrder } from '../../src/checkout/priced-order'
import type { Audit, AuditStatus, ListedAudit } from '../../src/company/audits/audits'
import { addLine, materialListOf, quantity, storeIdOf, takeOut } from '../cart/material-list'
import { costOf, countOf, pricedLines } from '../checkout/entry'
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
import { callerOf, personOf } from './people'

// Material lists that workers of decoration companies send to their project manager.

interface SentList {
  auditNo: string
  auditHeaderId: number
  createTime: string
  status: AuditStatus
  worker: Session
  goods: { id: number | string; qty: number | string }[]
  /** What the worker has said beside the goods. */
  facts: Omit<Audit, 'auditNo' | 'createTime' | 'goodsList' | 'totalGoodsQty' | 'totalPrice'>
  /** What it costs is still to be counted. */
  isUnpriced?: boolean
  /** It was passed and stands in a project manager's own list, or did. */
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

/** The quantities stand under the ids of the goods. */
const earlier: [
  AuditStatus,
  hoursAgo: number,
  Record<number, number>,
  SentList['facts'],
  Partial<SentList>?,
][] = [
  [1, 3, { 2008: 12, 1014: 3 }, wholeFacts],
  // Says nothing but its goods.
  [1, 20, { 1001: 1, 1014: 2, 1027: 3, 2005: 4, 2008: 5, 2015: 6, 2022: 7 }, {}, { isUnpriced: true }],
  [2, 170, { 2005: 40 }, { ...site, isOwnerReceiving: true }, { isMoved: true }],
  [3, 220, { 1003: 2 }, site],
]

/** The newest first. */
const sentLists = records(world =>
  earlier.map(([status, hoursAgo, quantities, facts, more]) => {
    const goods = Object.entries(quantities).map(([id, qty]) => ({ id, qty }))
    const worker = { userId: 103, identityType: 3 }
    return numbered(world, { status, worker, goods, facts, ...more }, hoursAgo)
  }),
)

function numbered(
  world: World,
  list: Omit<SentList, 'auditNo' | 'auditHeaderId' | 'createTime'>,
  hoursAgo = 0,
): SentList {
  const time = world.now().getTime() - hoursAgo * 3_600_000
  return {
    auditNo: newNumber(world, 'LD', time),
    auditHeaderId: world.nextId(),
    createTime: momentText(time),
    ...list,
  }
}

const linesOf = (world: World, { goods, worker }: Pick<SentList, 'goods' | 'worker'>) =>
  pricedLines(world, { goodsList: goods, productCouponList: null }, storeIdOf(world, worker))

function totalsOf(world: World, list: SentList) {
  const lines = linesOf(world, list)
  return {
    totalGoodsQty: countOf(lines),
    totalPrice: list.isUnpriced ? undefined : costOf(lines),
  } satisfies Partial<Audit>
}

const row = (world: World, list: SentList): ListedAudit => ({
  auditNo: list.auditNo,
  auditHeaderId: list.auditHeaderId,
  status: list.status,
  createTime: list.createTime,
  worker: personOf(world, list.worker)?.user.name,
  receiver: list.facts.receiver,
  ...totalsOf(world, list),
})

const record = (world: World, list: SentList): Audit => ({
  auditNo: list.auditNo,
  createTime: list.createTime,
  ...list.facts,
  goodsList: linesOf(world, list),
  ...totalsOf(world, list),
})

/** A worker's own lists; a project manager's are those of his company. */
function listsOf(call: Call) {
  const { world, session } = call
  const { storeId } = callerOf(call).user
  return sentLists(world).filter(({ worker }) =>
    session.identityType === 2
      ? personOf(world, worker)?.user.storeId === storeId
      : worker.userId === session.userId && worker.identityType === session.identityType,
  )
}

const findList = (call: Call) =>
  listsOf(call).find(({ auditNo }) => auditNo === call.fields.auditNo) ?? refuse('料单不存在！')

function findPending(call: Call) {
  const list = findList(call)
  return list.status === 1 ? list : refuse('该料单已处理，请刷新后查看！')
}

const onlyFor = ({ session }: Call, identityType: number) =>
  session.identityType === identityType || refuse('您没有权限处理该料单！')

/** A project manager's own list holds one that he has passed, until it is ordered or deleted. */
const checkHasRoom = ({ world, session }: Call) =>
  materialListOf(world, session).lines.some(({ section }) => section === 'audited') &&
  refuse('下料清单中还有已审核的料单，请先下单或删除！')

function readGoods(text = '') {
  const goods = JSON.parse(text) as SentList['goods']
  if (!goods.length) refuse('请选择商品！')
  for (const { qty } of goods) quantity(qty)
  return goods
}

export const main: Area = server => {
  const person = ['userID', 'identityType']

  // The worker sees what his goods cost first.
  server.route('/app/goodsMoney/worker', { takes: 'json' }, ({ world, session, json }): PricedOrder => {
    if (session.identityType !== 3) refuse('只有工人可以提交下料清单审核')
    type Line = SentList['goods'][number] & { goodsLineType?: string; materialListType?: string }
    const { goodsList } = json as { goodsList: Line[] }
    for (const { qty } of goodsList) quantity(qty)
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
      totalQty: countOf(totalGoodsInfo),
      totalPrice: costOf(totalGoodsInfo),
    }
  })

  const place = 'deliveryCity deliveryCounty deliveryStreet residenceName detailedAddress'.split(' ')
  const people = 'receiver receiverPhone ownerName ownerPhone contractNo'.split(' ')
  const sent = [...people, ...place, 'reservationDeliveryTime', 'remark']
  server.route(
    '/app/material/audit/save',
    { fields: [...person, ...sent, 'goodsList', 'deliveryId'] },
    call => {
      const { world, session, fields } = call
      onlyFor(call, 3)
      const goods = readGoods(fields.goodsList)
      if (!fields.receiver || !fields.deliveryCity) refuse('请选择收货地址')
      if (!fields.reservationDeliveryTime) refuse('请选择配送时间')
      const facts: Fields = Object.fromEntries(
        sent.flatMap(name => (fields[name] ? [[name, fields[name]]] : [])),
      )
      const isOwnerReceiving = fields.receiverPhone === fields.ownerPhone
      const list = numbered(world, {
        status: 1,
        worker: session,
        goods,
        facts: { ...facts, isOwnerReceiving },
      })
      takeOut(world, session, goods)
      sentLists(world).unshift(list)
    },
  )

  const paged = { fields: [...person, 'status', 'page', 'size'] }
  const inState = (call: Call) =>
    listsOf(call)
      .filter(({ status }) => !call.fields.status || status === Number(call.fields.status))
      .map(list => row(call.world, list))
  server.route('/app/material/audit/list', paged, call => pageOf(inState(call), call.fields, 'pages'))
  server.route('/app/material/audit/manager/list', paged, call => {
    onlyFor(call, 2)
    return pageOf(inState(call), call.fields, 'total', 'pages')
  })

  const one = { fields: ['auditNo'] }
  server.route('/app/material/audit/details', one, call => record(call.world, findList(call)))
  server.route('/app/material/audit/modify', one, call => {
    onlyFor(call, 3)
    findPending(call).status = 3
  })

  const again = ['userId', 'identityType', 'auditNo', 'auditHeaderId']
  server.route('/app/material/audit/copy', { fields: again }, call => {
    onlyFor(call, 3)
    for (const { id, qty } of findList(call).goods)
      addLine(call.world, call.session, { goodsId: Number(id), qty: Number(qty) })
  })

  server.route('/app/material/audit/manager/check', { fields: [...person, 'auditNo', 'isAudited'] }, call => {
    onlyFor(call, 2)
    const list = findPending(call)
    const isPassed = call.fields.isAudited === 'true'
    if (isPassed) checkHasRoom(call)
    list.status = isPassed ? 2 : 3
  })

  server.route(
    '/app/material/audit/manager/transform/materialList',
    { fields: [...person, 'auditNo'] },
    call => {
      const { world, session } = call
      onlyFor(call, 2)
      const list = findList(call)
      if (list.status !== 2) refuse('该料单未审核通过！')
      if (list.isMoved) refuse('该料单已转入下料清单，请勿重复操作！')
      checkHasRoom(call)
      for (const { id, qty } of list.goods)
        addLine(world, session, { goodsId: Number(id), qty: Number(qty), section: 'audited' })
      const { remark, receiver, receiverPhone, ...facts } = list.facts
      const { deliveryCity, deliveryCounty, deliveryStreet, residenceName, detailedAddress } = facts
      materialListOf(world, session).audit = {
        auditNo: list.auditNo,
        worker: personOf(world, list.worker)?.user.name,
        remark,
        receiver,
        receiverPhone,
        deliveryCity,
        deliveryCounty,
        deliveryStreet,
        residenceName,
        detailedAddress,
      }
      list.isMoved = true
    },
  )
}
