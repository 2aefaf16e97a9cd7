import { maskedPhone } from '@/core/texts/format'
import type { Action } from '@/ui/action-buttons'
import type { State } from '@/ui/status-text'
import { isOfOtherSeller } from '../facts'
import type { Order } from '../order'

/** Goods that a customer gives back. */
export interface ReturnOrder extends Pick<
  Order,
  'customerId' | 'deliveryType' | 'returnWay' | 'isEngineeringOrder' | 'ascriptionSeller'
> {
  returnNumber: string
  /** Of the order that the goods belong to. */
  orderNo: string
  status?: 'PENDING' | 'FINISHED' | 'CANCELED'
  statusDesc?: string
  customer?: { customerId?: number | string; customerName?: string; customerPhone?: string }
  goodsImgList?: (string | undefined)[]
  createTime?: string
  /** Below zero for what the customer has to pay in addition. */
  totalReturnPrice?: number
}

/** Another customer manager's customer has a masked phone. */
export const customerPhoneOf = (one: ReturnOrder) =>
  maskedPhone(one.customer?.customerPhone, isOfOtherSeller(one))

/** The goods are still with the customer. */
export const isOpen = ({ status }: Pick<ReturnOrder, 'status'>) => status === 'PENDING'

/** The company does what is left to do. */
export const stateOf = (one: Pick<ReturnOrder, 'status'>): State => (isOpen(one) ? 'busy' : 'over')

export const returnActions = (one: ReturnOrder): Action<'cancel' | 'again'>[] =>
  isOpen(one)
    ? [{ id: 'cancel', text: '取消退货', question: { text: '确认要取消退货？' } }]
    : [{ id: 'again', text: '再次退货', type: 'primary' }]
