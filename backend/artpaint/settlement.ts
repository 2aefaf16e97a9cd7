import type { SentLine, SentSettlement } from '../../src/artpaint/confirm/settlement'
import type { CountedCoupons, OrderedGoods, PaidStep, TopUp } from '../../src/artpaint/confirm/step'
import type { OrderLine } from '../../src/artpaint/order'
import type { TrialEntry } from '../../src/artpaint/trial'
import type { Amount } from '../../src/core/money/amounts'
import { balanceOf } from '../wallet/balances'
import { findGoods, goodsFields, sum, yuan } from '../company/catalogue'
import { storeOf } from '../company/company'
import { buyerOf, countCoupons, couponsById, couponsOf } from '../loyalty/coupons'
import { companyOfManager } from '../company/decoration-companies'
import { intentDeposit, isArtLine, isDesignFee, lineTraits } from '../company/effects'
import { storeIdOf } from '../cart/material-list'
import { checkBoard } from '../proofing/records'
import { callerOf } from '../company/people'
import { checkFields, refuse, type Area, type Call, type Session, type World } from '../world'
import { artLine, costOfLines, priceAccount, surchargesOf } from './lines'
import { findArtOrder, isPaid, orderPaidBy, paidFor, stepOf } from './orders'
import type { ArtOrder } from './order'

// What each payment of an art-paint order comes to.

// A new order

/** The goods as the app sends them, to be priced or ordered. */
export interface SentWall {
  id: number | string
  area?: string
  colorNumber?: string
  styleNumber?: string
  /** Square metres: as entered, and as charged. */
  acreage: Amount
  doubleQty?: Amount
  decimalsQty?: Amount
  height?: number
  width?: number
  actualPrice?: Amount
  addProcedure?: Amount
  subtractProcedure?: Amount
  proofingNo?: string
  samplePlate?: string
}

/** Whose prices a new order has. */
export const accountFor = (session: Session, { type, customerId }: { type?: string; customerId?: Amount }) =>
  type === 'COMPANY' ? { userId: Number(customerId), identityType: 2 } : session

export function linesOf(world: World, account: Session, walls: SentWall[]): OrderLine[] {
  const lines = walls.map((wall): OrderLine => {
    const { acreage, area, colorNumber, height, width, actualPrice, proofingNo, samplePlate } = wall
    const goods = artLine(world, storeIdOf(world, account), wall)
    checkBoard(world, wall)
    return {
      ...goods,
      id: world.nextId(),
      area,
      colorNumber,
      height,
      width,
      actualPrice,
      proofingNo,
      samplePlate,
      addProcedure: wall.addProcedure,
      subtractProcedure: wall.subtractProcedure,
      baseInspectAcreage: sum([acreage]),
      constructAcreage: sum([acreage]),
    }
  })
  const { trial } = costOfLines(world, account, lines)
  const walled = lines.filter(line => line.sku !== intentDeposit.sku && !isDesignFee(line))
  for (const [index, line] of walled.entries()) {
    const { doubleQty, decimalsQty } = walls[lines.indexOf(line)]!
    const charged = sum([line.baseInspectAcreage, trial.goodsList?.[index]?.trialQty])
    // Without a trial the app knows no charged area, and orders 1.
    const isKnown = doubleQty !== undefined || (decimalsQty !== undefined && sum([decimalsQty]) !== 1)
    if (isKnown && sum([doubleQty ?? decimalsQty]) !== charged)
      refuse(`【${line.skuName}】的补差面积有变化，请重新确认订单！`)
  }
  return lines
}

/** The bounds of a deposit. An intent order is paid whole, and more counts for its effects. */
export function depositBounds({ total }: { total: number }, lines: OrderLine[]) {
  const isIntent = lines.some(({ sku }) => sku === intentDeposit.sku)
  return isIntent
    ? { least: total, most: 0 }
    : { least: Math.min(total, Math.max(600, yuan(total * 0.2))), most: total }
}

const topUpNames: Record<string, string> = { ALL: '全屋', TOTAL1: '艺术漆' }

/** What brings small areas up to the least, as lines of goods. */
function topUps(world: World, map: Record<string, TrialEntry>) {
  const { coverImageUri } = goodsFields(findGoods(world, intentDeposit.id))
  return Object.entries(map).flatMap(([group, { trialQty, retailPrice, markPrice }]) => {
    if (!sum([trialQty])) return []
    const isAlone = /\d/.test(group) && group !== 'TOTAL1'
    const companyFlag = isAlone || group === 'TOTAL1' ? 'MV' : group
    const line: SentLine<TopUp> & OrderedGoods = {
      id: 7990,
      gid: 7990,
      sku: `BUCHA-${companyFlag}`,
      buchaSku: isAlone ? group : undefined,
      companyFlag,
      brandId: isArtLine(companyFlag) ? lineTraits[companyFlag].brandId : 9999999,
      skuName: `${topUpNames[group] ?? group}补差`,
      goodsName: `${topUpNames[group] ?? group}补差`,
      goodsUnit: 'M²',
      goodsSpecification: '平方',
      coverImageUri,
      decimalsQty: trialQty,
      retailPrice,
      markPrice,
    }
    return [[isAlone ? `MV_${group}` : companyFlag, line] as const]
  })
}

const entryFields =
  'userId identityType orderNumber customerId giftList productCouponList sysDeliveryType orderType type? empId? goodsList'
const wallFields =
  'id qty colorNumber? area? goodsLineType acreage doubleQty? actualPrice? addProcedure? subtractProcedure?'

/** A new order, or the effects of an intent order, to be priced. */
export interface ArtEntry {
  userId: string
  identityType: number | string
  orderNumber: string
  customerId: number | string
  type?: string
  empId?: number | string
  giftList: object[]
  goodsList: SentWall[]
}

export function enterArtOrder(call: Call, entry: ArtEntry): SentSettlement {
  const { world, session } = call
  const path = '/app/order/enter'
  checkFields(path, entry, entryFields.split(' '))
  for (const wall of entry.goodsList) checkFields(path, wall, wallFields.split(' '))
  if (session.identityType === 0 && !entry.type) refuse('请选择客户类型！')
  if (
    entry.type === 'COMPANY' &&
    session.identityType === 0 &&
    String(entry.empId) !== String(entry.customerId)
  )
    refuse('装饰公司信息错误！')
  if (entry.orderNumber) orderPaidBy(world, entry.orderNumber)
  const isFirms = String(entry.identityType) === '2'
  const account = accountFor(session, { ...entry, type: isFirms ? 'COMPANY' : entry.type })
  const lines = linesOf(world, account, entry.goodsList)
  if (!lines.length) refuse('请选择效果商品！')
  const cost = costOfLines(world, account, lines)
  const { least, most } = depositBounds(cost, lines)
  return {
    totalGoodsInfo: lines.map(
      ({
        gid = 0,
        skuName,
        goodsPircture,
        price,
        actualPrice,
        addProcedure,
        subtractProcedure,
        ...line
      }): SentLine => ({
        ...line,
        id: gid,
        goodsName: skuName,
        coverImageUri: goodsPircture,
        retailPrice: price,
        actualPrice,
        addProcedure,
        subtractProcedure,
        // Effects bring theirs along from the store.
        markPrice: line.sku === intentDeposit.sku ? intentDeposit.markPrice : undefined,
        materialQty: line.baseInspectAcreage,
      }),
    ),
    xiaoguobucha: keyed(topUps(world, cost.trial.trialTotalInfoMap ?? {})),
    totalPrice: sum([cost.total, -cost.added, cost.leftOut]),
    addProcedure: cost.added,
    subtractProcedure: cost.leftOut,
    memberDiscount: 0,
    orderDiscount: 0,
    totalOrderAmount: cost.total,
    depositOrderLeast: least,
    depositOrderMost: most,
    promotionInfo: entry.giftList,
    ascriptionSeller: true,
    ...fundsFor(call, account),
  }
}

const keyed = <T>(entries: (readonly [string, T])[]) =>
  entries.length ? Object.fromEntries(entries) : undefined

/** Franchise stores pay at dealer prices: the boss does, or finance where the branch has it so. */
export function dealerOf(storeId: number) {
  const { type, company = '' } = storeOf(storeId) ?? {}
  if (type !== 'JM' && type !== 'FX') return undefined
  if (['PCC001', 'ZZC001', 'SCJCGYW'].includes(company)) return 'ONLINE'
  return ['GZC001', 'ZUR001'].includes(company) ? 'FINANCE' : undefined
}

function fundsFor(call: Call, account: Session): SentSettlement {
  const { world } = call
  const { user } = callerOf(call)
  const firm =
    companyOfManager(world, account.userId)?.storeId ??
    (account.identityType === 2 ? storeIdOf(world, account) : 0)
  const rebate = firm && balanceOf(world, `rebate ${firm}`)
  return {
    storeCreditMoney: firm ? balanceOf(world, `fund ${firm}`) : undefined,
    storeSubvention: rebate || undefined,
    maxSubvention: rebate || undefined,
    isShowNumber: storeOf(user.storeId ?? 0)?.type === 'ZY',
    isJxSettlement: dealerOf(user.storeId ?? 0),
  }
}

// A later payment

/** Dealers pay so much of a price. */
export const dealerShare = 0.7

/** What is due at the order's present step, with these coupons. */
export function dueOf(call: Call, order: ArtOrder, couponIds = order.couponIds) {
  const { world } = call
  const cost = costOfLines(world, priceAccount(order), order.lines)
  const { userId } = order.customer
  const goodsTotal = sum([cost.goods, cost.added, -cost.leftOut])
  const coupons = countCoupons(
    world,
    buyerOf(world, order.creator, userId),
    couponIds,
    goodsTotal,
    order.couponIds,
  )
  const isTail = stepOf(order) === 'TAIL_ORDER'
  const surcharge = isTail ? surchargesOf(order) : 0
  const total = sum([cost.total, surcharge, coupons.topUp, -coupons.goods])
  const deposits = paidFor(order, 'DEPOSIT_ORDER')
  const paid = sum([deposits, paidFor(order, 'FIRST_ORDER')])
  const leastTotal = yuan(cost.total / 2)
  const open = sum([total, -paid])
  // What was paid too much in deposits is settled with the tail.
  const most = isTail ? open : Math.max(0, open)
  const least = Math.max(0, sum([leastTotal, -deposits]))
  const isOpen = !isTail && Math.max(0, total) > least && most > least
  // A customer's coupons take nothing off what the dealer pays.
  const withoutCoupons = isTail ? sum([most, coupons.goods, -coupons.topUp]) : least
  return {
    cost,
    coupons,
    surcharge,
    leastTotal,
    /** Any amount from the least to the most can be paid first; else the most is due. */
    least: isOpen ? least : most,
    most,
    dealerLeast: dealerOf(order.storeId) && sum([withoutCoupons * dealerShare, coupons.topUp]),
  }
}

/** It stands there for dealers alone: without a value it would count as 0. */
const dealersPart = (least?: number): Pick<SentSettlement, 'jxMinPayMoney'> =>
  least === undefined ? {} : { jxMinPayMoney: least }

/** The coupons that a later payment could use are counted for the order's own amounts. */
export function recountCoupons(call: Call, orderNumber: string, couponIds: number[]): CountedCoupons {
  const order = orderPaidBy(call.world, orderNumber)
  const { coupons, leastTotal, dealerLeast } = dueOf(call, order, couponIds)
  return {
    couponDiscount: coupons.goods,
    buchaMoney: coupons.topUp,
    ...(stepOf(order) === 'FIRST_ORDER' && {
      firstOrderPayTotalMoney: leastTotal,
      ...dealersPart(dealerLeast),
    }),
  }
}

function settleLater(call: Call): SentSettlement {
  const { world, fields } = call
  const order = findArtOrder(world, fields.artLacquerNo)
  if (order !== orderPaidBy(world, fields.orderNumber)) refuse('订单编号错误！')
  const step = stepOf(order)
  if (step !== 'FIRST_ORDER' && step !== 'TAIL_ORDER') refuse('当前订单状态不能付款，请刷新重试！')
  const { cost, coupons, surcharge, leastTotal, dealerLeast } = dueOf(call, order)
  const buyer = buyerOf(world, order.creator, order.customer.userId)
  const ids = order.lines.map(({ gid = 0 }) => ({ id: gid }))
  const added = topUps(world, cost.trial.trialTotalInfoMap ?? {}).map(([, line]) => line)
  return {
    orderBillingDetails: {
      totalGoodsPrice: cost.goods,
      addProcedure: cost.added,
      subtractProcedure: cost.leftOut,
      totalActualPriceDiscount: cost.discount,
      memberDiscount: 0,
      promotionDiscount: 0,
      productCouponDiscount: 0,
      cashCouponDiscount: coupons.goods,
      freight: 0,
      upstairsFee: 0,
      surcharge,
      isJxSettlement: dealerOf(order.storeId),
    },
    orderGoodsInfos: [
      ...order.lines.map((line): OrderedGoods => ({
        ...line,
        gid: line.gid ?? 0,
        decimalsQty: line.baseInspectAcreage,
      })),
      ...added.map((line): OrderedGoods => ({ ...line, baseInspectAcreage: line.decimalsQty })),
    ],
    artLacquerOrderInfoDOList: order.payments
      .filter(isPaid)
      .map(({ total, artPayment }): PaidStep => ({ fwPayType: artPayment!.kind, orderMoney: total })),
    orderSurchargeInfoVOList: order.surcharges,
    buchaMoney: coupons.topUp,
    firstOrderPayTotalMoney: step === 'FIRST_ORDER' ? leastTotal : undefined,
    ...dealersPart(dealerLeast),
    chooseCashCouponList: couponsById(world, order.couponIds),
    cashCouponList: couponsOf(world, buyer, ids),
    designerName: order.designerName,
    designerPhone: order.designerPhone,
    rebateType: order.rebateType,
    tessaryMoney: order.tessaryMoney,
    ...fundsFor(call, priceAccount(order)),
  }
}

export const main: Area = server =>
  server.route(
    '/app/artLacquer/tailOrder',
    { fields: ['userId', 'identityType', 'orderNumber', 'artLacquerNo'] },
    settleLater,
  )
