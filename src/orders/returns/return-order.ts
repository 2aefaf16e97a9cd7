import { maskedPhone } from '@/core/texts/format'
import type { Action } from '@/ui/action-buttons'
import type { RecordState } from '@/ui/status-text'
import { hasCustomerOfOtherSeller } from '../facts'
import type { CustomerOrder } from '../order'

/** A return, with the fields that its card in a list needs. */
export interface ReturnOrder extends Pick<
  CustomerOrder,
  'customerId' | 'deliveryType' | 'returnWay' | 'isEngineeringOrder' | 'ascriptionSeller'
> {
  returnNumber: string
  /** The number of the order to which the goods belong. */
  orderNo: string
  status?: 'PENDING' | 'FINISHED' | 'CANCELED'
  statusDesc?: string
  customer?: { customerId?: number | string; customerName?: string; customerPhone?: string }
  goodsImgList?: (string | undefined)[]
  createTime?: string
  /** Negative if the customer has to pay more. */
  totalReturnPrice?: number
}

/** Partly hidden if the customer belongs to another customer manager. */
export const returnCustomerPhone = (one: ReturnOrder) =>
  maskedPhone(one.customer?.customerPhone, hasCustomerOfOtherSeller(one))

/** Returns whether the customer still has the goods. */
export const isReturnPending = ({ status }: Pick<ReturnOrder, 'status'>) => status === 'PENDING'

/** Returns "busy" while the company has to deal with the return, and "over" when the return has ended. */
export const returnProgress = (one: Pick<ReturnOrder, 'status'>): RecordState =>
  isReturnPending(one) ? 'busy' : 'over'

export const returnActions = (one: ReturnOrder): Action<'cancel' | 'again'>[] =>
  isReturnPending(one)
    ? [{ id: 'cancel', text: '取消退货', question: { text: '确认要取消退货？' } }]
    : [{ id: 'again', text: '再次退货', type: 'primary' }]
