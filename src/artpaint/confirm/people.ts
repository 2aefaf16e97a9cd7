import { isAmount, roundTo, times } from '@/core/texts/format'
import {
  needsServiceManager,
  isOfWestvale,
  isOfWestvaleInChengdu,
  isShowroom,
  sellsThroughShowroom,
  userHas,
  usesShowroom,
} from '@/core/rules'
import { is } from '@/core/user'
import type { Asker, useView } from '@/platform/use-view'
import type { ChosenSeller } from '@/popups/people/sellers'
import { askWhetherToChoose, pickDesigner, pickSeller } from '@/popups/persons'
import { isForFirm, isLater, type Step } from './step'

// Who has a share in an order: the seller who serves the customer, and the designer who brought him.

export interface PersonRow {
  title: string
  /** Name and phone; empty until somebody is chosen. */
  text: string
  prompt?: string
  canChoose: boolean
}

const line = (...words: (number | string | undefined)[]) => words.filter(Boolean).join(' ')

/** Whether the user is asked from the start who serves the customer. */
const asksForSeller = () => needsServiceManager() || (is('seller') && sellsThroughShowroom())

/** Whether orders name him: some users are asked only when they submit. */
const namesSeller = ({ seller }: Step) => asksForSeller() || Boolean(seller && sellsThroughShowroom())

const ownSellerTitle = '归属客户经理'

/** Somebody's own seller, as far as he is known whole: only then an order names him. */
const wholeSeller = ({ assistEmpName, assistEmpPhone }: Partial<ChosenSeller> = {}) =>
  assistEmpName && assistEmpPhone ? line(assistEmpName, assistEmpPhone) : ''

/** The customer's own seller, whom the showroom's orders name. */
function ownSeller({ kind, extras: { orderInfo }, designer, customer }: Step) {
  if (!isShowroom()) return ''
  const known = kind === 'update' ? orderInfo : undefined
  const named = wholeSeller(designer?.assistEmpName ? designer : known)
  if (named) return named
  const { empId, empName, empPhone } = customer ?? {}
  return empId && empName && empPhone ? line(empName, empPhone) : ''
}

/** The row of the seller; none where orders name nobody. */
export function sellerRow(step: Step): PersonRow | undefined {
  const { kind, seller, designer } = step
  if (kind !== 'deposit' && kind !== 'update') return undefined
  if (!namesSeller(step)) {
    const text = ownSeller(step)
    return text ? { title: ownSellerTitle, text, canChoose: false } : undefined
  }
  const askedTitle = usesShowroom() ? '服务经理/方案设计师' : '服务经理'
  const title = asksForSeller() ? askedTitle : ownSellerTitle
  const prompt = usesShowroom() ? '选择服务经理/方案设计师' : '请选择服务经理'
  // Until somebody else is chosen, the showroom's orders name the designer's own seller.
  const text = seller
    ? line(seller.assistEmpName, usesShowroom() ? '' : seller.assistEmpPhone)
    : wholeSeller(isShowroom() ? designer : undefined)
  return { title, prompt, text, canChoose: true }
}

/** What the question names that is asked when nobody was chosen. */
const sellerTitle = (step: Step) => sellerRow(step)?.title ?? ownSellerTitle

const isRetail = ({ kind, customer, extras: { orderInfo, cusDic } }: Step) => {
  if (kind === 'update') return orderInfo?.cusType === 'LS'
  return kind === 'deposit' ? customer?.memberType === 'RETAIL' : cusDic?.customerType === 'RETAIL'
}

/** Only members bring retail customers, and are paid back a part in some stores. */
export function designerRow(step: Step): PersonRow | undefined {
  const { kind, designer, settlement } = step
  if (kind === 'intent' || !isRetail(step)) return undefined
  const row = { title: '带客设计师', prompt: '请选择带客设计师' }
  if (kind === 'deposit' || kind === 'update') {
    const isClosed =
      (isOfWestvale() && !isShowroom()) ||
      (is('seller') && sellsThroughShowroom()) ||
      (kind === 'update' && userHas('sellerType', 'DESIGNER'))
    const text = line(designer?.designerName, designer?.designerPhone)
    return isClosed && !givesRebate(step) ? undefined : { ...row, text, canChoose: true }
  }
  const { designerName, designerPhone } = settlement
  return givesRebate(step) ? { ...row, text: line(designerName, designerPhone), canChoose: false } : undefined
}

/** Whether the designer gets back a part of the price: in percent, up to 20. */
export function givesRebate(step: Step) {
  const { kind, settlement, extras } = step
  if (!isOfWestvaleInChengdu() || !userHas('isMemberRebate', true) || extras.customerType === 'COMPANY')
    return false
  if (kind === 'intent' || !isRetail(step)) return false
  return (
    kind === 'deposit' || kind === 'update' || Boolean(settlement.designerName && settlement.designerPhone)
  )
}

/** The rebate that the order grants already, in percent. */
export function grantedRebate(step: Step) {
  const { rebateType, tessaryMoney } = step.settlement
  const isGranted = isLater(step) && givesRebate(step) && rebateType && tessaryMoney !== undefined
  return isGranted ? String(roundTo(times(tessaryMoney, 100), 1)) : ''
}

/** Whether a designer is named: by the user, or by the order. */
const hasDesigner = ({ designer, settlement, kind }: Step) =>
  Boolean(designer || (isLater({ kind }) && settlement.designerPhone))

/** What speaks against the rebate as it was typed. */
export function rebateProblem(step: Step) {
  if (!givesRebate(step)) return undefined
  if (step.designerRebate && !hasDesigner(step)) return { text: '请选择设计师！！！' }
  if (!isAmount(step.designerRebate, { min: 0 }) && hasDesigner(step))
    return { text: '请输入返佣比例(不返佣请输入0)！', field: 'designerRebate' }
  return undefined
}

/** The rebate as the server takes it. */
export function rebateFields(step: Step) {
  if (!givesRebate(step) || !step.designerRebate) return {}
  const known = step.kind === 'deposit' ? undefined : step.settlement.rebateType
  return {
    tessaryMoney: (Number(step.designerRebate) / 100).toFixed(3),
    rebateType: known || 'percentage',
  }
}

export async function chooseSeller(view: Asker, step: Step) {
  const question = { doType: 'chooseSeller', title: sellerTitle(step), designerInfoDic: step.seller } as const
  const seller = await pickSeller(view, question)
  if (seller) step.seller = seller
}

/** Where orders name a service manager, the user can do without him. */
export async function hasSeller(view: Asker & { still: ReturnType<typeof useView>['still'] }, step: Step) {
  const isAsked = (step.kind === 'deposit' || step.kind === 'update') && usesShowroom()
  if (!isAsked || step.seller?.assistEmpId) return true
  const answer = await view.still(askWhetherToChoose(sellerTitle(step)))
  if (answer === 'yes') await chooseSeller(view, step)
  return answer === 'no'
}

export async function chooseDesigner(view: Asker, step: Step) {
  const designer = await pickDesigner(view, { title: '带客设计师', designerInfoDic: step.designer })
  if (designer) step.designer = designer
}

/** Who has brought the customer. A member who is no retail customer has brought himself. */
function designerFields({ designer, customer, kind, extras: { orderInfo } }: Step) {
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

/** Who serves him: chosen, or the one behind a customer of the showroom. */
function sellerFields(step: Step) {
  const { seller, designer, extras } = step
  const ofShowroom = designer ?? (isForFirm(step) ? undefined : extras.orderInfo)
  const { assistEmpId, assistEmpName, assistEmpPhone, assistStoreId, assistStoreName } =
    (namesSeller(step) && seller) || (isShowroom() && ofShowroom) || {}
  return { assistEmpId, assistEmpName, assistEmpPhone, assistStoreId, assistStoreName }
}

/** Both people as the server takes them: each whole, or empty. */
export function peopleFields(step: Step) {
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
