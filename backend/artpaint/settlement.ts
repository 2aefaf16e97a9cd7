import type { SentCartLine, SentSettlement } from '../../src/artpaint/confirm/settlement'
import type { CountedCoupons, OrderedGoods, EarlierPayment, TopUpLine } from '../../src/artpaint/confirm/step'
import type { ArtOrderLine } from '../../src/artpaint/order'
import type { TrialEntry } from '../../src/artpaint/trial'
import type { Amount } from '../../src/core/money/amounts'
import { balanceOf } from '../wallet/balances'
import { findGoods, goodsFields, sum, yuan } from '../company/catalogue'
import { findStore } from '../company/company'
import { buyerOf, checkCoupons, findCouponsById, unusedCoupons } from '../loyalty/coupons'
import { companyOfProjectManager } from '../company/decoration-companies'
import { intentDeposit, isArtLine, isDesignFee, lineTraits } from '../company/effects'
import { storeIdOf } from '../cart/material-list'
import { checkSampleBoard } from '../proofing/records'
import { callerOf } from '../company/people'
import { checkFields, refuse, type Area, type Call, type Session, type World } from '../world'
import { artOrderLine, costOfLines, priceAccount, surchargeTotal } from './lines'
import { findArtOrder, isPaid, artOrderOfPayment, amountPaidFor, nextPaymentKind } from './orders'
import type { ArtOrder } from './order'

// Calculates the amount of each payment of an art-paint order.

// A new order

/** An effect for a wall, as the app sends it to be priced or ordered. */
export interface SentWall {
  id: number | string
  area?: string
  colorNumber?: string
  styleNumber?: string
  /** The area in square metres that the user has entered. `doubleQty` or `decimalsQty` is the area that is charged. */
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

/** Returns the account whose prices apply to a new order: the decoration company's, or the user's own. */
export const newOrderPriceAccount = (
  session: Session,
  { type, customerId }: { type?: string; customerId?: Amount },
) => (type === 'COMPANY' ? { userId: Number(customerId), identityType: 2 } : session)

export function createArtOrderLines(world: World, account: Session, walls: SentWall[]): ArtOrderLine[] {
  const lines = walls.map((wall): ArtOrderLine => {
    const { acreage, area, colorNumber, height, width, actualPrice, proofingNo, samplePlate } = wall
    const goods = artOrderLine(world, storeIdOf(world, account), wall)
    checkSampleBoard(world, wall)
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
    // The app sends 1 as `decimalsQty` if it has not asked the server which area is charged.
    const isKnown = doubleQty !== undefined || (decimalsQty !== undefined && sum([decimalsQty]) !== 1)
    if (isKnown && sum([doubleQty ?? decimalsQty]) !== charged)
      refuse(`【${line.skuName}】的补差面积有变化，请重新确认订单！`)
  }
  return lines
}

/**
 * Returns the smallest and the largest possible deposit. An intent order has no largest deposit (`most` is 0): whatever
 * the customer pays counts towards the effects that are chosen later.
 */
export function depositBounds({ total }: { total: number }, lines: ArtOrderLine[]) {
  const isIntent = lines.some(({ sku }) => sku === intentDeposit.sku)
  return isIntent
    ? { least: total, most: 0 }
    : { least: Math.min(total, Math.max(600, yuan(total * 0.2))), most: total }
}

const topUpNames: Record<string, string> = { ALL: '全屋', TOTAL1: '艺术漆' }

/** Returns the top-ups (补差) as order lines: what small walls cost in addition, because a minimum is charged. */
function topUpLines(world: World, map: Record<string, TrialEntry>) {
  const { coverImageUri } = goodsFields(findGoods(world, intentDeposit.id))
  return Object.entries(map).flatMap(([group, { trialQty, retailPrice, markPrice }]) => {
    if (!sum([trialQty])) return []
    const isAlone = /\d/.test(group) && group !== 'TOTAL1'
    const companyFlag = isAlone || group === 'TOTAL1' ? 'MV' : group
    const line: SentCartLine<TopUpLine> & OrderedGoods = {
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

/** A new order, or the effects of an intent order, as the app sends them to be priced. */
export interface ArtOrderEntry {
  userId: string
  identityType: number | string
  orderNumber: string
  customerId: number | string
  type?: string
  empId?: number | string
  giftList: object[]
  goodsList: SentWall[]
}

export function priceArtOrder(call: Call, entry: ArtOrderEntry): SentSettlement {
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
  if (entry.orderNumber) artOrderOfPayment(world, entry.orderNumber)
  const isFirms = String(entry.identityType) === '2'
  const account = newOrderPriceAccount(session, { ...entry, type: isFirms ? 'COMPANY' : entry.type })
  const lines = createArtOrderLines(world, account, entry.goodsList)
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
      }): SentCartLine => ({
        ...line,
        id: gid,
        goodsName: skuName,
        coverImageUri: goodsPircture,
        retailPrice: price,
        actualPrice,
        addProcedure,
        subtractProcedure,
        // The app already knows the `markPrice` of effects.
        markPrice: line.sku === intentDeposit.sku ? intentDeposit.markPrice : undefined,
        materialQty: line.baseInspectAcreage,
      }),
    ),
    xiaoguobucha: objectFromEntries(topUpLines(world, cost.trial.trialTotalInfoMap ?? {})),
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
    ...availableBalances(call, account),
  }
}

const objectFromEntries = <T>(entries: (readonly [string, T])[]) =>
  entries.length ? Object.fromEntries(entries) : undefined

/**
 * Returns who pays the company for a franchise store's orders, at dealer prices: the store's boss (`ONLINE`) or
 * finance. Undefined for stores without dealer prices.
 */
export function dealerPayer(storeId: number) {
  const { type, company = '' } = findStore(storeId) ?? {}
  if (type !== 'JM' && type !== 'FX') return undefined
  if (['PCC001', 'ZZC001', 'SCJCGYW'].includes(company)) return 'ONLINE'
  return ['GZC001', 'ZUR001'].includes(company) ? 'FINANCE' : undefined
}

function availableBalances(call: Call, account: Session): SentSettlement {
  const { world } = call
  const { user } = callerOf(call)
  const firm =
    companyOfProjectManager(world, account.userId)?.storeId ??
    (account.identityType === 2 ? storeIdOf(world, account) : 0)
  const rebate = firm && balanceOf(world, `rebate ${firm}`)
  return {
    storeCreditMoney: firm ? balanceOf(world, `fund ${firm}`) : undefined,
    storeSubvention: rebate || undefined,
    maxSubvention: rebate || undefined,
    isShowNumber: findStore(user.storeId ?? 0)?.type === 'ZY',
    isJxSettlement: dealerPayer(user.storeId ?? 0),
  }
}

// A later payment

/** Dealers pay 70 % of a price. */
export const dealerShare = 0.7

export function amountsDue(call: Call, order: ArtOrder, couponIds = order.couponIds) {
  const { world } = call
  const cost = costOfLines(world, priceAccount(order), order.lines)
  const { userId } = order.customer
  const goodsTotal = sum([cost.goods, cost.added, -cost.leftOut])
  const coupons = checkCoupons(
    world,
    buyerOf(world, order.creator, userId),
    couponIds,
    goodsTotal,
    order.couponIds,
  )
  const isTail = nextPaymentKind(order) === 'TAIL_ORDER'
  const surcharge = isTail ? surchargeTotal(order) : 0
  const total = sum([cost.total, surcharge, coupons.topUp, -coupons.goods])
  const deposits = amountPaidFor(order, 'DEPOSIT_ORDER')
  const paid = sum([deposits, amountPaidFor(order, 'FIRST_ORDER')])
  const leastTotal = yuan(cost.total / 2)
  const open = sum([total, -paid])
  // A deposit that was too high is settled with the last payment.
  const most = isTail ? open : Math.max(0, open)
  const least = Math.max(0, sum([leastTotal, -deposits]))
  const isOpen = !isTail && Math.max(0, total) > least && most > least
  // The customer's coupons don't lower the dealer's amount.
  const withoutCoupons = isTail ? sum([most, coupons.goods, -coupons.topUp]) : least
  return {
    cost,
    coupons,
    surcharge,
    leastTotal,
    /** The smallest possible payment. It equals `most` if the user can't choose the amount. */
    least: isOpen ? least : most,
    most,
    dealerLeast: dealerPayer(order.storeId) && sum([withoutCoupons * dealerShare, coupons.topUp]),
  }
}

/** Returns the field only for dealers: the app would take an empty value for 0. */
const dealerAmountField = (least?: number): Pick<SentSettlement, 'jxMinPayMoney'> =>
  least === undefined ? {} : { jxMinPayMoney: least }

/** Returns the discount and the amounts of a later payment, if it uses these coupons. */
export function amountsWithCoupons(call: Call, orderNumber: string, couponIds: number[]): CountedCoupons {
  const order = artOrderOfPayment(call.world, orderNumber)
  const { coupons, leastTotal, dealerLeast } = amountsDue(call, order, couponIds)
  return {
    couponDiscount: coupons.goods,
    buchaMoney: coupons.topUp,
    ...(nextPaymentKind(order) === 'FIRST_ORDER' && {
      firstOrderPayTotalMoney: leastTotal,
      ...dealerAmountField(dealerLeast),
    }),
  }
}

function laterSettlement(call: Call): SentSettlement {
  const { world, fields } = call
  const order = findArtOrder(world, fields.artLacquerNo)
  if (order !== artOrderOfPayment(world, fields.orderNumber)) refuse('订单编号错误！')
  const step = nextPaymentKind(order)
  if (step !== 'FIRST_ORDER' && step !== 'TAIL_ORDER') refuse('当前订单状态不能付款，请刷新重试！')
  const { cost, coupons, surcharge, leastTotal, dealerLeast } = amountsDue(call, order)
  const buyer = buyerOf(world, order.creator, order.customer.userId)
  const ids = order.lines.map(({ gid = 0 }) => ({ id: gid }))
  const added = topUpLines(world, cost.trial.trialTotalInfoMap ?? {}).map(([, line]) => line)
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
      isJxSettlement: dealerPayer(order.storeId),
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
      .map(({ total, artPayment }): EarlierPayment => ({ fwPayType: artPayment!.kind, orderMoney: total })),
    orderSurchargeInfoVOList: order.surcharges,
    buchaMoney: coupons.topUp,
    firstOrderPayTotalMoney: step === 'FIRST_ORDER' ? leastTotal : undefined,
    ...dealerAmountField(dealerLeast),
    chooseCashCouponList: findCouponsById(world, order.couponIds),
    cashCouponList: unusedCoupons(world, buyer, ids),
    designerName: order.designerName,
    designerPhone: order.designerPhone,
    rebateType: order.rebateType,
    tessaryMoney: order.tessaryMoney,
    ...availableBalances(call, priceAccount(order)),
  }
}

export const main: Area = server =>
  server.route(
    '/app/artLacquer/tailOrder',
    { fields: ['userId', 'identityType', 'orderNumber', 'artLacquerNo'] },
    laterSettlement,
  )
