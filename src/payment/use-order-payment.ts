import { computed } from 'vue'
import {
  isOnline,
  isPayMethodWithTL,
  payOnline,
  processorFields,
  type PayMethod,
} from '@/core/money/online-payment'
import { mayPay, payAtOnce, payOnce, usePayment, type Payment } from '@/core/money/payments'
import { tellChange, tellNews } from '@/core/server/changes'
import { Refusal } from '@/core/server/request'
import { me } from '@/core/user'
import { useAction } from '@/core/server/work'
import { useView } from '@/platform/use-view'
import { payByBank } from './bank-card'
import { shareForPayment } from './pay-for-me'
import { amountOf, orderRows, type Balance, type OrderWay } from './order-rows'
import { artStepsOf, tellIfRefused, type Payable, type PayOutcome, type PaySurface } from './payable'
import { usableAccounts } from './receipts'

const lookLater = '您的支付超时了，为了避免重复支付，请稍后查看此订单状态！'

/** Pays an order, or a part of it, in the app of Alipay or WeChat. */
export function payOrderOnline(orderNumber: string, amount: number, payMethod: PayMethod) {
  const amountField = payMethod === 'ZFBAPP' && !isPayMethodWithTL() ? 'payableAmount' : 'amountPayable'
  const fields = { ...me(), orderNumber, [amountField]: amount, ...processorFields(payMethod, amount) }
  return payOnline('/order/pay', payMethod, fields)
}

/** Asks for an order as it is now: "settled" where it no longer waits for money, nothing where it can't be found. */
export type FindDue = (orderNumber: string) => Promise<Payable | 'settled' | undefined>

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

  /** Where the order can't be found, what the user sees counts. */
  async function findAmount() {
    const due = await findDue?.(orderNumber)
    if (due === 'settled') return 0
    return due ? amountOf(due, surface) : amount.value
  }
  const owed = () => ({
    records: [`order ${orderNumber}`, ...artStepsOf(order())],
    due: amount.value,
    find: async () => ({ due: await findAmount() }),
  })

  type End = 'onDelivery' | 'atBank'
  const start = usePayment<End>(end => end !== 'atBank' && ended(end), {
    warning: surface === 'orderList' ? lookLater : undefined,
  })
  /** Whatever comes of it, the order and the balances are shown as they are then, even if the sheet has gone. */
  const run = (way: OrderWay, payment: Payment<End>) => {
    // What is known of the order may have been renewed since he chose.
    const { label = '' } = orderRows(order(), surface).find(row => row.way === way) ?? {}
    // On delivery the driver gets the money.
    const by = way === 'onDelivery' ? undefined : { way, label }
    return start(() => payOnce(owed(), { amount: amount.value, by }, payment)).finally(() =>
      tellChange('order', orderNumber),
    )
  }

  const { run: checkAmount } = useAction(async () => {
    const due = await view.still(findAmount())
    // Why an order that was paid or cancelled meanwhile takes no money, the server says.
    if (!due || due === amount.value) return
    tellNews('order', orderNumber)
    throw new Refusal({ code: 0, message: '应付金额已变更，请核对后再支付！' })
  })
  /** Such a payment names no amount, but takes what the order costs by then: the user has to have seen that. */
  const runAsShown = async (way: OrderWay, payment: Payment<End>) => {
    if (await checkAmount()) await run(way, payment)
  }

  const payFrom = (way: OrderWay, payType: Balance | 'ADVORDER' | 'STCREDITLIMIT', which = {}) => {
    const isDetail = surface === 'orderDetail'
    const path = isDetail ? '/app/order/handle/payForAnother' : '/app/order/handle/payCredit'
    const refused = isDetail ? '支付失败,请重试！' : undefined
    return runAsShown(way, () => payAtOnce(path, { ...fields, payType, ...which }, refused))
  }

  const { run: share } = useAction(
    async () => {
      if (!(await mayPay(owed()).catch(tellIfRefused(orderNumber)))) return
      await view.still(shareForPayment(orderNumber, order().isForAnother))
      ended('later')
    },
    { waiting: false },
  )

  const steps = {
    onDelivery: () =>
      runAsShown('onDelivery', async () => {
        const end = await payAtOnce('/app/order/handle/cashDelivery', fields)
        return end === 'paid' ? 'onDelivery' : end
      }),
    bankCard: () =>
      run('bankCard', () =>
        payByBank(view.id, 'order', { ...fields, payableAmount: amount.value }, { orderNumber }),
      ),
    friend: share,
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
      if (advOrderNo) await payFrom('advanceReceipts', 'ADVORDER', { advOrderNo })
    },
    async franchiseCredit() {
      const { creditLimitDOList: accounts = [], amountPayable } = order()
      const [account, another] = usableAccounts(accounts)
      // What is known of the order may have been renewed since the user chose.
      if (!account) return
      // A single account pays at once.
      if (!another) {
        return payFrom('franchiseCredit', 'STCREDITLIMIT', { accountType: account.accountType ?? '' })
      }
      const extrasobj = { accounts, amount: amountPayable }
      const accountType = await view.ask({ view: 'commonview/qdrYSKListView', extrasobj })
      if (accountType) await payFrom('franchiseCredit', 'STCREDITLIMIT', { accountType })
    },
  }
  const hasSteps = (way: OrderWay): way is keyof typeof steps => way in steps

  return {
    amount,
    pay(way: OrderWay) {
      if (isOnline(way)) void run(way, () => payOrderOnline(orderNumber, amount.value, way))
      else void (hasSteps(way) ? steps[way]() : payFrom(way, way))
    },
  }
}
