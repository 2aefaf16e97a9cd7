import { sum } from '@/core/texts/format'
import { isMoneyHidden, isRetailUnit } from '@/core/rules'
import { is } from '@/core/user'
import { row, some, type BillRow } from '@/ui/bill-rows'
import type { ForAnother } from '../order'
import { billOf, timeText, type Bill, type BillAmount, type OrderDetail } from './order-detail'

// How an order was paid, in the words of whoever looks at it.

/** Who looks at the money: a customer, someone of a decoration company, or the company's staff. */
type Party = 'member' | 'firm' | 'staff'

/** Staff who pay for a customer see his bill. */
export function partyOf(order: OrderDetail, forAnother?: ForAnother): Party {
  if (forAnother && order.managerBillingDetailResponse) return 'firm'
  if (forAnother && order.customerBillingDetailResponse) return 'member'
  if (is('member')) return 'member'
  return is('projectManager', 'worker') ? 'firm' : 'staff'
}

export interface Payments {
  /** What was paid on credit. */
  credit: BillRow[]
  paid: BillRow[]
}

/** How an order was paid, with the totals last. Not every firm's people learn it. */
export function paymentsOf(order: OrderDetail, party: Party): Payments {
  if (isMoneyHidden() && is('projectManager', 'worker')) return { credit: [], paid: [] }
  const bill = billOf(order)
  const { credit, paid, ...totals } = order.billingPaymentDetails
    ? paymentLines(order, party)
    : paymentKinds(bill, party)
  const hasCredit = credit.length > 0 || sum([totals.credited]) !== 0
  const state = bill.isPayUp ? '(已结清)' : '(未结清)'
  return {
    credit: hasCredit ? [...credit, { ...row('额度使用合计', totals.credited), isTotal: true }] : [],
    paid: [...paid, { ...row(`实付款合计${state}`, totals.paidUp), isTotal: true }],
  }
}

const onCredit = ['EMP_CREDIT', 'STORE_CREDIT_MONEY']

/** Each payment by itself, with its time. */
function paymentLines({ billingPaymentDetails = [], number }: OrderDetail, party: Party) {
  const names: Record<string, string | undefined> = {
    CUS_UN_CASH_PREPAY: '会员预存款(不可提现)',
    CUS_DONATION_PREPAY: '会员赠送预存款(不可提现)',
    ST_PREPAY: party === 'firm' ? '客户预存款' : undefined,
  }
  const rowsOf = (isCredit: boolean) =>
    billingPaymentDetails
      .filter(({ payType }) => onCredit.includes(payType) === isCredit)
      .map(({ payType, payTypeDesc, amount, payTime }) => {
        const known = payTypeDesc === '门店信用金' && !isRetailUnit(number) ? '小装额度' : payTypeDesc
        const label = names[payType] ?? (known || (sum([amount]) < 0 ? '退款' : '其他'))
        return { ...row(label, amount), note: timeText(payTime) }
      })
  const [credit, paid] = [rowsOf(true), rowsOf(false)]
  const total = (rows: BillRow[]) => sum(rows.map(({ amount }) => amount))
  return { credit, paid, credited: total(credit), paidUp: total(paid) }
}

type Kind = [label: string, field: BillAmount, ...parties: Party[]]

const creditKinds: Kind[] = [
  ['信用额度抵扣', 'empCreditMoney', 'member', 'firm'],
  ['信用额度抵扣', 'creditMoney', 'staff'],
  ['信用金抵扣', 'storeCreditMoney', 'firm', 'staff'],
]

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

/** Older orders only know how much was paid in each way. */
function paymentKinds(bill: Bill, party: Party) {
  const rowsOf = (kinds: Kind[]) =>
    kinds.flatMap(([label, field, ...parties]) =>
      !parties.length || parties.includes(party) ? some(row(label, bill[field])) : [],
    )
  return {
    credit: rowsOf(creditKinds),
    paid: rowsOf(paidKinds),
    credited: bill.totalCreditMoney,
    paidUp: bill.totalPay,
  }
}
