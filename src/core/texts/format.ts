import { toast } from '@/platform/dialogs'
import { dateOnly } from './dates'

export * from '../money/amounts'
export * from './masks'
export * from './text'

// Identity cards

/** Tells whether a text has the form of an ID number with 18 characters. */
export const isIdCardNumber = (text: string) =>
  /^[1-9]\d{5}(19|20)\d{2}(0[1-9]|1[0-2])(0[1-9]|[12]\d|3[01])\d{3}[\dXx]$/.test(text)

/** Returns the birthday in an ID number. If there is no such day, the user is told so, and the text is empty. */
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

/** Returns an empty text for a good password. */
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

/** 5 and "5" count as the same value. */
export const unique = <T extends string | number | undefined>(list: T[]) => withoutRepeats(list, String)

/** Leaves out records that have the same values in all these fields as an earlier one. */
export const uniqueByKeys = <T extends object>(list: T[], keys: (keyof T)[]) =>
  withoutRepeats(list, record => keys.map(key => record[key] ?? '').join('|'))

/** Sorts upwards with "ASC", otherwise downwards. */
export function byField<Field extends string>(field: Field, order?: string) {
  const direction = order === 'ASC' ? 1 : -1
  type Sortable = { [name in Field]?: string | number }
  return (one: Sortable, other: Sortable) => {
    const [a, b] = [one[field] ?? '', other[field] ?? '']
    return a < b ? -direction : a > b ? direction : 0
  }
}
