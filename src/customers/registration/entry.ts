import { dateOnly } from '@/core/texts/dates'
import { mobilePattern, withoutFullStop } from '@/core/texts/format'
import { answerUnlessRefused } from '@/core/server/refusals'
import { postForEnvelope, readWithFreshToken } from '@/core/server/request'
import { confirmsPhoneNumberByCode, needsIdNumberToRegister } from '@/core/rules'
import { me } from '@/core/user'
import type { Option } from '@/login/registration'
import { professionOf, type Customer } from '../customer'
import { findSellerMembers } from '../search'
import { renameServedCustomer } from '../serving/served'

// The choices in the form for a customer's record

export const customerTypeTitles = { MEMBER: '会员', RETAIL: '零售' }
export const customerSexTitles = { MALE: '男', FEMALE: '女', SECRET: '保密' }
export const rebateWays = { ONLINE: '线上', OFFLINE: '线下' }

export interface RegistrationEntry {
  name: string
  mobile: string
  customerType?: keyof typeof customerTypeTitles
  /** The name of the profession, from the list of professions or from the customer's record. */
  profession: string
  code: string
  sex?: keyof typeof customerSexTitles
  idNumber: string
  /** A day like "2026-03-05". */
  birthday: string
  rebateWay: keyof typeof rebateWays
  hasAgreed: boolean
}

/**
 * The customer whose record is changed. Empty until the user has chosen one, `undefined` if a new customer is
 * registered.
 */
export type EditedCustomer = Partial<Customer> | undefined

export function toRegistrationEntry(customer: EditedCustomer = {}): RegistrationEntry {
  const { name = '', mobile = '', customerType, sex, idnumber = '', birthday } = customer
  return {
    name,
    mobile,
    // The user must choose another type for a decoration company: this form has only types for persons. Types that the
    // app doesn't know are sent back unchanged.
    customerType: customerType === 'XZ' || customerType === 'DZ' ? undefined : customerType,
    profession: professionOf(customer),
    code: '',
    sex: sex === 'OTHER' ? 'SECRET' : sex,
    // Some records contain a remark instead of the number.
    idNumber: /[编点]/.test(idnumber) ? '' : idnumber,
    birthday: dateOnly(birthday),
    rebateWay: customer.onlineRebate ? 'ONLINE' : 'OFFLINE',
    hasAgreed: true,
  }
}

/**
 * Returns whether the customer must confirm the phone number by a code. Everyone who becomes a member must, except
 * customers who already have an account.
 */
export function needsPhoneCode({ customerType }: RegistrationEntry, customer: EditedCustomer) {
  if (customerType !== 'MEMBER') return false
  return !customer || (customer.customerType === 'RETAIL' && confirmsPhoneNumberByCode(customer))
}

export function findRegistrationProblem(
  entry: RegistrationEntry,
  customer: EditedCustomer,
): [text: string, field: string] | undefined {
  const { name, mobile, customerType, profession, code, sex, idNumber, hasAgreed } = entry
  if (!name.trim()) return ['请输入会员姓名', 'name']
  if (!mobilePattern.test(mobile)) return ['请输入正确的手机号', 'mobile']
  if (needsPhoneCode(entry, customer) && !code) return ['请输入正确的验证码', 'code']
  if (!customerType) return ['请选择会员类型！', 'customerType']
  if (customerType === 'MEMBER' && !profession) return ['请选择会员身份！', 'profession']
  if (!sex) return ['请选择性别！', 'sex']
  if (needsIdNumberToRegister() && idNumber.length !== 18) return ['请输入有效的身份证号！', 'idNumber']
  return hasAgreed ? undefined : ['请勾选注册协议！', 'hasAgreed']
}

/** Registers a new customer, or changes the customer's record. Returns the server's message. */
export async function saveCustomer(
  entry: RegistrationEntry,
  customer: EditedCustomer,
  professions: Option[] = [],
) {
  const { name, mobile, customerType, code, sex, idNumber, birthday, rebateWay } = entry
  const listed = professions.find(option => option.name === entry.profession)
  const fields = {
    ...me(),
    name: withoutFullStop(name),
    mobile,
    // Sends a profession back unchanged if the list doesn't contain it.
    profession: (entry.profession && (listed?.id ?? customer?.profession)) || '',
    professionDesc: entry.profession,
    customerType,
    sex,
    IDNumber: idNumber,
    onlineRebate: customerType !== 'RETAIL' && rebateWay === 'ONLINE',
    birthday: birthday ? `${birthday} 00:00:00` : undefined,
    mobileCode: needsPhoneCode(entry, customer) ? code : undefined,
    cusId: customer?.cusId,
  }
  const path = customer ? '/app/user/update/customer' : '/app/user/add/customer'
  const { message } = await postForEnvelope(path, fields)
  if (customer?.cusId)
    renameServedCustomer({ cusId: customer.cusId, cusName: fields.name, identityType: '6' })
  return message || (customer ? '更新成功！' : '注册成功！')
}

/** Returns nothing if there is no such member, or if the server refuses the search. */
export async function findMemberByPhone(phone: string) {
  const found = await answerUnlessRefused(readWithFreshToken(() => findSellerMembers(phone)))
  return found?.find(({ mobile }) => mobile === phone)
}
