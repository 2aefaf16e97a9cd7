import { numberIn } from '@/core/server/answers'
import { uploadPictures } from '@/core/server/pictures'
import { minus, sum } from '@/core/texts/format'
import { post } from '@/core/server/request'
import { me } from '@/core/user'
import { writeJson } from '@/platform/json'
import {
  findGap,
  gapText,
  startVoucher,
  withoutRest,
  type Voucher,
  type VoucherKind,
  type VoucherRules,
} from '@/wallet/vouchers/voucher'
import {
  amountFor,
  financePayer,
  isRepairPayment,
  picturesOf,
  type PaymentRecord,
  type PaymentRow,
  type Prepaid,
  type Settlement,
} from './payment'

// Finance writes down how the money of a payment came in, or went back, a voucher for each way.

const documented = { posNumber: 'required', beneficiaryBank: 'required', photoUrl: 'optional' } as const
const prepaid = (name: string): VoucherKind => ({ name, isPrepaid: true })

const kinds: Partial<Record<string, VoucherKind>> & Record<Prepaid, VoucherKind> = {
  '': { name: '', isSigned: true, ...documented },
  POS: { name: 'POS', ...documented },
  TRANSFER_ACCOUNTS: { name: '转账', isSigned: true, ...documented },
  CASH: { name: '现金', isSigned: true, photoUrl: 'optional' },
  SCAN_CODE: { name: '扫码', ...documented },
  NON_OPERATING: { name: '营业外收入', isSigned: true, ...documented },
  OFFLINE_REFUND: { name: '线下退款', isSigned: true, ...documented },
  ST_PREPAY: prepaid('门店预存款'),
  CUS_PREPAY: prepaid('客户预存款'),
  CASH_COMPANY_PREPAY: prepaid('装饰公司预存款'),
  SELLER_PREPAY: prepaid('客户经理预存款'),
}
const prepaidKinds: Prepaid[] = ['ST_PREPAY', 'CUS_PREPAY', 'CASH_COMPANY_PREPAY', 'SELLER_PREPAY']

const words = { receipt: '收款', refund: '退款' }

export const rulesFor = (kind: Settlement['kind']): VoucherRules => ({
  kindOf: payType => kinds[payType] ?? { name: payType, isOnline: true },
  word: words[kind],
  otherWord: '充值',
  number: { label: '交易凭证', placeholder: '选择输入交易凭证' },
  firstDay: new Date(2020, 0, 1),
  maxPictures: 2,
})

/** It has the customer manager's day at first, and his pictures, but for a repair. */
export function newVoucher({ fwOrderUnpaidInfo: payment }: PaymentRecord, row: PaymentRow, today: string) {
  const pictures = payment && !isRepairPayment(row) ? picturesOf(payment) : []
  return startVoucher({ payTime: payment?.transferTime?.slice(0, 10) || today, photoUrl: pictures.join() })
}

/** The vouchers of a payment, as they are written. */
export interface Receipt {
  record: PaymentRecord
  row: PaymentRow
  kind: Settlement['kind']
  vouchers: Voucher[]
}

const totalOf = (vouchers: Voucher[]) => sum(vouchers.map(({ money }) => money))
const moneyOf = (account: Prepaid, { vouchers }: Receipt) =>
  totalOf(vouchers.filter(({ payType }) => payType === account))

/** What the pre-deposit of a voucher will hold then. Money that is paid back goes into it. */
export function balanceAfter({ payType }: Voucher, receipt: Receipt) {
  const account = prepaidKinds.find(one => one === payType)
  if (!account) return undefined
  const balance = receipt.record[account]
  const money = moneyOf(account, receipt)
  if (receipt.kind === 'refund') return sum([balance, money])
  return sum([balance]) && minus(balance, money)
}

/** What the vouchers have to come to, if the server says so. A dealer has prices of his own. */
function dueOf({ record, kind }: Receipt) {
  const { minPayMoney, jxMinPayMoney } = record.fwOrderUnpaidInfo!
  const payer = financePayer(record)
  const least = numberIn(payer === 'dealer' ? jxMinPayMoney : minPayMoney)
  // Below zero it says itself what goes back.
  const isKnown = kind === 'receipt' || Number(least) < 0
  return isKnown ? least : (numberIn(amountFor(record, payer)) ?? least)
}

/** Something is missing, or a pre-deposit holds too little. */
export function findProblem(receipt: Receipt) {
  const { record, kind, vouchers } = receipt
  if (dueOf(receipt) === undefined) return `未获取到${words[kind]}金额，请刷新重试！`
  if (!vouchers.length) return '请添加凭证！'
  const rules = rulesFor(kind)
  for (const voucher of vouchers) {
    const gap = findGap(voucher, rules)
    if (gap) return `${gapText(gap, rules)}！`
  }
  if (kind === 'refund') return undefined
  const short = prepaidKinds.findLast(account => moneyOf(account, receipt) > sum([record[account]]))
  return short && `${kinds[short].name}金额大于可用余额，请重新输入！`
}

/** Only a deposit and a first payment may come to more than is due. */
export function findWrongTotal(receipt: Receipt) {
  const { record, row, kind, vouchers } = receipt
  const total = totalOf(vouchers)
  const due = kind === 'refund' ? Math.abs(dueOf(receipt)!) : dueOf(receipt)!
  const isTail = record.fwOrderUnpaidInfo!.orderType === 'TAIL_ORDER'
  const isExact = kind === 'refund' || isTail || isRepairPayment(row)
  if (isExact ? total === due : total >= due) return undefined
  const must = isExact ? '必须等于' : '必须大于或等于'
  return `${isTail ? '尾款单' : ''}${words[kind]}金额${must}${due}元，请重新编辑！`
}

/** The server needs the pictures before the vouchers. Each is sent once. */
export async function uploadProofs({ vouchers }: Receipt) {
  for (const voucher of vouchers) {
    const pictures = voucher.photoUrl.split(',').filter(Boolean)
    try {
      await uploadPictures(pictures, 'paymentVoucher')
    } finally {
      voucher.photoUrl = pictures.join()
    }
  }
}

export function sendReceipt({ record, row, kind, vouchers }: Receipt) {
  const { orderNo, orderType } = record.fwOrderUnpaidInfo!
  const isRepair = isRepairPayment(row)
  const rules = rulesFor(kind)
  const details = vouchers.map(voucher => {
    const { money, ...sent } = withoutRest(voucher, rules)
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
    // A refund is counted by the server.
    const allAmount = kind === 'refund' ? 0 : totalOf(vouchers)
    return post('/app/artLacquer/repaymentArtRepair', { ...fields, allAmount, repairOrderNo: orderNo })
  }
  const path = orderType === 'CANCEL_ORDER' ? 'cancelUnpaidInfo' : 'repaymentNew'
  return post(`/app/artLacquer/${path}`, { ...fields, orderNumber: orderNo, orderType })
}
