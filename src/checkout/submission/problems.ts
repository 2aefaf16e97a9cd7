import { withoutSpaces, withPlainSigns } from '@/core/texts/format'
import { isFranchiseStaff, isOfLargeFirm, needsSalesNumber } from '@/core/rules'
import { isStoreStaff } from '@/core/user'
import { placeTexts } from '../delivery/places'
import { deliveryWays, hasDeliveryTime } from '../delivery/ways'
import { namesRecipient, needsAddress } from '../order-address'
import { buysCoupons, isCorvaleStore, isGaoduan, isSelfTake, type OrderDraft } from '../order-draft'
import { amountsOf, highestFee, offersTaxRate } from '../totals'

/** What speaks against placing an order. "storeOwes": a notice of its own tells it. */
export type Problem = 'storeOwes' | Objection

export interface Objection {
  text: string
  /** The user closes it himself. */
  isAlert?: boolean
  /** What he has to fill in or to choose, as `goToField` finds it. */
  field?: string
}

/** Cut by its field, a text would lose its end: the house number of an address, the last colour of a remark. */
export const lengthProblem = (
  name: string,
  text: string,
  most: number,
  field: string,
): Objection | undefined =>
  text.trim().length > most ? { text: `${name}超过了${most}个字，请重新编辑！`, field } : undefined

/** The first problem, in the order in which the user can solve them. */
export const findProblem = (draft: OrderDraft): Problem | undefined =>
  subsidyProblem(draft) ??
  debtProblem(draft) ??
  deliveryProblem(draft) ??
  couponProblem(draft) ??
  addressProblem(draft) ??
  placeProblem(draft) ??
  taxProblem(draft) ??
  salesNumberProblem(draft) ??
  feeProblem(draft)

function subsidyProblem({ subsidy, receipt, vouchers }: OrderDraft): Problem | undefined {
  if (subsidy !== '参加') return undefined
  if (!receipt) return { text: '请勾选国补预收款充值金额！', field: 'receipt' }
  return vouchers.length ? undefined : { text: '会员参加了国补政策，请上传付款凭证！', field: 'vouchers' }
}

/** What the customer collects at a store costs it nothing at the company. */
function debtProblem(draft: OrderDraft): Problem | undefined {
  const { way } = draft.delivery
  const isCollected = way ? way === 'SELF_TAKE' : !buysCoupons(draft)
  const owes = isStoreStaff() && isFranchiseStaff() && Number(draft.order.storePreDeposit) < 0
  return owes && !isCollected ? 'storeOwes' : undefined
}

export function deliveryProblem(draft: OrderDraft): Objection | undefined {
  const { problem, way } = draft.delivery
  if (problem) return { text: problem, isAlert: true, field: 'delivery' }
  return way || buysCoupons(draft) ? undefined : { text: '请先选择配送方式哦！', field: 'delivery' }
}

/** The total is not known before that. */
export const couponProblem = ({ coupons }: OrderDraft): Objection | undefined =>
  coupons.asked && { text: '正在计算优惠券，请稍候！' }

/** Of somebody whom the user writes down. */
export function recipientProblem({ delivery: { recipient } }: OrderDraft): Objection | undefined {
  if (!recipient.name) return { text: '请填写收货人姓名！', field: 'recipientName' }
  if (!recipient.phone) return { text: '请填写收货人电话！', field: 'recipientPhone' }
  return recipient.address ? undefined : { text: '请填写收货人详细地址！', field: 'recipientAddress' }
}

function addressProblem(draft: OrderDraft): Problem | undefined {
  const { address } = draft.delivery
  if (namesRecipient(draft)) return recipientProblem(draft)
  if (isGaoduan(draft) && !isSelfTake(draft) && !(address?.person && address.phone))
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

/** The partner firm knows its building projects by the contract numbers of their addresses. */
function lacksContract(draft: OrderDraft) {
  const { way, address } = draft.delivery
  if (!isCorvaleStore(draft) || !address || address.contractNo) return false
  if (way === 'STOREHOUSE_SELF' || way === 'STOREHOUSE_LOGISTICS') return isOfLargeFirm()
  return way !== 'SELF_TAKE' && way !== 'DELIVERY_STORE'
}

export function placeProblem({ delivery }: OrderDraft): Objection | undefined {
  const { way, time, warehouse, store: pickup } = delivery
  if (!way) return undefined
  if (hasDeliveryTime(way) && !time) return { text: '还未选择配送日期哦！', field: 'delivery' }
  const place = deliveryWays[way].from === 'store' ? pickup : warehouse
  return place ? undefined : { text: placeTexts[way].missing, field: 'delivery' }
}

/** The number of the paper sales note, where it is asked for and is one. */
export function salesNumberOf({ order, salesNumber }: OrderDraft) {
  const number = withPlainSigns(withoutSpaces(salesNumber))
  return order.isShowNumber && /^[a-z\d]+$/i.test(number) ? number : ''
}

export function salesNumberProblem(draft: OrderDraft): Objection | undefined {
  const isMeant = draft.order.isShowNumber && (needsSalesNumber() || draft.salesNumber.trim())
  return isMeant && !salesNumberOf(draft)
    ? { text: '请填写正确的纸质销货单号', field: 'salesNumber' }
    : undefined
}

export const taxProblem = (draft: OrderDraft): Objection | undefined =>
  offersTaxRate(draft) && !draft.amounts.taxRate ? { text: '请输入税率哦！', field: 'taxRate' } : undefined

const feeProblem = (draft: OrderDraft): Problem | undefined =>
  amountsOf(draft).otherFee > highestFee
    ? { text: `辅料/其他运费/调色费不能超过${highestFee}元哦！`, isAlert: true, field: 'otherFee' }
    : undefined
