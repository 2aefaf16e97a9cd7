/*
 * Holds the entries of the application form, checks them, and turns them into the record that is
 * sent. `emptyAccountApplication` gives the form its first state, and a manager found by
 * `searchCustomerManagers` becomes `manager.chosen`, the source of the manager's number and store.
 * `accountApplicationProblem` builds the record before it checks, so the checks see the same
 * tidied values that the server gets.
 */
import { mobileNumber, tidyAddress, withoutSpaces } from '@/core/texts/format'
import { isShown } from '@/core/app/hidden'
import { post } from '@/core/server/request'

// The application of a decoration company for an account. Designers can apply, too.

export const applicantTypes = ['设计师工作室', '独立设计师', '装饰公司']

export interface FoundManager {
  id?: number
  name: string
  mobile: string
  storeName?: string
  storesID?: number
}

/** Searches customer managers by a part of the name or the phone. */
export async function searchCustomerManagers(keyword: string) {
  const path = '/app/customer/findEmpAndStore'
  // The answer may be missing, and so may a name or a phone. Both cases are filled in below, so
  // that callers get a list and texts.
  const found = await post<Partial<FoundManager>[] | undefined>(path, { keyword }, { as: 'query' })
  return (found ?? []).map(({ name = '', mobile = '', ...manager }): FoundManager => ({
    ...manager,
    name,
    mobile: mobileNumber(mobile),
  }))
}

/**
 * `name` and `mobile` are the texts in the two fields. They can be filled while `chosen` is
 * missing; then the record has no store, and the check of `storeName` fails.
 */
export interface ManagerEntry {
  name: string
  mobile: string
  chosen?: FoundManager
}

/**
 * A function, so that each form gets its own object and its own `manager`. A shared constant would
 * carry entries over into the next application.
 */
export const emptyAccountApplication = () => ({
  identityType: '',
  companyName: '',
  companyAddress: '',
  headName: '',
  headMobile: '',
  manager: { name: '', mobile: '' } as ManagerEntry,
  orderPeopleName: '',
  orderPeopleMobile: '',
  orderPeopleType: '',
  /** Whether the company tries the design software. Undefined until the user has answered. */
  isTrial: undefined as boolean | undefined,
  accountName: '',
  email: '',
  hasAgreed: false,
})

export type ApplicationEntry = ReturnType<typeof emptyAccountApplication>

/** Returns the application as the server needs it. */
export function accountApplicationRecord(entry: ApplicationEntry) {
  // An unanswered trial becomes false in the record. The check for a missing answer therefore
  // looks at `entry.isTrial`, which can still be undefined.
  const { manager, isTrial = false } = entry
  const { id = '', storesID = '', storeName = '' } = manager.chosen ?? {}
  // Joins the record for a trial only. Without one, `isTrial && trial` is false, and spreading
  // false adds no fields.
  const trial = {
    accountName: withoutSpaces(entry.accountName),
    email: withoutSpaces(entry.email),
    isTrialAgreement: true,
  }
  return {
    identityType: entry.identityType,
    isParticipate: true,
    companyName: withoutSpaces(entry.companyName),
    companyAddress: tidyAddress(entry.companyAddress),
    headName: withoutSpaces(entry.headName),
    headMobile: withoutSpaces(entry.headMobile),
    customerManager: withoutSpaces(manager.name),
    customerManagerMobile: withoutSpaces(manager.mobile),
    customerManagerId: id,
    storeId: storesID,
    storeName,
    orderPeopleName: withoutSpaces(entry.orderPeopleName),
    orderPeopleMobile: withoutSpaces(entry.orderPeopleMobile),
    orderPeopleType: entry.orderPeopleType,
    isTrial,
    ...(isTrial && trial),
  }
}

export type ApplicationRecord = ReturnType<typeof accountApplicationRecord>

/**
 * Returns the text and the field of the first failed check, or undefined if all are fine.
 */
export function accountApplicationProblem(
  entry: ApplicationEntry,
): [text: string, field: string] | undefined {
  const record = accountApplicationRecord(entry)
  const { isTrial, accountName = '', email = '' } = record
  // The order decides what the user is told first, so the check for an empty email stands before
  // the one for its form. A missing store points to the manager's field, because choosing a
  // manager is what fills it in.
  const checks: [isFine: unknown, text: string, field: string][] = [
    [record.identityType, '请选择身份类型！', 'identityType'],
    [record.companyName, '请您输入公司名称！', 'companyName'],
    [record.companyAddress, '请您输入公司地址！', 'companyAddress'],
    [record.headName, '请您输入负责人姓名！', 'headName'],
    [record.headMobile, '请您输入联系电话！', 'headMobile'],
    [record.customerManager, '请您输入客户经理姓名！', 'customerManager'],
    [record.customerManagerMobile, '请您输入客户经理电话！', 'customerManagerMobile'],
    [record.storeName, '门店信息为空，请选择对应的客户经理以填充门店名称！', 'customerManager'],
    [record.orderPeopleName, '请您输入App下货品订单人姓名！', 'orderPeopleName'],
    [record.orderPeopleMobile.length >= 11, '请您输入有效的APP下货品订单人电话！', 'orderPeopleMobile'],
    [record.orderPeopleType, '请选择App下货品订单人身份类型！', 'orderPeopleType'],
    [entry.isTrial !== undefined, '请勾选是否同意试用“Huevra玩家”帐号！', 'isTrial'],
    [!isTrial || accountName, '请您输入玩家使用者姓名！', 'accountName'],
    [!isTrial || email, '请您输入邮箱地址！', 'email'],
    [!isTrial || isAcceptedEmail(email), '请您输入有效的邮箱地址！', 'email'],
    [!isTrial || !isShown.playerAgreement || entry.hasAgreed, '请勾选玩家帐号协议！', 'hasAgreed'],
  ]
  const problem = checks.find(([isFine]) => !isFine)
  return problem && [problem[1], problem[2]]
}

/**
 * Returns whether the design software accepts an email address. Capital letters are allowed only at the beginning,
 * before the first dot, hyphen or underscore.
 */
export function isAcceptedEmail(address: string) {
  const [name = '', domain = '', ...more] = address.split('@')
  const labels = domain.split('.')
  // Takes the last label away, so `qq.com` leaves `qq` in `labels`. A domain without a dot leaves
  // nothing there and fails the length check. `split` returns at least one part, so `pop` finds
  // one.
  const last = labels.pop()!
  return (
    !more.length &&
    /^[A-Za-z0-9]+([._\\-]+[a-z0-9]+)*$/.test(name) &&
    labels.length > 0 &&
    labels.length <= 63 &&
    labels.every(label => /^[a-z0-9][a-z0-9-]*[a-z0-9]$/.test(label)) &&
    /^[a-z0-9]+$/.test(last)
  )
}
