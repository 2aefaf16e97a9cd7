import { preparePaymentFromBalance, type StoredPayment } from '../wallet/balances'
import { sum } from '../company/catalogue'
import type { Person } from '../company/people'
import { payApps } from '../payment/phone-payments'
import { checkFields, refuse, type Call, type World } from '../world'

// Receipts of finance for art paint: money that it has received or paid back.

export const isFinanceManager = ({ user }: Person) => user.positionType === 'CWJL'

/** The names of the ways to pay, as bills show them. */
export const payTypeNames: Record<string, string> = {
  TRANSFER_ACCOUNTS: '转账',
  POS: 'POS',
  CASH: '现金',
  SCAN_CODE: '扫码',
  NON_OPERATING: '营业外收入',
  OFFLINE_REFUND: '线下退款',
  ST_PREPAY: '门店预存款',
  CUS_PREPAY: '客户预存款',
  CASH_COMPANY_PREPAY: '装饰公司预存款',
  SELLER_PREPAY: '客户经理预存款',
  ...Object.fromEntries(Object.values(payApps).map(({ payType, text }) => [payType, text])),
  UNIONPAY: '银联',
  STORE_CREDIT_MONEY: '信用金',
  EMP_CREDIT: '信用额度',
  REBATE: '现金返利',
  ADVORDER: '预收款',
}
/** The ways to pay that finance can choose for a receipt. */
export const receiptWays = Object.keys(payTypeNames).slice(0, 10)
export const receiptBanks = ['建设银行', '工商银行', '招商银行'].map(code => ({ code }))

interface ReceiptLine {
  payType: string
  bankCode: string
  amount: number | string
  transferTime: string
  replyCode: string
  voucherPicture: string
  remarks: string
}

const lineFields = 'payType bankCode amount transferTime replyCode voucherPicture remarks'.split(' ')

/**
 * Returns the lines and the total of a receipt. Refuses incomplete lines, such as a transfer without a date. `number`
 * is the field in which each line names its order.
 */
export function readReceipt({ fields }: Call, number: 'orderNumber' | 'repairOrderNo') {
  const lines = JSON.parse(fields.receiptDetails!) as ReceiptLine[]
  if (!lines.length) refuse('请添加凭证！')
  for (const line of lines) {
    checkFields('receiptDetails', line, [...lineFields, number])
    const { payType, amount, transferTime, replyCode, bankCode } = line
    if (!receiptWays.includes(payType)) refuse('请选择收款方式！')
    if (amount === '' || !Number.isFinite(Number(amount))) refuse('请输入收款金额！')
    if (payType.endsWith('PREPAY')) continue
    if (!transferTime) refuse('请选择收款日期！')
    if (payType !== 'CASH' && (!replyCode || !bankCode)) refuse('请输入交易凭证和收款银行！')
  }
  return { lines, total: sum(lines.map(({ amount }) => amount)) }
}

/**
 * Refuses a receipt that a balance can't pay. Returns a function that changes the balances and creates the payments.
 */
export function prepareArtReceipt(world: World, lines: ReceiptLine[], seller: Person, customerId: number) {
  const prepared = lines.map(({ payType, bankCode, replyCode, remarks, voucherPicture, ...line }) => {
    const amount = Number(line.amount)
    if (payType.endsWith('PREPAY'))
      return preparePaymentFromBalance(world, seller, { customerId }, { payType }, amount)
    const receipt = { bankCode, replyCode, remarks, voucherPicture }
    return (): StoredPayment => ({ payType, amount, time: world.now().getTime(), receipt })
  })
  return (orderNumber: string) => prepared.map(take => take(orderNumber))
}
