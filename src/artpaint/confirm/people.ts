import { isAmount, roundTo, times } from '@/core/texts/format'
import {
  needsArtOrderServiceManager,
  isWestvaleUser,
  isWestvaleUserInChengdu,
  isShowroomUser,
  canDealSellerBeFromShowroom,
  userHas,
  isUserServedByShowroom,
} from '@/core/rules'
import { is } from '@/core/user'
import type { Asker, useView } from '@/platform/use-view'
import type { ChosenSeller } from '@/popups/people/sellers'
import { askWhetherToChooseBeforeSubmitting, pickDesigner, pickSeller } from '@/popups/persons'
import { isForDecorationFirm, isLaterPayment, type PaymentStep } from './step'

// The people whom an order names: the seller who serves the customer, and the designer who brought the customer.

export interface PersonRow {
  title: string
  /** Name and phone. Empty until a person is chosen. */
  text: string
  prompt?: string
  canChoose: boolean
}

const joinWords = (...words: (number | string | undefined)[]) => words.filter(Boolean).join(' ')

/** Returns whether the form always lets the user choose the seller who serves the customer. */
const hasSellerField = () => needsArtOrderServiceManager() || (is('seller') && canDealSellerBeFromShowroom())

/** Returns whether the user chooses the seller: in a field of the form, or when the app asks before submitting. */
const isSellerChosenByUser = ({ seller }: PaymentStep) =>
  hasSellerField() || Boolean(seller && canDealSellerBeFromShowroom())

const ownSellerTitle = '归属客户经理'

/**
 * Returns name and phone of the seller who serves this person. Empty if one of them is missing: orders name only
 * complete sellers.
 */
const completeSellerText = ({ assistEmpName, assistEmpPhone }: Partial<ChosenSeller> = {}) =>
  assistEmpName && assistEmpPhone ? joinWords(assistEmpName, assistEmpPhone) : ''

/** Returns the designer's own seller, or else the customer's. Only orders of the showroom name this seller. */
function ownSellerText({ kind, extras: { orderInfo }, designer, customer }: PaymentStep) {
  if (!isShowroomUser()) return ''
  const known = kind === 'update' ? orderInfo : undefined
  const named = completeSellerText(designer?.assistEmpName ? designer : known)
  if (named) return named
  const { empId, empName, empPhone } = customer ?? {}
  return empId && empName && empPhone ? joinWords(empName, empPhone) : ''
}

/** Returns the row for the seller who serves the customer. Undefined if the order names no seller. */
export function sellerRow(step: PaymentStep): PersonRow | undefined {
  const { kind, seller, designer } = step
  if (kind !== 'deposit' && kind !== 'update') return undefined
  if (!isSellerChosenByUser(step)) {
    const text = ownSellerText(step)
    return text ? { title: ownSellerTitle, text, canChoose: false } : undefined
  }
  const askedTitle = isUserServedByShowroom() ? '服务经理/方案设计师' : '服务经理'
  const title = hasSellerField() ? askedTitle : ownSellerTitle
  const prompt = isUserServedByShowroom() ? '选择服务经理/方案设计师' : '请选择服务经理'
  // For staff of the showroom, the designer's own seller is the default.
  const text = seller
    ? joinWords(seller.assistEmpName, isUserServedByShowroom() ? '' : seller.assistEmpPhone)
    : completeSellerText(isShowroomUser() ? designer : undefined)
  return { title, prompt, text, canChoose: true }
}

const sellerTitle = (step: PaymentStep) => sellerRow(step)?.title ?? ownSellerTitle

const isForRetailCustomer = ({ kind, customer, extras: { orderInfo, cusDic } }: PaymentStep) => {
  if (kind === 'update') return orderInfo?.cusType === 'LS'
  return kind === 'deposit' ? customer?.memberType === 'RETAIL' : cusDic?.customerType === 'RETAIL'
}

/** Returns the row for the designer who brought the customer. Only orders for retail customers have this row. */
export function designerRow(step: PaymentStep): PersonRow | undefined {
  const { kind, designer, settlement } = step
  if (kind === 'intent' || !isForRetailCustomer(step)) return undefined
  const row = { title: '带客设计师', prompt: '请选择带客设计师' }
  if (kind === 'deposit' || kind === 'update') {
    const isClosed =
      (isWestvaleUser() && !isShowroomUser()) ||
      (is('seller') && canDealSellerBeFromShowroom()) ||
      (kind === 'update' && userHas('sellerType', 'DESIGNER'))
    const text = joinWords(designer?.designerName, designer?.designerPhone)
    return isClosed && !hasDesignerRebate(step) ? undefined : { ...row, text, canChoose: true }
  }
  const { designerName, designerPhone } = settlement
  return hasDesignerRebate(step)
    ? { ...row, text: joinWords(designerName, designerPhone), canChoose: false }
    : undefined
}

/** Returns whether the designer gets back a part of the price, at most 20 percent. */
export function hasDesignerRebate(step: PaymentStep) {
  const { kind, settlement, extras } = step
  if (!isWestvaleUserInChengdu() || !userHas('isMemberRebate', true) || extras.customerType === 'COMPANY')
    return false
  if (kind === 'intent' || !isForRetailCustomer(step)) return false
  return (
    kind === 'deposit' || kind === 'update' || Boolean(settlement.designerName && settlement.designerPhone)
  )
}

/** Returns the designer's rebate that an existing order already contains, in percent. */
export function existingRebatePercent(step: PaymentStep) {
  const { rebateType, tessaryMoney } = step.settlement
  const isGranted =
    isLaterPayment(step) && hasDesignerRebate(step) && rebateType && tessaryMoney !== undefined
  return isGranted ? String(roundTo(times(tessaryMoney, 100), 1)) : ''
}

const hasDesigner = ({ designer, settlement, kind }: PaymentStep) =>
  Boolean(designer || (isLaterPayment({ kind }) && settlement.designerPhone))

export function designerRebateProblem(step: PaymentStep) {
  if (!hasDesignerRebate(step)) return undefined
  if (step.designerRebate && !hasDesigner(step)) return { text: '请选择设计师！！！' }
  if (!isAmount(step.designerRebate, { min: 0 }) && hasDesigner(step))
    return { text: '请输入返佣比例(不返佣请输入0)！', field: 'designerRebate' }
  return undefined
}

/** Returns the designer's rebate for requests, as a fraction: 0.125 stands for 12.5 percent. */
export function designerRebateFields(step: PaymentStep) {
  if (!hasDesignerRebate(step) || !step.designerRebate) return {}
  const known = step.kind === 'deposit' ? undefined : step.settlement.rebateType
  return {
    tessaryMoney: (Number(step.designerRebate) / 100).toFixed(3),
    rebateType: known || 'percentage',
  }
}

export async function askForSeller(view: Asker, step: PaymentStep) {
  const question = { doType: 'chooseSeller', title: sellerTitle(step), designerInfoDic: step.seller } as const
  const seller = await pickSeller(view, question)
  if (seller) step.seller = seller
}

/** Asks whether to choose a seller if the order has none. Returns whether the order can be submitted. */
export async function confirmMissingSeller(
  view: Asker & { still: ReturnType<typeof useView>['still'] },
  step: PaymentStep,
) {
  const isAsked = (step.kind === 'deposit' || step.kind === 'update') && isUserServedByShowroom()
  if (!isAsked || step.seller?.assistEmpId) return true
  const answer = await view.still(askWhetherToChooseBeforeSubmitting(sellerTitle(step)))
  if (answer === 'yes') await askForSeller(view, step)
  return answer === 'no'
}

export async function askForDesigner(view: Asker, step: PaymentStep) {
  const designer = await pickDesigner(view, { title: '带客设计师', designerInfoDic: step.designer })
  if (designer) step.designer = designer
}

/**
 * Returns the designer's id, name and phone. If no designer was chosen, a member who isn't a retail customer counts as
 * the designer.
 */
function designerFields({ designer, customer, kind, extras: { orderInfo } }: PaymentStep) {
  const { designerId, designerName, designerPhone } = designer ?? {}
  const named = { designerId, designerName, designerPhone }
  if (designer) return named
  if (kind === 'update') {
    const { cusType, customerId, customerName, customerPhone } = orderInfo!
    const isMember = !cusType || cusType === 'HY'
    return isMember
      ? { designerId: customerId, designerName: customerName, designerPhone: customerPhone }
      : named
  }
  const isMember = customer?.customerType === 'MEMBER' && customer.memberType !== 'RETAIL'
  return isMember
    ? { designerId: customer.cusId, designerName: customer.cusName, designerPhone: customer.cusPhone }
    : named
}

/**
 * Returns the fields that name the seller who serves the customer. If the user hasn't chosen a seller, staff of the
 * showroom send the designer's own seller or, without a designer, that of the intent order.
 */
function sellerFields(step: PaymentStep) {
  const { seller, designer, extras } = step
  const ofShowroom = designer ?? (isForDecorationFirm(step) ? undefined : extras.orderInfo)
  const { assistEmpId, assistEmpName, assistEmpPhone, assistStoreId, assistStoreName } =
    (isSellerChosenByUser(step) && seller) || (isShowroomUser() && ofShowroom) || {}
  return { assistEmpId, assistEmpName, assistEmpPhone, assistStoreId, assistStoreName }
}

/** If one field of a person is missing, all fields of this person are empty. */
export function designerAndSellerFields(step: PaymentStep) {
  const designer = designerFields(step)
  const seller = sellerFields(step)
  const isSellerNamed = seller.assistEmpId && seller.assistEmpName && seller.assistEmpPhone
  return {
    ...orEmpty(designer, Object.values(designer).every(Boolean)),
    ...orEmpty(seller, Boolean(isSellerNamed)),
  }
}

const orEmpty = (fields: Record<string, number | string | undefined>, isWhole: boolean) =>
  Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, (isWhole && value) || '']))
