import { withoutSpaces, withPlainSigns } from '@/core/texts/format'
import { isFranchiseStaff, isLargeFirmManager, needsSalesNoteNumber } from '@/core/rules'
import { isStoreStaff } from '@/core/user'
import { placeTexts } from '../delivery/places'
import { deliveryWays, hasDeliveryTime } from '../delivery/ways'
import { asksForForwarderRecipient, needsAddress } from '../order-address'
import {
  isProductCouponOrder,
  hasCorvaleRules,
  needsNamedReceiver,
  isFranchisePickup,
  type CheckoutDraft,
} from '../order-draft'
import { typedAmounts, highestOtherFee, offersTaxRate } from '../totals'

/** Why an order can't be placed. "storeOwes" opens a notice of its own, all others show a message. */
export type OrderProblem = 'storeOwes' | ProblemMessage

export interface ProblemMessage {
  text: string
  /** The message stays until the user closes it. */
  isAlert?: boolean
  /** The name of the field that the user has to fill in, as `goToField` expects it. */
  field?: string
}

/**
 * Returns a message if a text is too long. The text isn't cut, because its end matters: the house number of
 * an address, or the last colour of a remark.
 */
export const tooLongTextProblem = (
  name: string,
  text: string,
  most: number,
  field: string,
): ProblemMessage | undefined =>
  text.trim().length > most ? { text: `${name}超过了${most}个字，请重新编辑！`, field } : undefined

/** Returns the first problem of the order, in the sequence in which the user can solve them. */
export const findOrderProblem = (draft: CheckoutDraft): OrderProblem | undefined =>
  subsidyProblem(draft) ??
  debtProblem(draft) ??
  deliveryProblem(draft) ??
  runningCouponCalculationProblem(draft) ??
  addressProblem(draft) ??
  deliveryTimeOrPlaceProblem(draft) ??
  taxProblem(draft) ??
  salesNumberProblem(draft) ??
  feeProblem(draft)

function subsidyProblem({ subsidy, receipt, vouchers }: CheckoutDraft): OrderProblem | undefined {
  if (subsidy !== '参加') return undefined
  if (!receipt) return { text: '请勾选国补预收款充值金额！', field: 'receipt' }
  return vouchers.length ? undefined : { text: '会员参加了国补政策，请上传付款凭证！', field: 'vouchers' }
}

/**
 * Returns a problem if the store owes the company money. Goods that the customer collects at the store are
 * still allowed: they cost the store nothing at the company.
 */
function debtProblem(draft: CheckoutDraft): OrderProblem | undefined {
  const { way } = draft.delivery
  const isCollected = way ? way === 'SELF_TAKE' : !isProductCouponOrder(draft)
  const owes = isStoreStaff() && isFranchiseStaff() && Number(draft.order.storePreDeposit) < 0
  return owes && !isCollected ? 'storeOwes' : undefined
}

export function deliveryProblem(draft: CheckoutDraft): ProblemMessage | undefined {
  const { problem, way } = draft.delivery
  if (problem) return { text: problem, isAlert: true, field: 'delivery' }
  return way || isProductCouponOrder(draft) ? undefined : { text: '请先选择配送方式哦！', field: 'delivery' }
}

/** Returns a message while the server calculates the coupon discount, because the total isn't known yet. */
export const runningCouponCalculationProblem = ({ coupons }: CheckoutDraft): ProblemMessage | undefined =>
  coupons.asked && { text: '正在计算优惠券，请稍候！' }

export function recipientProblem({ delivery: { recipient } }: CheckoutDraft): ProblemMessage | undefined {
  if (!recipient.name) return { text: '请填写收货人姓名！', field: 'recipientName' }
  if (!recipient.phone) return { text: '请填写收货人电话！', field: 'recipientPhone' }
  return recipient.address ? undefined : { text: '请填写收货人详细地址！', field: 'recipientAddress' }
}

function addressProblem(draft: CheckoutDraft): OrderProblem | undefined {
  const { address } = draft.delivery
  if (asksForForwarderRecipient(draft)) return recipientProblem(draft)
  if (needsNamedReceiver(draft) && !isFranchisePickup(draft) && !(address?.person && address.phone))
    return { text: '下单高端产品时，请选择收货地址哦！', field: 'address' }
  if (needsAddress(draft) && !address?.person) return { text: '还未选择收货地址哦！', field: 'address' }
  return lacksContract(draft)
    ? {
        text: '该地址没有合同号，请编辑地址（添加合同号）或更换地址或联系客服人员！',
        isAlert: true,
        field: 'address',
      }
    : undefined
}

/**
 * Returns whether the address lacks a contract number that the partner firm Corvale needs to find its building project.
 */
function lacksContract(draft: CheckoutDraft) {
  const { way, address } = draft.delivery
  if (!hasCorvaleRules(draft) || !address || address.contractNo) return false
  if (way === 'STOREHOUSE_SELF' || way === 'STOREHOUSE_LOGISTICS') return isLargeFirmManager()
  return way !== 'SELF_TAKE' && way !== 'DELIVERY_STORE'
}

export function deliveryTimeOrPlaceProblem({ delivery }: CheckoutDraft): ProblemMessage | undefined {
  const { way, time, warehouse, store: pickup } = delivery
  if (!way) return undefined
  if (hasDeliveryTime(way) && !time) return { text: '还未选择配送日期哦！', field: 'delivery' }
  const place = deliveryWays[way].from === 'store' ? pickup : warehouse
  return place ? undefined : { text: placeTexts[way].missing, field: 'delivery' }
}

/** Returns the number of the paper sales note, or an empty text if the number is invalid or not asked for. */
export function validSalesNumber({ order, salesNumber }: CheckoutDraft) {
  const number = withPlainSigns(withoutSpaces(salesNumber))
  return order.isShowNumber && /^[a-z\d]+$/i.test(number) ? number : ''
}

export function salesNumberProblem(draft: CheckoutDraft): ProblemMessage | undefined {
  const isMeant = draft.order.isShowNumber && (needsSalesNoteNumber() || draft.salesNumber.trim())
  return isMeant && !validSalesNumber(draft)
    ? { text: '请填写正确的纸质销货单号', field: 'salesNumber' }
    : undefined
}

export const taxProblem = (draft: CheckoutDraft): ProblemMessage | undefined =>
  offersTaxRate(draft) && !draft.amounts.taxRate ? { text: '请输入税率哦！', field: 'taxRate' } : undefined

const feeProblem = (draft: CheckoutDraft): OrderProblem | undefined =>
  typedAmounts(draft).otherFee > highestOtherFee
    ? { text: `辅料/其他运费/调色费不能超过${highestOtherFee}元哦！`, isAlert: true, field: 'otherFee' }
    : undefined
