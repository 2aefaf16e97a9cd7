import Big from 'big.js'
import { toast } from '@/platform/dialogs'
import { dateOnly } from './dates'

export * from './masks'

// Money and other numbers. Binary arithmetic turns 3 × 19.9 into 59.699999999999996, which would be shown and sent as
// 59.69: whoever adds, subtracts or multiplies amounts does it with `sum`, `minus` and `times`.

/** As the back-end sends it, a field holds it or the app shows it; what is missing or no number counts as 0. */
export type Amount = number | string | undefined

function decimal(amount: Amount) {
  // 15 digits of a number are certain, what follows is the error of binary arithmetic.
  const text = typeof amount === 'number' ? amount.toPrecision(15) : (amount ?? '').replaceAll(',', '')
  try {
    return new Big(text)
  } catch {
    return new Big(0)
  }
}

export const sum = (amounts: Amount[]) =>
  amounts.reduce<Big>((total, amount) => total.plus(decimal(amount)), new Big(0)).toNumber()

export const minus = (amount: Amount, less: Amount) => decimal(amount).minus(decimal(less)).toNumber()

export const times = (amount: Amount, factor: Amount) => decimal(amount).times(decimal(factor)).toNumber()

/** Rounds to a number of decimals; a half goes up, for negative numbers towards 0. */
export const roundTo = (value: Amount, digits = 2) => Math.round(times(value, 10 ** digits)) / 10 ** digits

/** A number with thousands commas: with two decimals, the rest cut off, or with the decimals it has. */
export function numberText(value: Amount, isDecimal = false) {
  const own = typeof value === 'string' ? (value.split('.')[1]?.length ?? 0) : undefined
  const text = decimal(value).toFixed(isDecimal ? 2 : own, Big.roundDown)
  const [whole = '', decimals] = text.split('.')
  const grouped = whole.replace(/\B(?=(\d{3})+$)/g, ',')
  return decimals ? `${grouped}.${decimals}` : grouped
}

export const moneyText = (value: Amount) => numberText(value, true)

/** An amount as the app shows it. Some screens write its number in a way of their own. */
export const yuan = (amount: Amount, write: (amount: Amount) => string = moneyText) => `¥${write(amount)}`

/** With the sign before the "¥". */
export const signedYuan = (amount: number, write?: (amount: Amount) => string) =>
  `${amount < 0 ? '-' : ''}${yuan(Math.abs(amount), write)}`

/** In words. */
export const inYuan = (amount: Amount) => `${moneyText(amount)}元`

/** An amount as requests carry it. */
export const sentMoney = (amount: Amount) => roundTo(amount).toFixed(2)

/** What of a typed text can become an amount, up to the largest one. */
export function cleanAmount(typed: string, { decimals = 2, max = Infinity } = {}) {
  const digits = typed.replace(/[^\d.]/g, '').replace(/^0+(?=\d)/, '')
  const [whole = '', ...fraction] = digits.split('.')
  const amount = fraction.length && decimals ? `${whole}.${fraction.join('').slice(0, decimals)}` : whole
  return Number(amount) > max ? String(max) : amount
}

/** Whether the text of an amount field can be sent: "." and 0 are no amounts. */
export function isAmount(text: string, { min = 0.01, decimals = 2 } = {}) {
  const fraction = text.split('.')[1] ?? ''
  return /^[\d.]+$/.test(text) && fraction.length <= decimals && Number(text) >= min
}

// Phone numbers

export const mobilePattern = /^1\d{10}$/

/** A phone number as it is typed, or found in contacts: without blanks, hyphens and the country. */
export const mobileNumber = (text: string) => onlyDigits(text).replace(/^(00)?86(?=1\d{10}$)/, '')

// Texts

export const withoutSpaces = (text: string) => text.replace(/\s/g, '')
export const withoutBreaks = (text: string) => text.replace(/[\r\n]/g, '')
export const withoutQuotes = (text: string) => text.replace(/['"]/g, '')
export const onlyDigits = (text: string) => text.replace(/\D/g, '')

// Identity cards

/** Whether a text has the form of an 18-character ID number. */
export const isIdNumber = (text: string) =>
  /^[1-9]\d{5}(19|20)\d{2}(0[1-9]|1[0-2])(0[1-9]|[12]\d|3[01])\d{3}[\dXx]$/.test(text)

/** The birthday in an ID number. An impossible one is reported and gives an empty text. */
export function birthdayOf(idNumber: string | undefined) {
  if (idNumber?.length !== 18) return ''
  const birthday = `${idNumber.slice(6, 10)}-${idNumber.slice(10, 12)}-${idNumber.slice(12, 14)}`
  if (dateOnly(birthday) === birthday) return birthday
  toast('请核对身份证信息是否有错？')
  return ''
}

// Passwords

export const passwordAdvice =
  '为了您的信息安全，请勿将登录密码设置为：123456，654321，000000等简单密码，并且密码位数不能小于6位！'

const simplePasswords = '123456,654321,000000,111111,222222,333333,444444,555555,666666'

/** What speaks against a new password; an empty text for a good one. */
export function passwordProblem(password: string) {
  if (password.length < 6) return '请输入6位及以上的密码！'
  return simplePasswords.includes(password) ? '密码过于简单，请重新输入！' : ''
}

// Lists

function withoutRepeats<T>(list: T[], key: (item: T) => string) {
  const firsts = new Map<string, T>()
  for (const item of list) if (!firsts.has(key(item))) firsts.set(key(item), item)
  return [...firsts.values()]
}

/** The distinct values of a list; 5 and "5" are the same. */
export const unique = <T extends string | number | undefined>(list: T[]) => withoutRepeats(list, String)

/** Leaves out records that agree with an earlier one in all the fields named. */
export const uniqueByKeys = <T extends object>(list: T[], keys: (keyof T)[]) =>
  withoutRepeats(list, record => keys.map(key => record[key] ?? '').join('|'))

/** Sorts records by a field: "ASC" upwards, otherwise downwards. */
export function byField<Field extends string>(field: Field, order?: string) {
  const direction = order === 'ASC' ? 1 : -1
  type Sortable = { [name in Field]?: string | number }
  return (one: Sortable, other: Sortable) => {
    const [a, b] = [one[field] ?? '', other[field] ?? '']
    return a < b ? -direction : a > b ? direction : 0
  }
}
