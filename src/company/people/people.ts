import { post, postForEnvelope, type Page } from '@/core/server/request'
import { me } from '@/core/user'

// Who works for a decoration company, and who orders for it.

export interface CompanyWorker {
  id: number | string
  name?: string
  mobile?: string
  picUrl?: string
}

export const workersPage = (page: number) =>
  post<Page<CompanyWorker> | undefined>('/app/user/decorateEmployee/list', { ...me(), page, size: 10 })

export const searchWorkers = (keywords: string) =>
  post<CompanyWorker[] | undefined>('/app/user/search/employee', { ...me(), keywords })

/** What somebody is in his company. */
export const positions = ['老板', '财务', '采购', '项目经理', '助理设计师'] as const
export type CompanyPosition = (typeof positions)[number]

/** Who orders for the company in the app. */
export interface OrderPlacer {
  orderPeopleName: string
  orderPeopleMobile: string
  orderPeopleType: CompanyPosition
}

/** The code came to his phone, for the purpose "YQXDR". The answer has words for the user. */
export const invitePlacer = (placer: OrderPlacer, verificationCode: string) =>
  postForEnvelope('/app/employee/registryOfCashOrderPeople', { ...me(), ...placer, verificationCode })

/** One whom the user has invited. */
export type InvitedPlacer = OrderPlacer & { createTime?: string }

export const invitedPlacers = () =>
  post<InvitedPlacer[] | undefined>('/app/employee/getRegistryOrderPeopleLog', me())
