import { useChanges } from '@/core/changes'
import { Refusal } from '@/core/request'
import { useLoad } from '@/core/work'
import { loadArtOrder, orderBehind, orderQuestion } from '../order'
import { checkDue, isRepairPayment, loadPayment, type PaymentOpener, type PaymentRecord } from './payment'

/** The payment that the screen shows, with pictures of what is repaired. */
export function usePaymentRecord(opener: PaymentOpener) {
  const payment = useLoad(
    async () => {
      const record = await loadPayment(opener.orderItem)
      if (!record) throw new Refusal({ code: 0 })
      checkDue(record, opener)
      const isRepair = isRepairPayment(opener.orderItem)
      return { record, pictures: isRepair ? await repairedPictures(record, opener) : new Map() }
    },
    { fallback: '获取效果单订单详情失败,请重试!' },
  )
  useChanges('artOrder', payment.load)
  return payment
}

/** Repairs have no pictures of their own. Without those of the order the payment can be settled all the same. */
async function repairedPictures({ fwRepairInfoDO }: PaymentRecord, opener: PaymentOpener) {
  const question = () => loadArtOrder(orderQuestion(fwRepairInfoDO?.fwOrderNo ?? '', opener))
  const order = await orderBehind(question)
  const lines = order?.fwConstructInfoList?.filter(({ goodsPircture }) => goodsPircture) ?? []
  return new Map(lines.map(({ sku, goodsPircture }) => [sku, goodsPircture]))
}
