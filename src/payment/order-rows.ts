import { inYuan, yuan } from '@/core/texts/format'
import { isShown } from '@/core/app/hidden'
import type { PayMethod } from '@/core/money/online-payment'
import {
  isMoneyHidden,
  isOfCorvale,
  isOfHomeDecoration,
  payChoices,
  paysFirmsPrice,
  userHas,
} from '@/core/rules'
import { is } from '@/core/user'
import type { Payable, PaySurface } from './payable'
import { isShort, usableAccounts } from './receipts'
import {
  balanceRow,
  bankCardRow,
  countOf,
  friendRow,
  isForCashier,
  onlineRows,
  receiptsRow,
  type PayRow,
} from './rows'

/** Balances, by the names that the back-end gives them. */
export type Balance =
  'EMP_CREDIT' | 'STORE_CREDIT_MONEY' | 'ST_PREPAY' | 'SELLER_PREPAY' | 'CUS_PREPAY' | 'CASH_COMPANY_PREPAY'

export type OrderWay =
  PayMethod | Balance | 'friend' | 'bankCard' | 'onDelivery' | 'advanceReceipts' | 'franchiseCredit'

type Rows = (PayRow<OrderWay> | false | undefined)[]
/** What pays, by the rules of the user's store. */
type Choices = ReturnType<typeof payChoices>

/** What is to be paid. Those who buy for a firm can have an amount of their own. */
export const amountOf = ({ amountPayable, amountPayable1 }: Payable, surface: PaySurface) =>
  surface !== 'orderDetail' && paysFirmsPrice() ? (amountPayable1 ?? amountPayable) : amountPayable

/** The ways in which the signed-in user can pay an order, from the top of the sheet down. */
export function orderRows(order: Payable, surface: PaySurface) {
  if (surface === 'artPaint') return artPaintRows(order)
  const open = choicesFor(order, surface)
  const isClosed = isForCashier(order)
  const takesOnline = !isClosed && open.online
  const isPaidOnDelivery = order.isCashDelivery && surface !== 'orderDetail'
  const rows: Rows = [
    ...(takesOnline ? onlineRows('order') : []),
    !isClosed && open.friend && friendRow,
    takesOnline && isShown.bankCard && bankCardRow,
    !isClosed && isPaidOnDelivery && onDelivery,
    ...(isClosed ? [] : balanceRows(order, surface, open)),
    open.advanceReceipts && receiptsRow(order),
    creditRow(order),
  ]
  return rows.filter(row => typeof row === 'object')
}

/** Right after its creation a payment for art paint has rows of its own. */
function artPaintRows(order: Payable) {
  const { customerType, isCashDelivery, payWarrant, creditMoney, stCreditMoney, stPreDeposit } = order
  const isForFirm = customerType === 'COMPANY' || customerType === 'COMPANY-DZ'
  const ofSeller = [
    userHas('storeType', 'ZY') && !isOfHomeDecoration() && balance('信用额度', 'EMP_CREDIT', creditMoney),
    isOfHomeDecoration() && isForFirm && payWarrant && balance('信用金', 'STORE_CREDIT_MONEY', stCreditMoney),
    payChoices('artPaint').storeDeposit && balance('门店预存款', 'ST_PREPAY', stPreDeposit),
    balance('客户经理预存款', 'SELLER_PREPAY', order.sellerPreDeposit),
    payWarrant && customerBalance(order, isForFirm),
  ]
  const ofManager = [
    balance('信用金', 'STORE_CREDIT_MONEY', stCreditMoney),
    balance('客户预存款', 'ST_PREPAY', stPreDeposit),
  ]
  const rows: Rows = [
    ...onlineRows('artPaint'),
    isCashDelivery && onDelivery,
    ...(is('seller') ? ofSeller : is('projectManager') ? ofManager : []),
  ]
  return rows.filter(row => typeof row === 'object')
}

const onDelivery: PayRow<OrderWay> = { label: '货到付款', icon: 'logistics', way: 'onDelivery', atOnce: true }

/** Some stores sell product coupons for advance receipts only: on the sheet of a new order those with a deposit. */
function choicesFor({ coupons }: Payable, surface: PaySurface) {
  const isSale = surface === 'order' ? coupons === 'deposit' : surface === 'orderList' && coupons
  return payChoices('order', { coupons: Boolean(isSale) })
}

/** Orders show a balance as the server writes it. */
const balance = (label: string, way: Balance, amount?: number | string) =>
  balanceRow(label, way, `¥${amount || 0}`)

const customerBalance = (order: Payable, isFirm: boolean) =>
  isFirm
    ? balance('装饰公司预存款', 'CASH_COMPANY_PREPAY', order.companyStorePreDeposit)
    : balance('客户预存款', 'CUS_PREPAY', order.preDeposit)

/** What pays for goods of a contract, whoever its customer is. */
function shipmentRows(order: Payable, open: Choices): Rows {
  const shown = (label: string, way: Balance, amount?: number) => balanceRow(label, way, yuan(amount))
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

/** Money that the user, his store or his customer holds with the company. */
function balanceRows(order: Payable, surface: PaySurface, open: Choices): Rows {
  if (order.isShipment) return shipmentRows(order, open)
  if (surface === 'orderDetail') return detailRows(order, open)
  if (is('seller')) return sellerRows(order, open)
  if (isMoneyHidden()) return []
  if (is('projectManager'))
    return [
      balance('信用金', 'STORE_CREDIT_MONEY', order.storeCreditMoney ?? order.stCreditMoney),
      balance('装饰公司预存款', 'ST_PREPAY', isOfCorvale() ? '****' : order.stPreDeposit),
    ]
  return is('member') ? [balance('客户预存款', 'CUS_PREPAY', order.preDeposit)] : []
}

const hasLimit = ({ coupons }: Payable) => userHas('storeType', 'ZY') && !isOfHomeDecoration() && !coupons
const limitRow = (order: Payable) => hasLimit(order) && balance('信用额度', 'EMP_CREDIT', order.creditMoney)
const storeRow = (order: Payable, open: Choices) =>
  open.storeDeposit && balance('门店预存款', 'ST_PREPAY', order.stPreDeposit)
const ownRow = (order: Payable, open: Choices) =>
  open.sellerDeposit && balance('客户经理预存款', 'SELLER_PREPAY', order.sellerPreDeposit)
const customerRow = (order: Payable, open: Choices) =>
  order.payWarrant && open.customerDeposit && customerBalance(order, order.customerType === 'COMPANY')

/** A customer manager pays an order that he has just placed, or finds in his list. */
function sellerRows(order: Payable, open: Choices): Rows {
  const isOpen = !isMoneyHidden()
  const hasCredit = isOfHomeDecoration() && order.customerType === 'COMPANY' && open.creditFund
  return [
    limitRow(order),
    hasLimit(order) && balance('小装额度', 'STORE_CREDIT_MONEY', order.stCreditMoney),
    isOpen && hasCredit && balance('信用金', 'STORE_CREDIT_MONEY', order.stCreditMoney),
    storeRow(order, open),
    ownRow(order, open),
    isOpen && customerRow(order, open),
  ]
}

/** There the order itself says which balances of the store may pay it. */
function detailRows(order: Payable, open: Choices): Rows {
  const ofStore = [order.isUseEmpCredit && limitRow(order), order.isUseStorePre && storeRow(order, open)]
  return is('seller') ? [...ofStore, ownRow(order, open), customerRow(order, open)] : ofStore
}

function creditRow({ creditLimitDOList, amountPayable }: Payable): PayRow<OrderWay> | undefined {
  const accounts = usableAccounts(creditLimitDOList)
  const [account, another] = accounts
  if (!account) return undefined
  const row = { label: '加盟下单额度', icon: 'certificate', way: 'franchiseCredit' as const }
  if (another) return { ...row, note: countOf(accounts) }
  return {
    ...row,
    atOnce: true,
    note: `可用 ：${inYuan(account.creditLimitAvailable)}`,
    refusal: isShort(account, amountPayable) ? '余额不足，不可使用' : undefined,
  }
}
