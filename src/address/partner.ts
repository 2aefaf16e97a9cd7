/*
 * Offers a partner's building projects as delivery addresses. The user's name and mobile number
 * from the app's own server are first exchanged for a signature; the caller keeps the resulting
 * receiver and passes it to each project search. Both requests to the partner share one helper,
 * which unwraps the data or throws.
 */
import { withoutSpaces } from '@/core/texts/format'
import { getFromOutsideService, outsideServiceRefusal } from '@/core/server/outside-service'
import { post } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { unknownStreet, type SavedAddress } from './address'
import type { AddressOwner } from './address-book'

// Corvale is a decoration firm and a partner of Quendry. Its people have their goods delivered to the firm's building
// projects. A server of Corvale lists these projects.

interface Reply<T> {
  Result: boolean | 'true'
  Data: T
  Message?: string
}

async function askPartner<T>(
  path: string,
  fields: Record<string, string>,
  { fallback, advice = '', headers }: { fallback: string; advice?: string; headers?: Record<string, string> },
) {
  const reply = await getFromOutsideService<Reply<T>>(settings.partnerServerUrl + path, fields, headers)
  // `Result` can be a boolean or a string. Comparing text accepts both forms of true, while a
  // plain truth test would also accept the string "false".
  if (String(reply.Result) === 'true') return reply.Data
  // The fallback replaces a missing or empty message; the advice follows either one.
  throw outsideServiceRefusal((reply.Message || fallback) + advice)
}

/** The user, who receives the goods. Corvale's server recognises the user by the signature. */
export interface PartnerReceiver {
  name: string
  mobile: string
  signature: string
}

export async function signInAtPartnerFirm(owner: AddressOwner): Promise<PartnerReceiver> {
  const { name = '', mobile = '' } = await post<Partial<PartnerReceiver>>('/app/user/homepage', owner)
  // Whole seconds, rounded down: 1767225600999 ms becomes "1767225600".
  const timespan = String(Math.floor(Date.now() / 1000))
  const signature = await askPartner<string>(
    '/api/AccessKeySecret',
    { code: mobile, name: withoutSpaces(name), from: 'Qdr', timespan },
    { fallback: '获取签名失败，请重新尝试！', advice: '请联系【Corvale生活】客服人员！' },
  )
  // Returns the name as the profile has it, not the form sent for the signature, because it
  // becomes `deliveryName`.
  return { name, mobile, signature }
}

interface Project {
  projectName?: string
  /** The full address. Missing until Corvale's staff have entered it. */
  projectAddr?: string
  province: string
  city: string
  area: string
  customerName?: string
  contactCode?: string
}

export type PartnerProject = SavedAddress & Pick<Project, 'projectAddr'>

export async function findPartnerFirmProjects(
  projectname: string,
  receiver: PartnerReceiver,
): Promise<PartnerProject[]> {
  const { name, mobile, signature } = receiver
  const projects = await askPartner<Project[] | undefined>(
    '/api/FeedingNew/GetProjectInfoByProjectName',
    { projectname, code: mobile },
    { fallback: '获取Corvale地址信息失败，请重试！', headers: { Signature: signature } },
  )
  // No data gives an empty list. Each result has an empty `id`, so that field can't tell projects
  // apart. `addressLine` leaves `unknownStreet` out, and the project's name, cut to 60 characters,
  // serves as the detailed address.
  return (projects ?? []).map(project => ({
    id: '',
    deliveryName: name,
    deliveryPhone: mobile,
    ownerName: project.customerName,
    ownerPhone: '',
    deliveryProvince: project.province,
    deliveryCity: project.city,
    deliveryCounty: project.area,
    deliveryStreet: unknownStreet,
    contractNo: project.contactCode,
    villageName: '',
    detailedAddress: (project.projectName ?? '').slice(0, 60),
    estateInfo: '',
    projectAddr: project.projectAddr,
  }))
}
