import { amountIn, listIn, withLists } from '@/core/server/answers'
import { unique, type Amount } from '@/core/texts/format'
import { post, Refusal } from '@/core/server/request'
import { isShowroom } from '@/core/rules'
import { is, me } from '@/core/user'
import { sameData } from '@/platform/copy'
import type { CartLine } from '../cart'
import { designFees, feeLines, settledKind, withPrices, type BudgetFor } from '../goods'
import type { OrderPayment } from '../order'
import { askTrial, isTrialFor } from '../trial'
import { goodsToSettle } from './goods'
import { grantedRebate } from './people'
import {
  customerIdOf,
  isForFirm,
  isLater,
  type PaidStep,
  type Settlement,
  type Step,
  type TopUp,
} from './step'

/** Goods have numbers for ids there. The intent deposit is of no line, and what tops up all lines is of "ALL". */
export type SentLine<Line = CartLine> = Omit<Line, 'id' | 'companyFlag' | 'height' | 'width'> & {
  id: number | string
  companyFlag?: string
  height?: Amount
  width?: Amount
}

export interface SentSettlement extends Omit<Settlement, 'totalGoodsInfo' | 'xiaoguobucha'> {
  totalGoodsInfo?: SentLine[]
  xiaoguobucha?: Record<string, SentLine<TopUp> | undefined>
}

const asLine = <Line extends CartLine>(goods: SentLine<Line>) => ({ ...goods, id: String(goods.id) }) as Line

const received = ({ totalGoodsInfo, xiaoguobucha, ...settlement }: SentSettlement): Settlement => ({
  ...settlement,
  totalGoodsInfo: totalGoodsInfo?.map(asLine),
  xiaoguobucha:
    xiaoguobucha &&
    Object.fromEntries(
      Object.entries(xiaoguobucha).flatMap(([group, goods]) => (goods ? [[group, asLine(goods)]] : [])),
    ),
})

/** Whose prices a new order has: a firm's own when its customer manager orders, though not in the showroom. */
function budgetOf({ extras }: Step): BudgetFor {
  const { orderInfo } = extras
  if (orderInfo) return { orderInfo }
  const isFirms = is('seller') && isForFirm({ extras }) && !isShowroom()
  return { buyer: isFirms ? { userId: customerIdOf(extras), identityType: '2' } : me() }
}

/**
 * Has the server price the step. Designs have a price of their own. A budget that was made before its buyer was
 * known is made anew at his prices first: what it adds to small areas is settled and ordered alike. `anew`: these prices
 * may have changed since. What the user has entered stays, but for coupons when the order has changed.
 */
export async function settle(step: Step, { anew = false } = {}) {
  if (isLater(step)) {
    const settlement = await settleLater(step)
    if (sameData(settlement, step.settlement)) return step
    step.settlement = settlement
    const { chooseCashCouponList: used = [] } = step.settlement
    Object.assign(step.coupons, { chosen: unique(used.map(({ id }) => id)), counted: undefined })
    step.designerRebate ||= grantedRebate(step)
  } else {
    const budget = budgetOf(step)
    step.fee = feeLines(await designFees(step.lines, budget), step.lines)
    if (step.lines.length && (anew || !isTrialFor(step.trial, budget))) {
      step.lines = await withPrices(step.lines, budget)
      step.trial = await askTrial({ ...budget, lines: [...step.lines, ...step.fee] })
    }
    step.settlement = await settleNew(step)
  }
  return step
}

const lists = ['promotionInfo', 'totalGoodsInfo']

const payments: Record<OrderPayment['fwPayType'], true> = {
  INTENT_ORDER: true,
  DEPOSIT_ORDER: true,
  FIRST_ORDER: true,
  TAIL_ORDER: true,
  REPLENISHMENT_ORDER: true,
  REPAYMENT_ORDER: true,
  REPAIR_ORDER: true,
  CANCEL_ORDER: true,
}

/** What the customer has paid in a way that the app doesn't know would be asked for once more. */
function checkKinds(paid: PaidStep[]) {
  if (paid.every(({ fwPayType, orderMoney }) => !fwPayType || fwPayType in payments || !orderMoney)) return
  throw new Refusal({ code: 0, message: '该订单有当前版本无法识别的付款，请更新App后再付款！' })
}

/** What is due follows from the bill, and from what was paid before. */
async function settleLater({ extras: { depositOrderNo: orderNumber = '', artLacquerNo = '' } }: Step) {
  const fields = { ...me(), orderNumber, artLacquerNo }
  const settlement = await post<SentSettlement | undefined>('/app/artLacquer/tailOrder', fields)
  amountIn(settlement?.orderBillingDetails?.totalGoodsPrice)
  // One without an amount has paid nothing.
  const artLacquerOrderInfoDOList = listIn(settlement?.artLacquerOrderInfoDOList ?? []).map(paid => ({
    ...paid,
    orderMoney: amountIn(paid.orderMoney || 0),
  }))
  checkKinds(artLacquerOrderInfoDOList)
  return { ...received(withLists(settlement ?? {}, lists)), artLacquerOrderInfoDOList }
}

async function settleNew(step: Step) {
  const { extras } = step
  const {
    promotionsGiftList = [],
    couponGoodsList = [],
    sysDeliveryType = 'HOUSE_DELIVERY',
    orderInfo,
  } = extras
  const customerId = customerIdOf(extras)
  const isFirmsUpdate = orderInfo && isForFirm(step)
  const settlement = await post<SentSettlement | undefined>(
    '/app/order/enter',
    {
      ...(isFirmsUpdate ? { userId: customerId, identityType: '2' } : me()),
      orderNumber: orderInfo?.fwOrderPayInfoVOList?.findLast(({ orderNo }) => orderNo)?.orderNo ?? '',
      customerId,
      giftList: promotionsGiftList,
      productCouponList: couponGoodsList,
      sysDeliveryType,
      orderType: 'ART_LACQUER',
      ...customerFields(step),
      goodsList: goodsToSettle(step),
    },
    { as: 'json' },
  )
  if (!settlement) throw new Refusal({ code: 0 })
  return received(withLists(settlement, lists))
}

/** Whom a customer manager orders for. */
export function customerFields(step: Step) {
  const { extras } = step
  const { orderInfo, customerType } = extras
  if (!is('seller') && !orderInfo) return {}
  if (!isForFirm(step)) return { type: orderInfo ? settledKind(orderInfo.cusType) : customerType }
  return is('seller') ? { type: 'COMPANY', empId: customerIdOf(extras) } : { type: 'MEMBER' }
}
