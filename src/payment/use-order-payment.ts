import { isPayMethodWithTL, payOnline, processorFields, type PayMethod } from '@/core/online-payment'
import { me } from '@/core/user'
import { useView } from '@/platform/use-view'
import { findBankPage } from './bank-card'
import { shareForPayment } from './pay-for-me'
import { amountOf, type PayRow } from './pay-rows'
import type { Payable, PayOutcome, PaySurface } from './payable'
import { payAtOnce, usePayment } from './use-payment'

const lookLater = '您的支付超时了，为了避免重复支付，请稍后查看此订单状态！'

/** Pays an order, or a part of it, in the app of Alipay or WeChat. */
export function payOrderOnline(orderNumber: string, amount: number, payMethod: PayMethod) {
  const amountField = payMethod === 'ZFBAPP' && !isPayMethodWithTL() ? 'payableAmount' : 'amountPayable'
  const fields = { ...me(), orderNumber, [amountField]: amount, ...processorFields(payMethod, amount) }
  return payOnline('/order/pay', payMethod, fields)
}

/** Pays an order in the way that a row of its sheet offers. */
export function useOrderPayment(order: Payable, surface: PaySurface, ended: (outcome: PayOutcome) => void) {
  const view = useView()
  const amount = amountOf(order, surface)
  const fields = { ...me(), orderNumber: order.orderNumber }
  const pay = usePayment<'onDelivery'>(ended, surface === 'orderList' ? lookLater : undefined)

  const payInApp = (payMethod: PayMethod) => pay(() => payOrderOnline(order.orderNumber, amount, payMethod))

  const payFrom = (money: object) => {
    const isDetail = surface === 'orderDetail'
    const path = isDetail ? '/app/order/handle/payForAnother' : '/app/order/handle/payCredit'
    return pay(() => payAtOnce(path, { ...fields, ...money }))
  }

  const ways = {
    onDelivery: () =>
      pay(async () => {
        const end = await payAtOnce('/app/order/handle/cashDelivery', fields)
        return end === 'paid' ? 'onDelivery' : end
      }),
    bankCard: () =>
      pay(async () => {
        const dataHtml = await findBankPage('order', { ...fields, payableAmount: amount })
        const extrasobj = dataHtml && { dataHtml, orderNumber: order.orderNumber }
        // It goes on from there by itself.
        if (extrasobj) view.open({ view: 'page/personal/UnionPayYGoPay', extrasobj })
        return 'unpaid'
      }),
    async friend() {
      await view.still(shareForPayment(order.orderNumber, order.isForAnother))
      ended('later')
    },
    async receipts() {
      const { advOrderList: receipts = [], isZKZY, subsidyReceipt } = order
      const subsidised = {
        order: subsidyReceipt,
        artPaint: undefined,
        orderList: undefined,
        orderDetail: 'any',
      }[surface]
      const extrasobj = { receipts, amount, isZKZY, subsidised }
      const advOrderNo = await view.ask({ view: 'commonview/qdrYSKListView', extrasobj })
      if (advOrderNo) await payFrom({ payType: 'ADVORDER', advOrderNo })
    },
    async accounts() {
      const extrasobj = { accounts: order.creditLimitDOList ?? [], amount: order.amountPayable }
      const accountType = await view.ask({ view: 'commonview/qdrYSKListView', extrasobj })
      if (accountType) await payFrom({ payType: 'STCREDITLIMIT', accountType })
    },
  }

  return {
    amount,
    choose({ way, isShort }: PayRow) {
      if (isShort) return
      if (typeof way === 'string') void ways[way]()
      else void ('online' in way ? payInApp(way.online) : payFrom(way))
    },
  }
}
