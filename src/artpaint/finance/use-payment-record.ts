import { reportStateToList } from '@/core/server/changes'
import { Refusal } from '@/core/server/request'
import { useLoad } from '@/core/server/work'
import { loadArtOrder, loadOptionalOrder, orderRequestFields } from '../order'
import { isStillPending, paymentKey, paymentStateText } from './list'
import {
  mustHaveBossAmounts,
  isRepairPayment,
  loadPayment,
  paymentState,
  type PaymentOpener,
  type PaymentRecord,
} from './payment'

/**
 * Loads a payment with its newest state in the list. If it pays for a repair, also loads pictures of the repaired
 * effects.
 */
export function usePaymentRecord(opener: PaymentOpener) {
  let pictures = new Map<string | undefined, string | undefined>()
  const payment = useLoad(
    async () => {
      const record = await loadPayment(opener.orderItem)
      if (!record) throw new Refusal({ code: 0 })
      const listed = await withCurrentListState(record, opener)
      mustHaveBossAmounts(record, listed)
      // The pictures stay the same, so they are loaded only once.
      if (isRepairPayment(opener.orderItem) && !pictures.size)
        pictures = await loadPicturesOfRepairedEffects(record, opener)
      return { record, listed, pictures }
    },
    { follows: 'artOrder', isSecondary: true, fallback: '获取效果单订单详情失败,请重试!' },
  )
  reportStateToList(
    paymentKey(opener.orderItem),
    () => payment.data.value?.listed.orderItem.fwOrderUnpaidStatus,
  )
  return payment
}

/**
 * Returns the tab and the state that the payment has in the list by now: other people may have settled or cancelled it.
 * Only the list tells whether the money of a cancelled payment goes back with this payment or with a separate refund.
 */
async function withCurrentListState(record: PaymentRecord, opener: PaymentOpener): Promise<PaymentOpener> {
  const { orderItem, qdrActive } = opener
  const { status } = record.fwOrderUnpaidInfo ?? {}
  const standing = paymentState(record)
  if (qdrActive !== '待处理' || standing === 'open') return opener
  if (standing === 'owedBack' && (status === 'UNPAID' || (await isStillPending(opener)))) return opener
  const isPaid = standing === 'paid'
  const fwOrderUnpaidStatus = isPaid ? paymentStateText(orderItem, 'PAID') : '已取消'
  return {
    ...opener,
    qdrActive: isPaid ? '已处理' : '已取消',
    orderItem: { ...orderItem, fwOrderUnpaidStatus },
  }
}

/**
 * Loads pictures of the repaired effects from the order, because the repair has none. If this fails, the payment can
 * still be settled.
 */
async function loadPicturesOfRepairedEffects({ fwRepairInfoDO }: PaymentRecord, opener: PaymentOpener) {
  const question = () => loadArtOrder(orderRequestFields(fwRepairInfoDO?.fwOrderNo ?? '', opener))
  const order = await loadOptionalOrder(question)
  const lines = order?.fwConstructInfoList?.filter(({ goodsPircture }) => goodsPircture) ?? []
  return new Map(lines.map(({ sku, goodsPircture }) => [sku, goodsPircture]))
}
