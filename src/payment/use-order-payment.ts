import { computed } from 'vue'
import {
  isPaymentApp,
  isThroughAllinpay,
  payWithApp,
  allinpayFields,
  type PayMethod,
} from '@/core/money/online-payment'
import {
  askWhetherToPayAgain,
  payWithoutApp,
  payOnce,
  usePaymentAction,
  type Payment,
} from '@/core/money/payments'
import { tellChange, tellChangeByOthers } from '@/core/server/changes'
import { Refusal } from '@/core/server/request'
import { me } from '@/core/user'
import { useAction } from '@/core/server/work'
import { useView } from '@/platform/use-view'
import { payOnBankPage } from './bank-card'
import { sharePaymentLink } from './pay-for-me'
import { orderAmountDue, waysToPayOrder, type BalanceWay, type OrderWay } from './order-rows'
import {
  artStepPaymentKeys,
  renewOrderAfterRefusal,
  type Payable,
  type PayOutcome,
  type PaySurface,
} from './payable'
import { usableCreditAccounts } from './receipts'

const timeoutWarning = '您的支付超时了，为了避免重复支付，请稍后查看此订单状态！'

/** Lets the user pay an order, or a part of it, in Alipay or WeChat. */
export function payOrderInPaymentApp(orderNumber: string, amount: number, payMethod: PayMethod) {
  const amountField = payMethod === 'ZFBAPP' && !isThroughAllinpay() ? 'payableAmount' : 'amountPayable'
  const fields = { ...me(), orderNumber, [amountField]: amount, ...allinpayFields(payMethod, amount) }
  return payWithApp('/order/pay', payMethod, fields)
}

/**
 * Loads an order that is to be paid. Returns "settled" if nothing is left to pay, and nothing if the order can't be
 * found.
 */
export type FindDue = (orderNumber: string) => Promise<Payable | 'settled' | undefined>

/**
 * Returns the amount of an order, and a function that pays the order in the way that the user has chosen. The data of
 * `order` can change while the pay sheet is open.
 */
export function useOrderPayment(
  order: () => Payable,
  surface: PaySurface,
  ended: (outcome: PayOutcome) => void,
  findDue?: FindDue,
) {
  const view = useView()
  const amount = computed(() => orderAmountDue(order(), surface))
  const { orderNumber } = order()
  const fields = { ...me(), orderNumber }

  /** Loads the amount that is due. If the order can't be found, returns the amount that the user sees. */
  async function findAmount() {
    const due = await findDue?.(orderNumber)
    if (due === 'settled') return 0
    return due ? orderAmountDue(due, surface) : amount.value
  }
  const owed = () => ({
    records: [`order ${orderNumber}`, ...artStepPaymentKeys(order())],
    due: amount.value,
    find: async () => ({ due: await findAmount() }),
  })

  type End = 'onDelivery' | 'atBank'
  const start = usePaymentAction<End>(end => end !== 'atBank' && ended(end), {
    warning: surface === 'orderList' ? timeoutWarning : undefined,
  })
  /**
   * Runs a payment. Whether it succeeds or not, all screens then load the order and the balances again, even if the pay
   * sheet has closed.
   */
  const run = (way: OrderWay, payment: Payment<End>) => {
    // The order can have changed since the user chose: this way to pay may be missing.
    const { label = '' } = waysToPayOrder(order(), surface).find(row => row.way === way) ?? {}
    // On delivery the driver takes the money, so nothing is paid here.
    const by = way === 'onDelivery' ? undefined : { way, label }
    return start(() => payOnce(owed(), { amount: amount.value, by }, payment)).finally(() =>
      tellChange('order', orderNumber),
    )
  }

  const { run: checkAmount } = useAction(async () => {
    const due = await view.still(findAmount())
    // If nothing is due, the server refuses the payment and says why.
    if (!due || due === amount.value) return
    tellChangeByOthers('order', orderNumber)
    throw new Refusal({ code: 0, message: '应付金额已变更，请核对后再支付！' })
  })
  /**
   * Runs a payment only if the amount is still the one that the user sees. The request itself names no amount: the
   * server takes what the order costs at that moment.
   */
  const runAtShownAmount = async (way: OrderWay, payment: Payment<End>) => {
    if (await checkAmount()) await run(way, payment)
  }

  const payFrom = (way: OrderWay, payType: BalanceWay | 'ADVORDER' | 'STCREDITLIMIT', which = {}) => {
    const isDetail = surface === 'orderDetail'
    const path = isDetail ? '/app/order/handle/payForAnother' : '/app/order/handle/payCredit'
    const refused = isDetail ? '支付失败,请重试！' : undefined
    return runAtShownAmount(way, () => payWithoutApp(path, { ...fields, payType, ...which }, refused))
  }

  const { run: share } = useAction(
    async () => {
      if (!(await askWhetherToPayAgain(owed()).catch(renewOrderAfterRefusal(orderNumber)))) return
      await view.still(sharePaymentLink(orderNumber, order().isForAnother))
      ended('later')
    },
    { waiting: false },
  )

  const steps = {
    onDelivery: () =>
      runAtShownAmount('onDelivery', async () => {
        const end = await payWithoutApp('/app/order/handle/cashDelivery', fields)
        return end === 'paid' ? 'onDelivery' : end
      }),
    bankCard: () =>
      run('bankCard', () =>
        payOnBankPage(view.id, 'order', { ...fields, payableAmount: amount.value }, { orderNumber }),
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
      const [account, another] = usableCreditAccounts(accounts)
      // The order can have changed since the user chose: the account may be missing.
      if (!account) return
      // If there is only one account, it pays at once.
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
      if (isPaymentApp(way)) void run(way, () => payOrderInPaymentApp(orderNumber, amount.value, way))
      else void (hasSteps(way) ? steps[way]() : payFrom(way, way))
    },
  }
}
