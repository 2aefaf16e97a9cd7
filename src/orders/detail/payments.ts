/*
 * Turns the payments of an order into labelled rows for credit and for money paid, each group
 * closed by a total. `billAudience` decides whose wording applies, and `paymentRows` takes that
 * reader along. Rows come from the list of single payments if the order has one, otherwise from
 * the amounts per method in the bill.
 */
import { sum } from '@/core/texts/format'
import { isCustomerMoneyHidden, countsMembersAsRetail } from '@/core/rules'
import { is } from '@/core/user'
import { billRow, rowUnlessZero, type BillRow } from '@/ui/bill-rows'
import type { CustomerPaymentList } from '../order'
import { orderBill, orderTimeText, type OrderBill, type BillField, type OrderDetail } from './order-detail'

// The payments of an order. Their labels depend on who reads them.

/** Who reads the bill: a customer, somebody of a decoration company, or staff. */
type BillAudience = 'member' | 'firm' | 'staff'

/** Staff who pay for a customer see the customer's bill. */
export function billAudience(order: OrderDetail, forAnother?: CustomerPaymentList): BillAudience {
  // The bill that the server filled decides, before the user's own identity. An empty text in the
  // other field counts as missing.
  if (forAnother && order.managerBillingDetailResponse) return 'firm'
  if (forAnother && order.customerBillingDetailResponse) return 'member'
  if (is('member')) return 'member'
  return is('projectManager', 'worker') ? 'firm' : 'staff'
}

export interface PaymentRows {
  credit: BillRow[]
  paid: BillRow[]
}

/**
 * Returns the payments of an order, with the totals last. Some people of decoration companies may not see
 * them, and get no rows.
 */
export function paymentRows(order: OrderDetail, reader: BillAudience): PaymentRows {
  if (isCustomerMoneyHidden() && is('projectManager', 'worker')) return { credit: [], paid: [] }
  const bill = orderBill(order)
  // Both helpers return the same shape. An empty list is truthy, so it still goes to
  // `singlePayments` and gives totals of zero.
  const { credit, paid, ...totals } = order.billingPaymentDetails
    ? singlePayments(order, reader)
    : paymentsByMethod(bill, reader)
  // A bill can have a credit total without a row for it; the total is then shown alone.
  const hasCredit = credit.length > 0 || sum([totals.credited]) !== 0
  const state = bill.isPayUp ? '(已结清)' : '(未结清)'
  return {
    credit: hasCredit ? [...credit, { ...billRow('额度使用合计', totals.credited), isTotal: true }] : [],
    paid: [...paid, { ...billRow(`实付款合计${state}`, totals.paidUp), isTotal: true }],
  }
}

const onCredit = ['EMP_CREDIT', 'STORE_CREDIT_MONEY']

/** Returns each payment in a row of its own, with its time. */
function singlePayments({ billingPaymentDetails = [], number }: OrderDetail, reader: BillAudience) {
  // These labels win over the server's description. An undefined entry falls through to it.
  const names: Record<string, string | undefined> = {
    CUS_UN_CASH_PREPAY: '会员预存款(不可提现)',
    CUS_DONATION_PREPAY: '会员赠送预存款(不可提现)',
    ST_PREPAY: reader === 'firm' ? '客户预存款' : undefined,
  }
  const rowsOf = (isCredit: boolean) =>
    billingPaymentDetails
      .filter(({ payType }) => onCredit.includes(payType) === isCredit)
      .map(({ payType, payTypeDesc, amount, payTime }) => {
        const known =
          payTypeDesc === '门店信用金' && !countsMembersAsRetail(number) ? '小装额度' : payTypeDesc
        // A payment without a description is labelled by its sign: -50 becomes 退款, 50 becomes 其他.
        const label = names[payType] ?? (known || (sum([amount]) < 0 ? '退款' : '其他'))
        return { ...billRow(label, amount), note: orderTimeText(payTime) }
      })
  const [credit, paid] = [rowsOf(true), rowsOf(false)]
  const total = (rows: BillRow[]) => sum(rows.map(({ amount }) => amount))
  return { credit, paid, credited: total(credit), paidUp: total(paid) }
}

/**
 * A kind without parties applies to every reader.
 */
type Kind = [label: string, field: BillField, ...parties: BillAudience[]]

const creditKinds: Kind[] = [
  ['信用额度抵扣', 'empCreditMoney', 'member', 'firm'],
  ['信用额度抵扣', 'creditMoney', 'staff'],
  ['信用金抵扣', 'storeCreditMoney', 'firm', 'staff'],
]

/**
 * Rows appear in this order. A field may be listed repeatedly under different labels, but its
 * parties must not overlap, or a reader would see the amount twice. `posMoney`, for example, is
 * POS for a firm and 门店POS for a member.
 */
const paidKinds: Kind[] = [
  ['会员预存款', 'preDeposit'],
  ['会员预存款(不可提现)', 'cusUnCashPreDeposit'],
  ['会员赠送预存款(不可提现)', 'cusDonationPreDeposit'],
  ['促销预存款', 'promotionMoney'],
  ['POS', 'posMoney', 'firm'],
  ['现金', 'cashMoney', 'firm'],
  ['其他', 'storeOtherMoney', 'firm'],
  ['门店POS', 'posMoney', 'member'],
  ['门店现金', 'cashMoney', 'member'],
  ['门店其他', 'storeOtherMoney', 'member'],
  ['门店预存款', 'stPreDeposit', 'member'],
  ['客户预存款', 'stPreDeposit', 'firm', 'staff'],
  ['门店预存款', 'sellerStoreDeposit', 'firm', 'staff'],
  ['客户经理预存款', 'sellerPrepay'],
  ['现金返利', 'subvention', 'firm', 'staff'],
  ['门店现金', 'storeCash', 'staff'],
  ['门店POS', 'storePosMoney', 'staff'],
  ['门店其他', 'storeOtherMoney', 'staff'],
  ['线下收款', 'offlinePayMoney'],
  ['配送现金', 'deliveryCash'],
  ['配送POS', 'deliveryPos'],
  ['配送支付宝', 'deliveryAlipay'],
  ['配送微信', 'deliveryWechat'],
  ['支付宝', 'alipayMoney'],
  ['微信', 'wechatpayMoney'],
  ['银联', 'unionpayMoney'],
  ['他人代付', 'payForAnotherMoney'],
]

/** For older orders, which have no list of single payments. */
function paymentsByMethod(bill: OrderBill, reader: BillAudience) {
  const rowsOf = (kinds: Kind[]) =>
    kinds.flatMap(([label, field, ...parties]) =>
      !parties.length || parties.includes(reader) ? rowUnlessZero(billRow(label, bill[field])) : [],
    )
  // The totals are the server's own, not sums of the rows above.
  return {
    credit: rowsOf(creditKinds),
    paid: rowsOf(paidKinds),
    credited: bill.totalCreditMoney,
    paidUp: bill.totalPay,
  }
}
