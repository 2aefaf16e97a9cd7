import { withoutSpaces } from '@/core/texts/format'
import { askOutside, outsideRefusal } from '@/core/server/outside-service'
import { post } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { noStreet, type SavedAddress } from './address'
import type { Owner } from './address-book'

// The partner decoration firm Corvale delivers to its building projects, which a service of its own lists.

interface Reply<T> {
  Result: boolean | 'true'
  Data: T
  Message?: string
}

async function ask<T>(
  path: string,
  fields: Record<string, string>,
  { fallback, advice = '', headers }: { fallback: string; advice?: string; headers?: Record<string, string> },
) {
  const reply = await askOutside<Reply<T>>(settings.serverUrlCV + path, fields, headers)
  if (String(reply.Result) === 'true') return reply.Data
  throw outsideRefusal((reply.Message || fallback) + advice)
}

/** The user receives the goods; by the signature the service knows him. */
export interface Receiver {
  name: string
  mobile: string
  signature: string
}

export async function findReceiver(owner: Owner): Promise<Receiver> {
  const { name = '', mobile = '' } = await post<Partial<Receiver>>('/app/user/homepage', owner)
  const timespan = String(Math.floor(Date.now() / 1000))
  const signature = await ask<string>(
    '/api/AccessKeySecret',
    { code: mobile, name: withoutSpaces(name), from: 'Qdr', timespan },
    { fallback: '获取签名失败，请重新尝试！', advice: '请联系【Corvale生活】客服人员！' },
  )
  return { name, mobile, signature }
}

interface Project {
  projectName?: string
  /** The full address; the firm's people still have to enter some. */
  projectAddr?: string
  province: string
  city: string
  area: string
  customerName?: string
  contactCode?: string
}

export type ProjectAddress = SavedAddress & Pick<Project, 'projectAddr'>

export async function findProjects(projectname: string, receiver: Receiver): Promise<ProjectAddress[]> {
  const { name, mobile, signature } = receiver
  const projects = await ask<Project[] | undefined>(
    '/api/FeedingNew/GetProjectInfoByProjectName',
    { projectname, code: mobile },
    { fallback: '获取Corvale地址信息失败，请重试！', headers: { Signature: signature } },
  )
  return (projects ?? []).map(project => ({
    id: '',
    deliveryName: name,
    deliveryPhone: mobile,
    ownerName: project.customerName,
    ownerPhone: '',
    deliveryProvince: project.province,
    deliveryCity: project.city,
    deliveryCounty: project.area,
    deliveryStreet: noStreet,
    contractNo: project.contactCode,
    villageName: '',
    detailedAddress: (project.projectName ?? '').slice(0, 60),
    estateInfo: '',
    projectAddr: project.projectAddr,
  }))
}
