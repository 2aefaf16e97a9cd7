import { siteLine } from '@/artpaint/people'
import { textOfMoment, thisMoment } from '@/core/texts/dates'
import { sum, tidyAddress, withoutSpaces } from '@/core/texts/format'
import type { Board, Collection, RequestFacts, SampleRequest } from '../request'
import type { BoardWay } from './payment'

// What the user enters under a request for sample boards, until it is sent.

/** Who makes a board; each text is joined by commas. */
export type Makers = Pick<Board, 'constructorIds' | 'constructorNames' | 'constructorPhones'>

export interface CollectionForm {
  deliveryType: Collection
  addressee: string
  addresseePhone: string
  /** Where a courier brings the boards, and who he is. */
  deliveryAddress: string
  deliveryNumber: string
}

export interface StepForm extends CollectionForm {
  isUrgent: boolean
  /** The customer pays for the boards. */
  isPay: boolean
  remark: string
  /** By the id of the board. */
  makers: Partial<Record<string, Makers>>
  /** The day on which the boards shall be ready. */
  constructTime: string
  /** How he pays: in one of these ways, or from an advance receipt. */
  way?: BoardWay
  receipt?: string
}

/** What the request suggests, and over it what the user has entered. */
export function formOf({ baseInfo }: SampleRequest, entries: Partial<StepForm>): StepForm {
  const isUrgent = Boolean(baseInfo.isUrgent)
  return {
    isUrgent,
    // The auditor has to take the price of the boards off an urgent request himself.
    isPay: Boolean(baseInfo.isPay || (isUrgent && baseInfo.status === 'AUDIT_WAIT')),
    remark: '',
    makers: {},
    constructTime: dayOfCompletion(),
    deliveryType: baseInfo.deliveryType === '自费快递' ? '自费快递' : '线下领取',
    addressee: baseInfo.addressee || baseInfo.receiver || '',
    addresseePhone: baseInfo.addresseePhone || baseInfo.receiverPhone || '',
    deliveryAddress: baseInfo.deliveryAddress || siteLine(baseInfo),
    deliveryNumber: baseInfo.deliveryNumber ?? '',
    ...entries,
  }
}

/** The boards take three days; what comes after four in the afternoon is begun on the next. */
export function dayOfCompletion(now = new Date(thisMoment())) {
  const days = now.getHours() < 16 ? 3 : 4
  return textOfMoment(new Date(now.getFullYear(), now.getMonth(), now.getDate() + days))
}

/** An urgent request costs its fee even where the boards cost nothing. */
export function feesOf(
  { totalGoodsPrice, urgentPrice }: RequestFacts,
  { isUrgent, isPay }: Pick<StepForm, 'isUrgent' | 'isPay'>,
) {
  const boards = isPay ? sum([totalGoodsPrice]) : 0
  const urgency = isUrgent ? sum([urgentPrice]) : 0
  return { boards, urgency, due: sum([boards, urgency]) }
}

export const boardsOf = ({ goodsInfoList = [] }: SampleRequest, { makers }: StepForm) =>
  goodsInfoList.map((board): Board => ({ ...board, ...makers[board.id] }))

/** How the boards are collected, as it is sent. */
export function collectionOf(form: StepForm): CollectionForm {
  const isSent = form.deliveryType === '自费快递'
  return {
    deliveryType: form.deliveryType,
    addressee: withoutSpaces(form.addressee),
    addresseePhone: withoutSpaces(form.addresseePhone),
    deliveryAddress: isSent ? tidyAddress(form.deliveryAddress) : '',
    deliveryNumber: isSent ? withoutSpaces(form.deliveryNumber) : '',
  }
}

/** What has still to be entered; an empty text when nothing has. */
export function collectionProblem(collection: CollectionForm, needsCourier: boolean) {
  const isSent = collection.deliveryType === '自费快递'
  if (!collection.addressee) return '请输入领取人姓名'
  if (collection.addresseePhone.length < 10) return '请输入有效的领取人电话'
  if (isSent && !collection.deliveryAddress) return '请输入收货地址'
  return isSent && needsCourier && !collection.deliveryNumber ? '请输入快递信息' : ''
}
