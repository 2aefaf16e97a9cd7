import { computed } from 'vue'
import { changed } from '@/core/changes'
import {
  isOnline,
  isPayMethodWithTL,
  payOnline,
  processorFields,
  type PayMethod,
} from '@/core/online-payment'
import { Refusal } from '@/core/request'
import { me } from '@/core/user'
import { useAction } from '@/core/work'
import { useView } from '@/platform/use-view'
import { findBankPage } from './bank-card'
import { shareForPayment } from './pay-for-me'
import { amountOf, type Balance, type OrderWay } from './order-rows'
import type { Payable, PayOutcome, PaySurface } from './payable'
import { usableAccounts } from './receipts'
import { payAtOnce, payOnce, usePayment, type Payment } from './use-payment'

const lookLater = '您的支付超时了，为了避免重复支付，请稍后查看此订单状态！'

/** Pays an order, or a part of it, in the app of Alipay or WeChat. */
export function payOrderOnline(orderNumber: string, amount: number, payMethod: PayMethod) {
  const amountField = payMethod === 'ZFBAPP' && !isPayMethodWithTL() ? 'payableAmount' : 'amountPayable'
  const fields = { ...me(), orderNumber, [amountField]: amount, ...processorFields(payMethod, amount) }
  return payOnline('/order/pay', payMethod, fields)
}

/** Asks for an order as it is now; nothing where it no longer waits for money, or can't be found. */
export type FindDue = (orderNumber: string) => Promise<Payable | undefined>

/** Pays an order in a way that its sheet offers. What is known of it may be renewed meanwhile. */
export function useOrderPayment(
  order: () => Payable,
  surface: PaySurface,
  ended: (outcome: PayOutcome) => void,
  findDue?: FindDue,
) {
  const view = useView()
  const amount = computed(() => amountOf(order(), surface))
  const { orderNumber } = order()
  const fields = { ...me(), orderNumber }
  const start = usePayment<'onDelivery'>(ended, surface === 'orderList' ? lookLater : undefined)
  /** Whatever comes of it, the order and the balances are shown as they are then, even if the sheet has gone. */
  const run = (payment: Payment<'onDelivery'>, way?: OrderWay) => {
    const due = [`${orderNumber} ${amount.value}`, order().artStep ?? []].flat()
    return start(() => payOnce(due, way, payment).finally(() => changed('order', orderNumber)))
  }

  const { run: checkAmount } = useAction(async () => {
    const due = findDue && (await view.still(findDue(orderNumber)))
    if (!due || amountOf(due, surface) === amount.value) return
    changed('order', orderNumber)
    throw new Refusal({ code: 0, message: '应付金额已变更，请核对后再支付！' })
  })
  /** Such a payment names no amount, but takes what the order costs by then: the user has to have seen that. */
  const runAsShown = async (payment: Payment<'onDelivery'>) => {
    if (await checkAmount()) await run(payment)
  }

  const payFrom = (payType: Balance | 'ADVORDER' | 'STCREDITLIMIT', which = {}) => {
    const isDetail = surface === 'orderDetail'
    const path = isDetail ? '/app/order/handle/payForAnother' : '/app/order/handle/payCredit'
    return runAsShown(() => payAtOnce(path, { ...fields, payType, ...which }))
  }

  const steps = {
    onDelivery: () =>
      runAsShown(async () => {
        const end = await payAtOnce('/app/order/handle/cashDelivery', fields)
        return end === 'paid' ? 'onDelivery' : end
      }),
    bankCard: () =>
      run(async () => {
        const dataHtml = await findBankPage('order', { ...fields, payableAmount: amount.value })
        const extrasobj = dataHtml && { dataHtml, orderNumber }
        // It goes on from there by itself.
        if (extrasobj) view.open({ view: 'page/personal/UnionPayYGoPay', extrasobj })
        return 'unpaid'
      }),
    async friend() {
      await view.still(shareForPayment(orderNumber, order().isForAnother))
      ended('later')
    },
    async advanceReceipts() {
      const { advOrderList: receipts = [], isZKZY, subsidyReceipt } = order()
      const subsidised = {
        order: subsidyReceipt,
        artPaint: undefined,
        orderList: undefined,
        orderDetail: 'any',
      }[surface]
      const extrasobj = { receipts, amount: amount.value, isZKZY, subsidised }
      const advOrderNo = await view.ask({ view: 'commonview/qdrYSKListView', extrasobj })
      if (advOrderNo) await payFrom('ADVORDER', { advOrderNo })
    },
    async franchiseCredit() {
      const { creditLimitDOList: accounts = [], amountPayable } = order()
      const [account, another] = usableAccounts(accounts)
      // A single account pays at once.
      if (!another) return payFrom('STCREDITLIMIT', { accountType: account?.accountType ?? '' })
      const extrasobj = { accounts, amount: amountPayable }
      const accountType = await view.ask({ view: 'commonview/qdrYSKListView', extrasobj })
      if (accountType) await payFrom('STCREDITLIMIT', { accountType })
    },
  }
  const hasSteps = (way: OrderWay): way is keyof typeof steps => way in steps

  return {
    amount,
    pay(way: OrderWay) {
      if (isOnline(way)) void run(() => payOrderOnline(orderNumber, amount.value, way), way)
      else void (hasSteps(way) ? steps[way]() : payFrom(way))
    },
  }
}
