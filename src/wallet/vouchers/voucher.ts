import { isAmount, withoutSpaces } from '@/core/texts/format'
import { appsPaidWith, payMethods } from '@/core/money/online-payment'

/** A payment that has arrived, with the picture that proves it. */
export interface Voucher {
  /** The code of its kind. */
  payType: string
  /** A date like "2026-03-05". */
  payTime: string
  money: string
  beneficiaryBank: string
  posNumber: string
  remark: string
  /** Local pictures, or the addresses of those that the server has, joined by commas; empty without one. */
  photoUrl: string
}

/** The same as the server has it. */
export type VoucherRecord = Partial<Omit<Voucher, 'money'>> & { money?: string | number }

type Need = 'optional' | 'required'

export interface VoucherKind {
  name: string
  isOnline?: true
  /** The company holds the money already: it has not arrived on any day. */
  isPrepaid?: true
  /** It can be below zero, where money went back to the payer. */
  isSigned?: true
  /** What it has beside date, amount and remark. */
  posNumber?: Need
  beneficiaryBank?: Need
  photoUrl?: Need
}

/** How vouchers of one business differ from those of another. */
export interface VoucherRules {
  kindOf: (payType: string) => VoucherKind
  /** What the money does: "收款". */
  word: string
  /** Of the ways that are left where no bank can be chosen, if that is another one: "充值". */
  otherWord?: string
  /** By this number a payment is found. */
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
  ...Object.fromEntries(Object.entries(appsPaidWith).map(([code, app]) => [code, online(app)])),
  T_QUICK: online('快捷支付(通联)'),
  T_GATEWAY: online('网关支付(通联)'),
}

const kindOf = (payType: string) => kinds[kindCode(payType) ?? payType] ?? online('未知')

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

/** The server writes some codes in several ways; this is the one it takes. Nothing for a code that the app doesn't know. */
export function kindCode(payType: string) {
  const [written, pos] = knownCode.exec(payType) ?? []
  const found = pos ?? written
  return found && Object.keys(kinds).find(code => code.startsWith(found))
}

/** What the form begins with: nothing, or a voucher to be changed. */
export function startVoucher(known: VoucherRecord = {}): Voucher {
  const { payType = '', payTime = '', money = '', beneficiaryBank = '', ...rest } = known
  const { posNumber = '', remark = '', photoUrl = '' } = rest
  const code = kindCode(payType) ?? payType
  return { payType: code, payTime, money: String(money), beneficiaryBank, posNumber, remark, photoUrl }
}

const needs = ['beneficiaryBank', 'posNumber', 'photoUrl'] as const

/** The first thing that a voucher needs and lacks. */
export function findGap({ money, ...voucher }: Voucher, rules: VoucherRules) {
  const kind = rules.kindOf(voucher.payType)
  if (!voucher.payType) return 'payType'
  if (!voucher.payTime && !kind.isPrepaid) return 'payTime'
  if (!isAmount(kind.isSigned ? money.replace('-', '') : money, { min: 0 })) return 'money'
  return needs.find(field => kind[field] === 'required' && !voucher[field].trim())
}

/** What the user reads of it. */
export const gapText = (gap: NonNullable<ReturnType<typeof findGap>>, { word, number }: VoucherRules) =>
  ({
    payType: `请选择${word}方式`,
    payTime: `请选择${word}日期`,
    money: `请输入${word}金额`,
    beneficiaryBank: `请选择${word}银行`,
    posNumber: `请输入${number.label}`,
    photoUrl: '请上传凭证',
  })[gap]

/** Without what was filled in while it had another kind. */
export function withoutRest(voucher: Voucher, rules: VoucherRules): Voucher {
  const { isPrepaid, beneficiaryBank, posNumber } = rules.kindOf(voucher.payType)
  return {
    ...voucher,
    payTime: isPrepaid ? '' : voucher.payTime,
    beneficiaryBank: beneficiaryBank ? voucher.beneficiaryBank : '',
    posNumber: posNumber ? withoutSpaces(voucher.posNumber) : '',
  }
}
