import { tellList } from '@/core/server/changes'
import { Refusal } from '@/core/server/request'
import { useLoad } from '@/core/server/work'
import { loadArtOrder, orderBehind, orderQuestion } from '../order'
import { isWaiting, keyOf, stateText } from './list'
import {
  checkBossDue,
  isRepairPayment,
  loadPayment,
  standingOf,
  type PaymentOpener,
  type PaymentRecord,
} from './payment'

/** The payment that the screen shows as its list would show it now, with pictures of what is repaired. */
export function usePaymentRecord(opener: PaymentOpener) {
  let pictures = new Map<string | undefined, string | undefined>()
  const payment = useLoad(
    async () => {
      const record = await loadPayment(opener.orderItem)
      if (!record) throw new Refusal({ code: 0 })
      const listed = await listedNow(record, opener)
      checkBossDue(record, listed)
      // They stay the same: no later step waits for them.
      if (isRepairPayment(opener.orderItem) && !pictures.size)
        pictures = await repairedPictures(record, opener)
      return { record, listed, pictures }
    },
    { follows: 'artOrder', isAside: true, fallback: '获取效果单订单详情失败,请重试!' },
  )
  tellList(keyOf(opener.orderItem), () => payment.data.value?.listed.orderItem.fwOrderUnpaidStatus)
  return payment
}

/**
 * Others may have settled the payment, or taken it back, since its list was loaded. What is cancelled and has to be paid
 * back can still wait there, or be paid back by another payment: only the list tells.
 */
async function listedNow(record: PaymentRecord, opener: PaymentOpener): Promise<PaymentOpener> {
  const { orderItem, qdrActive } = opener
  const { status } = record.fwOrderUnpaidInfo ?? {}
  const standing = standingOf(record)
  if (qdrActive !== '待处理' || standing === 'open') return opener
  if (standing === 'owedBack' && (status === 'UNPAID' || (await isWaiting(opener)))) return opener
  const isPaid = standing === 'paid'
  const fwOrderUnpaidStatus = isPaid ? stateText(orderItem, 'PAID') : '已取消'
  return {
    ...opener,
    qdrActive: isPaid ? '已处理' : '已取消',
    orderItem: { ...orderItem, fwOrderUnpaidStatus },
  }
}

/** Repairs have no pictures of their own. Without those of the order the payment can be settled all the same. */
async function repairedPictures({ fwRepairInfoDO }: PaymentRecord, opener: PaymentOpener) {
  const question = () => loadArtOrder(orderQuestion(fwRepairInfoDO?.fwOrderNo ?? '', opener))
  const order = await orderBehind(question)
  const lines = order?.fwConstructInfoList?.filter(({ goodsPircture }) => goodsPircture) ?? []
  return new Map(lines.map(({ sku, goodsPircture }) => [sku, goodsPircture]))
}
