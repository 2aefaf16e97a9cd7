import { isAmount, withoutSpaces } from '@/core/format'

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
  /** A local picture, or the address of one that the server has; empty without one. */
  photoUrl: string
}

/** The same as the server has it. */
export type VoucherRecord = Partial<Omit<Voucher, 'money'>> & { money?: string | number }

interface Kind {
  name: string
  isOnline?: true
  /** What it has beside date, amount and remark. */
  posNumber?: 'optional'
  beneficiaryBank?: 'optional' | 'required'
  photoUrl: 'optional' | 'required'
}

const online = (name: string): Kind => ({
  name,
  isOnline: true,
  beneficiaryBank: 'optional',
  photoUrl: 'optional',
})

const kinds: Partial<Record<string, Kind>> = {
  '': { name: '', beneficiaryBank: 'required', photoUrl: 'required' },
  POS: { name: 'POS', posNumber: 'optional', beneficiaryBank: 'optional', photoUrl: 'required' },
  TRANSFER_ACCOUNTS: { name: '转账', beneficiaryBank: 'required', photoUrl: 'required' },
  CASH: { name: '现金', photoUrl: 'optional' },
  SCAN_CODE: { name: '扫码', beneficiaryBank: 'required', photoUrl: 'required' },
  WE_CHAT: online('微信'),
  ALIPAY: online('支付宝'),
  T_WE_CHAT: online('微信(通联)'),
  T_ALIPAY: online('支付宝(通联)'),
  T_QUICK: online('快捷支付(通联)'),
  T_GATEWAY: online('网关支付(通联)'),
}

export const kindOf = (payType: string) => kinds[payType] ?? online('未知')

const knownCode = /POS|TRANSFER|CASH|SCAN|^(?:WE_CHAT|ALIPAY)$|T_(?:WE_CHAT|ALIPAY|QUICK|GATEWAY)/

/** The server writes some codes in several ways; this is the one it takes. Nothing for a code that it doesn't know. */
export function kindCode(payType: string) {
  const found = knownCode.exec(payType)?.[0]
  return found && Object.keys(kinds).find(code => code.startsWith(found))
}

/** What the form begins with: nothing, or a voucher to be changed. */
export function startVoucher(known: VoucherRecord = {}): Voucher {
  const { payType = '', payTime = '', money = '', beneficiaryBank = '', ...rest } = known
  const { posNumber = '', remark = '', photoUrl = '' } = rest
  const code = kindCode(payType) ?? payType
  return { payType: code, payTime, money: String(money), beneficiaryBank, posNumber, remark, photoUrl }
}

/** The first thing that a voucher needs and lacks. */
export function findGap(voucher: Voucher) {
  if (!voucher.payType) return 'payType'
  if (!voucher.payTime) return 'payTime'
  if (!isAmount(voucher.money, { min: 0 })) return 'money'
  const kind = kindOf(voucher.payType)
  return (['beneficiaryBank', 'photoUrl'] as const).find(
    field => kind[field] === 'required' && !voucher[field],
  )
}

/** Without what was filled in while it had another kind. */
export function withoutRest(voucher: Voucher): Voucher {
  const { beneficiaryBank, posNumber } = kindOf(voucher.payType)
  return {
    ...voucher,
    beneficiaryBank: beneficiaryBank ? voucher.beneficiaryBank : '',
    posNumber: posNumber ? withoutSpaces(voucher.posNumber) : '',
  }
}
