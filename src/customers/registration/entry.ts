import { dateOnly } from '@/core/texts/dates'
import { mobilePattern, withoutFullStop } from '@/core/texts/format'
import { unlessRefused } from '@/core/server/refusals'
import { postForEnvelope, withFreshToken } from '@/core/server/request'
import { confirmsByCode, needsIdNumber } from '@/core/rules'
import { me } from '@/core/user'
import type { Option } from '@/login/registration'
import { professionOf, type Customer } from '../customer'
import { findMembers } from '../search'
import { renameServed } from '../serving/served'

// What a seller enters of a customer whom he registers, or whose record he changes.

export const types = { MEMBER: '会员', RETAIL: '零售' }
export const sexes = { MALE: '男', FEMALE: '女', SECRET: '保密' }
export const rebateWays = { ONLINE: '线上', OFFLINE: '线下' }

export interface Entry {
  name: string
  mobile: string
  customerType?: keyof typeof types
  /** As the list of professions names it, or the customer's record. */
  profession: string
  code: string
  sex?: keyof typeof sexes
  idNumber: string
  /** "2026-03-05" */
  birthday: string
  rebateWay: keyof typeof rebateWays
  hasAgreed: boolean
}

/** Whose record is changed: an empty one until the user has found him, none for a new customer. */
export type Edited = Partial<Customer> | undefined

/** What the form begins with. */
export function entryOf(customer: Edited = {}): Entry {
  const { name = '', mobile = '', customerType, sex, idnumber = '', birthday } = customer
  return {
    name,
    mobile,
    // A company can't stay one here. What the app doesn't know goes back as it came.
    customerType: customerType === 'XZ' || customerType === 'DZ' ? undefined : customerType,
    profession: professionOf(customer),
    code: '',
    sex: sex === 'OTHER' ? 'SECRET' : sex,
    // Some records have a remark in its place.
    idNumber: /[编点]/.test(idnumber) ? '' : idnumber,
    birthday: dateOnly(birthday),
    rebateWay: customer.onlineRebate ? 'ONLINE' : 'OFFLINE',
    hasAgreed: true,
  }
}

/** Who becomes a member proves his phone number, unless he has an account of his own. */
export function needsCode({ customerType }: Entry, customer: Edited) {
  if (customerType !== 'MEMBER') return false
  return !customer || (customer.customerType === 'RETAIL' && confirmsByCode(customer))
}

/** What the user has to mend first, and in which field. */
export function findProblem(entry: Entry, customer: Edited): [text: string, field: string] | undefined {
  const { name, mobile, customerType, profession, code, sex, idNumber, hasAgreed } = entry
  if (!name.trim()) return ['请输入会员姓名', 'name']
  if (!mobilePattern.test(mobile)) return ['请输入正确的手机号', 'mobile']
  if (needsCode(entry, customer) && !code) return ['请输入正确的验证码', 'code']
  if (!customerType) return ['请选择会员类型！', 'customerType']
  if (customerType === 'MEMBER' && !profession) return ['请选择会员身份！', 'profession']
  if (!sex) return ['请选择性别！', 'sex']
  if (needsIdNumber() && idNumber.length !== 18) return ['请输入有效的身份证号！', 'idNumber']
  return hasAgreed ? undefined : ['请勾选注册协议！', 'hasAgreed']
}

/** Registers a new customer, or changes his record. Gives the server's words. */
export async function save(entry: Entry, customer: Edited, professions: Option[] = []) {
  const { name, mobile, customerType, code, sex, idNumber, birthday, rebateWay } = entry
  const listed = professions.find(option => option.name === entry.profession)
  const fields = {
    ...me(),
    name: withoutFullStop(name),
    mobile,
    // One that the list doesn't name goes back as it came.
    profession: (entry.profession && (listed?.id ?? customer?.profession)) || '',
    professionDesc: entry.profession,
    customerType,
    sex,
    IDNumber: idNumber,
    onlineRebate: customerType !== 'RETAIL' && rebateWay === 'ONLINE',
    birthday: birthday ? `${birthday} 00:00:00` : undefined,
    mobileCode: needsCode(entry, customer) ? code : undefined,
    cusId: customer?.cusId,
  }
  const path = customer ? '/app/user/update/customer' : '/app/user/add/customer'
  const { message } = await postForEnvelope(path, fields)
  if (customer?.cusId) renameServed({ cusId: customer.cusId, cusName: fields.name, identityType: '6' })
  return message || (customer ? '更新成功！' : '注册成功！')
}

/** Gives the customer with this number; none where the server refuses to look, perhaps because it finds nobody. */
export async function findByPhone(phone: string) {
  const found = await unlessRefused(withFreshToken(() => findMembers(phone)))
  return found?.find(({ mobile }) => mobile === phone)
}
