import { parseNumber } from '@/core/server/answers'
import { uploadPictures } from '@/core/server/pictures'
import { minus, sum } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { writeJson } from '@/platform/json'
import {
  missingVoucherField,
  missingFieldText,
  createVoucher,
  withoutUnusedFields,
  type Voucher,
  type VoucherKind,
  type VoucherRules,
} from '@/wallet/vouchers/voucher'
import {
  paymentAmount,
  partyPayingFinance,
  isRepairPayment,
  voucherPictures,
  type PaymentRecord,
  type PaymentRow,
  type PreDepositType,
  type SettlementRights,
} from './payment'

// Finance records how the money for a payment has come in or gone back, with a voucher for each way.

const bankFields = { posNumber: 'required', beneficiaryBank: 'required', photoUrl: 'optional' } as const
const prepaid = (name: string): VoucherKind => ({ name, isPrepaid: true })

const voucherKinds: Partial<Record<string, VoucherKind>> & Record<PreDepositType, VoucherKind> = {
  '': { name: '', isSigned: true, ...bankFields },
  POS: { name: 'POS', ...bankFields },
  TRANSFER_ACCOUNTS: { name: '转账', isSigned: true, ...bankFields },
  CASH: { name: '现金', isSigned: true, photoUrl: 'optional' },
  SCAN_CODE: { name: '扫码', ...bankFields },
  NON_OPERATING: { name: '营业外收入', isSigned: true, ...bankFields },
  OFFLINE_REFUND: { name: '线下退款', isSigned: true, ...bankFields },
  ST_PREPAY: prepaid('门店预存款'),
  CUS_PREPAY: prepaid('客户预存款'),
  CASH_COMPANY_PREPAY: prepaid('装饰公司预存款'),
  SELLER_PREPAY: prepaid('客户经理预存款'),
}
const prepaidKinds: PreDepositType[] = ['ST_PREPAY', 'CUS_PREPAY', 'CASH_COMPANY_PREPAY', 'SELLER_PREPAY']

const moneyWords = { receipt: '收款', refund: '退款' }

export const financeVoucherRules = (kind: SettlementRights['kind']): VoucherRules => ({
  kindOf: payType => voucherKinds[payType] ?? { name: payType, isOnline: true },
  word: moneyWords[kind],
  otherWord: '充值',
  number: { label: '交易凭证', placeholder: '选择输入交易凭证' },
  firstDay: new Date(2020, 0, 1),
  maxPictures: 2,
})

/**
 * Returns a new voucher with the day and the pictures that the customer manager has sent. A voucher for a repair begins
 * without pictures.
 */
export function suggestedVoucher(
  { fwOrderUnpaidInfo: payment }: PaymentRecord,
  row: PaymentRow,
  today: string,
) {
  const pictures = payment && !isRepairPayment(row) ? voucherPictures(payment) : []
  return createVoucher({ payTime: payment?.transferTime?.slice(0, 10) || today, photoUrl: pictures.join() })
}

/** The vouchers that finance enters to settle a payment. */
export interface SettlementEntry {
  record: PaymentRecord
  row: PaymentRow
  kind: SettlementRights['kind']
  vouchers: Voucher[]
}

const voucherTotal = (vouchers: Voucher[]) => sum(vouchers.map(({ money }) => money))
const moneyOnAccount = (account: PreDepositType, { vouchers }: SettlementEntry) =>
  voucherTotal(vouchers.filter(({ payType }) => payType === account))

/**
 * Returns the balance that the voucher's pre-deposit will have after this settlement. A refund adds to the balance.
 * Undefined if the voucher uses no pre-deposit.
 */
export function preDepositAfter({ payType }: Voucher, entry: SettlementEntry) {
  const account = prepaidKinds.find(one => one === payType)
  if (!account) return undefined
  const balance = entry.record[account]
  const money = moneyOnAccount(account, entry)
  if (entry.kind === 'refund') return sum([balance, money])
  return sum([balance]) && minus(balance, money)
}

/** Returns the amount that the vouchers must reach. Undefined if the server hasn't sent it. */
function requiredAmount({ record, kind }: SettlementEntry) {
  const { minPayMoney, jxMinPayMoney } = record.fwOrderUnpaidInfo!
  const payer = partyPayingFinance(record)
  const least = parseNumber(payer === 'dealer' ? jxMinPayMoney : minPayMoney)
  // For a refund, use the server's lowest amount only if it is negative. Otherwise the amount of the payment is due.
  const isLeastDue = kind === 'receipt' || Number(least) < 0
  return isLeastDue ? least : (parseNumber(paymentAmount(record, payer)) ?? least)
}

/** Returns what the user must correct: a voucher is incomplete, or a pre-deposit holds too little. */
export function voucherProblem(entry: SettlementEntry) {
  const { record, kind, vouchers } = entry
  if (requiredAmount(entry) === undefined) return `未获取到${moneyWords[kind]}金额，请刷新重试！`
  if (!vouchers.length) return '请添加凭证！'
  const rules = financeVoucherRules(kind)
  for (const voucher of vouchers) {
    const gap = missingVoucherField(voucher, rules)
    if (gap) return `${missingFieldText(gap, rules)}！`
  }
  if (kind === 'refund') return undefined
  const short = prepaidKinds.findLast(account => moneyOnAccount(account, entry) > sum([record[account]]))
  return short && `${voucherKinds[short].name}金额大于可用余额，请重新输入！`
}

/** Only deposits and first payments may be higher than required. */
export function voucherTotalProblem(entry: SettlementEntry) {
  const { record, row, kind, vouchers } = entry
  const total = voucherTotal(vouchers)
  const due = kind === 'refund' ? Math.abs(requiredAmount(entry)!) : requiredAmount(entry)!
  const isTail = record.fwOrderUnpaidInfo!.orderType === 'TAIL_ORDER'
  const isExact = kind === 'refund' || isTail || isRepairPayment(row)
  if (isExact ? total === due : total >= due) return undefined
  const must = isExact ? '必须等于' : '必须大于或等于'
  return `${isTail ? '尾款单' : ''}${moneyWords[kind]}金额${must}${due}元，请重新编辑！`
}

/**
 * Uploads the pictures of the vouchers: the server needs them first. After a failure, only the missing ones are sent
 * again.
 */
export async function uploadVoucherPictures({ vouchers }: SettlementEntry) {
  for (const voucher of vouchers) {
    const pictures = voucher.photoUrl.split(',').filter(Boolean)
    try {
      await uploadPictures(pictures, 'paymentVoucher')
    } finally {
      voucher.photoUrl = pictures.join()
    }
  }
}

export function settlePaymentWithVouchers({ record, row, kind, vouchers }: SettlementEntry) {
  const { orderNo, orderType } = record.fwOrderUnpaidInfo!
  const isRepair = isRepairPayment(row)
  const rules = financeVoucherRules(kind)
  const details = vouchers.map(voucher => {
    const { money, ...sent } = withoutUnusedFields(voucher, rules)
    return {
      payType: sent.payType,
      bankCode: sent.beneficiaryBank,
      amount: kind === 'refund' ? minus(0, money) : money,
      transferTime: sent.payTime,
      replyCode: sent.posNumber,
      voucherPicture: sent.photoUrl,
      remarks: sent.remark,
      [isRepair ? 'repairOrderNo' : 'orderNumber']: orderNo,
    }
  })
  const fields = { ...me(), receiptDetails: writeJson(details) }
  if (isRepair && orderType !== 'CANCEL_ORDER') {
    // The server calculates the total of a refund itself.
    const allAmount = kind === 'refund' ? 0 : voucherTotal(vouchers)
    return post('/app/artLacquer/repaymentArtRepair', { ...fields, allAmount, repairOrderNo: orderNo })
  }
  const path = orderType === 'CANCEL_ORDER' ? 'cancelUnpaidInfo' : 'repaymentNew'
  return post(`/app/artLacquer/${path}`, { ...fields, orderNumber: orderNo, orderType })
}
