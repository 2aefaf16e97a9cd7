import { siteAddressLine } from '@/artpaint/people'
import { formatMoment, thisMoment } from '@/core/texts/dates'
import { sum, tidyAddress, withoutSpaces } from '@/core/texts/format'
import type { Board, CollectionWay, RequestFacts, SampleRequest } from '../request'
import type { BoardPayWay } from './payment'

// The entries of the user for the next step of a request for sample boards.

/** The workers who make a board. Each field can hold several values, joined by commas. */
export type Makers = Pick<Board, 'constructorIds' | 'constructorNames' | 'constructorPhones'>

export interface CollectionForm {
  deliveryType: CollectionWay
  addressee: string
  addresseePhone: string
  /** The address to which a courier brings the boards. `deliveryNumber` names the courier service and the parcel. */
  deliveryAddress: string
  deliveryNumber: string
}

export interface StepForm extends CollectionForm {
  isUrgent: boolean
  /** True if the customer pays for the boards. */
  isPay: boolean
  remark: string
  /** The key is the id of the board. */
  makers: Partial<Record<string, Makers>>
  /** The day on which the boards should be ready. */
  constructTime: string
  /** The way in which the user pays. Missing for an advance receipt: `receipt` then contains its number. */
  way?: BoardPayWay
  receipt?: string
}

/** Returns the values of the form: what the user has entered, and for the other fields what the request suggests. */
export function fillStepForm({ baseInfo }: SampleRequest, entries: Partial<StepForm>): StepForm {
  const isUrgent = Boolean(baseInfo.isUrgent)
  return {
    isUrgent,
    // While an urgent request waits for approval, the fee for the boards is due unless the auditor waives it.
    isPay: Boolean(baseInfo.isPay || (isUrgent && baseInfo.status === 'AUDIT_WAIT')),
    remark: '',
    makers: {},
    constructTime: expectedBoardCompletionDay(),
    deliveryType: baseInfo.deliveryType === '自费快递' ? '自费快递' : '线下领取',
    addressee: baseInfo.addressee || baseInfo.receiver || '',
    addresseePhone: baseInfo.addresseePhone || baseInfo.receiverPhone || '',
    deliveryAddress: baseInfo.deliveryAddress || siteAddressLine(baseInfo),
    deliveryNumber: baseInfo.deliveryNumber ?? '',
    ...entries,
  }
}

/** Making the boards takes three days. After 4 p.m., the work begins on the next day. */
export function expectedBoardCompletionDay(now = new Date(thisMoment())) {
  const days = now.getHours() < 16 ? 3 : 4
  return formatMoment(new Date(now.getFullYear(), now.getMonth(), now.getDate() + days))
}

/** The fee for an urgent request is due even if the boards are free. */
export function sampleRequestFees(
  { totalGoodsPrice, urgentPrice }: RequestFacts,
  { isUrgent, isPay }: Pick<StepForm, 'isUrgent' | 'isPay'>,
) {
  const boards = isPay ? sum([totalGoodsPrice]) : 0
  const urgency = isUrgent ? sum([urgentPrice]) : 0
  return { boards, urgency, due: sum([boards, urgency]) }
}

export const boardsWithMakers = ({ goodsInfoList = [] }: SampleRequest, { makers }: StepForm) =>
  goodsInfoList.map((board): Board => ({ ...board, ...makers[board.id] }))

export function collectionFields(form: StepForm): CollectionForm {
  const isSent = form.deliveryType === '自费快递'
  return {
    deliveryType: form.deliveryType,
    addressee: withoutSpaces(form.addressee),
    addresseePhone: withoutSpaces(form.addresseePhone),
    deliveryAddress: isSent ? tidyAddress(form.deliveryAddress) : '',
    deliveryNumber: isSent ? withoutSpaces(form.deliveryNumber) : '',
  }
}

/** Returns an empty text if nothing is missing. */
export function collectionProblem(collection: CollectionForm, needsCourier: boolean) {
  const isSent = collection.deliveryType === '自费快递'
  if (!collection.addressee) return '请输入领取人姓名'
  if (collection.addresseePhone.length < 10) return '请输入有效的领取人电话'
  if (isSent && !collection.deliveryAddress) return '请输入收货地址'
  return isSent && needsCourier && !collection.deliveryNumber ? '请输入快递信息' : ''
}
