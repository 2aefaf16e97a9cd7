import { orNothing, postForEnvelope, Refusal, postAllowingRefusal } from '@/core/server/request'
import type { Load } from '@/core/server/work'
import { pickOptionIndex, toast } from '@/platform/dialogs'

/** Who has brought a new member to the company: a customer manager (`SELLER`) or another customer. */
export type RecruiterType = 'SELLER' | 'CUSTOMER'

export interface Option {
  id: string
  name: string
}

/** Lets the user choose an option of the list. Loads the list again first if it is empty. */
export async function pickOption(list: Load<Option[]>, title: string) {
  if (!list.data.value?.length) await list.load()
  const options = list.data.value ?? []
  if (!options.length) return undefined
  const names = options.map(({ name }) => name)
  return options[(await pickOptionIndex(names, title)) ?? -1]
}

/** What the stores know about the owner of a phone number. */
export interface KnownCustomer {
  name?: string
  customerProfession?: number | string
  cityId?: number
  salesPhone?: string
  refereesCusId?: number
  refereesCusName?: string
}

/** What a scanned registration code names: a customer manager, or a member and this member's customer manager. */
export interface Invitation {
  binding: RecruiterType | ''
  empMobile?: string
  cusId?: number
  cusName?: string
  /** The city of the customer manager. */
  cityId?: number
}

/** Sends a request without a token. `otherwise` is the message for the user if the server refuses without a reason. */
async function ask<T>(path: string, fields = {}, otherwise = '') {
  const { envelope } = await postAllowingRefusal<T>(path, fields, { token: false })
  if (envelope.code === 0) return envelope.content
  throw new Refusal({ ...envelope, message: envelope.message || otherwise })
}

export async function loadCityOptions(): Promise<Option[]> {
  const cities = (await ask<{ cityId: number; cityName: string }[]>('/app/city/list')) ?? []
  if (!cities.length) toast('无城市列表信息，请咨询客服！')
  return cities.map(({ cityId, cityName }) => ({ id: String(cityId), name: cityName }))
}

export async function loadProfessionOptions(): Promise<Option[]> {
  const professions = await ask<Record<string, string>>('/app/customer/get/customerProfession')
  if (!professions) toast('无身份信息，请咨询客服！')
  return Object.entries(professions ?? {}).map(([id, name]) => ({ id, name }))
}

export const findKnownCustomer = (phone: string) =>
  ask<KnownCustomer>('/app/customer/get/customer/info', { phone })

export const findCustomerManagerByPhone = (phone: string) =>
  ask<{ cityId?: number }>('/app/employee/getSellerInByPhone', { phone }, '验证客户经理信息失败，请重试！')

/** Finds out who has sent a registration code. The code is a link that ends in "register/12/SELLER". */
export async function findInvitation(link: string): Promise<Invitation | undefined> {
  const [, userId, binding = ''] = /register\/(\d+)(?:\/(SELLER|CUSTOMER))?/.exec(link) ?? []
  const found = userId && (await ask<Invitation>('/app/customer/rest/scan', { userId, type: binding }))
  if (!found) return undefined
  const { empMobile } = found
  const manager = empMobile ? await orNothing(() => findCustomerManagerByPhone(empMobile)) : undefined
  return { ...found, binding: binding as RecruiterType | '', cityId: manager?.cityId }
}

export interface ManagerAndReferrer {
  binding: RecruiterType | ''
  /** The phone number of the customer manager. Missing if the user may enter one. */
  managerPhone?: string
  referrer?: { id: number; name: string }
}

/**
 * Returns a new member's customer manager, and the member who has invited the new one. What the stores know takes
 * precedence over a scanned code.
 */
export function newMemberManagerAndReferrer(
  known?: KnownCustomer,
  invitation?: Invitation,
): ManagerAndReferrer {
  if (known?.salesPhone) {
    const referrer = referrerOrNothing(known.refereesCusId, known.refereesCusName)
    return { binding: referrer ? 'CUSTOMER' : 'SELLER', managerPhone: known.salesPhone, referrer }
  }
  const referrer = referrerOrNothing(invitation?.cusId, invitation?.cusName)
  // A code that names only a customer manager is a suggestion: the user may enter another manager.
  return { binding: invitation?.binding ?? '', managerPhone: referrer && invitation?.empMobile, referrer }
}

const referrerOrNothing = (id?: number, name?: string) => (id && name ? { id, name } : undefined)

export interface NewMember {
  phone: string
  verificationCode: string
  openId: string
  picUrl: string
  nickName: string
  sex: boolean | ''
  name: string
  cityId: string
  profession: string
  guidePhone: string
  type: RecruiterType
  cusId?: number
}

/** Registers a new member. Returns the message that tells the member about the success. */
export async function registerMember(member: NewMember) {
  const { message } = await postForEnvelope('/app/customer/registryOfTwo', member, { token: false })
  return message || '绑定成功！'
}
