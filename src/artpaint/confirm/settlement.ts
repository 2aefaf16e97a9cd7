import { amountIn, listIn } from '@/core/answers'
import { unique } from '@/core/format'
import { post, Refusal } from '@/core/request'
import { isShowroom } from '@/core/rules'
import { is, me } from '@/core/user'
import { designCount, feeGoods, feeLine } from '../goods'
import { askTrial } from '../trial'
import { goodsToSettle } from './goods'
import { grantedRebate } from './people'
import { customerIdOf, isForFirm, isLater, type Settlement, type Step } from './step'

/**
 * Has the server price the step. The design of murals has its own price, and a firm's order is tried at the firm's
 * prices first: what that adds to small areas is settled and ordered alike.
 */
export async function settle(step: Step) {
  if (isLater(step)) {
    step.settlement = await settleLater(step)
    const { chooseCashCouponList: used = [] } = step.settlement
    step.coupons.chosen = unique(used.map(({ id }) => id))
    step.designerRebate = grantedRebate(step)
  } else {
    const { extras, lines } = step
    if (designCount(lines)) step.fee = feeLine(await feeGoods(extras), lines)
    if (is('seller') && isForFirm(step) && lines.length && !isShowroom())
      step.trial = await askTrial({ ...extras, lines: [...lines, ...step.fee] })
    step.settlement = await settleNew(step)
  }
  return step
}

/** What is due follows from the bill, and from what was paid before. */
async function settleLater({ extras: { depositOrderNo: orderNumber = '', artLacquerNo = '' } }: Step) {
  const fields = { ...me(), orderNumber, artLacquerNo }
  const settlement = await post<Settlement | undefined>('/app/artLacquer/tailOrder', fields)
  amountIn(settlement?.orderBillingDetails?.totalGoodsPrice)
  const artLacquerOrderInfoDOList = listIn(settlement?.artLacquerOrderInfoDOList ?? []).map(paid => ({
    ...paid,
    orderMoney: amountIn(paid.orderMoney),
  }))
  return { ...settlement, artLacquerOrderInfoDOList }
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
  const settlement = await post<Settlement | undefined>(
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
  return settlement
}

/** Whom a customer manager orders for. */
export function customerFields(step: Step) {
  const { extras } = step
  const isManagersFirm = is('seller') && isForFirm(step)
  if (!is('seller') && !extras.orderInfo) return {}
  return {
    type: isManagersFirm ? 'COMPANY' : extras.orderInfo ? 'MEMBER' : extras.customerType,
    ...(isManagersFirm && { empId: customerIdOf(extras) }),
  }
}
