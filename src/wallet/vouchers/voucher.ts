import { isAmount, withoutSpaces } from '@/core/texts/format'
import { appNameByPayType, payMethods } from '@/core/money/online-payment'

/** A payment that the company has received, with the picture that proves it. */
export interface Voucher {
  /** The code of the kind of payment, such as "CASH". */
  payType: string
  /** A date like "2026-03-05". */
  payTime: string
  money: string
  beneficiaryBank: string
  posNumber: string
  remark: string
  /**
   * The pictures, separated by commas: paths on the phone, or addresses on the server. Empty if there is no picture.
   */
  photoUrl: string
}

/** A voucher in the form in which the server has it. */
export type VoucherRecord = Partial<Omit<Voucher, 'money'>> & { money?: string | number }

/** Whether the user can or must fill in a field. The form leaves out fields that the kind of voucher doesn't name. */
type Need = 'optional' | 'required'

export interface VoucherKind {
  name: string
  isOnline?: true
  /** The company already has the money, so the voucher has no date. */
  isPrepaid?: true
  /** The amount can be negative, if money went back to the payer. */
  isSigned?: true
  posNumber?: Need
  beneficiaryBank?: Need
  photoUrl?: Need
}

/** The rules in which the vouchers of one business differ from those of another. */
export interface VoucherRules {
  kindOf: (payType: string) => VoucherKind
  /** What the money does, such as "收款". The labels of the form begin with this word. */
  word: string
  /** Replaces `word` in the message that asks for another way to pay, such as "充值" in "请更换其他充值方式". */
  otherWord?: string
  /** The texts for the number by which a payment is found. */
  number: { label: string; placeholder: string }
  firstDay: Date
  maxPictures: number
}

const online = (name: string): VoucherKind => ({
  name,
  isOnline: true,
  beneficiaryBank: 'optional',
  photoUrl: 'optional',
})

const kinds: Partial<Record<string, VoucherKind>> = {
  '': { name: '', beneficiaryBank: 'required', photoUrl: 'required' },
  POS: { name: 'POS', posNumber: 'optional', beneficiaryBank: 'optional', photoUrl: 'required' },
  TRANSFER_ACCOUNTS: { name: '转账', beneficiaryBank: 'required', photoUrl: 'required' },
  CASH: { name: '现金', photoUrl: 'optional' },
  SCAN_CODE: { name: '扫码', beneficiaryBank: 'required', photoUrl: 'required' },
  ...Object.fromEntries(Object.entries(appNameByPayType).map(([code, app]) => [code, online(app)])),
  T_QUICK: online('快捷支付(通联)'),
  T_GATEWAY: online('网关支付(通联)'),
}

const kindOf = (payType: string) => kinds[voucherKindCode(payType) ?? payType] ?? online('未知')

/** Vouchers of requisition orders. */
export const requisitionVouchers: VoucherRules = {
  kindOf,
  word: '收款',
  number: { label: 'POS流水', placeholder: '输入POS流水' },
  firstDay: new Date(2017, 1, 1),
  maxPictures: 1,
}

const apps = Object.values(payMethods).map(({ payType }) => payType)
const knownCode = new RegExp(
  `(?:^|_)(POS)|TRANSFER|CASH|SCAN|^(?:${apps.join('|')})$|T_(?:${[...apps, 'QUICK', 'GATEWAY'].join('|')})`,
)

/**
 * Returns the code that the server accepts for a kind of payment. The server also sends other spellings of these codes.
 * Returns nothing if the code is unknown.
 */
export function voucherKindCode(payType: string) {
  const [written, pos] = knownCode.exec(payType) ?? []
  const found = pos ?? written
  return found && Object.keys(kinds).find(code => code.startsWith(found))
}

/** Returns the voucher with which the form begins: an empty one, or an existing one that the user changes. */
export function createVoucher(known: VoucherRecord = {}): Voucher {
  const { payType = '', payTime = '', money = '', beneficiaryBank = '', ...rest } = known
  const { posNumber = '', remark = '', photoUrl = '' } = rest
  const code = voucherKindCode(payType) ?? payType
  return { payType: code, payTime, money: String(money), beneficiaryBank, posNumber, remark, photoUrl }
}

const needs = ['beneficiaryBank', 'posNumber', 'photoUrl'] as const

export function missingVoucherField({ money, ...voucher }: Voucher, rules: VoucherRules) {
  const kind = rules.kindOf(voucher.payType)
  if (!voucher.payType) return 'payType'
  if (!voucher.payTime && !kind.isPrepaid) return 'payTime'
  if (!isAmount(kind.isSigned ? money.replace('-', '') : money, { min: 0 })) return 'money'
  return needs.find(field => kind[field] === 'required' && !voucher[field].trim())
}

export const missingFieldText = (
  gap: NonNullable<ReturnType<typeof missingVoucherField>>,
  { word, number }: VoucherRules,
) =>
  ({
    payType: `请选择${word}方式`,
    payTime: `请选择${word}日期`,
    money: `请输入${word}金额`,
    beneficiaryBank: `请选择${word}银行`,
    posNumber: `请输入${number.label}`,
    photoUrl: '请上传凭证',
  })[gap]

/**
 * Empties the date, the bank and the number if the voucher's kind has none. The user can have filled them in before
 * choosing another kind. Pictures are kept.
 */
export function withoutUnusedFields(voucher: Voucher, rules: VoucherRules): Voucher {
  const { isPrepaid, beneficiaryBank, posNumber } = rules.kindOf(voucher.payType)
  return {
    ...voucher,
    payTime: isPrepaid ? '' : voucher.payTime,
    beneficiaryBank: beneficiaryBank ? voucher.beneficiaryBank : '',
    posNumber: posNumber ? withoutSpaces(voucher.posNumber) : '',
  }
}
