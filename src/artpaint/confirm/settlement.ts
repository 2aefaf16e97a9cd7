import { requiredAmount, parseList, withLists } from '@/core/server/answers'
import { unique, type Amount } from '@/core/texts/format'
import { post, Refusal } from '@/core/server/request'
import { isShowroomUser } from '@/core/rules'
import { is, me } from '@/core/user'
import { isSameData } from '@/platform/copy'
import type { EffectLine } from '../cart'
import {
  loadDesignFees,
  designFeeLines,
  settlementCustomerType,
  priceEffects,
  type BudgetContext,
} from '../goods'
import type { OrderPayment } from '../order'
import { loadTrial, isTrialForBuyer } from '../trial'
import { goodsForPriceRequest } from './goods'
import { existingRebatePercent } from './people'
import {
  customerIdOf,
  isForDecorationFirm,
  isLaterPayment,
  type EarlierPayment,
  type StepSettlement,
  type PaymentStep,
  type TopUpLine,
} from './step'

/**
 * A line of goods as the server sends it. The id can be a number. The deposit of an intent order has no
 * `companyFlag`, and a top-up for all product lines has "ALL".
 */
export type SentCartLine<Line = EffectLine> = Omit<Line, 'id' | 'companyFlag' | 'height' | 'width'> & {
  id: number | string
  companyFlag?: string
  height?: Amount
  width?: Amount
}

export interface SentSettlement extends Omit<StepSettlement, 'totalGoodsInfo' | 'xiaoguobucha'> {
  totalGoodsInfo?: SentCartLine[]
  xiaoguobucha?: Record<string, SentCartLine<TopUpLine> | undefined>
}

const toCartLine = <Line extends EffectLine>(goods: SentCartLine<Line>) =>
  ({ ...goods, id: String(goods.id) }) as Line

const toSettlement = ({ totalGoodsInfo, xiaoguobucha, ...settlement }: SentSettlement): StepSettlement => ({
  ...settlement,
  totalGoodsInfo: totalGoodsInfo?.map(toCartLine),
  xiaoguobucha:
    xiaoguobucha &&
    Object.fromEntries(
      Object.entries(xiaoguobucha).flatMap(([group, goods]) => (goods ? [[group, toCartLine(goods)]] : [])),
    ),
})

/**
 * Returns whose prices apply. If a customer manager orders for a decoration firm, the firm's prices apply,
 * except in the showroom.
 */
function stepBudget({ extras }: PaymentStep): BudgetContext {
  const { orderInfo } = extras
  if (orderInfo) return { orderInfo }
  const isFirms = is('seller') && isForDecorationFirm({ extras }) && !isShowroomUser()
  return { buyer: isFirms ? { userId: customerIdOf(extras), identityType: '2' } : me() }
}

/**
 * Loads the server's prices for a payment into `step`. What the user has entered stays, except the coupons if an
 * existing order has changed.
 * If the budget of a new order was made for another buyer, its top-ups are wrong, so the server first calculates the
 * budget again. With `anew` it always does, because prices may have changed.
 */
export async function loadStepPrices(step: PaymentStep, { anew = false } = {}) {
  if (isLaterPayment(step)) {
    const settlement = await loadExistingSettlement(step)
    if (isSameData(settlement, step.settlement)) return step
    step.settlement = settlement
    const { chooseCashCouponList: used = [] } = step.settlement
    Object.assign(step.coupons, { chosen: unique(used.map(({ id }) => id)), counted: undefined })
    step.designerRebate ||= existingRebatePercent(step)
  } else {
    const budget = stepBudget(step)
    step.fee = designFeeLines(await loadDesignFees(step.lines, budget), step.lines)
    if (step.lines.length && (anew || !isTrialForBuyer(step.trial, budget))) {
      step.lines = await priceEffects(step.lines, budget)
      step.trial = await loadTrial({ ...budget, lines: [...step.lines, ...step.fee] })
    }
    step.settlement = await loadNewSettlement(step)
  }
  return step
}

const listFields = ['promotionInfo', 'totalGoodsInfo']

const knownPaymentTypes: Record<OrderPayment['fwPayType'], true> = {
  INTENT_ORDER: true,
  DEPOSIT_ORDER: true,
  FIRST_ORDER: true,
  TAIL_ORDER: true,
  REPLENISHMENT_ORDER: true,
  REPAYMENT_ORDER: true,
  REPAIR_ORDER: true,
  CANCEL_ORDER: true,
}

/** Refuses an order with a payment of an unknown type: the app would ask the customer for this money again. */
function mustKnowPaymentTypes(paid: EarlierPayment[]) {
  if (paid.every(({ fwPayType, orderMoney }) => !fwPayType || fwPayType in knownPaymentTypes || !orderMoney))
    return
  throw new Refusal({ code: 0, message: '该订单有当前版本无法识别的付款，请更新App后再付款！' })
}

/** Loads the bill of an existing order and its earlier payments. */
async function loadExistingSettlement({
  extras: { depositOrderNo: orderNumber = '', artLacquerNo = '' },
}: PaymentStep) {
  const fields = { ...me(), orderNumber, artLacquerNo }
  const settlement = await post<SentSettlement | undefined>('/app/artLacquer/tailOrder', fields)
  requiredAmount(settlement?.orderBillingDetails?.totalGoodsPrice)
  // A payment without an amount counts as 0.
  const artLacquerOrderInfoDOList = parseList(settlement?.artLacquerOrderInfoDOList ?? []).map(paid => ({
    ...paid,
    orderMoney: requiredAmount(paid.orderMoney || 0),
  }))
  mustKnowPaymentTypes(artLacquerOrderInfoDOList)
  return { ...toSettlement(withLists(settlement ?? {}, listFields)), artLacquerOrderInfoDOList }
}

async function loadNewSettlement(step: PaymentStep) {
  const { extras } = step
  const {
    promotionsGiftList = [],
    couponGoodsList = [],
    sysDeliveryType = 'HOUSE_DELIVERY',
    orderInfo,
  } = extras
  const customerId = customerIdOf(extras)
  const isFirmsUpdate = orderInfo && isForDecorationFirm(step)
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
      ...customerTypeFields(step),
      goodsList: goodsForPriceRequest(step),
    },
    { as: 'json' },
  )
  if (!settlement) throw new Refusal({ code: 0 })
  return toSettlement(withLists(settlement, listFields))
}

/** Returns the fields that tell the server for whom a customer manager orders. */
export function customerTypeFields(step: PaymentStep) {
  const { extras } = step
  const { orderInfo, customerType } = extras
  if (!is('seller') && !orderInfo) return {}
  if (!isForDecorationFirm(step))
    return { type: orderInfo ? settlementCustomerType(orderInfo.cusType) : customerType }
  return is('seller') ? { type: 'COMPANY', empId: customerIdOf(extras) } : { type: 'MEMBER' }
}
