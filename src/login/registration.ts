import { orNothing, postForEnvelope, Refusal, send } from '@/core/server/request'
import type { Load } from '@/core/server/work'
import { choose, toast } from '@/platform/dialogs'

/** Who binds a new member to the company: his customer manager, or whoever brought him. */
export type Binding = 'SELLER' | 'CUSTOMER'

export interface Option {
  id: string
  name: string
}

/** Lets the user choose one. A list that hasn't come is asked for again first. */
export async function pickOption(list: Load<Option[]>, title: string) {
  if (!list.data.value?.length) await list.load()
  const options = list.data.value ?? []
  if (!options.length) return undefined
  const names = options.map(({ name }) => name)
  return options[(await choose(names, title)) ?? -1]
}

/** What the stores know about a phone number. */
export interface KnownCustomer {
  name?: string
  customerProfession?: number | string
  cityId?: number
  salesPhone?: string
  refereesCusId?: number
  refereesCusName?: string
}

/** Who stands behind a scanned registration code: a customer manager, or a member and his manager. */
export interface Invitation {
  binding: Binding | ''
  empMobile?: string
  cusId?: number
  cusName?: string
  /** The manager's. */
  cityId?: number
}

/** `otherwise` is what the user reads when the server refuses without a reason. */
async function ask<T>(path: string, fields = {}, otherwise = '') {
  const { envelope } = await send<T>(path, fields, { token: false })
  if (envelope.code === 0) return envelope.content
  throw new Refusal({ ...envelope, message: envelope.message || otherwise })
}

export async function findCities(): Promise<Option[]> {
  const cities = (await ask<{ cityId: number; cityName: string }[]>('/app/city/list')) ?? []
  if (!cities.length) toast('无城市列表信息，请咨询客服！')
  return cities.map(({ cityId, cityName }) => ({ id: String(cityId), name: cityName }))
}

export async function findProfessions(): Promise<Option[]> {
  const professions = await ask<Record<string, string>>('/app/customer/get/customerProfession')
  if (!professions) toast('无身份信息，请咨询客服！')
  return Object.entries(professions ?? {}).map(([id, name]) => ({ id, name }))
}

export const findCustomer = (phone: string) =>
  ask<KnownCustomer>('/app/customer/get/customer/info', { phone })

/** Nothing for a phone number that no customer manager has. */
export const findManager = (phone: string) =>
  ask<{ cityId?: number }>('/app/employee/getSellerInByPhone', { phone }, '验证客户经理信息失败，请重试！')

/** Looks up a registration code, a link that ends in "register/12/SELLER". */
export async function findInvitation(link: string): Promise<Invitation | undefined> {
  const [, userId, binding = ''] = /register\/(\d+)(?:\/(SELLER|CUSTOMER))?/.exec(link) ?? []
  const found = userId && (await ask<Invitation>('/app/customer/rest/scan', { userId, type: binding }))
  if (!found) return undefined
  const { empMobile } = found
  const manager = empMobile ? await orNothing(() => findManager(empMobile)) : undefined
  return { ...found, binding: binding as Binding | '', cityId: manager?.cityId }
}

export interface Guidance {
  binding: Binding | ''
  /** The customer manager's phone number, where the user can't name another one. */
  managerPhone?: string
  referrer?: { id: number; name: string }
}

/** Who looks after a new member. What the stores know comes before a scanned code. */
export function guidanceOf(known?: KnownCustomer, invitation?: Invitation): Guidance {
  if (known?.salesPhone) {
    const referrer = person(known.refereesCusId, known.refereesCusName)
    return { binding: referrer ? 'CUSTOMER' : 'SELLER', managerPhone: known.salesPhone, referrer }
  }
  const referrer = person(invitation?.cusId, invitation?.cusName)
  // A manager's own code only proposes him.
  return { binding: invitation?.binding ?? '', managerPhone: referrer && invitation?.empMobile, referrer }
}

const person = (id?: number, name?: string) => (id && name ? { id, name } : undefined)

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
  type: Binding
  cusId?: number
}

/** Makes the user a member and gives the words for him. */
export async function register(member: NewMember) {
  const { message } = await postForEnvelope('/app/customer/registryOfTwo', member, { token: false })
  return message || '绑定成功！'
}
