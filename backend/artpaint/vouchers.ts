import { preparePayment, type Payment } from '../wallet/balances'
import { sum } from '../company/catalogue'
import type { Person } from '../company/people'
import { payApps } from '../payment/phone-payments'
import { checkFields, refuse, type Call, type World } from '../world'

// What finance has received for art paint, or paid back, with its vouchers.

export const isFinance = ({ user }: Person) => user.positionType === 'CWJL'

/** How money comes in, and what the bills call it. */
export const payTexts: Record<string, string> = {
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
/** Finance itself can note these. */
export const receiptWays = Object.keys(payTexts).slice(0, 10)
export const banks = ['建设银行', '工商银行', '招商银行'].map(code => ({ code }))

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

/** The lines of a receipt, each with all that its way of paying needs; `number` names the order in each. */
export function receiptLines({ fields }: Call, number: 'orderNumber' | 'repairOrderNo') {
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
 * Refuses what a pre-deposit can't pay. The function that comes back takes the money, or puts it there; all else is only
 * noted.
 */
export function prepareReceipt(world: World, lines: ReceiptLine[], seller: Person, customerId: number) {
  const prepared = lines.map(({ payType, bankCode, replyCode, remarks, voucherPicture, ...line }) => {
    const amount = Number(line.amount)
    if (payType.endsWith('PREPAY')) return preparePayment(world, seller, { customerId }, { payType }, amount)
    const receipt = { bankCode, replyCode, remarks, voucherPicture }
    return (): Payment => ({ payType, amount, time: world.now().getTime(), receipt })
  })
  return (orderNumber: string) => prepared.map(take => take(orderNumber))
}
