import { inYuan, yuan } from '@/core/texts/format'
import { isShown } from '@/core/app/hidden'
import type { PayMethod } from '@/core/money/online-payment'
import {
  isCustomerMoneyHidden,
  isCorvaleUser,
  isHomeDecorationUser,
  allowedPayWays,
  canHaveOwnPrice,
  userHas,
} from '@/core/rules'
import { is } from '@/core/user'
import type { Payable, PaySurface } from './payable'
import { isCreditTooLow, usableCreditAccounts } from './receipts'
import {
  balanceRow,
  bankCardRow,
  choiceCountText,
  friendRow,
  isPayableOnlyAtCashier,
  paymentAppRows,
  advanceReceiptPayRow,
  type PayRow,
} from './rows'

/** The balances and the credit that can pay an order, by their codes on the server. */
export type BalanceWay =
  'EMP_CREDIT' | 'STORE_CREDIT_MONEY' | 'ST_PREPAY' | 'SELLER_PREPAY' | 'CUS_PREPAY' | 'CASH_COMPANY_PREPAY'

export type OrderWay =
  PayMethod | BalanceWay | 'friend' | 'bankCard' | 'onDelivery' | 'advanceReceipts' | 'franchiseCredit'

type Rows = (PayRow<OrderWay> | false | undefined)[]
type AllowedWays = ReturnType<typeof allowedPayWays>

/**
 * Returns the amount that the user has to pay. Users who buy for a decoration company can have a price of their own,
 * which the order's own screen ignores.
 */
export const orderAmountDue = ({ amountPayable, amountPayable1 }: Payable, surface: PaySurface) =>
  surface !== 'orderDetail' && canHaveOwnPrice() ? (amountPayable1 ?? amountPayable) : amountPayable

export function waysToPayOrder(order: Payable, surface: PaySurface) {
  if (surface === 'artPaint') return artPaintRows(order)
  const open = allowedOrderWays(order, surface)
  const isClosed = isPayableOnlyAtCashier(order)
  const takesOnline = !isClosed && open.online
  const isPaidOnDelivery = order.isCashDelivery && surface !== 'orderDetail'
  const rows: Rows = [
    ...(takesOnline ? paymentAppRows('order') : []),
    !isClosed && open.friend && friendRow,
    takesOnline && isShown.bankCard && bankCardRow,
    !isClosed && isPaidOnDelivery && onDelivery,
    ...(isClosed ? [] : balanceRows(order, surface, open)),
    open.advanceReceipts && advanceReceiptPayRow(order),
    franchiseCreditRow(order),
  ]
  return rows.filter(row => typeof row === 'object')
}

/**
 * Returns the ways to pay for art paint on the screen that has just created the payment. Other screens show the same
 * ways as for any order.
 */
function artPaintRows(order: Payable) {
  const { customerType, isCashDelivery, payWarrant, creditMoney, stCreditMoney, stPreDeposit } = order
  const isForFirm = customerType === 'COMPANY' || customerType === 'COMPANY-DZ'
  const ofSeller = [
    userHas('storeType', 'ZY') &&
      !isHomeDecorationUser() &&
      plainBalanceRow('信用额度', 'EMP_CREDIT', creditMoney),
    isHomeDecorationUser() &&
      isForFirm &&
      payWarrant &&
      plainBalanceRow('信用金', 'STORE_CREDIT_MONEY', stCreditMoney),
    allowedPayWays('artPaint').storeDeposit && plainBalanceRow('门店预存款', 'ST_PREPAY', stPreDeposit),
    plainBalanceRow('客户经理预存款', 'SELLER_PREPAY', order.sellerPreDeposit),
    payWarrant && customerBalance(order, isForFirm),
  ]
  const ofManager = [
    plainBalanceRow('信用金', 'STORE_CREDIT_MONEY', stCreditMoney),
    plainBalanceRow('客户预存款', 'ST_PREPAY', stPreDeposit),
  ]
  const rows: Rows = [
    ...paymentAppRows('artPaint'),
    isCashDelivery && onDelivery,
    ...(is('seller') ? ofSeller : is('projectManager') ? ofManager : []),
  ]
  return rows.filter(row => typeof row === 'object')
}

const onDelivery: PayRow<OrderWay> = { label: '货到付款', icon: 'logistics', way: 'onDelivery', atOnce: true }

/**
 * Returns the ways to pay that the store allows. Some stores take only advance receipts for product coupons. This rule
 * applies in the list of orders, and to new orders with a deposit.
 */
function allowedOrderWays({ coupons }: Payable, surface: PaySurface) {
  const isSale = surface === 'order' ? coupons === 'deposit' : surface === 'orderList' && coupons
  return allowedPayWays('order', { coupons: Boolean(isSale) })
}

/** Returns the row of a balance with the number exactly as the server sends it. */
const plainBalanceRow = (label: string, way: BalanceWay, amount?: number | string) =>
  balanceRow(label, way, `¥${amount || 0}`)

const customerBalance = (order: Payable, isFirm: boolean) =>
  isFirm
    ? plainBalanceRow('装饰公司预存款', 'CASH_COMPANY_PREPAY', order.companyStorePreDeposit)
    : plainBalanceRow('客户预存款', 'CUS_PREPAY', order.preDeposit)

/** Returns the balances that can pay a shipment under a contract. They don't depend on the kind of customer. */
function shipmentRows(order: Payable, open: AllowedWays): Rows {
  const shown = (label: string, way: BalanceWay, amount?: number) => balanceRow(label, way, yuan(amount))
  const ofCustomer = shown('客户预存款', 'CUS_PREPAY', order.preDeposit)
  if (is('seller'))
    return [
      !userHas('storeType', 'JM') && shown('信用额度', 'EMP_CREDIT', order.creditMoney),
      open.storeDeposit && shown('门店预存款', 'ST_PREPAY', order.stPreDeposit),
      open.sellerDeposit && shown('客户经理预存款', 'SELLER_PREPAY', order.sellerPreDeposit),
      order.payWarrant && ofCustomer,
    ]
  if (is('projectManager'))
    return [
      shown('信用金', 'STORE_CREDIT_MONEY', order.storeCreditMoney),
      shown('客户预存款', 'ST_PREPAY', order.stPreDeposit),
    ]
  return is('member') ? [ofCustomer] : []
}

function balanceRows(order: Payable, surface: PaySurface, open: AllowedWays): Rows {
  if (order.isShipment) return shipmentRows(order, open)
  if (surface === 'orderDetail') return orderDetailRows(order, open)
  if (is('seller')) return sellerRows(order, open)
  if (isCustomerMoneyHidden()) return []
  if (is('projectManager'))
    return [
      plainBalanceRow('信用金', 'STORE_CREDIT_MONEY', order.storeCreditMoney ?? order.stCreditMoney),
      plainBalanceRow('装饰公司预存款', 'ST_PREPAY', isCorvaleUser() ? '****' : order.stPreDeposit),
    ]
  return is('member') ? [plainBalanceRow('客户预存款', 'CUS_PREPAY', order.preDeposit)] : []
}

const mayUseCreditLimit = ({ coupons }: Payable) =>
  userHas('storeType', 'ZY') && !isHomeDecorationUser() && !coupons
const creditLimitRow = (order: Payable) =>
  mayUseCreditLimit(order) && plainBalanceRow('信用额度', 'EMP_CREDIT', order.creditMoney)
const storeDepositRow = (order: Payable, open: AllowedWays) =>
  open.storeDeposit && plainBalanceRow('门店预存款', 'ST_PREPAY', order.stPreDeposit)
const sellerDepositRow = (order: Payable, open: AllowedWays) =>
  open.sellerDeposit && plainBalanceRow('客户经理预存款', 'SELLER_PREPAY', order.sellerPreDeposit)
const customerDepositRow = (order: Payable, open: AllowedWays) =>
  order.payWarrant && open.customerDeposit && customerBalance(order, order.customerType === 'COMPANY')

/** Returns the balances from which a customer manager can pay a new order, or an order in the list. */
function sellerRows(order: Payable, open: AllowedWays): Rows {
  const isOpen = !isCustomerMoneyHidden()
  const hasCredit = isHomeDecorationUser() && order.customerType === 'COMPANY' && open.creditFund
  return [
    creditLimitRow(order),
    mayUseCreditLimit(order) && plainBalanceRow('小装额度', 'STORE_CREDIT_MONEY', order.stCreditMoney),
    isOpen && hasCredit && plainBalanceRow('信用金', 'STORE_CREDIT_MONEY', order.stCreditMoney),
    storeDepositRow(order, open),
    sellerDepositRow(order, open),
    isOpen && customerDepositRow(order, open),
  ]
}

/**
 * Returns the balances that can pay an order on its own screen. The order says which balances of the store may be used.
 */
function orderDetailRows(order: Payable, open: AllowedWays): Rows {
  const ofStore = [
    order.isUseEmpCredit && creditLimitRow(order),
    order.isUseStorePre && storeDepositRow(order, open),
  ]
  return is('seller') ? [...ofStore, sellerDepositRow(order, open), customerDepositRow(order, open)] : ofStore
}

function franchiseCreditRow({ creditLimitDOList, amountPayable }: Payable): PayRow<OrderWay> | undefined {
  const accounts = usableCreditAccounts(creditLimitDOList)
  const [account, another] = accounts
  if (!account) return undefined
  const row = { label: '加盟下单额度', icon: 'certificate', way: 'franchiseCredit' as const }
  if (another) return { ...row, note: choiceCountText(accounts) }
  return {
    ...row,
    atOnce: true,
    note: `可用 ：${inYuan(account.creditLimitAvailable)}`,
    refusal: isCreditTooLow(account, amountPayable) ? '余额不足，不可使用' : undefined,
  }
}
